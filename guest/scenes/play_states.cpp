/*
 * Carries a play from its start through pauses and questions to the offer of its record. Each
 * state does its share and puts the next one into state_function. A pause or question is appended
 * to actions and given the address of an answer field, which the following state reads. The stage
 * stands still from pause() until such a state resumes it or clears the play. result is reset
 * before the stage gets its address, and is read again once the play has ended.
 */
#include "guest/data/game_params.h"
#include "guest/data/input_recording.h"
#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/data/text_table.h"
#include "guest/display/screen_fader.h"
#include "guest/input/controller_input.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/text_block.h"
#include "guest/menus/title_screen.h"
#include "guest/platform/home_menu.h"
#include "guest/play_scene/copy_pass.h"
#include "guest/play_scene/mode_select_screen.h"
#include "guest/saves/record_list_panel.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_manager.h"
#include "guest/scenes/first_scene.h"
#include "guest/scenes/pause_screen.h"
#include "guest/scenes/widget_screen.h"
#include "guest/stage_play/play_stage.h"

#include <cstring>

namespace {

constexpr Constant<Member> kShowTitleAfterDamage{0x802425F0}, kShowTitleAfterNothing{0x802425FC};
constexpr Constant<Member> kWatchPlay{0x80242608}, kWatchPlayAfterNotice{0x80242694}, kWatchPlayAfterPause{0x802426A0};
constexpr Constant<Member> kAfterPauseOfReplay{0x80242664}, kAfterFullNotice{0x80242670}, kAfterPause{0x8024267C};
constexpr Constant<Member> kOfferRecords{0x8024264C}, kOfferRecordsAfterNotice{0x80242688};
constexpr Constant<Member> kOfferRecordsAfterPause{0x802426B8}, kPreparePlay{0x802426AC};
constexpr Constant<Member> kSave{0x80242658}, kSaveAfterPause{0x802426C4}, kSaveAfterRecords{0x802426DC};

constexpr Text kDamagedReport{0x80242614}, kNothingReport{0x80242634};
constexpr Table<be_u32> kLives{0x80231970};           // by the player's choice
constexpr u32 kUsualLives = 3, kUsualExtendRule = 0;  // of plays that are recorded

constexpr u32 kFullQuestion = 16;
constexpr s32 kLockedFrames = 60;

// Holds a question over the standing play, until the button that answered it is released.
struct DialogHolder : FrameworkObject {
    static constexpr Address kTable = 0x80242710;

    Ptr<RemoteChannel> controls;

    // The flag goes to 0 here and back to 1 in destroy, so it is 0 for as long as the holder
    // exists. Two holders at the same time would break that, as the first one destroyed sets it
    // again.
    void construct(RemoteChannel* controls_, TaskNode* question) {
        FrameworkObject::construct();
        vtable = kTable;
        controls = controls_;
        play_scene_copy_pass_flag = 0;
        actions.append(question);
    }
    void* destroy(s32 flag) {
        play_scene_copy_pass_flag = 1;
        return FrameworkObject::destroy(flag);
    }
    // Looks at whether the button is held, not at the moment of the press: one that is still down
    // keeps the holder alive, and one that is already up ends it at once.
    void update() {
        if (!(controls->held & kConfirmButton)) finish();
    }
};
static_assert(sizeof(DialogHolder) == 116);

}  // namespace

GUEST_FUNCTION(80073610, DialogHolder::destroy)
GUEST_FUNCTION(800735F0, DialogHolder::update)

