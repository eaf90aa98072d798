/*
 * Breaks up a picture assembled from image pieces. The constructor turns the tables of lines and
 * pieces into stored draw commands; state_fade whitens the screen and blackens the map's layers;
 * state_scatter waits for the layers, hides them and turns each command into a model that flies
 * off. The tables need sprite_tables_static_init first, since it fills in the places of lines and
 * pieces. While the flash is drawn it also sets the overlay's colour, which update() restores at
 * the end.
 */
#include "guest/stage_objects/string_sprite_object.h"

#include "guest/display/draw_actions.h"
#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/mt_random.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Constant<f32> kZero{0x8039B830}, kFadeExponent{0x8039B83C}, kPieceScale{0x8039B848};
constexpr Constant<f32> kLeastTurn{0x8039B894}, kMostTurn{0x8039B898}, kTurnExponent{0x8039B848};
constexpr Constant<f32> kAside{0x8039B8A0}, kHighest{0x8039B89C}, kLowest{0x8039B888}, kFlightExponent{0x8039B8A4};
constexpr Constant<Member> kFade{0x8023DFF0}, kScatter{0x8023E048}, kFinish{0x8023E054};
constexpr Text kTexture{0x8023E030}, kOtherTexture{0x8023E010};

constexpr Rgba kWhite = 0xFFFFFFFF, kClearWhite = 0xFFFFFF00, kBlack = 0x000000FF, kClear = 0;
constexpr u32 kTextureSlot = 3;
constexpr s32 kFlashKey = 35, kPieceKey = 12;
constexpr s32 kFadeFrames = 60, kTurnFrames = 180, kFlightFrames = 120;

// Which of the map's layers vanish before the pieces fly; -1 ends them.
constexpr Table<be_s32> kVanishingLayers{0x80230680};
// A full table needs no -1, as reading stops after six entries.
constexpr u32 kMostVanishing = 6;

constexpr Table<StringLine> kLines{0x8023DF50}, kOtherLines{0x8023DFA0};

// A white screen. What is tinted by the stage goes black under it.
struct FlashRect : RectObject {
    static constexpr Address kTable = 0x8023E060;

    Ptr<PlayStage> owner;

    void construct(PlayStage* owner_) {
        RectObject::construct({0, 0}, {640, 480}, kClearWhite);
        vtable = kTable;
        owner = owner_;
    }

    void draw() {
        RectObject::draw();
        // The tint is the inverse of the flash's alpha: 0 gives full white, 200 gives 55, and 255
        // gives black.
        u8 shade = u8(255 - get_colour().alpha);
        owner->overlay->set_colour({shade, shade, shade, 255});
    }
};
static_assert(sizeof(FlashRect) == 76);

}  // namespace

GUEST_FUNCTION(8001C0B0, FlashRect::draw)

GUEST_FUNCTION(8001AE50, StringSpriteObject::construct)
void StringSpriteObject::construct(PlayStage* owner_) {
    SimpleObject::construct(owner_, {kZero, kZero}, {kZero, kZero});
    vtable = kTable;
    // Paired with the decrement in destroy(), so the count holds as long as this object lives.
    ++owner->large_objects;
    // One flag picks both the table and the texture, which must go together: pieces name their
    // image by coordinates in that texture.
    bool other = owner->event_word & PlayStage::kRedVentLost;
    // The table ends with a line whose pieces are null.
    for (const StringLine* line = (other ? kOtherLines : kLines).begin(); line->pieces; ++line) add_line(*line);
    owner->request_texture(kTextureSlot, other ? kOtherTexture : kTexture);
    actions.append(wait(10));
    state_function = kFade;
}

GUEST_FUNCTION(8001B680, StringSpriteObject::destroy)
void* StringSpriteObject::destroy(s32 flag) {
    --owner->large_objects;
    pieces.destroy(-1);
    return SimpleObject::destroy(flag);
}

