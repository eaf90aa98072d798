/*
 * Draws the mosaic into a texture and shows that texture as one sprite. The cells are in a list of
 * their own, apart from the children, so that update() can tick them between emptying the buffer
 * and rendering it. The sprite that shows the result is an ordinary child.
 */
#include "guest/stage_objects/summoner_enemy/mosaic_layer.h"

#include "guest/app/render_passes.h"
#include "guest/display/model_instance_b.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/summoner_enemy/mosaic_cell.h"
#include "guest/stage_objects/summoner_enemy/mosaic_piece.h"

namespace {

constexpr Constant<f32> kZero{0x8039C468};

constexpr u32 kBufferSize = 0x20000;
// 35 cells cover 672 by 480, enough for the 640 by 480 of the screen sprite.
constexpr s32 kRows = 5, kColumns = 7, kCellSize = 96;
constexpr ImageRect kScreen{kLayerSlotB, 0, 0, 640, 480, 0, 0, 0};
constexpr s32 kDrawKey = 34;

}  // namespace

GUEST_FUNCTION(80052C60, MosaicLayer::construct)
void MosaicLayer::construct(PlayStage* owner_) {
    FrameworkObject::construct();
    vtable = kTable;
    owner = owner_;
    landed = 0;
    buffer = create<DrawCommandBuffer>(kBufferSize);
    cells = make_parallel_list(0);
    sound_interface->play_sound(kSoundMosaic);
    for (s32 row = 0; row < kRows; ++row)
        for (s32 column = 0; column < kColumns; ++column)
            cells->append(create<MosaicCell>(this, Vec2(Vec2i{kCellSize * column, kCellSize * row})));

    auto* screen = create<ModelInstanceB>(kScreen);
    screen->set_position(kZero, kZero);
    screen->set_key(kDrawKey);
    children.append(screen);
}

GUEST_FUNCTION(80052EF0, MosaicLayer::destroy)
void* MosaicLayer::destroy(s32 flag) {
    // The buffer was created on its own and gets 1; the vector is a member inside the layer and
    // gets -1.
    buffer->destroy(1);
    delete_node(cells);
    pieces.destroy(-1);
    return FrameworkObject::destroy(flag);
}

// In the middle of the update: the frame's own drawing comes later, on the screen that this leaves empty.
GUEST_FUNCTION(80052FF0, MosaicLayer::update)
void MosaicLayer::update() {
    buffer->reset();
    cells->tick();
    render_pass_with_copy(video_system, buffer, &video_system->texture_slots[kLayerSlotB]);
}

void MosaicLayer::send_piece_away() {
    // With no entries left a call does nothing. Otherwise the last entry is dropped, so that the
    // next call reaches the one before it; the piece itself lives on and starts its flight out
    // when it next runs.
    if (pieces.empty()) return;
    pieces.back()->phase = MosaicPiece::kSentAway;
    pieces.erase(pieces.size() - 1);
}
