/*
 * Queues the row of ships anew in each draw() from the owner's present lives, so a change of lives
 * needs no call here.
 */
#include "guest/play_scene/icon_row.h"

#include "guest/app/draw_commands.h"
#include "guest/data/game_params.h"
#include "guest/stage_play/play_stage.h"

constexpr Constant<f32> kScale{0x8039CD54}, kRightEnd{0x8039CD60};

constexpr s32 kKey = 1;
constexpr ImageRect kSilverShip{17, 232, 0, 8, 8, 0, 0, 0}, kGoldenShip{17, 248, 0, 8, 8, 0, 0, 0};

GUEST_FUNCTION(8008A0D0, IconRow::construct)
void IconRow::construct(PlayStage* owner_, s32 player_, const Vec2& position_) {
    TaskNode::construct(kTable);
    owner = owner_;
    player = player_;
    position = position_;
}

GUEST_FUNCTION(8008A3C0, TaskNode::destroy)

GUEST_FUNCTION(8008A110, IconRow::draw)
void IconRow::draw() {
    DrawCommand command;
    build_draw_command(&command, known_ship_kind(game_params->ship_kind) < 3 ? &kSilverShip : &kGoldenShip);
    command.position = position;
    command.scale = {kScale, kScale};
    // 3 lives give 2 ships, and 1 life gives none. Without the maximum, 0 lives would wrap around
    // to a huge count.
    for ([[maybe_unused]] u32 i : times(std::max<u32>(owner->lives, 1) - 1)) {
        current_draw_buffer_small->push_command(command, kKey);
        // The step is twice the picture's width, 16 for these ships of 8.
        command.position.x += f32(2 * to_s32(command.size.x));
        // The row ends early when the next ship would start beyond kRightEnd.
        if (command.position.x > kRightEnd) return;
    }
}