void StringSpriteObject::add_line(const StringLine& line) {
    const StringPiece* piece = line.pieces;
    // The end is tested after a piece is added, so a line must have at least one before the entry
    // of width 0 that closes it.
    do {
        ImageRect image{kTextureSlot, piece->x, piece->y, piece->width, piece->height, 0, 0, 0};
        DrawCommand command;
        build_draw_command(&command, &image);
        command.flags |= line.flags;
        // Piece places are stored at half size: {32, 8} becomes {64, 16}, counted from the line's
        // own place.
        command.position += Vec2(piece->place + piece->place) + line.place;
        command.scale = {kPieceScale, kPieceScale};
        command.colour = kBlack;
        // Pieces mirrored by their line's flags get their pivot at their full height.
        if (command.flags & kMirrorY) command.pivot.y = command.size.y;
        pieces.push_back({command, {kZero, kZero}});
    } while ((++piece)->width != 0);
}

GUEST_FUNCTION(8001B720, StringSpriteObject::update)
void StringSpriteObject::update() {
    state_function.call(this);
    if (state == kFinished) owner->overlay->set_colour(kWhite);  // the flash didn't fade all the way
}

GUEST_FUNCTION(8001B750, StringSpriteObject::state_fade)
void StringSpriteObject::state_fade() {
    flash = create<FlashRect>(owner);
    flash->set_key(kFlashKey);
    children.append_all({make_colour_tween(flash, kClearWhite, kWhite, kFadeFrames, kFadeExponent), flash});

    const GuestVector<Ptr<TileLayer>>& layers = owner->stage_map()->layers;
    LockedList *darken = together({}), *vanish = together({});
    for (TileLayer* layer : layers)
        darken->append(make_colour_tween(layer, layer->get_colour(), kBlack, kFadeFrames, kFadeExponent));
    for (u32 i = 0; i < kMostVanishing && kVanishingLayers[i] != -1; ++i) {
        u32 number = u32(kVanishingLayers[i]);
        if (number >= layers.size()) continue;  // not every map has it
        // Starts from black because darken has left the layer so by then.
        vanish->append(make_colour_tween(layers[number], kBlack, kClear, kFadeFrames, kFadeExponent));
    }
    // Kept in its own list so that state_scatter can tell by its being empty that the fade is
    // over.
    layer_fade = make_parallel_list(0);
    // Darkening, pause and vanishing follow one another: 60 + 30 + 60 = 150 frames. The flash
    // takes only the first 60 to reach full white.
    layer_fade->append(sequence({darken, wait(30), vanish}));
    children.append(layer_fade);
    state_function = kScatter;
}

GUEST_FUNCTION(8001BB90, StringSpriteObject::state_scatter)
void StringSpriteObject::state_scatter() {
    if (!layer_fade || !layer_fade->empty()) return;
    // All layers go, also those that were only darkened.
    for (TileLayer* layer : owner->stage_map()->layers) layer->hide();
    // The list is empty but still a child, so it is finished before the pointer is dropped.
    layer_fade->finish();
    layer_fade = nullptr;

    LockedList* flights = together({});
    for (const PieceCommand& piece : pieces) flights->append(make_flight(piece.command));
    sound_interface->play_sound(kSoundTextFlight);
    owner->stage_map()->clear_grid();
    LockedList* fade = make_colour_tween(flash, kWhite, kClearWhite, 30, kFadeExponent);
    // finish_later(flash) stands last because the tween before it still works on the flash.
    actions.append_all({flights, fade, finish_later(flash)});
    state_function = kFinish;
}

// The pieces on the left go first.
TaskNode* StringSpriteObject::make_flight(const DrawCommand& command) {
    auto* piece = static_cast<ModelInstanceB*>(game_new(sizeof(ModelInstanceB)));
    piece->construct_copy(command);
    // Stored places are relative to the map; taking off the scroll gives the place on the screen.
    piece->set_position(command.position - owner->stage_map()->scroll);
    piece->set_scale(kPieceScale);
    piece->set_key(kPieceKey);
    piece->set_colour(kBlack);
    children.append(piece);

    Vec2 place = piece->get_position();
    // One frame for each 10 units from the left, but at least 1: x 240 waits 24, while x 5 gives 0
    // and so waits 1.
    s32 delay = std::max(to_s32(std::nearbyint(place.x)) / 10, 1);
    f32 angle = random_generator->next_float(kLeastTurn, kMostTurn);
    f32 down = random_generator->next_float(kHighest, kLowest);
    Vec2 goal = place + Vec2{kAside, down};
    // Flight and turn start together, but the turn lasts 60 frames longer, so a piece is done
    // after its delay and 180 frames.
    return sequence({wait(delay), together({make_move_action(piece, place, goal, kFlightFrames, kFlightExponent),
                                            make_rotation_action(piece, kTurnFrames, kZero, angle, kTurnExponent)})});
}

