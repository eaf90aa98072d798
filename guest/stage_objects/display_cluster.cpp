/*
 * Puts together a large explosion out of a growing glow, a fading flash with sparks, a light band
 * and a spray of small explosions. build_display_cluster only creates the parts and returns one
 * list, and nothing moves until that list is ticked. Glow, flash and sparks start hidden and are
 * driven by sequences beside them in the list, while band and spray start at once and end by their
 * own counters.
 */
#include "guest/stage_objects/display_cluster.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_instance.h"
#include "guest/display/model_instance_b.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/kernel/vector.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_play/play_stage.h"

namespace {

constexpr Constant<f32> kUnit{0x8039B6BC}, kModelScale{0x8039B6B8};
constexpr Constant<f32> kGlowStart{0x8039B6F8}, kGlowEnd{0x8039B6C0}, kGlowExponent{0x8039B6B8};
constexpr Constant<f32> kGlowFadeExponent{0x8039B7A8};
constexpr Constant<f32> kFlashStart{0x8039B6B8}, kFlashEnd{0x8039B7BC};
constexpr Constant<f32> kScatterStart{0x8039B7C8}, kScatterEnd{0x8039B6B8};
constexpr Constant<f32> kLeastOffset{0x8039B7C0}, kMostOffset{0x8039B7C4};  // from the middle
constexpr Constant<f32> kSprayTop{0x8039B7CC}, kSprayBottom{0x8039B7D0};

constexpr Global<ImageRect> kGlowImage{0x802D6410};
constexpr u32 kImages = 5, kSprayImages = 6;
constexpr s32 kFlashAnimation = 183, kSparkAnimation = 184;
constexpr Rgba kWhite = 0xFFFFFFFF, kClear = 0xFFFFFF00;

// Counted from the start of the list: the glow lasts from 120 to about 200, just before the flash
// at 208, which fades until about 499.
constexpr s32 kGlowDelay = 120, kGlowFrames = 80, kFlashDelay = 208, kFlashFrames = 291;
constexpr u32 kSparks = 20;
constexpr s32 kSprayFrames = 172, kSprayKey = 5;

// Sparks around a point. Their places, sizes and colours follow from the group's.
struct ModelScatterObject : DrawObject {
    static constexpr Address kTable = 0x8023D190;

    struct Spark {
        Ptr<ModelInstance> model;
        Vec2 offset;
    };

    be_u32 count;
    // The group holds these models itself; they are in no list, so it has to tick and delete them.
    GuestVector<Spark> sparks;

    void construct() {
        DrawObject::construct();
        vtable = kTable;
        count = kSparks;
        for ([[maybe_unused]] u32 i : times(count)) {
            auto* model = create<ModelInstance>(kImages);
            model->play(kSparkAnimation, kLoop, 0, kUnit);
            // The key is taken over once, here. Unlike place, size and colour, update doesn't pass
            // it on again.
            model->set_key(get_key());
            // y is drawn before x; swapping the two would change the pattern that a given
            // generator state produces.
            f32 y = random_generator->next_float(kLeastOffset, kMostOffset);
            f32 x = random_generator->next_float(kLeastOffset, kMostOffset);
            sparks.push_back({model, {x, y}});
        }
    }

    void* destroy(s32 flag) {
        // The vector holds only pointers, so the models have to go before it does.
        for (Spark& spark : sparks) delete_node(spark.model);
        sparks.destroy(-1);
        return DrawObject::destroy(flag);
    }

    void update() {
        for (Spark& spark : sparks) {
            Vec2 size = get_scale();
            spark.model->set_scale(size);
            // The scale stretches the offsets as well as the models: at scale 2 an offset of (10,
            // -4) becomes (20, -8). Scaling the group therefore drives the sparks apart or
            // together, and this has to be redone each time because the actions change only the
            // group.
            spark.model->set_position(get_position() + Vec2{size.x * spark.offset.x, size.y * spark.offset.y});
            spark.model->set_colour(get_colour());
            spark.model->tick();
        }
    }

    void show() {
        // The group has no picture of its own, so being shown or hidden only works through its
        // sparks.
        for (Spark& spark : sparks) spark.model->show();
    }
    void hide() {
        for (Spark& spark : sparks) spark.model->hide();
    }
};
static_assert(sizeof(ModelScatterObject) == 64 && offsetof(ModelScatterObject, sparks) == 52);

// A light band across the whole screen, whose height changes by a table.
struct HorizontalBandObject : DrawObject {
    static constexpr Address kTable = 0x8023D118;

    struct Keyframe {
        be_s32 frame;  // from which it holds; the last, -1, comes behind the one that ends the band
        be_f32 height;
    };
    static constexpr Table<Keyframe> kKeyframes{0x80230630};
    static constexpr Constant<f32> kHeightScale{0x8039B6B8}, kMiddle{0x8039B738};

    be_s32 keyframe;
    be_s32 frames;

    void construct() {
        DrawObject::construct();
        vtable = kTable;
        keyframe = frames = 0;
    }

