/*
 * Builds a stage from nothing: pictures, lists, controls, map, script, gauge, displays, player and
 * enemy spawner, in an order where each part finds what it reads. What belongs to play goes into
 * members, which a lost life pauses; what has to run on goes straight into children. The start can
 * be a definition that the player chose, the beginning of a stage or a checkpoint in it.
 * queue_textures and show_stage_label are also used after a lost life, when the stage may have
 * changed.
 */
#include "guest/app/game_main.h"
#include "guest/app/video_system.h"
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/display/screen_fader.h"
#include "guest/display/text_object.h"
#include "guest/input/input_router.h"
#include "guest/kernel/frame_timer.h"
#include "guest/platform/gx.h"
#include "guest/play_scene/gauge_row.h"
#include "guest/play_scene/icon_row.h"
#include "guest/play_scene/number_display.h"
#include "guest/saves/save_data.h"
#include "guest/scenes/first_scene.h"
#include "guest/stage_play/display_places.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_points.h"
#include "guest/stage_play/texture_request_queue.h"
#include "guest/stage_runtime/enemy_spawner.h"
#include "guest/stage_runtime/stage_script.h"

namespace {

constexpr Constant<Member> kPlay{0x80242A48};
constexpr Constant<f32> kDisplayScale{0x8039CB60};

constexpr Text kShipPictures{0x80242A54}, kEnemyPictures{0x80242A6C}, kMorePictures{0x80242A80}, kSky{0x80242A98};
constexpr u32 kSkySlot = 15;

// What the stages need besides the pictures of their maps, by stage from 1 on.
struct StageTexture {
    be_u32 slot;
    Ptr<const char> path;  // null after the last
};
constexpr Table<Ptr<const StageTexture>> kStageTextures{0x80242C20};
// Entry 0 is out of reach, because queue_textures takes 0 to mean the stage of the map.
constexpr u32 kTextureLists = 8;

struct DisplayLabel {
    Ptr<const char> text;
    Vec2 unused;
};
constexpr Table<DisplayLabel> kLabels{0x80242A30};
constexpr Text kNoLabel{0x80398B90}, kStageLabel{0x80398B98};
constexpr Global<ImageRect> digits{0x802D7B38};  // from 0 on

// The player can move all of the displays together.
Vec2 on_screen(const Vec2& place) { return Vec2(Vec2i{save_data->texts_x, save_data->texts_y}) + place; }

}  // namespace

GUEST_FUNCTION(80075450, PlayStage::set_up)
void PlayStage::set_up() {
    // StageWaitObject loads slot 0 anew before each life, so its pictures and these have to stay
    // the same.
    video_system->load_texture_file(0, kShipPictures, kGXTlutRGB5A3);
    video_system->load_texture_file(1, kEnemyPictures, kGXTlutRGB5A3);
    video_system->load_texture_file(6, kMorePictures, kGXTlutRGB5A3);
    video_system->load_opaque_texture_file(kSkySlot, kSky);

    members = make_parallel_list(0);
    children.append(members);
    add_controls();
    // Outside members, so that pausing them does not hold up the music.
    music_actions = create<LockedList>(u8(0));
    children.append(music_actions);
    add_layers();
    scroll_tweens = make_parallel_list(0);
    members->append(scroll_tweens);

    // A chosen definition overrides the chosen start, so this has to come before loop and stage
    // are copied.
    if (plays_chosen_definition()) start_loop = 0, start_stage = 1, start_checkpoint = 0, unused_436 = 0;
    loop = start_loop;
    stage = start_stage;
    // Depends on loop, which is set just above: loop level 4 gives variant 1.
    map_variant = u32(loop_level()) % 3;  // the definition of the map asks for it

    map = create<StageMap>(this);
    if (map->mask_count == 0) give_up();  // there would be no ground
    map->definition_read(definition_path().c_str());
    members->append(map);
    // 0 takes the number from the map, so the map has to exist by now.
    queue_textures(0);
    set_whole_view(0);

    // The script has a constructor of its own for stages, so its memory is taken separately
    // instead of through create.
    script = static_cast<StageScript*>(game_new(sizeof(StageScript)));
    script->construct_for_stage(this);
    members->append(script);
    gauge_row = create<GaugeRow>(u8(0));
    members->append(gauge_row);
    // The list of items ends at the first 0.
    for (u32 item : game_params->gauge_items) {
        if (item == 0) break;
        gauge_row->add_item(item);
    }
    gauge_row->rebuild();
    gauge_row->clear_selection();
    gauge_row->save_items();
    add_displays();

    add_player();
    // Its constructor asks the stage for the map and copies the scroll position, so it comes after
    // the map.
    enemy_spawner = create<EnemySpawner>(this);
    members->append(enemy_spawner);
    stage_changes = create<LockedList>(u8(0));
    members->append(stage_changes);
    // Skips the records that the field already reaches, without creating their objects.
    enemy_spawner->seek(floored(map->scroll));

    if (const StagePoint* point = start_point()) {
        set_restart_point({f32(point->x), f32(point->y)}, point->view[0], point->view[1]);
        // Uses the player, the map, the spawner and the script, and reads the restart point set
        // above; it cannot move further up.
        place_at_start();
    }
    screen_fader->fade_in(game_params->fade_frames);
    frame_timer->enable();
    state_function = kPlay;
}

