#pragma once

#include "guest/input/controller_buttons.h"
#include "guest/menus/title_screen.h"
#include "guest/saves/save_manager.h"
#include "guest/stage_play/play_setup.h"
#include "tests/support/play.h"

// The title screen and its pages, with a player who presses buttons.
class MenuTest : public PlayTest {
protected:
    void SetUp() override {
        PlayTest::SetUp();
        save_manager = create<SaveManager>();
        save_manager->can_save = 0;
        run_frame();
        open_title();
    }

    void open_title() {
        setup = static_cast<PlaySetup*>(game_new(sizeof(PlaySetup)));
        title = create<TitleScreen>(setup, TitleScreen::kNoRecord);
        controls = title->controls;
        scene->children.append(title);
    }
    void open_menu() {
        run_frames(30);
        press(kConfirmButton);
    }

    void press(u32 buttons) {
        for (u32 held : {0u, buttons, 0u}) {
            if (is_over()) return;
            controls->previous = controls->held;
            controls->held = held;
            run_frame();
        }
    }
    void press_all(std::initializer_list<u32> buttons) {
        for (u32 button : buttons) press(button);
    }

    TitleScreen* title;
    RemoteChannel* controls;  // that the page reads
    PlaySetup* setup;
};
