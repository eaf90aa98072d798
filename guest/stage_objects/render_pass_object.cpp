/*
 * Runs a gate of two caps with a strip between them, either scrolling with the stage or led by a
 * list of script records. A non-null command marks the scripted kind: it decides on scrolling in
 * update() and on the state that follows state_start(). Script commands start tweens on position,
 * cap_distance and extension; update() ticks these before the state function and then builds caps,
 * strip and hit boxes from the resulting values.
 */
#include "guest/stage_objects/render_pass_object.h"

#include "guest/app/video_system.h"
#include "guest/display/interpolation.h"
#include "guest/display/model_instance_b.h"
#include "guest/object_framework/palette_cycle.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_objects/strip_texture_pass.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/hit_list.h"
#include "guest/stage_runtime/stage_script.h"

#include <algorithm>
#include <bit>

namespace {

constexpr Constant<f32> kZero{0x8039BCE0}, kUnit{0x8039BCE4}, kScale{0x8039BCF0}, kMirroredScale{0x8039BCF4};
constexpr Constant<f32> kWeight{0x8039BCF0}, kLeftEnd{0x8039BCF8};
constexpr Constant<Member> kPlaced{0x8023F070}, kScripted{0x8023F07C}, kCommands{0x8023F088}, kDrift{0x8023F094};

constexpr ImageRect kCapImage{3, 0, 0, 24, 24, 12, 12, 0};
constexpr ImageRect kStripImage{kLayerSlotA, 120, 0, 80, 512, 40, 0, 1 << kBlendShift};
constexpr s32 kCapKey = 16, kStripKey = 15;
constexpr s32 kCapRadius = 16, kStripMargin = 20;

// What scripts tell it to do
constexpr u32 kFirstCommand = 56, kCommandCount = 9;
constexpr s32 kExtend = 62;                     // shares a case with its opposite
constexpr Table<be_u32> kHandlers{0x8023F0B4};  // by number: which of the cases below it is
constexpr Table<be_u32> kSounds{0x80230708};
constexpr u32 kSoundCount = 5;

// In the place of what is still going on.
void start(LockedList* changes, TaskNode* change) {
    changes->clear();
    changes->append(change);
}

// Scripts and computed durations can come to 0 or less; such a change then takes one frame.
s32 at_least_one(s32 frames) { return std::max(frames, 1); }

}  // namespace

void RenderPassObject::begin(PlayStage* owner_, const Vec2& place, s32 distance, s32 first_palette) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    command = nullptr;
    cap_distance = distance;
    wait_frames = 0;
    extension = kZero;
    palette = create<PaletteCycle>(first_palette, kUnit);
    children.append(palette);
    // Counted down again in destroy(), so the two have to stay paired.
    ++owner->large_objects;
    // These lists are not added to the children, which is why update() ticks them and destroy()
    // deletes them.
    moves = make_parallel_list(0);
    distance_changes = make_parallel_list(0);
    extension_changes = make_parallel_list(0);
}

GUEST_FUNCTION(80032D90, constructor<RenderPassObject, PlayStage*, const Vec2&, const PlacementRecord*>)
void RenderPassObject::construct(PlayStage* owner_, const Vec2& place, const PlacementRecord* record) {
    begin(owner_, place, record->param_a, 0);
    state_function = kPlaced;
}

GUEST_FUNCTION(80032FA0, constructor<RenderPassObject, PlayStage*, const Vec2&, s32, const StageRecord*>)
void RenderPassObject::construct(PlayStage* owner_, const Vec2& place, s32 distance, const StageRecord* commands) {
    begin(owner_, place, distance, 288);
    command = commands;
    state_function = kScripted;
}

GUEST_FUNCTION(800331B0, RenderPassObject::destroy)
void* RenderPassObject::destroy(s32 flag) {
    --owner->large_objects;
    for (LockedList* list : {moves, distance_changes, extension_changes}) delete_node(list);
    return StageObject::destroy(flag);
}

GUEST_FUNCTION(80033290, RenderPassObject::update)
void RenderPassObject::update() {
    update_base();
    if (!command) owner->apply_scroll(position);
    for (LockedList* list : {moves, distance_changes, extension_changes}) list->tick();
    state_function.call(this);
    // The state function may have called finish(); a gate that is done registers no more hit boxes
    // and draws no strip.
    if (state != kRunning) return;
    // Integer halves: a distance of 101 puts the caps at -50 and 50. In the first update
    // state_start() has just created them.
    place_cap(top_cap, -(cap_distance / 2));
    place_cap(bottom_cap, cap_distance / 2);
    if (extension > kZero) place_strip();
}

GUEST_FUNCTION(80033C20, RenderPassObject::state_start)
void RenderPassObject::state_start() {
    top_cap = add_cap({kScale, kScale});
    bottom_cap = add_cap({kScale, kMirroredScale});
    set_weight(kWeight);
    children.append(create<StripTexturePass>(this));
    // Takes effect in the next update, so the first record is not run in the one that sets up the
    // caps.
    state_function = command ? kCommands : kDrift;
}

ModelInstanceB* RenderPassObject::add_cap(const Vec2& scale) {
    auto* cap = create<ModelInstanceB>(kCapImage);
    cap->set_key(kCapKey);
    cap->set_scale(scale);
    children.append(cap);
    return cap;
}

GUEST_FUNCTION(80034170, RenderPassObject::state_drift)
void RenderPassObject::state_drift() {
    // begin() sets the velocity to zero, so the scrolling in update() is what normally carries the
    // gate to the left end.
    position += velocity;
    if (position.x < kLeftEnd) finish();
}