GUEST_FUNCTION(80072770, FirstScene::start_play)
void FirstScene::start_play() {
    // inputs is emptied before add_controls gets it, so that the new play starts with just the
    // controls made here.
    inputs->clear();
    controls = add_controls(inputs);
    recording->rewind(0);
    is_replay = 0;

    u32 version = 0, difficulty = u32(save_data->difficulty);
    u32 lives = kLives[u32(save_data->lives_choice)], extend_rule = u32(save_data->extra_life_choice);
    // Ranked plays start with 3 lives and rule 0 whatever the options say, and so do replays. A
    // replay that began with other numbers would run the recorded buttons against another course
    // of events.
    if (setup.kind == kRankedPlay || setup.kind == kReplay) lives = kUsualLives, extend_rule = kUsualExtendRule;
    if (setup.kind == kReplay) {
        const SavedPlay* saved = load_replay();
        // load_replay has already chosen the state that follows, so nothing may be put into
        // state_function on this path.
        if (!saved) return;
        version = saved->version;
        difficulty = saved->difficulty;
        is_replay = 1;
    }

    // The history has to be empty too: end_play compares its length with the loop number.
    result.ended = result.score = result.stage = result.loop = 0;
    result.score_history.clear();
    stage = static_cast<PlayStage*>(game_new(sizeof(PlayStage)));
    stage->construct_for_play(&result, this, is_replay, version, difficulty, lives, extend_rule, setup);
    play->append(stage);
    play_is_unsaved = !is_replay;
    state_function = kWatchPlay;
}

// -> null when there is none to show; then the title comes back.
const SavedPlay* FirstScene::load_replay() {
    // The cast also rejects negative slots: -1 becomes 0xFFFFFFFF, which is not below
    // kRecordSlots, and so counts as no replay.
    u32 slot = u32(setup.record_slot);
    auto* saved = slot < kRecordSlots ? reinterpret_cast<const SavedPlay*>(record_table->slot_data(slot)) : nullptr;
    if (!saved) {
        OSReport(kNothingReport);
        state_function = kShowTitleAfterNothing;
        return nullptr;
    }
    // Null here means that the slot's data doesn't hold a usable recording for its size. One that
    // is at its end right after expanding has nothing to play and counts as damaged too. The ship
    // is taken only after both checks, so a damaged replay leaves it as it was.
    if (const u8* buttons = saved->recording(record_table->slots[slot].size)) {
        recording->load(buttons, saved->recording_size());
        recording->expand(saved->packed);
        if (!recording->at_end()) {
            take_ship(saved->ship_kind);
            return saved;
        }
    }
    OSReport(kDamagedReport);
    // Slots count from 0 in the code but from 1 in the report: slot 0 is reported as 1.
    OSReport("%s is damaged in slot %u", save_manager->catalog->files[SaveManager::kRecords].name, slot + 1);
    state_function = kShowTitleAfterDamage;
    return nullptr;
}

GUEST_FUNCTION(80072C80, FirstScene::watch_play)
void FirstScene::watch_play() {
    // Has to come first, as the other branches use the stage, which lives in this list. For the
    // same reason this path goes on without end_play.
    if (play->empty()) {
        state_function = setup.kind == kRankedPlay ? kOfferRecords : kSave;
    } else if (is_replay) {
        watch_replay();
    } else if (setup.kind == kRankedPlay && !full_noticed && recording->is_full()) {
        tell_recording_is_full();
    } else if (!stage->cant_pause && controls->pressed() & kStartButton) {
        pause_play(0);
        state_function = kAfterPause;
    }
}

// The end of the recording opens the same pause as the Start button. cant_pause isn't asked here,
// unlike in a play by the player.
void FirstScene::watch_replay() {
    u8 ended = u8(recording->at_end());
    if (!ended && !(controls->pressed() & kStartButton)) return;
    pause_play(ended);
    state_function = kAfterPauseOfReplay;
}

void FirstScene::pause_play(u8 replay_ended) {
    stage->pause();
    // Set before the screen gets its address: 0 goes on with the play and 1 leaves it. The answer
    // is a field of the scene, so it can still be read when the screen is gone.
    pause_answer = 0;
    actions.append(create<PauseScreen>(stage, &pause_answer, is_replay, replay_ended));
}

void FirstScene::tell_recording_is_full() {
    stage->pause();
    full_noticed = 1;
    full_answer = 0;
    auto* question = make_question(controls, text_get(kFullQuestion), &full_answer, 1, nullptr, kLockedFrames);
    actions.append(create<DialogHolder>(controls, question));
    state_function = kAfterFullNotice;
}

