/*
 * Turns a table of pictures into flying pieces and moves each one until it leaves the screen.
 * scatter_debris lists the pictures, shuffles them and gives each a random place, course and spin
 * from a generator of its own. The pieces go into the caller's list, and from then on update
 * moves, turns and draws them one by one.
 */
#include "guest/stage_objects/segment_enemy/debris_piece.h"

#include "guest/kernel/mt_random.h"
#include "guest/kernel/vector.h"
#include "guest/object_framework/angles.h"
#include "guest/stage_objects/segment_enemy/segment_images.h"

namespace {

struct DebrisKind {
    be_u32 image, count;  // a count of 0 ends the table
};
constexpr Table<DebrisKind> kDebris{0x80230840};

constexpr Constant<f32> kZero{0x8039C2E0}, kScale{0x8039C300};
constexpr Constant<f32> kTop{0x8039C370}, kBottom{0x8039C374}, kLeft{0x8039C378}, kRight{0x8039C37C};
constexpr Constant<f32> kFirstHeading{0x8039C380}, kLastHeading{0x8039C384};
constexpr Constant<f32> kSlowest{0x8039C328}, kFastest{0x8039C388};
constexpr Constant<f32> kLeastSpin{0x8039C328}, kMostSpin{0x8039C38C}, kMostAngle{0x8039C390};

constexpr Constant<f32> kSpinToLift{0x8039C450};
constexpr Constant<f32> kLeastPlace{0x8039C39C}, kLowest{0x8039C454};  // where it is gone

constexpr s32 kDrawKey = 16;

}  // namespace

void DebrisPiece::construct(const ImageRect& picture, const Vec2& place, const Vec2& velocity_, f32 spin_, f32 angle) {
    FrameworkObject::construct();
    vtable = kTable;
    position = place;
    velocity = velocity_;
    spin = spin_;
    build_draw_command(&image, &picture);
    image.scale = {kScale, kScale};
    image.rotation = angle;
}

GUEST_FUNCTION(800514A0, FrameworkObject::destroy)

GUEST_FUNCTION(80051190, DebrisPiece::update)
void DebrisPiece::update() {
    // A positive spin lowers velocity.y a little each frame and a negative one raises it, so the
    // path is a curve.
    velocity.y -= spin / kSpinToLift;
    position += velocity;
    if (position.x < kLeastPlace || position.y < kLeastPlace || position.y >= kLowest) return finish();
    image.position = position;
    image.rotation += spin;
    draw_buffer_single->push_command(image, kDrawKey);
}

// The pieces have chances of their own, the same each time, and leave the game's alone.
void scatter_debris(LockedList* list) {
    GuestVector<be_u32> images;
    // A kind with image 3 and a count of 2 puts 3 into the list twice.
    for (const DebrisKind* kind = &kDebris[0]; kind->count != 0; ++kind)
        for ([[maybe_unused]] u32 i : times(kind->count)) images.push_back(kind->image);

    auto* random = create<MtRandom>();
    for (u32 i : times(images.size())) {
        // Swaps in one of the images not yet used: with 5 images and i at 3, the remainder is 0 or
        // 1, so place 3 or 4 is taken. The divisor is never below 1.
        std::swap(images[i], images[i + random->next_u32() % (images.size() - i)]);
        // Each draw has its own statement, since C++ leaves the order of evaluating call arguments
        // open, and another order would give other pieces.
        f32 y = random->next_float(kTop, kBottom);
        f32 x = random->next_float(kLeft, kRight);
        f32 heading = random->next_float(kFirstHeading, kLastHeading);
        f32 speed = random->next_float(kSlowest, kFastest);
        f32 spin = random->next_float(kLeastSpin, kMostSpin);
        f32 angle = random->next_float(kZero, kMostAngle);
        list->append(
            create<DebrisPiece>(kSegmentImages[images[i]], Vec2{x, y}, turned({speed, kZero}, heading), spin, angle));
    }
    random->destroy(1);
}
