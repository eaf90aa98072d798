#pragma once

#include "runtime/core/types.h"

namespace game {
s32 main();
}
