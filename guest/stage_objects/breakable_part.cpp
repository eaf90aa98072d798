/*
 * Builds an arch from a table of pieces, each an object with its own picture and hit boxes. A
 * piece scrolls with the stage, makes its model in its first state and then waits for a hit, which
 * ends it with a puff and, above the easiest difficulty, debris. Picture sizes and box sizes are
 * in the table from the start, but the places of pieces and boxes are written by the static init
 * at the end, which must run before an arch is created.
 */
#include "guest/stage_objects/breakable_part.h"

#include "guest/display/model_instance_b.h"
#include "guest/kernel/mt_random.h"
#include "guest/object_framework/angles.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_objects/part_debris.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<Member> kInit{0x80241CC8}, kIntact{0x80241CE0};

constexpr Constant<f32> kZero{0x8039CA18}, kUnit{0x8039CA38}, kModelScale{0x8039CA48};
constexpr Constant<f32> kExplosionScatter{0x8039CA4C};
constexpr Constant<f32> kSpeedPerRank{0x8039CA50}, kSlowest{0x8039CA54}, kFastest{0x8039CA58};
constexpr Constant<f32> kLeastAngle{0x8039CA5C}, kMostAngle{0x8039CA60};

constexpr s32 kDrawKey = 11;

struct HitBox {
    be_u32 half_size;  // on the screen; 0 ends a piece's boxes
    Vec2i corner;      // in texels, like all of the pieces

    // The corner is doubled from texels to screen units, while half_size is already in them.
    // Corner (2, 6) with a half_size of 8 and a scale of 1 gives (12, 20). A negative scale puts
    // the middle on the other side of the piece's origin.
    Vec2 middle(const Vec2& scale) const {
        f32 half = f32(half_size);
        return {(f32(2 * corner.x) + half) * scale.x, (f32(2 * corner.y) + half) * scale.y};
    }
};

struct Piece {
    be_s32 x, y, width, height;  // its picture; no width ends the pieces
    Vec2i place;
    Ptr<const HitBox> boxes;

    Vec2 offset(const Vec2& scale) const { return {f32(2 * place.x) * scale.x, f32(2 * place.y) * scale.y}; }
};
// Both types are laid over data in the executable, so their sizes and the order of their fields
// must not change.
static_assert(sizeof(HitBox) == 12 && sizeof(Piece) == 28);

constexpr Table<Piece> kPieces{0x80241B5C};

}  // namespace

GUEST_FUNCTION(80068350, create_breakable_parts)
void create_breakable_parts(PlayStage* owner, const Vec2& position, const Vec2& scale) {
    // The index goes along as the number of the part, by which it later finds its picture and
    // boxes in the table.
    for (u32 i = 0; kPieces[i].width != 0; ++i, irq_check())
        owner->add_object(create<BreakablePart>(owner, position + kPieces[i].offset(scale), i, scale));
}

void BreakablePart::construct(PlayStage* owner_, const Vec2& place, u32 number_, const Vec2& scale_) {
    StageObject::construct(owner_, place, {kZero, kZero});
    vtable = kTable;
    number = number_;
    scale = scale_;
    state_function = kInit;
}

GUEST_FUNCTION(80068530, BreakablePart::update)
void BreakablePart::update() {
    update_base();
    owner->apply_scroll(position);
    if (has_left_field()) return finish();
    state_function.call(this);
    // A hit has finished the part in the state function, so it puts out no more boxes.
    if (state != kRunning) return;
    model->set_position(position);
    for (const HitBox* box = kPieces[number].boxes; box->half_size != 0; ++box, irq_check()) {
        // The middle of a box turns with the model, but the box itself stays upright.
        Vec2 middle = position + turned(box->middle(scale), model->get_rotation());
        add_hit_boxes(Rect::around(floored(middle), s32(box->half_size), s32(box->half_size)), kUnit);
    }
}

