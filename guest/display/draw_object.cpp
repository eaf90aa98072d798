/*
 * Gives a new drawable its starting values and supplies the plain answers to the virtual calls of
 * DrawObject. Such a call goes through the table to one of the PlainDrawObject functions, which
 * reads or writes the field and does nothing else; classes with other tables can answer
 * differently.
 */
#include "guest/display/draw_object.h"

#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kZero{0x8039CED8}, kUnit{0x8039CEDC};

GUEST_FUNCTION(800AB0D0, DrawObject::construct)
void DrawObject::construct() {
    TaskNode::construct(kTable);
    position = {kZero, kZero};
    // All four channels are full: opaque white, the colour that changes nothing when laid over
    // another.
    colour = 0xFFFFFFFF;
    key = 0;
    rotation = kZero;
    scale = {kUnit, kUnit};
    hidden = 0;
}

// What the table of a drawable without answers of its own holds.
struct PlainDrawObject : DrawObject {
    // These hide the functions of the same name in DrawObject and touch the fields directly. Going
    // through those would call the table, which leads back here without end.
    Vec2 get_position() { return position; }
    void set_position_int(const Vec2i* place) { position = Vec2(*place); }
    void set_position_vec(const Vec2* place) { position = *place; }
    void set_position(f32 x, f32 y) { position = {x, y}; }
    Rgba get_colour() { return colour; }
    void set_colour(Rgba colour_) { colour = colour_; }
    s32 get_key() { return key; }
    void set_key(s32 key_) { key = key_; }
    f32 get_rotation() { return rotation; }
    void set_rotation(f32 degrees) { rotation = degrees; }
    Vec2 get_scale() { return scale; }
    void set_scale_uniform(f32 both) { scale = {both, both}; }
    void set_scale(f32 x, f32 y) { scale = {x, y}; }
    void set_scale_vec(const Vec2* scale_) { scale = *scale_; }
    // A flag and not a count: one show undoes several calls of hide.
    void show() { hidden = 0; }
    void hide() { hidden = 1; }
    u8 is_hidden() { return hidden; }
};

GUEST_FUNCTION(800AB130, PlainDrawObject::get_position)
GUEST_FUNCTION(800AB150, PlainDrawObject::set_position_int)
GUEST_FUNCTION(800AB1D0, PlainDrawObject::set_position_vec)
GUEST_FUNCTION(800AB140, PlainDrawObject::set_position)
GUEST_FUNCTION(800AB1F0, PlainDrawObject::get_colour)
GUEST_FUNCTION(800AB200, PlainDrawObject::set_colour)
GUEST_FUNCTION(800AB210, PlainDrawObject::get_key)
GUEST_FUNCTION(800AB220, PlainDrawObject::set_key)
GUEST_FUNCTION(800AB230, PlainDrawObject::get_rotation)
GUEST_FUNCTION(800AB240, PlainDrawObject::set_rotation)
GUEST_FUNCTION(800AB250, PlainDrawObject::get_scale)
GUEST_FUNCTION(800AB260, PlainDrawObject::set_scale_uniform)
GUEST_FUNCTION(800AB270, PlainDrawObject::set_scale)
GUEST_FUNCTION(800AB280, PlainDrawObject::set_scale_vec)
GUEST_FUNCTION(800AB2A0, PlainDrawObject::show)
GUEST_FUNCTION(800AB2B0, PlainDrawObject::hide)
GUEST_FUNCTION(800AB2C0, PlainDrawObject::is_hidden)

Rgba stage_tint(PlayStage* stage) { return stage ? stage->tint() : Rgba(0xFFFFFFFF); }
