#include "guest/platform/home_menu.h"

void HBMCreate(HomeMenuData*) {}
void HBMInit() {}
s32 HBMCalc(const HBMKPadData (&)[4]) { return 0; }
void HBMDraw() {}
HomeMenuResult hbm_get_result() { return kBackToGame; }