// Must not run before the question has ended: any answer but 1, including the 0 it was preset
// with, resumes the play.
GUEST_FUNCTION(80073010, FirstScene::after_full_notice)
void FirstScene::after_full_notice() {
    if (full_answer == 1) {
        end_play();
        state_function = kOfferRecordsAfterNotice;
    } else {
        stage->resume();
        state_function = kWatchPlayAfterNotice;
    }
}

// An answer other than 0 or 1 changes nothing, so the state stays and reads it again. On 1, a
// replay goes back to the title with its slot, a ranked play keeps its result for the records, and
// any other play is dropped without storing one.
GUEST_FUNCTION(800730B0, FirstScene::after_pause)
void FirstScene::after_pause() {
    if (pause_answer == 0) {
        stage->resume();
        state_function = kWatchPlayAfterPause;
    } else if (pause_answer != 1) {
        return;
    } else if (is_replay) {
        play->clear();
        actions.append(create<TitleScreen>(&setup, setup.record_slot));
        state_function = kPreparePlay;
    } else if (setup.kind == kRankedPlay) {
        end_play();
        state_function = kOfferRecordsAfterPause;
    } else {
        play->clear();
        state_function = kSaveAfterPause;
    }
}

// Who leaves between two loops has begun the next one, but the last one's score isn't in the history yet. The recording
// of a saved play is found by the number of its scores.
void FirstScene::end_play() {
    // Needs the stage, so it comes before the play is cleared. With loop 2 and one score in the
    // history, 1 < 2 adds the current score; with two scores already there nothing is added.
    stage->store_result(&result, 1);
    if (result.score_history.size() < result.loop) result.score_history.push_back(result.score);
    play->clear();
}

// The score goes into the rankings, and the recording among the saved plays.
GUEST_FUNCTION(80073250, FirstScene::offer_records)
void FirstScene::offer_records() {
    // Set first, so that the early returns lead to the same next state as the full way through.
    // Both callers' paths must have completed the score history, since its length goes into the
    // size of the record.
    state_function = kSaveAfterRecords;
    // Nothing was recorded, so there is neither a ranking nor a saved play to offer.
    if (recording->position() == 0) {
        record_answer = -1;
        return;
    }
    u32 difficulty = u32(save_data->difficulty), ship = u32(game_params->ship_kind);
    // Packed before the blocks are counted and the record is made, as both read the recording.
    recording->pack();
    u32 blocks = recording->saved_blocks(result.score_history.size());
    OnGuestStack<PlayRecord> record(recording, result.score, result.stage, result.loop, difficulty, ship, blocks,
                                    result.score_history);
    OnGuestStack<SaveData::RankingRecord> entry;
    // The name is copied only if its closing zero fits as well; a longer one is left out, not cut.
    if (std::strlen(save_data->player_name) < sizeof entry->name) std::strcpy(entry->name, save_data->player_name);
    // progress_a takes the loop and progress_b the stage, the reverse of the order in which
    // PlayRecord gets them.
    entry->score = result.score, entry->progress_b = result.stage, entry->progress_a = result.loop;
    entry->kind = ship;

    s32 fade_frames = game_params->fade_frames;
    screen_fader->fade_out(0);
    screen_fader->fade_in(fade_frames);
    auto* ranking = static_cast<WidgetScreen*>(game_new(sizeof(WidgetScreen)));
    // entry ends with this method; construct_for_record copies it into the screen before that.
    ranking->construct_for_record(controls, difficulty, entry);
    actions.append_all({wait(1), ranking});
    if (!save_manager->is_enabled()) return;
    auto* records = create<RecordListPanel>(u8(RecordListPanel::kSaves), controls, &record_answer, 0, record.get(), 1u);
    // Appended after the ranking, so the choice of a slot follows the entry of the name.
    actions.append(together({screen_fader->make_fade_from_black(fade_frames), records}));
}
