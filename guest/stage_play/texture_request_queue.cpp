/*
 * Keeps texture requests in the order they came; load_next loads the front one and does nothing
 * when none wait.
 */
#include "guest/stage_play/texture_request_queue.h"

#include "guest/app/video_system.h"
#include "guest/platform/gx.h"

GUEST_FUNCTION(80074BE0, TextureRequestQueue::construct)

GUEST_FUNCTION(8007C090, TextureRequestQueue::destroy)
void* TextureRequestQueue::destroy(s32 flag) {
    requests.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(80073AE0, TextureRequestQueue::add)
void TextureRequestQueue::add(u32 slot, const char* path) { requests.push_back({slot, path}); }

GUEST_FUNCTION(80073FF0, TextureRequestQueue::load_next)
void TextureRequestQueue::load_next() {
    if (requests.empty()) return;
    video_system->load_texture_file(requests[0].slot, requests[0].path.c_str(), kGXTlutRGB5A3);
    // Erased only after loading, because the path passed above belongs to this entry.
    requests.erase(0);
}