GUEST_FUNCTION(8001C0A0, TaskNode::finish)
GUEST_FUNCTION(8001BB50, TaskNode::destroy)
GUEST_FUNCTION(8001C120, TaskNode::destroy)
GUEST_FUNCTION(8001C5A0, TaskNode::destroy)

// Where the pieces and their lines are, and the pictures of CurvedStripObject.

namespace {

constexpr Vec2i kUpperPlaces[] = {
    {24, 8},  {32, 8},  {48, 8},  {48, 8},  {64, 8},  {88, 8},  {96, 8},  {112, 8}, {112, 8},
    {128, 8}, {152, 8}, {160, 8}, {176, 8}, {176, 8}, {192, 8}, {216, 8}, {224, 8}, {240, 8},
    {240, 8}, {256, 8}, {280, 8}, {288, 8}, {304, 8}, {304, 8}, {320, 8},
};
constexpr Vec2i kLowerPlaces[] = {
    {24, 208},  {32, 216},  {48, 208},  {48, 208},  {64, 208},  {88, 208},  {96, 216},  {112, 208}, {112, 208},
    {128, 208}, {152, 208}, {160, 216}, {176, 208}, {176, 208}, {192, 208}, {216, 208}, {224, 216}, {240, 208},
    {240, 208}, {256, 208}, {280, 208}, {288, 216}, {304, 208}, {304, 208}, {320, 208}, {344, 224},
};
constexpr Vec2i kMiddlePlaces[] = {
    {64, 0},  {56, 16}, {72, 8},  {72, 16}, {80, 8},  {40, 24},  {64, 24}, {80, 24}, {88, 24},  {88, 32},  {96, 40},
    {40, 40}, {24, 48}, {40, 48}, {56, 40}, {96, 40}, {112, 56}, {16, 64}, {24, 64}, {64, 48},  {88, 48},  {96, 56},
    {56, 56}, {80, 56}, {-2, 72}, {24, 88}, {40, 72}, {56, 80},  {72, 72}, {88, 72}, {112, 72}, {128, 80},
};

// Writes only the places; the rest of each entry must already be in the table, which needs room
// for count entries.
template<u32 count> void place_pieces(Address first, const Vec2i (&places)[count]) {
    for (u32 i = 0; i < count; ++i) at<StringPiece>(first)[i].place = {places[i].x, places[i].y};
}

void sprite_tables_static_init() {
    constexpr ImageRect kStripImages[] = {
        {11, 0, 156, 512, 52, 256, 0, 0},
        {11, 0, 32, 512, 52, 256, 0, 0},
        {12, 0, 0, 32, 88, 16, 44, 0},
    };
    std::copy(std::begin(kStripImages), std::end(kStripImages), at<ImageRect>(0x802D6450));
    place_pieces(0x8023D740, kUpperPlaces);
    place_pieces(0x8023D9B0, kLowerPlaces);
    place_pieces(0x8023DC38, kMiddlePlaces);

    constexpr Constant<f32> kStartX{0x8039B8B0}, kLeftX{0x8039B8B4}, kRightX{0x8039B8B8};
    constexpr Constant<f32> kTop{0x8039B830}, kMiddle{0x8039B868};
    for (const Table<StringLine>& lines : {kLines, kOtherLines}) {
        auto* line = at<StringLine>(lines.address);
        line[0].place = line[1].place = {kStartX, kTop};
        line[2].place = {kLeftX, kMiddle};
        line[3].place = {kRightX, kMiddle};
    }
    pair_static_init<0x8039A630, 0x8039B8AC, 0x8039B830>();
}

}  // namespace

GUEST_FUNCTION(8001C5E0, sprite_tables_static_init)
