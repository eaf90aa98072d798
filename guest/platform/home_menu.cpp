#include "guest/platform/home_menu.h"

#include "guest/platform/button_map.h"
#include "guest/platform/gx.h"
#include "guest/platform/round_pen.h"
#include "guest/platform/vi.h"
#include "runtime/gx/texture_cache.h"
#include "runtime/shell/display.h"

#include <algorithm>
#include <cmath>

namespace {

struct Item {
    const char* text;
    HomeMenuResult result;
};
constexpr Item kItems[] = {{"Continue", kBackToGame}, {"Restart", kRestartGame}, {"Quit", kToSystemMenu}};
constexpr s32 kItemCount = std::size(kItems);

enum MenuButton : u32 {
    kMenuUp = 1, kMenuDown = 2, kMenuAside = 4, kMenuConfirm = 8, kMenuBack = 16,
    kMenuArrows = kMenuUp | kMenuDown | kMenuAside,
};

constexpr ButtonPair kSideways[] = {
    {kRemoteRight, kMenuUp}, {kRemoteLeft, kMenuDown}, {kRemote2 | kRemoteA, kMenuConfirm},
    {kRemote1 | kRemoteB | kRemoteHome, kMenuBack},
};
constexpr ButtonPair kUpright[] = {
    {kRemoteUp, kMenuUp}, {kRemoteDown, kMenuDown}, {kRemoteA, kMenuConfirm}, {kRemoteB | kRemoteHome, kMenuBack},
};
constexpr ButtonPair kClassic[] = {
    {kClassicUp, kMenuUp}, {kClassicDown, kMenuDown}, {kClassicLeft | kClassicRight, kMenuAside},
    {kClassicA, kMenuConfirm}, {kClassicB | kClassicHome, kMenuBack},
};

// The screen is 480 units high, and its middle is the origin.
constexpr f32 kHalfHeight = 240;
constexpr f32 kItemStep = 66, kItemHalfLength = 92, kItemRadius = 25, kLetterHeight = 18;

// The picture under the menu counts as a texture in the menu's work memory.
constexpr u32 kFrozenFormat = kGXI4;
constexpr u16 kFrozenWidth = 640, kFrozenHeight = 480;

HomeMenuData* menu_data;

struct Menu {
    s32 selected = 0;
    const Item* chosen = nullptr;
    u32 held = ~0u;  // in the frame before; what is held when the menu opens isn't a press
    f32 shown = 0;   // from 0 to 1
    f32 mark = 0;    // moves to the selected item
    s32 cursor = 0;  // how many frames it will still be seen
} menu;

HBMPointer pointers[4];  // in the frame before
HBMPointer cursor;       // the one that moved last

f32 half_width() {
    PictureSize size = display_picture_size();
    return kHalfHeight * f32(size.width) / f32(size.height);
}

f32 item_y(f32 item) { return (item - f32(kItemCount - 1) / 2) * kItemStep; }

u32 buttons_of(const KPADStatus& status) {
    if (status.type == kWithClassic) return map_buttons(kClassic, status.classic.held);
    if (status.type != kWithNunchuk) return map_buttons(kSideways, status.held);
    f32 stick = status.nunchuk.stick_y;
    return map_buttons(kUpright, status.held) | (stick > 0.5f ? kMenuUp : 0u) | (stick < -0.5f ? kMenuDown : 0u);
}

// A Classic Controller's arrows move the pointer as well, but with them the player means the items.
void follow_pointer(const HBMPointer& pointer, HBMPointer& before, bool arrows) {
    bool moved = pointer.x != before.x || pointer.y != before.y;
    before = pointer;
    if (!moved || arrows) return;
    constexpr s32 kCursorFrames = 120;
    menu.cursor = kCursorFrames;
    cursor = pointer;
    for (s32 i = 0; i < kItemCount; ++i) {
        bool inside = std::abs(pointer.x * half_width()) < kItemHalfLength + kItemRadius &&
                      std::abs(pointer.y * kHalfHeight - item_y(f32(i))) < kItemRadius;
        if (inside) menu.selected = i;
    }
}

void choose(u32 pressed) {
    if (pressed & kMenuUp) menu.selected = (menu.selected + kItemCount - 1) % kItemCount;
    if (pressed & kMenuDown) menu.selected = (menu.selected + 1) % kItemCount;
    if (pressed & kMenuConfirm) menu.chosen = &kItems[menu.selected];
    if (pressed & kMenuBack) menu.chosen = &kItems[0];
}

void set_view() {
    Mtx44 projection;
    mtx44_ortho(&projection, -kHalfHeight, kHalfHeight, -half_width(), half_width(), 0, 1);
    gx_set_projection(&projection, kGXOrthographic);
    Mtx position{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
    gx_load_position_matrix(&position, 0);
}

void fill_screen(u32 color) {
    GXBegin(kGXTriangleStrip, 0, 4);
    for (u32 i = 0; i < 4; ++i) {
        f32 s = f32(i & 1), t = f32(i >> 1);
        GXPosition2f32((2 * s - 1) * half_width(), (2 * t - 1) * kHalfHeight);
        GXColor1u32(color);
        GXTexCoord2f32(s, t);
    }
}

void draw_frozen_picture() {
    GXTexObj picture;
    GXInitTexObj(&picture, menu_data->work, kFrozenWidth, kFrozenHeight, kFrozenFormat, kGXClamp, kGXClamp, 0);
    gx_load_texture_object(&picture, 0);
    gx_set_blend_mode(kGXBlendNone, 0, 0, 0);
    GXSetTevOp(0, kGXModulate);
    fill_screen(0xFFFFFFFF);
}

u32 faded(u32 color) { return (color & ~0xFFu) | u32(f32(color & 0xFF) * menu.shown); }

}  // namespace

void HBMCreate(HomeMenuData* data) { menu_data = data; }

void HBMInit() {
    menu = {};
    if (std::shared_ptr<Picture> frame = vi_newest_frame())
        texture_cache.put({address_of(menu_data->work), kFrozenWidth, kFrozenHeight, kFrozenFormat}, std::move(frame));
}

s32 HBMCalc(const HBMKPadData (&controllers)[4]) {
    u32 held = 0;
    for (const HBMKPadData& controller : controllers)
        if (controller.status) held |= buttons_of(*controller.status);
    u32 pressed = held & ~std::exchange(menu.held, held);
    for (u32 i = 0; i < 4; ++i) follow_pointer(controllers[i].pointer, pointers[i], held & kMenuArrows);
    if (!menu.chosen) choose(pressed);

    constexpr f32 kFade = 1 / 8.0f, kMarkSpeed = 0.4f;
    menu.shown = std::clamp(menu.shown + (menu.chosen ? -kFade : kFade), 0.0f, 1.0f);
    menu.mark += (f32(menu.selected) - menu.mark) * kMarkSpeed;
    menu.cursor = std::max(menu.cursor - 1, 0);

    // A button that is still down would open the menu again, or act in the game.
    if (!menu.chosen || menu.shown > 0 || held & (kMenuConfirm | kMenuBack)) return -1;
    set_view();
    draw_frozen_picture();  // once more: the game draws again from the next frame on
    DCFlushRange(menu_data->work, menu_data->work_size);
    return 0;
}

void HBMDraw() {
    set_view();
    draw_frozen_picture();
    GXSetTevOp(0, kGXPassColor);
    gx_set_blend_mode(kGXBlend, kGXSourceAlpha, kGXInverseSourceAlpha, 0);
    fill_screen(faded(0x080C18A8));

    f32 sharp = kHalfHeight / f32(display_picture_size().height);
    auto draw_button = [](f32 y, f32 radius, RoundPen pen) {
        pen.line({{-kItemHalfLength, y}, {kItemHalfLength, y}}, radius);
    };
    for (s32 i = 0; i < kItemCount; ++i) draw_button(item_y(f32(i)), kItemRadius, {faded(0x28324CE0), sharp});
    draw_button(item_y(menu.mark), kItemRadius, {faded(0x48A0FF70), 9});
    draw_button(item_y(menu.mark), kItemRadius, {faded(0x2C7CE8FF), sharp});
    for (s32 i = 0; i < kItemCount; ++i)
        RoundPen{faded(0xFFFFFFFF), sharp}.text(kItems[i].text, {0, item_y(f32(i))}, kLetterHeight);

    if (menu.cursor == 0) return;
    PenPoint place{cursor.x * half_width(), cursor.y * kHalfHeight};
    RoundPen{faded(0x00000080), 3}.line({place}, 7);
    RoundPen{faded(0xFFFFFFFF), sharp}.line({place}, 6);
}

HomeMenuResult hbm_get_result() { return menu.chosen->result; }
