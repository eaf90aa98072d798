#pragma once

#include "guest/menus/widget.h"

struct ModelInstanceB;
struct RectObject;

// How high something stands in play: a number, and while the row is selected a band across the screen shows the place.
struct BandSettingWidget : Widget {
    static constexpr Address kTable = 0x80244B60;

    enum Kind : s32 { kTexts, kGauge };
    enum Part { kTopEdge, kBottomEdge, kFill, kParts };

    Ptr<RectObject> band[kParts];
    Ptr<TextObject> value_text;
    Ptr<ModelInstanceB> picture;  // of what stands there
    Ptr<be_s32> value;
    be_s32 lowest, highest;
    be_s32 offset;  // from the value to the place on the screen
    be_s32 unused;
    be_s32 kind;

    void construct(const char* name, const Vec2i& place, be_s32* value, s32 lowest, s32 highest, s32 offset, s32 unused,
                   s32 kind);

    void refresh();
    s32 input(u32 buttons);
    void select();
    void deselect();
};
static_assert(sizeof(BandSettingWidget) == 172 && offsetof(BandSettingWidget, value) == 148);
