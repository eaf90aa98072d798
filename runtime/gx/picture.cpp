#include "picture.h"

#include <mutex>
#include <utility>
#include <vector>

namespace {

std::mutex mutex;
std::vector<Picture*> unused;

void give_back(Picture* picture) {
    std::lock_guard lock(mutex);
    unused.push_back(picture);
}

Picture* make(PictureSize size) {
    auto* picture = new Picture{size};
    gl::GenTextures(1, &picture->texture);
    gl::BindTexture(GL_TEXTURE_2D, picture->texture);
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.width, size.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl::GenFramebuffers(1, &picture->framebuffer);
    gl::BindFramebuffer(GL_FRAMEBUFFER, picture->framebuffer);
    gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture->texture, 0);
    return picture;
}

void destroy(Picture* picture) {
    gl::DeleteFramebuffers(1, &picture->framebuffer);
    gl::DeleteTextures(1, &picture->texture);
    delete picture;
}

}  // namespace

std::shared_ptr<Picture> picture_create(PictureSize size) {
    Picture* found = nullptr;
    std::vector<Picture*> candidates;
    {
        std::lock_guard lock(mutex);
        candidates.swap(unused);
    }
    for (Picture* picture : candidates) {
        if (picture->size != size) destroy(picture);  // from before the window's size changed
        else if (found) give_back(picture);
        else found = picture;
    }
    if (!found) return {make(size), give_back};

    if (GLsync shown = std::exchange(found->shown, nullptr)) {
        gl::WaitSync(shown, 0, GL_TIMEOUT_IGNORED);
        gl::DeleteSync(shown);
    }
    if (GLsync drawn = std::exchange(found->drawn, nullptr)) gl::DeleteSync(drawn);
    return {found, give_back};
}
