#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/menus/flag_row_widget.h"
#include "guest/menus/selector_widget.h"
#include "guest/menus/string_label.h"
#include "guest/menus/text_box.h"
#include "guest/saves/save_data.h"
#include "tests/support/stage.h"

namespace {

class Widgets : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        current_draw_buffer_small = create<DrawCommandBuffer>(0x8000);
    }

    template<class T> static T* make(u32 count = 1) { return static_cast<T*>(game_new(count * sizeof(T))); }
    static const char* text(std::string_view text) {
        char* copy = make<char>(u32(text.size()) + 1);
        std::copy(text.begin(), text.end(), copy);
        copy[text.size()] = 0;
        return copy;
    }
};

}  // namespace

TEST_F(Widgets, SelectorsStepOverBarredValues) {
    auto* texts = make<Ptr<const char>>(5);
    for (u32 i = 0; i < 5; ++i) texts[i] = text(std::string(i + 1, 'x'));
    auto* value = make<be_s32>();
    auto* row =
        create<SelectorWidget>("CHOICE", texts, make<SelectorWidget::Layout>(), Vec2i{100, 50}, value, 0, 4, 0b10101u);
    struct Step {
        u32 button;
        s32 value, result;
    };
    for (Step s : {Step{kLeftButton, 0, 0},
                   {kRightButton, 2, 11},
                   {kRightButton, 4, 11},
                   {kRightButton, 4, 0},
                   {kLeftButton | kRightButton, 4, 0},
                   {kLeftButton, 2, 11}}) {
        EXPECT_EQ(row->input(s.button), s.result);
        EXPECT_EQ(*value, s.value);
    }
    EXPECT_EQ(row->right_arrow->position.x, 100 + 16 * 4);
    EXPECT_EQ(row->set_enabled_mask(0b00011), 1u);
    EXPECT_EQ(*value, 1);
    EXPECT_EQ(row->set_enabled_mask(0), 0u);
}

TEST_F(Widgets, FlagRowsShowAndChangeButtons) {
    auto* table = make<FlagRowWidget::Button>(3);
    table[0] = {0x100, 'A'}, table[1] = {0x200, 'B'};
    auto* buttons = make<be_u32>();
    *buttons = 0x200;
    auto* row = create<FlagRowWidget>("FIRE", Vec2i{0, 0}, table, buttons);
    auto shown = [&] { return std::string(row->letters[0]->text.c_str()) + row->letters[1]->text.c_str(); };
    EXPECT_EQ(shown(), "-B");
    EXPECT_EQ(row->input(0x300), 1);
    EXPECT_EQ(shown(), "A-");
    EXPECT_EQ(row->input(0x400), 0);
}

TEST_F(Widgets, NamesAreEnteredLetterByLetter) {
    auto* name = make<GameString>();
    auto* controls = make<RemoteChannel>();
    auto* list = make_parallel_list(0);
    auto* label = create<StringLabel>(name);
    list->append(label->create_text_box(controls));
    auto press = [&](u32 button, int times = 1) {
        while (times-- > 0)
            for (u32 held : {0u, button, button}) {
                controls->previous = controls->held;
                controls->held = held;
                current_draw_buffer_small->reset();
                list->tick();
            }
    };
    press(0, 2);
    press(kRightButton, 3);  // A, B, C
    press(kConfirmButton, 2);
    press(kLeftButton);
    press(kConfirmButton);
    EXPECT_EQ(*name, "CCB");
    press(kCancelButton);
    EXPECT_EQ(*name, "CC");
    press(kConfirmButton, 8);
    EXPECT_TRUE(list->empty());
    EXPECT_EQ(*name, "CCBBBBBB");
    EXPECT_EQ(std::string(save_data->player_name), "CCBBBBBB");
    EXPECT_EQ(label->text, "CCBBBBBB");
}