GUEST_FUNCTION(800689D0, BreakablePart::init_state)
void BreakablePart::init_state() {
    const Piece& piece = kPieces[number];
    model = create<ModelInstanceB>(ImageRect{2, piece.x, piece.y, piece.width, piece.height, 0, 0, 0});
    model->set_scale(scale * kModelScale);
    model->set_key(kDrawKey);
    children.append(model);
    state_function = kIntact;
}

GUEST_FUNCTION(80068AF0, BreakablePart::intact_state)
void BreakablePart::intact_state() {
    if (hit_strength == kZero) return;
    if (owner->plays_by_current_rules()) owner->add_score(0, 100);
    // The puff sits on the piece's first box, since the position itself is only the corner from
    // which the boxes are measured.
    Vec2 place = position + kPieces[number].boxes->middle(scale);
    owner->push_effect(make_puff(this, 1, place, kExplosionScatter));
    if (owner->difficulty != kEasiestGame) throw_debris();
    finish();
}

void BreakablePart::throw_debris() {
    sound_interface->play_sound(kSoundDebris);
    const u32 rank = u32(rank_level);
    // Three bits of debris at least, and one more for each eight ranks: rank 20 gives 20 / 8 + 3 =
    // 5.
    for ([[maybe_unused]] u32 i : times(rank / 8 + 3)) {
        f32 speed = f32(rank) * kSpeedPerRank + random_generator->next_float(kSlowest, kFastest);
        f32 angle = random_generator->next_float(kLeastAngle, kMostAngle);
        // The throw runs against the sign of scale.y before it is turned, so an arch flipped top
        // to bottom throws its debris the other way.
        owner->add_object(create<PartDebris>(owner, position, turned({kZero, -scale.y * speed}, angle)));
    }
}

GUEST_FUNCTION(80069440, SimpleObject::destroy)

// Where the pieces are, and their boxes in them. All else comes with the executable.
static void breakable_parts_static_init() {
    constexpr Vec2i kPlaces[] = {{0, 8},  {0, 0},  {8, 0},  {24, 0},  {32, 0},  {40, 0},
                                 {48, 8}, {56, 8}, {72, 8}, {80, 16}, {88, 24}, {96, 24}};
    Piece* piece = at<Piece>(kPieces.address);
    // Places and pieces are matched by order alone, so this list must keep the order of the table.
    for (const Vec2i& place : kPlaces) (piece++)->place = place;

    auto place_boxes = [](Address first, std::initializer_list<Vec2i> corners) {
        // Only corners are written. Two of them touch the first 24 bytes of a list, and the 12
        // after that stay as the entry whose half_size of 0 ends it. A longer list of corners
        // would run into that entry.
        HitBox* box = at<HitBox>(first);
        for (const Vec2i& corner : corners) (box++)->corner = corner;
    };
    place_boxes(0x80241948, {{0, 1}, {2, 6}});
    place_boxes(0x80241970, {{8, 4}, {9, 8}, {9, 13}});
    place_boxes(0x802419A0, {{7, 1}, {9, 7}, {9, 13}});
    place_boxes(0x802419D0, {{4, 2}, {6, 12}, {3, 20}});
    place_boxes(0x80241A00, {{7, 6}, {6, 14}, {3, 22}});
    place_boxes(0x80241A30, {{7, 8}, {6, 17}, {3, 25}});
    place_boxes(0x80241A60, {{6, 4}, {9, 11}, {9, 16}});
    place_boxes(0x80241A90, {{7, 5}, {8, 10}, {9, 14}});
    place_boxes(0x80241AC0, {{1, 6}, {1, 10}, {1, 14}});
    place_boxes(0x80241AF0, {{3, 3}, {2, 10}});
    place_boxes(0x80241B14, {{2, 0}, {2, 5}});
    place_boxes(0x80241B38, {{3, 5}, {2, 9}});
    pair_static_init<0x8039A7D8, 0x8039CA6C, 0x8039CA18>();
}
GUEST_FUNCTION(800694A0, breakable_parts_static_init)
