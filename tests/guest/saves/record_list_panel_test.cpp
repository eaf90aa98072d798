#include "guest/saves/record_list_panel.h"
#include "guest/app/video_system.h"
#include "guest/data/input_recording.h"
#include "guest/data/record_table.h"
#include "guest/data/saved_play.h"
#include "guest/display/screen_fader.h"
#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/menus/buffered_text_list.h"
#include "guest/platform/gx.h"
#include "guest/saves/record_screen.h"
#include "guest/saves/save_manager.h"
#include "tests/support/offscreen.h"
#include "tests/support/stage.h"

namespace {

class SavedPlays : public StageTest {
protected:
    void SetUp() override {
        open_offscreen_display();
        GXInit(nullptr, 0);
        create<VideoSystem>();
        video_system->create_texture_target(kLayerSlotA, {640, 480}, kGXRGBA8);
        StageTest::SetUp();
        current_draw_buffer_small = create<DrawCommandBuffer>(0x20000u);
        screen_fader = create<ScreenFader>();
        record_table = create<RecordTable>();
        save_manager = create<SaveManager>();
        save_manager->can_save = 0;  // what is saved here is only the table
        controls = static_cast<RemoteChannel*>(game_new(sizeof(RemoteChannel)));
        result = static_cast<be_s32*>(game_new(sizeof(be_s32)));
        list = make_parallel_list(0);
        record.recording = create<InputRecording>(1u, 4000u);
        for (u32 i = 0; i < 1000; ++i) record.recording->write_buttons(i);
        record.score = 123400;
        record.stage = 3, record.loop = 1;
        record.score_history.push_back(100000);
        record.blocks = record.recording->saved_blocks(1);
    }

    void open(RecordListPanel::Mode mode) {
        list->append(create<RecordListPanel>(mode, controls, result, 0,
                                             mode == RecordListPanel::kSaves ? &record : nullptr, 0u));
        press(0);
    }
    void press(u32 button) {
        for (u32 held : {0u, 0u, 0u, button, 0u, 0u, 0u, 0u}) {
            controls->previous = controls->held;
            controls->held = held;
            current_draw_buffer_small->reset();
            draw_buffer_single->reset();
            list->tick();
        }
    }
    void press_all(std::initializer_list<u32> buttons) {
        for (u32 button : buttons) press(button);
    }

    PlayRecord record{};
    RemoteChannel* controls = nullptr;
    be_s32* result = nullptr;
    LockedList* list = nullptr;
};

constexpr u32 kConfirm = kConfirmButton, kYes = kLeftButton;

}  // namespace

TEST_F(SavedPlays, AreKeptPickedAndDeleted) {
    open(RecordListPanel::kSaves);
    press_all({kDownButton, kConfirm, kYes, kConfirm});
    ASSERT_GT(record_table->slot_blocks(1), 0u);
    auto* play = reinterpret_cast<const SavedPlay*>(record_table->slot_data(1));
    EXPECT_EQ(play->score, 123400u);
    EXPECT_EQ(play->loop, 1u);
    EXPECT_NE(play->recording(record_table->slot_blocks(1) * kRecordBlockSize), nullptr);
    press_all({kUpButton, kUpButton, kConfirm});
    for (int i = 0; i < 10; ++i) press(0);
    EXPECT_TRUE(list->empty());
    EXPECT_EQ(*result, -1);

    open(RecordListPanel::kPicks);
    press_all({kConfirm, kDownButton, kConfirm, kRightButton, kConfirm});  // the first slot is free
    EXPECT_TRUE(list->empty());
    EXPECT_EQ(*result, 1);

    open(RecordListPanel::kPicks);
    press_all({kDownButton, kConfirm, kRightButton, kRightButton, kConfirm, kYes, kConfirm});
    EXPECT_EQ(record_table->slot_blocks(1), 0u);
    EXPECT_TRUE(save_manager->catalog->files[SaveManager::kRecords].unsaved);  // and written if the game is closed here
    press_all({kUpButton, kUpButton, kConfirm});
    EXPECT_TRUE(list->empty());
}

TEST_F(SavedPlays, ThatDontFitAreRefused) {
    std::string large(4095 * kRecordBlockSize, 1);
    record_table->store(5, large.data(), u32(large.size()));
    open(RecordListPanel::kSaves);
    press_all({kConfirm, kConfirm});
    EXPECT_EQ(record_table->slot_blocks(0), 0u);
    press_all({kUpButton, kConfirm, kYes, kConfirm});  // and left without saving
    for (int i = 0; i < 10; ++i) press(0);
    EXPECT_TRUE(list->empty());
}

TEST_F(SavedPlays, ADamagedOneShowsNoMoreThanItHolds) {
    SavedPlay damaged{};
    damaged.loop = 0x7FFFFFFF;
    damaged.difficulty = damaged.ship_kind = 99;
    record_table->store(0, &damaged, sizeof damaged);
    auto* screen = create<RecordScreen>(controls, RecordListPanel::kPicks, 0u, result, 0u);
    EXPECT_EQ(screen->scores->row_count, (256 - 96) / 4 + 1);
    open(RecordListPanel::kPicks);
    press_all({kUpButton, kConfirm});
    EXPECT_TRUE(list->empty());
}
