#pragma once

#include "guest/object_framework/stage_object.h"

struct ModelInstanceB;
struct PaletteCycle;
struct PlacementRecord;
struct StageRecord;

// A gate: two caps, one above the other, and a strip of light that grows from both until it closes the way. Nothing
// destroys it. It scrolls by with the stage, or does what a script says.
struct RenderPassObject : StageObject {
    static constexpr Address kTable = 0x8023F218;

    Member state_function;
    Ptr<const StageRecord> command;  // the next one; null: it scrolls by
    Ptr<ModelInstanceB> top_cap, bottom_cap;
    Ptr<PaletteCycle> palette;
    be_s32 cap_distance;
    be_s32 wait_frames;
    be_f32 extension;  // of the strip: 0 none, 1 from cap to cap
    Ptr<LockedList> moves, distance_changes, extension_changes;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void construct(PlayStage* owner, const Vec2& position, s32 cap_distance, const StageRecord* commands);
    void* destroy(s32 flag);

    void update();
    void state_start();
    void state_drift();
    void push_strip(DrawCommand* strip, s32 upper_end, s32 lower_end);  // as far as it has grown
    void state_commands();

private:
    void begin(PlayStage* owner, const Vec2& position, s32 cap_distance, s32 first_palette);
    ModelInstanceB* add_cap(const Vec2& scale);
    void place_cap(ModelInstanceB* cap, s32 distance);
    void place_strip();

    // How it goes on after a command.
    enum Flow { kSameFrame, kNextFrame, kStay };
    Flow execute(const StageRecord& record);
};
static_assert(sizeof(RenderPassObject) == 240 && offsetof(RenderPassObject, command) == 200 &&
              offsetof(RenderPassObject, extension_changes) == 236);
