#include "guest/player_shots/player_shot_g.h"

#include "guest/stage_runtime/hit_list.h"

constexpr Constant<f32> kZero{0x8039BB9C}, kStrength{0x8039BB98}, kWideStrength{0x8039BBFC};

constexpr s32 kFarthest = 2147483647;

GUEST_FUNCTION(80030100, PlayerShotG::construct)
void PlayerShotG::construct(PlayStage* owner, u8 wide_) {
    SimpleObject::construct(owner, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    wide = wide_;
}

GUEST_FUNCTION(80030190, PlayerShotG::update)
void PlayerShotG::update() {
    if (phase++ != 0) return finish();
    for (HitRole role : {kTarget, kAttack}) {
        HitRecord record{this, kPlayerSide, role, {0, -kFarthest, 640, kFarthest}, kStrength};
        if (wide) {
            record.box = {-640, -kFarthest, 8192, kFarthest};
            record.strength = kWideStrength;
        }
        hit_list->add_unclipped(record);
    }
}

GUEST_FUNCTION(80030630, SimpleObject::destroy)
