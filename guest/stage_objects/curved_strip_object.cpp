/*
 * Draws a scrolling backdrop out of many thin rows and a line of repeated tiles, and controls how
 * it fades. Each update moves the phase on and then draws with the resulting alpha, which all the
 * commands share. The object fades in, waits, and then takes one of two ways out: a timed tween
 * when the map reaches a given column, or fixed steps when the stage changes. Both ways finish it.
 */
#include "guest/stage_objects/curved_strip_object.h"

#include "guest/display/interpolation.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

constexpr Constant<f32> kZero{0x8039B830}, kMiddleY{0x8039B834}, kMiddleX{0x8039B838};
constexpr Constant<f32> kColourStep{0x8039B83C}, kFadeExponent{0x8039B83C};

// The bands, drawn row by row from their outer edges
constexpr Global<ImageRect> kLowerBand{0x802D6450}, kUpperBand{0x802D6470};
constexpr Constant<f32> kOuterEdge{0x8039B840}, kRowWidth{0x8039B844}, kRowHeight{0x8039B83C}, kRowStep{0x8039B848};
constexpr Constant<f32> kNarrowest{0x8039B848}, kCurve{0x8039B858};
constexpr Constant<f64> kCurveExponent{0x8039B850};

constexpr Global<ImageRect> kTile{0x802D6490};
constexpr Constant<f32> kTileScale{0x8039B848}, kTileScroll{0x8039B848}, kTileStep{0x8039B868}, kRightEnd{0x8039B86C};
constexpr Constant<f64> kTilePeriod{0x8039B860};
constexpr Constant<f32> kScrollDivisor{0x8039B870};

constexpr s32 kBandColours = 392, kTileColours = 424;
constexpr s32 kOpaque = 255, kFadeStep = 6;
constexpr s32 kScreens = 1280;  // two: the map's place is given for the right end of the second
constexpr s32 kDrawKey = 35;

// construct is overloaded, and the arguments given to this template choose which version is
// registered.
template<class... A> void construct_strip(CurvedStripObject* strip, A... arguments) { strip->construct(arguments...); }

}  // namespace

GUEST_FUNCTION(8001A150, construct_strip<PlayStage*, const Vec2&, const PlacementRecord*>)
void CurvedStripObject::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    construct(owner_, 0, record->param_b, record->param_c);
    // After the other construct, which puts it in the middle. Only x comes from the placement; the
    // height stays kMiddleY.
    position.x = place.x;
    unused_176 = *record;
}

GUEST_FUNCTION(8001A240, construct_strip<PlayStage*, s32, s32, s32>)
void CurvedStripObject::construct(PlayStage* owner_, s32 alpha_, s32 end_column_, s32 fade_frames_) {
    SimpleObject::construct(owner_, {kMiddleX, kMiddleY}, {kZero, kZero});
    vtable = kTable;
    scroll = kZero;
    alpha = alpha_;
    end_column = end_column_;
    fade_frames = fade_frames_;
    stage = owner->stage;
}

GUEST_FUNCTION(8001A310, CurvedStripObject::update)
void CurvedStripObject::update() {
    // Must come before the drawing: fade_in makes the palettes that draw reads. It may also finish
    // the object, hence the test of state afterwards.
    next_phase();
    if (state == kRunning && alpha != 0) draw();
}

void CurvedStripObject::next_phase() {
    switch (phase) {
    case kFadingIn: return fade_in();
    case kWaiting: return wait_for_end();
    case kFadingOut:
        if (approach_alpha(0)) finish();
        return;
    case kTweeningOut:
        if (fade->empty()) finish();
    }
}

// Its colours only begin to change when it is there.
void CurvedStripObject::fade_in() {
    if (approach_alpha(kOpaque)) phase = kWaiting;
    band_colours = create<PaletteCycle>(kBandColours, kColourStep);
    tile_colours = create<PaletteCycle>(kTileColours, kColourStep);
    children.append_all({band_colours, tile_colours});
}

