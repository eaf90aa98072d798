#pragma once

#include "guest/object_framework/simple_object.h"
#include "guest/stage_maps/resource_file.h"

struct PaletteCycle;

// A backdrop: two bands that curve away above and below, and a row of tiles between them. It fades in, and out again
// where the stage's map says, or with the stage.
struct CurvedStripObject : SimpleObject {
    static constexpr Address kTable = 0x8023E1F0;

    enum Phase : s32 { kFadingIn = 0, kWaiting = 1, kFadingOut = 2, kTweeningOut = 10 };

    Ptr<LockedList> fade;
    PlacementRecord unused_176;  // a copy
    be_f32 scroll;
    be_s32 alpha;
    be_u32 stage;       // to which it belongs
    be_s32 end_column;  // of the map, two pixels wide; 0: none
    be_s32 fade_frames;
    Ptr<PaletteCycle> band_colours, tile_colours;

    void construct(PlayStage* owner, const Vec2& position, const PlacementRecord* record);
    void construct(PlayStage* owner, s32 alpha, s32 end_column, s32 fade_frames);  // fades in from this alpha
    void update();

private:
    void next_phase();
    void fade_in();
    bool approach_alpha(s32 target);
    void wait_for_end();
    void draw();
    void draw_bands();
    void draw_tiles();
};
static_assert(sizeof(CurvedStripObject) == 232 && offsetof(CurvedStripObject, scroll) == 204);
