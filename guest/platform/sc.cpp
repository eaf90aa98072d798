#include "guest/platform/sc.h"

#include "runtime/shell/settings.h"

u32 SCGetLanguage() { return 1; }  // English
u32 SCGetAspectRatio() { return g_cfg.widescreen; }
u32 SCGetSoundMode() { return 1; }
u32 sc_get_config_word() { return 0; }