void RenderPassObject::place_cap(ModelInstanceB* cap, s32 distance) {
    Vec2 place = position + Vec2{kZero, f32(distance)};
    cap->set_position(place);
    cap->set_palette(palette->current_palette());
    add_hit_box(kTarget, Rect::around(floored(place), 16, 16), kUnit);
    add_hit_box(kAttack, Rect::around(floored(place), 16, 14), kUnit);
}

// Its picture reaches from cap to cap, and the growing ends uncover it.
void RenderPassObject::place_strip() {
    const Vec2i place = floored(position);
    // With caps 200 apart and extension 0.25, reach is 84 and open 0.75. The ends are at -63 and
    // 63, so the boxes cover -84 to -63 and 63 to 84. At extension 1 both ends are 0 and the boxes
    // meet.
    const s32 reach = cap_distance / 2 - kCapRadius;
    const f32 open = kUnit - extension;
    const s32 upper_end = to_s32(open * f32(-reach)), lower_end = to_s32(open * f32(reach));
    add_hit_box(kAttack, Rect{-8, -reach, 8, upper_end} + place, kUnit);
    add_hit_box(kAttack, Rect{-8, lower_end, 8, reach} + place, kUnit);

    DrawCommand strip;
    build_draw_command(&strip, &kStripImage);
    // For a distance of 200 the picture starts 80 above the centre and is 160 high, so it stops 20
    // short of each cap's centre.
    strip.position = position + Vec2{kZero, f32((2 * kStripMargin - cap_distance) / 2)};
    strip.size.y = f32(cap_distance - 2 * kStripMargin);
    push_strip(&strip, upper_end + place.y, lower_end + place.y);
}

GUEST_FUNCTION(80033970, RenderPassObject::push_strip)
void RenderPassObject::push_strip(DrawCommand* strip, s32 upper_end, s32 lower_end) {
    // Moves the pivot into the position, which becomes the top left corner, so that the pieces can
    // be cut and placed by their edges.
    strip->position -= strip->pivot;
    strip->pivot = {kZero, kZero};
    if (!(extension < kUnit)) {
        draw_buffer_single->push_command(*strip, kStripKey);
        return;
    }
    Vec2i place = floored(strip->position), size = floored(strip->size);
    // With the gate at height 240 and the numbers from place_strip(), the picture starts at 160
    // and upper_end is 177, which leaves a piece 17 high.
    size.y = std::min<s32>(size.y, upper_end - place.y);
    strip->size = Vec2(size);
    draw_buffer_single->push_command(*strip, kStripKey);
    // The lower piece keeps the cut height and the same source: from 303 it reaches 320, where the
    // whole picture would end.
    place.y = std::max<s32>(place.y, lower_end);
    strip->position = Vec2(place);
    draw_buffer_single->push_command(*strip, kStripKey);
}

GUEST_FUNCTION(800341B0, RenderPassObject::state_commands)
void RenderPassObject::state_commands() {
    // A wait of 3 set in frame 10 uses up frames 11 to 13, and the next record runs in frame 14.
    if (wait_frames != 0) {
        --wait_frames;
        return;
    }
    for (;; irq_check()) {
        Flow flow = execute(*command);
        // The pointer stays on this record, so it is executed again next frame. After finish()
        // this also keeps it from running past the end of the list.
        if (flow == kStay) return;
        command = command + 1;
        if (flow == kNextFrame) return;
    }
}

RenderPassObject::Flow RenderPassObject::execute(const StageRecord& r) {
    const Vec2 place{f32(r.param1), f32(r.param2)};
    // Numbers below 56 wrap around to huge ones, so the one comparison in the switch rejects both
    // sides of the range.
    const u32 number = u32(r.command) - kFirstCommand;
    switch (number < kCommandCount ? u32(kHandlers[number]) : 0) {
    case 0x80034280:
        start(moves, make_tween(&position, place, at_least_one(r.param3), StageScript::rate(r.param4)));
        return kNextFrame;
    case 0x800343A8: {
        // param3 holds the bits of a float, not a whole number. At speed 4, a way of 120 takes 30
        // frames.
        f32 speed = std::bit_cast<f32>(s32(r.param3));
        s32 frames = s32(to_u32(length(position - place) / speed));
        start(moves, make_tween(&position, place, at_least_one(frames), StageScript::rate(r.param4)));
        return kNextFrame;
    }
    // Holds the script until the move is over. Changes of distance and extension are not waited
    // for.
    case 0x80034528: return moves->empty() ? kNextFrame : kStay;
    case 0x8003456C: wait_frames = std::max<s32>(r.param1, 0); return kNextFrame;
    case 0x80034578:
        start(distance_changes,
              make_tween(&cap_distance, r.param1, at_least_one(r.param2), StageScript::rate(r.param3)));
        return kNextFrame;
    case 0x80034630:
        start(extension_changes, make_tween(&extension, r.command == kExtend ? kUnit : kZero, at_least_one(r.param1),
                                            StageScript::rate(r.param2)));
        return kNextFrame;
    case 0x800346F8:
        // A number outside the table is passed over without a sound, and the script goes on in the
        // same frame either way.
        if (u32(r.param1) < kSoundCount) sound_interface->play_sound(kSounds[r.param1]);
        return kSameFrame;
    case 0x80034720: finish(); return kStay;
    }
    // Reached by commands without a case: those from 0 up are skipped at the cost of a frame, a
    // negative one ends the list.
    if (r.command >= 0) return kNextFrame;
    finish();  // behind the last record
    return kStay;
}

GUEST_FUNCTION(80034920, SimpleObject::always_one)