// The player's buttons go through the handlers in the order of their keys.
void PlayStage::add_controls() {
    auto* input = create<ControllerInput>();
    members->append(input);
    input_router = create<InputRouter>();
    members->append(input_router);
    controls = input_router->call<KpadUser::vt::channel>(0);

    // In a replay the recording's handler is the only one, so none is made for the controller.
    // Play modes other than these three get no handlers at all.
    if (play_mode == kReplay) {
        creator->recording->rewind(2);
        input_router->add_handler(0, create<InputHandlerD>(creator->recording));
    } else if (play_mode == kJourney || play_mode == kRankedPlay) {
        input_router->add_handler(1, create<InputHandlerA>(input->call<KpadUser::vt::channel>(0)));
        input_router->add_handler(2, create<InputHandlerTable>(input, this));
        input_router->add_handler(3, create<InputHandlerB>(input));
        input_router->add_handler(4, create<InputHandlerE>());
    }
    if (play_mode == kRankedPlay) {
        // Rewound before the handler gets it. Its key, 5, puts it behind the four handlers above.
        creator->recording->rewind(1);
        input_router->add_handler(5, create<InputHandlerC>(creator->recording));
    }
}

// Shifts the display by the player's setting and hands it back, so that callers can keep it.
// Anything made without this function has to call on_screen itself, as the icon row does.
template<class T> T* PlayStage::add_display(T* display, const Vec2& place) {
    display->set_position(on_screen(place));
    display->set_scale(kDisplayScale);
    display->set_key(1);
    members->append(display);
    return display;
}

void PlayStage::add_displays() {
    auto label = [](const char* text) { return create<TextObject>(text, kSmallFont, &current_draw_buffer_small); };
    add_display(label(kLabels[0].text), score_label_place);
    if (play_mode != kJourney) add_display(label(kLabels[1].text), high_score_label_place);

    // Both number displays are given this one rectangle by address, so it is filled in before they
    // are made.
    digits = {17, 8, 0, 8, 8, 0, 0, 0};
    score_display = add_display(create<NumberDisplay>(&digits, 8, u8(1)), score_place);
    score_display->set_value(score);
    high_score_display = add_display(create<NumberDisplay>(&digits, 8, u8(1)), high_score_place);
    high_score_display->set_value(high_score);
    // Made and then hidden, rather than left out, because add_score sets its value without testing
    // for null.
    if (play_mode == kJourney) high_score_display->hide();

    stage_label = add_display(label(kNoLabel), stage_label_place);
    // Needs stage_label, which is only set by the line above.
    show_stage_label();
    members->append(create<IconRow>(this, 0, on_screen(lives_place)));
}

GUEST_FUNCTION(80077640, PlayStage::show_stage_label)
void PlayStage::show_stage_label() {
    // The first loop has no label. After it both numbers are shown counted from 1: loop 1 in stage
    // 3 passes 2 and 3.
    if (loop == 0 || play_mode == kJourney) return stage_label->hide();
    char text[64];
    game_sprintf(text, kStageLabel, loop + 1, stage);
    stage_label->set_text(text);
    stage_label->show();
}

GameString PlayStage::definition_path() {
    // The first character of the chosen definition's name is not part of the path.
    return plays_chosen_definition() ? GameString(chosen_definition->c_str() + 1) : stage_file_name(s32(stage));
}

GUEST_FUNCTION(800760A0, PlayStage::queue_textures)
void PlayStage::queue_textures(u32 number) {
    // The map counts stages from 0 and the table from 1: map stage 2 takes list 3. Numbers past
    // the table and stages without a list ask for nothing.
    if (number == 0) number = u32(map->stage + 1);
    if (number >= kTextureLists || !kStageTextures[number]) return;
    // These are only requests; the files are loaded later, one by one.
    for (const StageTexture* texture = kStageTextures[number]; texture->path; ++texture)
        request_texture(texture->slot, texture->path);
}

// Where the player has chosen to start, or null: at the beginning of the stage.
const StagePoint* PlayStage::start_point() {
    // Checkpoint 0 stands for the beginning of the stage.
    if (plays_chosen_definition() || start_stage == 0 || start_checkpoint == 0) return nullptr;
    if (stage > stage_point_table->size()) return nullptr;
    // Stages and checkpoints both count from 1, so stage 2 with checkpoint 3 reads entry [1][2]. A
    // checkpoint past the end of the list gives null, like a stage without a list.
    const GuestVector<StagePoint>& points = stage_point_table.get()[stage - 1];
    return start_checkpoint <= points.size() ? &points[start_checkpoint - 1] : nullptr;
}
