#include "guest/scenes/ranking_row.h"

#include "guest/display/text_object.h"
#include "guest/kernel/runtime_library.h"

constexpr Table<be_f32> kColumnX{0x80231238};
constexpr Constant<f32> kColumnY{0x8039CE30};
constexpr Constant<f32> kWideProgress{0x8039CE58}, kWideProgressShift{0x8039CE5C};

GUEST_FUNCTION(800A2FC0, RankingRow::destroy)
void* RankingRow::destroy(s32 flag) {
    delete_node(texts);
    name.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800A2DC0, RankingRow::update)
void RankingRow::update() {
    if (is_hidden()) return;
    for (u32 i : times(kColumns)) {
        f32 x = kColumnX[i];
        if (i == kProgress) {
            auto* progress = cast<TextObject>(columns[i]);
            if (progress && progress->layout().x >= kWideProgress) x -= kWideProgressShift;
        }
        columns[i]->set_position(get_position() + Vec2{x, kColumnY});
        columns[i]->set_key(get_key());
        columns[i]->set_colour(get_colour());
    }
    texts->run();
}
