/*
 * Provides an enemy that flies left on a sine wave, shoots, and can be shot. single() constructs
 * it in memory it is handed; from then on update() first deals with a hit from before, then moves,
 * fires and enters its hit records. Being shot or leaving the field ends it.
 */
#include "guest/display/model_instance.h"
#include "guest/object_framework/drop_item.h"
#include "guest/object_framework/fire_timer.h"
#include "guest/object_framework/stage_object.h"
#include "guest/stage_objects/sine_homing_enemy.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/formation_group.h"
#include "guest/stage_runtime/hit_list.h"

#include <cmath>

// Enemies that placement records name. Each goes when its class is built.

namespace {

constexpr f32 kSpeed = 2.5f;

struct PlacedEnemy : StageObject {
    static constexpr Address kTable = 0x803BF300;

    Ptr<FormationGroup> group;  // null: it flies alone
    Ptr<ModelInstance> model;
    be_f32 middle, wave_height;
    FireTimer fire_timer;

    void construct(PlayStage* owner, FormationGroup* group_, const Vec2& position, s32 animation, f32 wave_height_) {
        StageObject::construct(owner, position, {-kSpeed, 0});
        vtable = kTable;
        set_weight(1);
        group = group_;
        middle = position.y;
        wave_height = wave_height_;
        fire_timer.init(180, 96, 0);

        model = create<ModelInstance>(1);
        model->play(animation, kLoop, 0, 1);
        model->set_scale(2);
        model->set_key(16);
        children.append(model);
    }

    void update() {
        update_base();
        if (was_hit()) return shot_down();
        // The height follows from x, not from time: one wave is about 314 long, or some 126 frames
        // at speed 2.5. With middle 200 and wave_height 20, an x near 78.5 gives y 220. The sine
        // takes x from before this step.
        position = {position.x + velocity.x, middle + wave_height * std::sin(position.x / 50)};
        if (has_left_field()) return finish();
        fire_timer.tick(this, 0);
        model->set_position(position);
        // The same rectangle is entered in two roles, as a target and as an attack. SampleStage
        // empties the list each frame, so this has to be repeated in every update.
        HitRecord hit{this, kEnemySide, kTarget, Rect::around(floored(position), 12, 12), 1};
        hit_list->add(hit);
        hit.role = kAttack;
        hit_list->add(hit);
    }

    void shot_down() {
        die_with_sound({.points = 200});
        // An enemy without a group leaves no item; otherwise member_gone() decides.
        if (group && group->member_gone())
            owner->add_object(create<DropItem>(owner, position, owner->next_drop_kind(), 1));
        finish();
    }
};
// single() builds the enemy in the place of a SineHomingEnemy, so new fields must still fit into
// that size.
static_assert(sizeof(PlacedEnemy) <= sizeof(SineHomingEnemy));

void single(PlacedEnemy* self, PlayStage* owner, const Vec2& position, const PlacementRecord*) {
    self->construct(owner, nullptr, position, 8, 20);
}

}  // namespace

GUEST_FUNCTION(F0FF0050, PlacedEnemy::update)
GUEST_FUNCTION(80040F40, single)
