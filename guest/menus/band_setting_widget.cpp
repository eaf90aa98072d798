/*
 * Lets the player set a height and shows its effect with a sample picture and a band across the
 * screen. construct creates the picture, two edges and a fill, hidden until select shows them.
 * input changes the value through the caller's pointer, and refresh then moves the number's text,
 * the picture and the band to match.
 */
#include "guest/menus/band_setting_widget.h"

#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"

namespace {

constexpr Text kAtFirst{0x80399020};
constexpr Constant<f32> kScale{0x8039CD98}, kLeft{0x8039CD9C};
// Indexed by kind, so kind must be 0 or 1.
constexpr ImageRect kPictures[] = {{0, 0, 480, 320, 16, 0, 0, 0}, {0, 0, 496, 320, 16, 0, 7, 0}};

struct Edges {
    be_s32 top, bottom;
};
constexpr Table<Edges> kBands{0x802311D8};  // by kind
// The edges are opaque green; the fill is a darker green with alpha 192 of 255, so the scene shows
// through.
constexpr Rgba kEdgeColour = 0x00FF00FF, kFillColour = 0x004000C0;
constexpr s32 kEdgeHeight = 2;

constexpr s32 kKey = 3;
constexpr s32 kValueX = 432;

}  // namespace

GUEST_FUNCTION(80097CC0, BandSettingWidget::construct)
void BandSettingWidget::construct(const char* name_, const Vec2i& place_, be_s32* value_, s32 lowest_, s32 highest_,
                                  s32 offset_, s32 unused_, s32 kind_) {
    Widget::construct(name_, place_);
    vtable = kTable;
    value = value_;
    lowest = lowest_;
    highest = highest_;
    offset = offset_;
    unused = unused_;
    kind = kind_;
    auto add = [&](DrawObject* drawable) {
        drawable->set_key(kKey);
        drawable->hide();
        children.append(drawable);
    };
    picture = create<ModelInstanceB>(kPictures[kind], &current_draw_buffer_small);
    picture->set_scale(kScale);
    add(picture);
    for (u32 part : times(u32(kParts))) {
        // The fill spans the kind's band, while both edges are 2 high. Their places come later,
        // from refresh.
        s32 height = part == kFill ? kBands[u32(kind)].bottom - kBands[u32(kind)].top : kEdgeHeight;
        band[part] = create<RectObject>(Vec2i{0, 0}, Vec2i{640, height}, part == kFill ? kFillColour : kEdgeColour,
                                        &current_draw_buffer_small);
        add(band[part]);
    }
    value_text = add_text(kAtFirst, place);
    // Needs the picture, the band and the text, since refresh uses them without a check.
    call<vt::refresh>();
    add_bar();
}

GUEST_FUNCTION(80098150, BandSettingWidget::refresh)
void BandSettingWidget::refresh() {
    value_text->set_position(Vec2i{kValueX, place.y});
    value_text->set_number(*value, 4, 0);
    s32 y = *value + offset;
    const Edges& edges = kBands[u32(kind)];
    picture->set_position(kLeft, f32(y));
    // The edges lie just outside the fill. With y 100, top 8 and bottom 40, the upper edge covers
    // 106 to 108, the fill 108 to 140 and the lower edge 140 to 142.
    band[kTopEdge]->set_position(kLeft, f32(y + edges.top - kEdgeHeight));
    band[kBottomEdge]->set_position(kLeft, f32(y + edges.bottom));
    band[kFill]->set_position(kLeft, f32(y + edges.top));
}

GUEST_FUNCTION(8009AA50, BandSettingWidget::input)
s32 BandSettingWidget::input(u32 buttons) {
    step(*value, lowest, highest, buttons);
    call<vt::refresh>();
    // The value is already changed in place, so the page gets no command.
    return 0;
}

GUEST_FUNCTION(8009A9C0, BandSettingWidget::select)
void BandSettingWidget::select() {
    for (RectObject* part : band) part->show();
    picture->show();
    call<vt::refresh>();
}

GUEST_FUNCTION(8009A940, BandSettingWidget::deselect)
void BandSettingWidget::deselect() {
    // The number's text isn't hidden here and stays readable in the row.
    for (RectObject* part : band) part->hide();
    picture->hide();
}

GUEST_FUNCTION(8009A930, TaskNode::nothing)
