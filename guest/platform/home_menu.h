#pragma once

#include "guest/platform/kpad.h"

// The menu behind the HOME button: a look of our own, over the picture that the game has left on the screen. The game
// hands over the files of the console's menu; these aren't needed here.

struct HomeMenuData {
    Ptr<u8> files[4];
    Ptr<u8> work;
    be_u32 sound_callback;
    be_u32 unused_a;
    be_u32 language;  // as SCGetLanguage says
    be_u32 unused_b[2];
    be_u32 last_file_size;
    be_u32 work_size;
    be_f32 factors[3];
    be_u32 unused_c;
};
static_assert(sizeof(HomeMenuData) == 64 && offsetof(HomeMenuData, factors) == 48);

struct HBMPointer {
    be_f32 x, y;  // on the screen, from -1 to 1; down is positive
};

struct HBMKPadData {
    Ptr<KPADStatus> status;  // null: no controller
    HBMPointer pointer;
    be_u32 type;  // a RemoteType
};
static_assert(sizeof(HBMKPadData) == 16);

enum HomeMenuResult : s32 { kBackToGame = 0, kToSystemMenu = 1, kRestartGame = 2, kLaunchProgram = 4 };

void HBMCreate(HomeMenuData* data);  // which stays the menu's
void HBMInit();                      // opens it

// Whether a play runs, or has ended and isn't saved yet. The menu then asks before it restarts or quits.
extern bool play_is_unsaved;

// One frame. Negative while the menu is open; hbm_get_result then says how it has ended.
s32 HBMCalc(const HBMKPadData (&controllers)[4]);
void HBMDraw();
HomeMenuResult hbm_get_result();
