#include "guest/menus/menu_items.h"

#include "guest/sound/sound_interface.h"

namespace {

constexpr Constant<f32> kScale{0x8039CD98};
constexpr s32 kKey = 4;

Vec2i* int_pair_set(Vec2i* pair, s32 x, s32 y) {
    *pair = {x, y};
    return pair;
}
Vec2i int_pair_scale(const Vec2i* pair, s32 factor) { return {s32(u32(pair->x) * u32(factor)), s32(u32(pair->y) * u32(factor))}; }
Vec2i int_pair_add(const Vec2i* a, const Vec2i* b) { return *a + *b; }

}  // namespace

GUEST_FUNCTION(8008C5F0, int_pair_set)
GUEST_FUNCTION(8008D830, int_pair_scale)
GUEST_FUNCTION(8008DD40, int_pair_add)

GUEST_FUNCTION(8008C1C0, ui_create_named_element)
TextObject* ui_create_named_element(const char* text, const Vec2i& place, u8 font) {
    auto* element = create<TextObject>(text, font, &current_draw_buffer_small);
    element->set_position(place);
    element->set_key(kKey);
    element->set_scale(kScale);
    return element;
}

GUEST_FUNCTION(8008C1A0, play_effect_18)
void play_effect_18() { sound_interface->play_sound(kSoundMove); }

GUEST_FUNCTION(8008C1B0, play_effect_19)
void play_effect_19() { sound_interface->play_sound(kSoundConfirm); }
