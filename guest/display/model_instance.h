#pragma once

#include "guest/display/animation_set.h"
#include "guest/display/draw_object.h"

// What a model does when its animation has ended.
enum PlayMode : s32 {
    kStopAtEnd = 0,  // keeps showing the last frame
    kLoop = 1,
    kFinishAtEnd = 2,  // its list deletes it
    kHideAtEnd = 3,
};

// An animated drawable: it shows one animation of the set and steps through it by itself.
//     model = create<ModelInstance>(1);
//     model->play(kFlyAnimation, kLoop, 0, kUnit);
struct ModelInstance : DrawObject {
    static constexpr Address kTable = 0x80246008, kType = 0x803986F8;

    Ptr<AnimationSet> animations;
    be_u32 image_base;  // texture slot of the animation's image 0
    be_s32 animation;
    be_s32 frame;       // -1: not started, nothing is shown
    be_f32 speed;       // animation time a frame; below the stopped speed it runs backwards
    be_f32 frame_time;  // left for this frame
    be_s32 mode;        // a PlayMode
    Ptr<DrawTarget> target;
    Ptr<const be_u16> palette;
    Ptr<PlayStage> tint_source;
    u8 unused;
    u8 flip;           // mirrored left to right
    u8 frame_entered;  // since the last update
    u8 grid;           // its pictures are drawn in cells, see kGrid

    void construct(u32 image_base, DrawTarget* target = nullptr);

    // Backwards it starts at the last frame, or with any start frame but 0 at the last but one.
    void play(s32 animation, s32 mode, s32 start_frame, f32 speed);
    u8 is_running();
    void draw();  // its update: draws, then advances the animation

    void sync_frame(const ModelInstance* other);  // shows the same moment as another model
    s32 get_anim() { return animation; }
    s32 get_frame() { return frame; }
    void set_frame(s32 frame_) { frame = frame_; }
    f32 get_speed() { return speed; }
    void set_speed(f32 speed_) { speed = speed_; }
    void set_mode(s32 mode_) { mode = mode_; }
    void set_flip(u8 flip_) { flip = flip_; }
    void set_texture_base(u32 base) { image_base = base; }
    void set_palette(const be_u16* palette);  // null: the textures' own
    void set_tint_source(PlayStage* stage) { tint_source = stage; }

private:
    void advance();
    void skip_rounds(s32 frames);
    void end();
};
static_assert(sizeof(ModelInstance) == 92 && offsetof(ModelInstance, flip) == 89);
