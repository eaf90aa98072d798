#pragma once

#include "guest/stage_runtime/stage_script.h"

struct ModelInstance;

// What goes on over many frames while its script goes on, too.

// Sounds an alarm again and again once the stage has scrolled far enough, until the script lets go of it.
struct ScrollSoundNode : TaskNode {
    static constexpr Address kTable = 0x80242210;

    enum Phase : u32 { kWaiting, kSounding };

    Ptr<PlayStage> owner;
    be_s32 period;
    be_s32 countdown;
    be_s32 threshold;  // scroll position
    be_u32 phase;

    void construct(PlayStage* owner, s32 period, s32 threshold);
    void update();
};
static_assert(sizeof(ScrollSoundNode) == 36);

// Moves the object of one slot by records of its own.
struct SlotThread : TaskNode {
    static constexpr Address kTable = 0x80242244;

    Ptr<DrawObject> target;
    Ptr<const StageRecord> cursor;
    be_s32 wait;  // frames
    Ptr<LockedList> actions;
    u8 running;

    void construct(DrawObject* target, const StageRecord* first);
    void* destroy(s32 flag);
    void update();

private:
    bool execute(const StageRecord& record);  // -> whether the next one follows in the same frame
};
static_assert(sizeof(SlotThread) == 36);

// What scripts and their threads do alike. 0 frames: at once.
void move_object(DrawObject* object, LockedList* actions, const Vec2& to, s32 frames, f32 exponent);
void scale_object(DrawObject* object, LockedList* actions, const Vec2& to, s32 frames, f32 exponent);
void play_animation(ModelInstance* model, s32 animation, s32 ending);  // 1: it loops, 2: it hides the model
