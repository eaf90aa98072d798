#include "guest/data/saved_play.h"

#include "guest/data/difficulty.h"

constexpr u32 kShips = 5;

u64 SavedPlay::size() const {
    u64 scores = stage == 0 ? loop - 1 : u32(loop);
    return sizeof *this + scores * sizeof(be_u32) + recording_size();
}

const u8* SavedPlay::recording(u32 slot_size) const {
    if (slot_size < sizeof *this || head_size != sizeof *this) return nullptr;
    if (ship_kind >= kShips || difficulty >= kDifficulties || (stage == 0 && loop == 0)) return nullptr;
    if (size() > slot_size) return nullptr;
    return reinterpret_cast<const u8*>(this) + size() - recording_size();
}
