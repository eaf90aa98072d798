/*
 * Fills one square of the mosaic with pieces, leaving out those that would lie in an opening. The
 * first update runs build_pieces(), which appends each new piece to the cell's children and to the
 * layer's list, then switches the cell to its idle state.
 */
#include "guest/stage_objects/summoner_enemy/mosaic_cell.h"

#include "guest/kernel/heap.h"
#include "guest/kernel/mt_random.h"
#include "guest/stage_objects/summoner_enemy/mosaic_layer.h"
#include "guest/stage_objects/summoner_enemy/mosaic_piece.h"
#include "guest/stage_objects/summoner_enemy/summoner_images.h"

#include <numeric>
#include <utility>

namespace {

constexpr Constant<Member> kBuildPieces{0x80240544}, kIdle{0x80240538};

// Where the mosaic stays open: a bit for each square, the highest one on the left.
constexpr Table<be_u32> kOpenings{0x80230A18};
constexpr u32 kRows = 30, kColumns = 32;
constexpr s32 kSquare = 16, kLeft = 56, kTop = -8;

bool is_open(const Vec2& place) {
    Vec2i at = floored(place);
    // A place at x = 40 gives -1, which the cast makes a huge column, so one comparison rejects
    // both sides before the table is read. Place (100, 50) is column 2, row 3 and thus bit 29.
    u32 column = u32((at.x - kLeft) / kSquare), row = u32((at.y - kTop) / kSquare);
    return row < kRows && column < kColumns && kOpenings[row] >> (kColumns - 1 - column) & 1;
}

}  // namespace

void MosaicCell::construct(MosaicLayer* layer_, const Vec2& corner_) {
    FrameworkObject::construct();
    vtable = kTable;
    target = &layer_->buffer;
    corner = corner_;
    layer = layer_;
    state_function = kBuildPieces;
}

GUEST_FUNCTION(80057F30, FrameworkObject::destroy)
GUEST_FUNCTION(800525C0, MosaicCell::update)
GUEST_FUNCTION(80052C50, TaskNode::nothing)

// The order of the pieces is left to chance.
GUEST_FUNCTION(800525F0, MosaicCell::build_pieces)
void MosaicCell::build_pieces() {
    u32 kinds[kFragments];
    std::iota(std::begin(kinds), std::end(kinds), 0);
    for (u32 i : times(kFragments)) {
        // Draws without repeats: the chosen slot takes over the kind from slot i, which is not
        // read again. If i is 0 and slot 2 is chosen, kind 2 comes out and slot 2 now holds 0.
        u32 chosen = i + random_generator->next_u32() % (kFragments - i);
        u32 kind = std::exchange(kinds[chosen], kinds[i]);
        const ImageRect& image = kSummonerImages[kFragmentImage + kind];
        Vec2 middle(Vec2i{2 * image.pivot_x, 2 * image.pivot_y});
        Vec2 place = corner + Vec2(kFragmentOffsets[kind]) + middle;
        if (is_open(place)) continue;
        auto* piece = create<MosaicPiece>(layer, image, place);
        children.append(piece);
        layer->pieces.push_back(piece);
    }
    state_function = kIdle;
}
