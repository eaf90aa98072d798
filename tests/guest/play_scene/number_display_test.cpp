/*
 * Reads numbers and icons back from the draw commands that their objects leave in the small
 * buffer. Both tests reset the buffer, tick the object and then look at the count, the positions
 * and the texture places of the commands. No picture is drawn, so a wrong cell or digit shows up
 * as plain text or a number.
 */
#include "guest/play_scene/number_display.h"

#include "guest/data/game_params.h"
#include "guest/kernel/heap.h"
#include "guest/play_scene/icon_row.h"
#include "guest/stage_play/play_stage.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// A record begins with one word ahead of the command itself, which the + 1 steps over.
DrawCommand& command(u32 i) { return *reinterpret_cast<DrawCommand*>(current_draw_buffer_small->index[i].record + 1); }

// The digits in their cells, by the places of the digits in the texture; a space is an empty cell.
std::string shown(NumberDisplay* display) {
    current_draw_buffer_small->reset();
    display->tick();
    std::string text;
    for (u32 i = 0; i < current_draw_buffer_small->count; ++i) {
        u32 cell = u32((command(i).position.x - display->get_position().x) / 16);
        // Fills skipped cells with spaces, which relies on the digits being drawn from left to
        // right.
        text.resize(cell, ' ');
        text += char('0' + s32(command(i).source.x - 8) / 8);
    }
    return text;
}

}  // namespace

TEST(NumberDisplay, DigitsStandAtTheRightOfTheirField) {
    current_draw_buffer_small = create<DrawCommandBuffer>(0x4000);
    OnGuestStack<ImageRect> zero(ImageRect{17, 8, 0, 8, 8, 0, 0, 0});
    struct Case {
        s32 value;
        u8 leading_zeros;
        const char* shown;
    };
    // Negative values lose their sign but start one cell further right. 100000000 has nine digits
    // for eight cells, so its first cell holds 10, which '0' + 10 turns into a colon.
    const Case cases[] = {
        {1234, 1, "00001234"}, {1234, 0, "    1234"}, {0, 0, "       0"},         {10203040, 0, "10203040"},
        {-5, 0, "        5"},  {-5, 1, " 00000005"},  {100000000, 0, ":0000000"},
    };
    for (const Case& c : cases) {
        auto* display = create<NumberDisplay>(zero.get(), 8, c.leading_zeros);
        display->set_position(40, 20);
        display->set_value(c.value);
        EXPECT_EQ(shown(display), c.shown) << c.value;
        display->hide();
        EXPECT_EQ(shown(display), "");
        delete_node(display);
    }
}

TEST(IconRow, ShowsTheLivesAfterThisOne) {
    current_draw_buffer_small = create<DrawCommandBuffer>(0x4000);
    auto* stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
    auto* row = create<IconRow>(stage, 0, Vec2{40, 30});
    // Icons stand 16 apart from 40 on, so the eleventh is at 40 + 10 * 16 = 200 and is the last.
    const u32 counts[][2] = {{0, 0}, {1, 0}, {4, 3}, {255, 11}};  // no icon starts right of 200
    for (auto& [lives, icons] : counts) {
        stage->lives = lives;
        current_draw_buffer_small->reset();
        row->tick();
        EXPECT_EQ(current_draw_buffer_small->count, icons) << lives;
    }
    EXPECT_EQ(command(2).position.x, 40 + 2 * 16);

    for (s32 ship : {-1, 0, 4, 1000}) {  // whatever a file says
        game_params->ship_kind = ship;
        current_draw_buffer_small->reset();
        row->tick();
        EXPECT_EQ(command(0).source.x, ship == 4 ? 248 : 232);
    }
}
