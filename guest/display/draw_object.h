#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/lists.h"
#include "runtime/core/threads.h"

struct PlayStage;

// Where a drawable puts its commands: one of the words that hold the frame's buffers, such as
// &current_draw_buffer_small. Constructors take null for &draw_buffer_single.
using DrawTarget = Ptr<DrawCommandBuffer>;

inline DrawTarget* draw_target(DrawTarget* target) { return target ? target : &draw_buffer_single; }

// The base of all that appears on the screen: sprites, models, rectangles, texts, map layers. Once a frame its list
// calls update, where it pushes its draw commands.
//
// The accessors are virtual calls: a class may answer them in its own way. The fields are for classes that draw, and
// for the actions that change a drawable over time.
struct DrawObject : TaskNode {
    static constexpr Address kTable = 0x80246500;

    struct vt : TaskNode::vt {
        using get_position = Slot<20, Vec2()>;
        using set_position_int = Slot<24, void(const Vec2i*)>;
        using set_position_vec = Slot<28, void(const Vec2*)>;
        using set_position = Slot<32, void(f32 x, f32 y)>;
        using get_colour = Slot<36, Rgba()>;
        using set_colour = Slot<40, void(Rgba)>;
        using get_key = Slot<44, s32()>;
        using set_key = Slot<48, void(s32)>;
        using get_rotation = Slot<52, f32()>;
        using set_rotation = Slot<56, void(f32)>;
        using get_scale = Slot<60, Vec2()>;
        using set_scale_uniform = Slot<64, void(f32)>;
        using set_scale = Slot<68, void(f32 x, f32 y)>;
        using set_scale_vec = Slot<72, void(const Vec2*)>;
        using show = Slot<76, void()>;
        using hide = Slot<80, void()>;
        using is_hidden = Slot<84, u8()>;
    };

    Vec2 position;
    Rgba colour;
    be_s32 key;       // the largest is drawn first, furthest back
    be_f32 rotation;  // in degrees
    Vec2 scale;
    u8 hidden;

    void construct();  // visible, white, unscaled, at the origin

    Vec2 get_position() { return call<vt::get_position>(); }
    void set_position(Vec2i place) {
        OnGuestStack<Vec2i> at(place);
        call<vt::set_position_int>(at.get());
    }
    void set_position(Vec2 place) {
        OnGuestStack<Vec2> at(place);
        call<vt::set_position_vec>(at.get());
    }
    void set_position(f32 x, f32 y) { call<vt::set_position>(x, y); }
    Rgba get_colour() { return call<vt::get_colour>(); }
    void set_colour(Rgba colour_) { call<vt::set_colour>(colour_); }
    s32 get_key() { return call<vt::get_key>(); }
    void set_key(s32 key_) { call<vt::set_key>(key_); }
    f32 get_rotation() { return call<vt::get_rotation>(); }
    void set_rotation(f32 degrees) { call<vt::set_rotation>(degrees); }
    Vec2 get_scale() { return call<vt::get_scale>(); }
    void set_scale(f32 both) { call<vt::set_scale_uniform>(both); }
    void set_scale(f32 x, f32 y) { call<vt::set_scale>(x, y); }
    void set_scale(Vec2 scale_) {
        OnGuestStack<Vec2> at(scale_);
        call<vt::set_scale_vec>(at.get());
    }
    void show() { call<vt::show>(); }
    void hide() { call<vt::hide>(); }
    bool is_hidden() { return call<vt::is_hidden>() != 0; }
};
static_assert(sizeof(DrawObject) == 48 && offsetof(DrawObject, hidden) == 44);

// The colour that the play stage lays over all that belongs to it; white changes nothing, and so does no stage.
Rgba stage_tint(PlayStage* stage);
