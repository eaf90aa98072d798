/*
 * Hands out pictures, each a texture with a framebuffer around it, and recycles them: the last
 * shared_ptr to let go puts the picture on the unused list, from which picture_create takes one of
 * equal size before it makes a new one.
 */
#include "picture.h"

#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>

namespace {

std::mutex mutex;
std::vector<GpuPicture*> unused;

// Runs as the deleter on whichever thread drops the last reference, so it takes the lock and makes
// no OpenGL calls.
void give_back(GpuPicture* picture) {
    std::lock_guard lock(mutex);
    unused.push_back(picture);
}

GpuPicture* make(PictureSize size) {
    auto* picture = new GpuPicture{size};
    gl::GenTextures(1, &picture->texture);
    gl::BindTexture(GL_TEXTURE_2D, picture->texture);
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.width, size.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The default filter expects mipmaps; with one level alone the texture would count as
    // incomplete.
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl::GenFramebuffers(1, &picture->framebuffer);
    gl::BindFramebuffer(GL_FRAMEBUFFER, picture->framebuffer);
    gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture->texture, 0);
    return picture;
}

void delete_fences(GpuPicture* picture) {
    gl::DeleteSync(std::exchange(picture->shown, nullptr));
    gl::DeleteSync(std::exchange(picture->drawn, nullptr));
}

void destroy(GpuPicture* picture) {
    delete_fences(picture);
    gl::DeleteFramebuffers(1, &picture->framebuffer);
    gl::DeleteTextures(1, &picture->texture);
    delete picture;
}

GpuPicture* take(PictureSize size) {
    constexpr std::size_t kMostUnused = 4;  // after a change of the window's size they fit no more
    std::lock_guard lock(mutex);
    auto found = std::find_if(unused.begin(), unused.end(), [&](GpuPicture* picture) { return picture->size == size; });
    GpuPicture* picture = found != unused.end() ? *found : nullptr;
    if (picture) unused.erase(found);
    // The oldest go first. Destroying them here keeps the OpenGL calls on the thread that asks for
    // a picture.
    for (; unused.size() > kMostUnused; unused.erase(unused.begin())) destroy(unused.front());
    return picture;
}

}  // namespace

std::shared_ptr<GpuPicture> picture_create(PictureSize size) {
    GpuPicture* found = take(size);
    if (!found) return {make(size), give_back};
    // The graphics card, not this thread, waits until the presentation is done with the old
    // contents.
    if (found->shown) gl::WaitSync(found->shown, 0, GL_TIMEOUT_IGNORED);
    delete_fences(found);
    return {found, give_back};
}