// Returns true once the target is reached. A rest of 6 or less is taken in one go, so alpha
// doesn't overshoot and fits the u8 of the draw commands. From 0 to 255 it takes 42 steps to 252,
// and the 43rd call sets 255.
bool CurvedStripObject::approach_alpha(s32 target) {
    if (std::abs(target - alpha) > kFadeStep) {
        alpha += alpha < target ? kFadeStep : -kFadeStep;
        return false;
    }
    alpha = target;
    return true;
}

void CurvedStripObject::wait_for_end() {
    // Turns the column into a scroll position at two pixels each: column 1000 gives 2000 - 1280 =
    // 720. Columns below 640 give a negative end, since the unsigned difference is converted back
    // to s32.
    f32 end = f32(s32(2 * u32(end_column) - kScreens));
    // With end_column 0 the map has no say, and only a change of stage ends the backdrop.
    if (end_column != 0 && owner->stage_map()->scroll.x >= end) {
        fade = make_parallel_list(0);
        children.append(fade);
        // The tween writes alpha itself, so the phase only waits for the list to run empty. A
        // length of zero or less is raised to one frame.
        fade->append(make_tween(&alpha, 0, std::max<s32>(fade_frames, 1), kFadeExponent));
        phase = kTweeningOut;
    } else if (stage != owner->stage) {
        phase = kFadingOut;
    }
}

void CurvedStripObject::draw() {
    draw_bands();
    draw_tiles();
    // Moves on only here, so the pattern stands still while alpha is 0.
    scroll += f32(owner->scroll_step.x) / kScrollDivisor;
}

void CurvedStripObject::draw_bands() {
    DrawCommand row;
    build_draw_command(&row, &kLowerBand);
    row.colour.alpha = u8(alpha);
    row.palette = band_colours->current_palette();
    const u32 rows = to_u32(row.size.y);
    // The width of a row: kNarrowest at i = 0, and kCurve more at i = rows. Both loops pass rows -
    // i, so they begin with the outer row at full curve and end at the narrowest.
    auto curved = [&](u32 i) { return f32(std::pow(f64(f32(i) / f32(rows)), kCurveExponent)) * kCurve + kNarrowest; };

    // Both source and position lie one row beyond the first one drawn, because this loop steps
    // back before it pushes the command. The loop for the upper band steps afterwards.
    row.source = {scroll, row.source.y + row.size.y};
    row.position = {kMiddleX, kOuterEdge + position.y};
    row.size = {kRowWidth, kRowHeight};
    row.scale = {kRowStep, kRowStep};
    for (u32 i : times(rows + 1)) {
        row.position.y -= kRowStep;
        row.source.y -= kRowHeight;
        row.scale.x = curved(rows - i);
        current_draw_buffer_large->push_command(row, kDrawKey);
    }

    // The rest of the command, with palette, alpha, size and vertical scale, is kept from the
    // lower band, so the two images can differ only in their source.
    row.source = {scroll, f32(kUpperBand->y)};
    row.position = {kMiddleX, position.y - kOuterEdge};
    for (u32 i : times(rows + 1)) {
        row.scale.x = curved(rows - i);
        current_draw_buffer_large->push_command(row, kDrawKey);
        row.position.y += kRowStep;
        row.source.y += kRowHeight;
    }
}

void CurvedStripObject::draw_tiles() {
    DrawCommand tile;
    build_draw_command(&tile, &kTile);
    tile.colour.alpha = u8(alpha);
    tile.palette = tile_colours->current_palette();
    tile.scale = {kTileScale, kTileScale};
    // Only the rest within one period matters, as the row repeats. If the period were 64, a scroll
    // of 150 would start the tiles at -22, just left of the edge, so no gap opens there.
    f32 x = -f32(std::fmod(f64(scroll * kTileScroll), kTilePeriod));
    for (; x < kRightEnd; x += kTileStep, irq_check()) {
        tile.position = {x, kMiddleY};
        current_draw_buffer_large->push_command(tile, kDrawKey);
    }
}
