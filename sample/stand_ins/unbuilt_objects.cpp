#include "guest/kernel/lists.h"

// What creates objects whose classes aren't built yet. In their place comes something that is gone at once, so that the
// sample can have all of them already.

namespace {

constexpr Address kConstructors[] = {
    0x80012A80, 0x80018D30, 0x8001A150, 0x8001A240, 0x8001A9F0, 0x8001AE50, 0x8003B770, 0x8003DD50, 0x8003EB00,
    0x80053060, 0x8005D310, 0x8005D660, 0x80061400, 0x80062760,
};

struct Nobody : TaskNode {
    static constexpr Address kTable = 0x803BF340;
};

void create_nobody(Ctx* ctx) {
    auto* node = at<TaskNode>(ctx->r[3]);
    node->construct(Nobody::kTable);
    node->finish();
}

void stand_in(Address address, GuestFunction function) {
    if (!function_at(address)) register_function(address, function, "not built yet");
}

void stand_in_for_unbuilt_objects() {
    for (Address address : kConstructors) stand_in(address, create_nobody);
}

}  // namespace

GUEST_FUNCTION(F0FF0060, stand_in_for_unbuilt_objects)
