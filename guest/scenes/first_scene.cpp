#include "guest/scenes/first_scene.h"

#include "guest/app/game_main.h"
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/data/text_table.h"
#include "guest/display/glyph_rows.h"
#include "guest/display/screen_fader.h"
#include "guest/kernel/delegate.h"
#include "guest/kernel/runtime_library.h"
#include "guest/kernel/worker.h"
#include "guest/menus/title_screen.h"
#include "guest/platform/home_menu.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/saves/save_tasks.h"
#include "guest/scenes/loading_display.h"
#include "guest/scenes/ranking_tables.h"
#include "guest/scenes/splash_screen.h"
#include "guest/sound/sound_interface.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_play/stage_points.h"
#include "guest/stage_runtime/script_layer.h"

namespace {

constexpr Constant<Member> kLoadFiles{0x8024250C}, kShowSplash{0x80242518}, kLoadStagePoints{0x80242554};
constexpr Constant<Member> kShowOpening{0x80242578}, kShowTitle{0x80242584}, kShowTitleAgain{0x802425B0};
constexpr Constant<Member> kPreparePlay{0x802425A4}, kStartPlay{0x802425BC}, kShowTitleAfterPlay{0x802426D0};

constexpr Global<u8> saves_unread{0x80398B3F};
constexpr Global<Ptr<const char>> stage_file{0x80398B40};  // its format
constexpr Text kOpeningScript{0x80242590}, kStoryScript{0x802425DC}, kDepartureScript{0x802425C8};
constexpr Constant<f32> kFullVolume{0x8039CB38};

constexpr u32 kLongestPlay = 0x200000;  // frames that a recording can have
constexpr s32 kWorker = 1;

void scene_file_static_init() {
    pair_static_init<0x8039A7F0, 0x8039CB3C, 0x8039CB40>();
    stage_point_table->construct();
    __register_global_object(&stage_point_table);
    messages->construct();
    __register_global_object(&messages);
}

}  // namespace

GUEST_FUNCTION(80073900, scene_file_static_init)
GUEST_FUNCTION(80073990, GuestVector<GuestVector<StagePoint>>::destroy)

GUEST_FUNCTION(800701A0, FirstScene::construct)
void FirstScene::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    recording = create<InputRecording>(0u, kLongestPlay);
    inputs = make_parallel_list(0);
    play = make_parallel_list(0);
    children.append_all({inputs, play});
    if (plays_chosen_definition()) build_glyph_rows();
    else load();
    state_function = kShowSplash;
}

GUEST_FUNCTION(800717F0, FirstScene::destroy)
void* FirstScene::destroy(s32 flag) {
    if (recording) recording->destroy(1);
    result.score_history.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(800718D0, FirstScene::update)

void FirstScene::load() {
    auto* display = create<LoadingDisplay>();
    auto* jobs = create<LockedList>(0);
    children.append_all({display, jobs});
    jobs->append(create<MemberCallJob>(kWorker, display, kLoadFiles));
    actions.append_all({wait_until_empty(jobs), finish_later(display)});
}

// Nothing may look at the saved data before this is over.
GUEST_FUNCTION(80071210, FirstScene::show_splash)
void FirstScene::show_splash() {
    if (saves_unread) {
        saves_unread = 0;
        actions.append(save_manager->create_watch_task());
    }
    if (!plays_chosen_definition()) actions.append(create<SplashScreen>());
    state_function = kLoadStagePoints;
}

GUEST_FUNCTION(80071900, FirstScene::load_stage_points)
void FirstScene::load_stage_points() {
    auto* map = create<StageMap>(nullptr);
    for (u32 i : times(kStages)) {
        char path[64];
        game_sprintf(path, stage_file.get(), i + 1);
        map->definition_read(path);
        GuestVector<StagePoint> points;
        for (const PlacementRecord& record : each<PlacementRecord>(map->records, map->record_count)) {
            if (record.type == PlacementRecord::kRestartPoint)
                points.push_back({record.x, record.y, {s32(record.param_a), s32(record.param_b)}});
        }
        stage_point_table->push_back(points);
    }
    delete_node(map);
    state_function = kShowOpening;
}

GUEST_FUNCTION(80072250, FirstScene::show_opening)
void FirstScene::show_opening() {
    ranking_tables_load();
    sound_interface->set_music_volume(f32(u32(save_data->music_volume)) / kFullVolume);
    sound_interface->set_effects_volume(f32(u32(save_data->effects_volume)) / kFullVolume);
    screen_fader->fade_out(0);
    actions.append_all({wait(1), create<ScriptLayer>(kOpeningScript)});
    state_function = kShowTitle;
}

GUEST_FUNCTION(80072380, FirstScene::show_title)
void FirstScene::show_title() {
    play_is_unsaved = false;
    actions.append(create<TitleScreen>(&setup, TitleScreen::kNoRecord));
    state_function = kPreparePlay;
}

GUEST_FUNCTION(800723F0, FirstScene::prepare_play)
void FirstScene::prepare_play() {
    full_noticed = 0;
    if (setup.kind == kOpening) {
        actions.append_all({wait(1), create<ScriptLayer>(kOpeningScript)});
        state_function = kShowTitleAgain;
        return;
    }
    if (setup.kind == kJourney || setup.kind == kRankedPlay) actions.append(create<ModeSelectScreen>());
    if (setup.kind == kJourney && setup.loop == 0 && setup.stage == 1 && setup.checkpoint == 0) tell_story();
    if (setup.kind == kReplay) screen_fader->fade_in(0);
    state_function = kStartPlay;
}

// What comes before the first stage. The choice of a ship clears the fader when it goes, so it gets dark after that.
void FirstScene::tell_story() {
    auto lit_up = [](const char* script) {
        return together({screen_fader->make_fade_from_black(game_params->fade_frames), create<ScriptLayer>(script)});
    };
    actions.append_all({wait(1), screen_fader->make_fade_from_clear(0), wait(1), lit_up(kStoryScript),
                        screen_fader->make_fade_from_clear(0), lit_up(kDepartureScript)});
}

GUEST_FUNCTION(800731F0, FirstScene::save)
void FirstScene::save() {
    actions.append(save_manager->create_job_task(SaveManager::kData, 1));
    state_function = kShowTitleAfterPlay;
}

GUEST_FUNCTION(80073760, FrameworkObject::destroy)
GUEST_FUNCTION(800737E0, FrameworkObject::destroy)
GUEST_FUNCTION(800736A0, TaskNode::nothing)
GUEST_FUNCTION(800736B0, TaskNode::nothing)
