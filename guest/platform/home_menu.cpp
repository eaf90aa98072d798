#include "guest/platform/home_menu.h"

#include "guest/platform/button_map.h"
#include "guest/platform/gx.h"
#include "guest/platform/round_pen.h"
#include "guest/platform/vi.h"
#include "runtime/gx/texture_cache.h"
#include "runtime/shell/display.h"

#include <algorithm>

namespace {

struct Item {
    const char* text;
    HomeMenuResult result;
};
constexpr Item kItems[] = {{"Continue", kBackToGame}, {"Restart", kRestartGame}, {"Quit", kToSystemMenu}};
constexpr s32 kItemCount = std::size(kItems);

// The question before a play is lost has the first item's place, its answers those of the others.
enum Answer : s32 { kNo = 1, kYes = 2 };
constexpr const char* kAnswers[] = {nullptr, "No", "Yes"};

enum MenuButton : u32 { kMenuUp = 1, kMenuDown = 2, kMenuConfirm = 4, kMenuBack = 8 };

constexpr ButtonPair kSideways[] = {
    {kRemoteRight, kMenuUp},
    {kRemoteLeft, kMenuDown},
    {kRemote2 | kRemoteA | kRemotePlus, kMenuConfirm},
    {kRemote1 | kRemoteB | kRemoteHome, kMenuBack},
};
// clang-format off
constexpr ButtonPair kUpright[] = {
    {kRemoteUp, kMenuUp}, {kRemoteDown, kMenuDown}, {kRemoteA | kRemotePlus, kMenuConfirm},
    {kRemoteB | kRemoteHome, kMenuBack},
};
constexpr ButtonPair kClassic[] = {
    {kClassicUp, kMenuUp}, {kClassicDown, kMenuDown}, {kClassicA | kClassicPlus, kMenuConfirm},
    {kClassicB | kClassicHome, kMenuBack},
};
// clang-format on

// The screen is 480 units high, and its middle is the origin.
constexpr f32 kHalfHeight = 240;
constexpr f32 kItemStep = 66, kItemHalfLength = 92, kItemRadius = 25, kLetterHeight = 18, kLineStep = 34;

// The picture under the menu counts as a texture in the menu's work memory.
constexpr u32 kFrozenFormat = kGXI4;
constexpr u16 kFrozenWidth = 640, kFrozenHeight = 480;

HomeMenuData* menu_data;

struct Menu {
    s32 selected = 0;
    const Item* asked_about = nullptr;  // the question is shown
    const Item* chosen = nullptr;
    u32 held = ~0u;  // in the frame before; what is held when the menu opens isn't a press
    f32 shown = 0;   // from 0 to 1
    f32 mark = 0;    // moves to the selected item
} menu;

f32 half_width() {
    PictureSize size = display_picture_size();
    return kHalfHeight * f32(size.width) / f32(size.height);
}

f32 item_y(f32 item) { return (item - f32(kItemCount - 1) / 2) * kItemStep; }

u32 with_stick(u32 buttons, f32 y) { return buttons | (y > 0.5f ? kMenuUp : 0u) | (y < -0.5f ? kMenuDown : 0u); }

u32 buttons_of(const KPADStatus& status) {
    switch (status.type) {
    case kWithClassic: return with_stick(map_buttons(kClassic, status.classic.held), status.classic.left_y);
    case kWithNunchuk: return with_stick(map_buttons(kUpright, status.held), status.nunchuk.stick_y);
    default: return map_buttons(kSideways, status.held);
    }
}

void move(s32 step) {
    s32 first = menu.asked_about ? kNo : 0, count = kItemCount - first;
    menu.selected = first + (menu.selected - first + count + step) % count;
}

void answer(bool yes) {
    if (yes) {
        menu.chosen = menu.asked_about;
    } else {
        menu.selected = s32(menu.asked_about - kItems);
        menu.asked_about = nullptr;
    }
}

void choose(const Item& item) {
    if (item.result == kBackToGame || !play_is_unsaved) {
        menu.chosen = &item;
    } else {
        menu.asked_about = &item;
        menu.selected = kNo;
    }
}

void press(u32 pressed) {
    if (pressed & kMenuUp) move(-1);
    if (pressed & kMenuDown) move(1);
    if (!(pressed & (kMenuConfirm | kMenuBack))) return;
    bool back = pressed & kMenuBack;
    if (menu.asked_about) answer(!back && menu.selected == kYes);
    else choose(kItems[back ? 0 : menu.selected]);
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

bool play_is_unsaved;

void HBMCreate(HomeMenuData* data) { menu_data = data; }

void HBMInit() {
    menu = {};
    if (std::shared_ptr<GpuPicture> frame = vi_newest_frame())
        texture_cache.put({address_of(menu_data->work), kFrozenWidth, kFrozenHeight, kFrozenFormat}, std::move(frame));
}

s32 HBMCalc(const HBMKPadData (&controllers)[4]) {
    u32 held = 0;
    for (const HBMKPadData& controller : controllers)
        if (controller.status) held |= buttons_of(*controller.status);
    u32 pressed = held & ~std::exchange(menu.held, held);
    if (!menu.chosen) press(pressed);

    constexpr f32 kFade = 1 / 8.0f, kMarkSpeed = 0.4f;
    menu.shown = std::clamp(menu.shown + (menu.chosen ? -kFade : kFade), 0.0f, 1.0f);
    menu.mark += (f32(menu.selected) - menu.mark) * kMarkSpeed;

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
    s32 first = menu.asked_about ? kNo : 0;
    for (s32 i = first; i < kItemCount; ++i) draw_button(item_y(f32(i)), kItemRadius, {faded(0x28324CE0), sharp});
    draw_button(item_y(menu.mark), kItemRadius, {faded(0x48A0FF70), 9});
    draw_button(item_y(menu.mark), kItemRadius, {faded(0x2C7CE8FF), sharp});
    auto write = [pen = RoundPen{faded(0xFFFFFFFF), sharp}](std::string_view text, f32 y) {
        pen.text(text, {0, y}, kLetterHeight);
    };
    for (s32 i = first; i < kItemCount; ++i) write(menu.asked_about ? kAnswers[i] : kItems[i].text, item_y(f32(i)));
    if (!menu.asked_about) return;
    write("You'll lose what isn't saved.", item_y(0) - kLineStep);
    write(menu.asked_about->result == kRestartGame ? "Restart anyway?" : "Quit anyway?", item_y(0));
}

HomeMenuResult hbm_get_result() { return menu.chosen->result; }
