#pragma once

#include "guest/kernel/lists.h"
#include "guest/kernel/strings.h"
#include "guest/kernel/vector.h"

// Loads the textures that objects ask for during play, one file a frame.
struct TextureRequestQueue : TaskNode {
    static constexpr Address kTable = 0x802430DC;

    struct Request {
        be_u32 slot;
        GameString path;
    };

    GuestVector<Request> requests;

    void construct() { TaskNode::construct(kTable); }
    void* destroy(s32 flag);

    void add(u32 slot, const char* path);
    void load_next();
};
static_assert(sizeof(TextureRequestQueue) == 28 && sizeof(TextureRequestQueue::Request) == 16);
