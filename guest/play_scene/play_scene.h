#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

struct FirstScene;

// The root of all that the game shows. It owns what every scene uses, plays the start-up screens, and then runs the
// scenes.
struct PlayScene : FrameworkObject {
    static constexpr Address kTable = 0x80243B80;

    be_u32 unused_112;
    Member state_function;
    GameString name;
    be_u32 unused_140;
    Ptr<FirstScene> first_scene;

    void construct(const GameString* name);
    void* destroy(s32 flag);

    void update() { state_function.call(this); }  // its step
    void collide();
};
static_assert(sizeof(PlayScene) == 148 && offsetof(PlayScene, first_scene) == 144);
