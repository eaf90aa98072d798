#pragma once

#include "guest/display/trailing_model.h"
#include "guest/object_framework/stage_object.h"

struct AssemblyOwnedModel;

// What the hull of an assembly and its segments have in common: a core under a lid, behind layers of armour that break
// off one by one. It can only be hurt once the lid has lifted.
struct AssemblyBody : StageObject {
    static constexpr Address kTable = 0x80240EC0;

    u8 open;
    be_f32 core_points;
    be_f32 armour_points;  // of the outermost layer
    be_s32 layers;
    Ptr<ModelInstance> lid;
    Ptr<SimpleObject> shield;  // takes the hits while the lid is closed
    Member state_function;
    Ptr<AssemblyOwnedModel> model;

    void construct(PlayStage* owner, const Vec2& position, s32 layers);
    void add_models(s32 animation, s32 key, s32 lid_key);

    void lift_lid();
    void check_lid();

    enum Damage { kNoDamage, kLayerLost, kCoreLost };
    Damage take_shots();
    void lose_layer(const Vec2& place);

    void add_boxes(const Rect& box);
};
static_assert(sizeof(AssemblyBody) == 228 && offsetof(AssemblyBody, state_function) == 212);

// Its picture shows the armour that is left, and the state of the core.
struct AssemblyOwnedModel : TrailingModel {
    static constexpr Address kTable = 0x80240CB8;

    Ptr<AssemblyBody> owner;

    void construct(AssemblyBody* owner);
    void filter_part(DrawCommand* command, s32 tag);
};
static_assert(sizeof(AssemblyOwnedModel) == 228);

// A part that acts as ground, from the place of its object. A table of them ends with a width of 0.
struct AssemblyRectEntry {
    be_s32 condition;
    Vec2i place, size;
    be_u32 flags;

    void add(const Vec2& object, u32 more_flags = 0) const;
};
static_assert(sizeof(AssemblyRectEntry) == 24);

// Pictures: the turret's at its angles, then the four blocks.
constexpr Global<ImageRect[9]> assembly_images{0x802D7918};
constexpr u32 kFirstBlockImage = 5;
