#pragma once

#include "guest/object_framework/simple_object.h"

struct PlacementRecord;
struct TextObject;

// A place in the stage that gives points when the player flies past it, near enough.
struct BonusScoreObject : SimpleObject {
    static constexpr Address kTable = 0x80241358;

    enum Phase : s32 { kWaiting, kShowingPoints };

    Ptr<TextObject> text;  // the points, once they are given
    Vec2 last_player;      // where the player was in the frame before
    be_f32 reach;          // up and down
    be_s32 points;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void update();

private:
    bool is_passed(const Vec2& player);
    void give_points();
};
static_assert(sizeof(BonusScoreObject) == 192);
