/*
 * Plays an animation and draws its current frame. play() picks the frame and loads its time;
 * draw(), called once per update, shows the frame and then lets advance() use up that time and
 * step on. The speed carries the running state: its sign gives the direction, and the stopped
 * value means that nothing advances. When an animation that doesn't loop runs out, end() acts on
 * the mode.
 */
#include "guest/display/model_instance.h"

#include "guest/data/game_params.h"

#include <cmath>

constexpr Constant<f32> kStopped{0x8039CE88};

GUEST_FUNCTION(800A53B0, ModelInstance::construct)
void ModelInstance::construct(u32 image_base_, DrawTarget* target_) {
    DrawObject::construct();
    vtable = kTable;
    animations = animation_set;
    image_base = image_base_;
    animation = 0;
    // Makes draw() return at once until play() or set_frame() gives a real frame.
    frame = -1;
    speed = kStopped;
    mode = kStopAtEnd;
    target = draw_target(target_);
    palette = nullptr;
    tint_source = nullptr;
    flip = 0;
    grid = 0;
}

GUEST_FUNCTION(800A5460, ModelInstance::play)
void ModelInstance::play(s32 animation_, s32 mode_, s32 start_frame, f32 speed_) {
    animation = animation_;
    // With 10 frames, backwards play starts at frame 9 for start frame 0, and at frame 8 for start
    // frame 3. Forwards, the start frame is used as it is.
    frame = speed_ < kStopped ? s32(animations->frame_count(animation)) - (start_frame == 0 ? 1 : 2) : start_frame;
    speed = speed_;
    mode = mode_;
    // Needs the new animation and frame, so it must follow both assignments.
    frame_time = f32(animations->frame_duration(animation, frame));
    frame_entered = 1;
}

GUEST_FUNCTION(800A5AD0, ModelInstance::is_running)
u8 ModelInstance::is_running() { return speed != kStopped; }

GUEST_FUNCTION(800A5570, ModelInstance::draw)
void ModelInstance::draw() {
    if (frame < 0) return;
    // Cleared before advance(), so after the update it tells whether this very update entered a
    // new frame.
    frame_entered = 0;
    if (!is_hidden()) {
        Vec2 shown_scale = get_scale();
        // Only the local copy is mirrored; the drawable's own scale keeps its sign.
        if (flip) shown_scale.x = -shown_scale.x;
        animations->draw_frame(target, animation, frame, image_base, get_position(), get_key(), shown_scale,
                               get_rotation(), tinted(get_colour(), stage_tint(tint_source)), palette, grid);
    }
    // Outside the hidden test: a hidden model goes on with its animation, and
    // TrailingModel::update() relies on that.
    if (is_running()) advance();
}

void ModelInstance::advance() {
    s32 frames = s32(animations->frame_count(animation));
    // An empty animation would otherwise divide by zero in the remainder below.
    if (frames <= 0) return;
    frame_time -= std::abs(speed);
    // One update may pass several frames. In a loop with frames of 2, time 1 left and speed 5, the
    // time goes to -4, then -2, 0 and 2: three steps.
    for (s32 steps = 0; frame_time <= kStopped; ++steps) {
        if (steps == frames) skip_rounds(frames);
        if (steps == 2 * frames) return;  // its frames take no time: it would go round for ever
        bool backwards = speed < kStopped;
        // Tested before stepping, so the last frame has had its full time and remains the current
        // one.
        if (mode != kLoop && (backwards ? frame <= 0 : frame >= frames - 1)) return end();
        // Adding frames - 1 steps back without a negative remainder: with 4 frames, frame 0
        // becomes (0 + 3) % 4 = 3.
        frame = (frame + (backwards ? frames - 1 : 1)) % frames;
        frame_entered = 1;
        frame_time += f32(animations->frame_duration(animation, frame));
        irq_check();
    }
}

// Takes all whole rounds at once, for absurd speeds. Up to zero nothing is rounded, so it ends as if step by step.
void ModelInstance::skip_rounds(s32 frames) {
    f64 round = 0;
    for (s32 i = 0; i < frames; ++i) round += animations->frame_duration(animation, i);
    // fmod keeps the sign: -25 with a round of 10 leaves -5, so at most one more round of steps
    // follows.
    if (round > 0) frame_time = f32(std::fmod(f64(frame_time), round));
}

void ModelInstance::end() {
    // Leaves before the speed is cleared, so is_running() still reports 1 for a model that
    // finishes this way.
    if (mode == kFinishAtEnd) return finish();
    if (mode == kHideAtEnd) hide();
    speed = kStopped;
}

GUEST_FUNCTION(800A5550, ModelInstance::sync_frame)
void ModelInstance::sync_frame(const ModelInstance* other) {
    frame = other->frame;
    speed = other->speed;
    frame_time = other->frame_time;
}

GUEST_FUNCTION(800A5B60, ModelInstance::set_palette)
void ModelInstance::set_palette(const be_u16* palette_) {
    // With fixed palettes the call is ignored, even for null, and the former palette stays.
    if (!game_params->fixed_palettes) palette = palette_;
}

GUEST_FUNCTION(800A5A60, ModelInstance::get_anim)
GUEST_FUNCTION(800A5A90, ModelInstance::get_frame)
GUEST_FUNCTION(800A5A80, ModelInstance::set_frame)
GUEST_FUNCTION(800A5AA0, ModelInstance::get_speed)
GUEST_FUNCTION(800A5AB0, ModelInstance::set_speed)
GUEST_FUNCTION(800A5AC0, ModelInstance::set_mode)
GUEST_FUNCTION(800A5540, ModelInstance::set_flip)
GUEST_FUNCTION(800A5A70, ModelInstance::set_texture_base)
GUEST_FUNCTION(800A5450, ModelInstance::set_tint_source)
