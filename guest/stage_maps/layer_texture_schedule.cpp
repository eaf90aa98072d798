/*
 * Builds one round of texture changes as a list of actions: for each of four table entries a wait,
 * then a parallel list with one TextureSwitchAction for each of the first two layers, so that both
 * change together.
 */
#include "guest/stage_maps/layer_texture_schedule.h"

#include "guest/kernel/delegate.h"
#include "guest/kernel/heap.h"
#include "guest/stage_maps/stage_map.h"
#include "guest/stage_maps/tile_layer.h"

#include <algorithm>

namespace {

struct Change {
    be_u32 sheet, frames_before;
};
constexpr Table<Change> kChanges{0x80230D38};
constexpr u32 kChangeCount = 4, kChangingLayers = 2, kFirstSheetSlot = 7;

}  // namespace

void TextureSwitchAction::construct(TileLayer* layer_, u32 texture_, u32 frames_, s32 delay_) {
    TaskNode::construct(kTable);
    layer = layer_;
    texture = texture_;
    frames = frames_;
    delay = delay_;
}

GUEST_FUNCTION(80083360, TextureSwitchAction::run)
void TextureSwitchAction::run() {
    layer->set_texture(texture, frames, delay);
    finish();
}

GUEST_FUNCTION(800833B0, LayerTextureSchedule::build_layer_texture_schedule)
void LayerTextureSchedule::build_layer_texture_schedule() {
    for (u32 i : times(kChangeCount)) {
        const Change& change = kChanges[i];
        auto* together = make_parallel_list(1);
        // A map may have fewer than two layers.
        for (u32 number : times(std::min(kChangingLayers, map->layers.size()))) {
            // An entry counts sheets from 0 and their slots start at 7, so sheet 2 is slot 9.
            together->append(create<TextureSwitchAction>(map->layers[number], change.sheet + kFirstSheetSlot, 0, 0));
        }
        actions.append_all({wait(change.frames_before), together});
    }
}
