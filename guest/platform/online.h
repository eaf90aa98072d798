#pragma once

#include "runtime/core/types.h"

// All that is left of the console's online service: what it keeps of the player among the game's saved data.
struct DWCUserData {
    u8 unused_a[32];
    be_u32 flags;  // bit 0: changed since it was saved
    u8 unused_b[28];
};
static_assert(sizeof(DWCUserData) == 64);

inline bool dwc_user_data_is_dirty(const DWCUserData* user) { return user->flags & 1; }
inline void DWC_ClearDirtyFlag(DWCUserData* user) { user->flags &= ~1u; }