    void update() {
        ++frames;
        // Moves on by at most one entry per frame, so the frames in the table have to rise. With
        // entries at 0, 10, 25 and -1, the first height holds up to frame 9, the second from 10 to
        // 24, and at 25 the band ends.
        if (kKeyframes[keyframe + 1].frame <= frames) {
            ++keyframe;
            // Has to be tested right after moving on: -1 is below any count, so the test above
            // would otherwise run past the table's end. The height of the entry before it is not
            // drawn.
            if (kKeyframes[keyframe + 1].frame == -1) return finish();
        }
        // Cut to whole pixels. Only the height of the position matters, as the band is 640 wide
        // from the left edge.
        f32 height = f32(to_s32(kHeightScale * kKeyframes[keyframe].height));
        f32 top = f32(floored(get_position()).y) - height * kMiddle;
        draw_buffer_single->push_rect({{0, top}, {640, height}, 0xD8D8D8FF}, get_key());
    }
};
static_assert(sizeof(HorizontalBandObject) == 56);

// Small explosions around its owner.
struct EffectSprayObject : FrameworkObject {
    static constexpr Address kTable = 0x8023D0D8;

    be_s32 frames_left;
    Ptr<SimpleObject> owner;

    void construct(SimpleObject* owner_) {
        FrameworkObject::construct();
        vtable = kTable;
        frames_left = kSprayFrames;
        owner = owner_;
    }

    void update() {
        // One roll for each kind of puff, with a chance of one in six: a frame brings from none to
        // three, and one every two frames on average.
        for (u32 puff : times(3u))
            if (random_generator->next_u32() % 6 == 0) spawn(kFirstPuff + s32(puff));
        // Tested before the count goes down. From 172 the first crackle comes at 168, in the fifth
        // frame, and the last at 6.
        if (frames_left % 6 == 0) sound_interface->play_sound(kSoundCrackle);
        if (--frames_left == 0) finish();
    }

    void spawn(s32 animation) {
        auto* explosion = create<ModelInstance>(kSprayImages);
        explosion->play(animation, kFinishAtEnd, 0, kUnit);
        explosion->set_key(kSprayKey);
        explosion->set_scale(kModelScale);
        f32 y = random_generator->next_float(kSprayTop, kSprayBottom);
        f32 x = random_generator->next_float(kLeastOffset, kMostOffset);
        // The owner's place is read anew for each explosion, so the spray follows it. The owner
        // must therefore live as long as the spray does.
        explosion->set_position(owner->get_position() + Vec2{x, y});
        // Handed to the owner's owner rather than kept here, so the last explosions can play on
        // when the spray has finished.
        owner->owner->push_effect(explosion);
    }
};
static_assert(sizeof(EffectSprayObject) == 120);

// Hides the part until its enable action comes, and returns it so that it can be wrapped around
// create.
template<class T> T* place_at(const Vec2& place, T* drawable) {
    drawable->set_position(place);
    drawable->set_scale(kModelScale);
    drawable->hide();
    return drawable;
}

Vec2 both(f32 size) { return {size, size}; }

}  // namespace

GUEST_FUNCTION(80017970, ModelScatterObject::update)
GUEST_FUNCTION(80017B10, ModelScatterObject::show)
GUEST_FUNCTION(80017540, ModelScatterObject::hide)
GUEST_FUNCTION(80017B80, ModelScatterObject::destroy)
GUEST_FUNCTION(80017780, HorizontalBandObject::update)
GUEST_FUNCTION(800175B0, EffectSprayObject::update)
GUEST_FUNCTION(80018AE0, FrameworkObject::destroy)

GUEST_FUNCTION(80016920, build_display_cluster)
LockedList* build_display_cluster(SimpleObject* owner, const Vec2& place) {
    auto* glow = place_at(place, create<ModelInstanceB>(kGlowImage));
    auto* flash = place_at(place, create<ModelInstance>(kImages));
    flash->play(kFlashAnimation, kLoop, 0, kUnit);
    auto* sparks = place_at(place, create<ModelScatterObject>());
    auto* band = create<HorizontalBandObject>();
    // The band doesn't go through place_at, because it has to be seen from the first frame and
    // takes its height from its table.
    band->set_position(place);

    // A drawable and its sequence stand side by side, so both are ticked from the start. The
    // sequence waits, plays its sound if it has one, runs enabling, scaling and colouring
    // together, and then finishes the drawable, which would otherwise stay in the list. The glow
    // goes from clear to white; flash and sparks share their timing and go from white to clear.
    return together({
        glow,
        sequence({wait(kGlowDelay), sound_interface->make_play_sound_action(kSoundLargeExplosion),
                  together({make_enable_action(glow),
                            make_scale_action(glow, both(kGlowStart), both(kGlowEnd), kGlowFrames, kGlowExponent),
                            make_colour_tween(glow, kClear, kWhite, kGlowFrames, kGlowFadeExponent)}),
                  finish_later(glow)}),
        flash,
        sequence({wait(kFlashDelay), sound_interface->make_play_sound_action(kSoundFinalExplosion),
                  together({make_enable_action(flash),
                            make_scale_action_uniform(flash, both(kFlashStart), kFlashFrames, kFlashEnd, kUnit),
                            make_colour_tween(flash, kWhite, kClear, kFlashFrames, kUnit)}),
                  finish_later(flash)}),
        sparks,
        sequence({wait(kFlashDelay),
                  together({make_enable_action(sparks),
                            make_scale_action_uniform(sparks, both(kScatterStart), kFlashFrames, kScatterEnd, kUnit),
                            make_colour_tween(sparks, kWhite, kClear, kFlashFrames, kUnit)}),
                  finish_later(sparks)}),
        band,
        create<EffectSprayObject>(owner),
    });
}
