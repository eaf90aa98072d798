#include "guest/app/table_functions.h"

#include "runtime/core/call.h"

#include <vector>

namespace {

struct Known {
    const char* function;
    std::vector<Address> places;  // words that hold its address
};

// The first to name an address has it: a class's table may hold what it inherits, so the common ones come first.
const Known kKnown[] = {
    {"TaskNode::destroy",
     {0x8029EC68, 0x8029ECA0, 0x8029ECE0, 0x8029EE80, 0x80246508, 0x80246010, 0x80246198, 0x80245F24, 0x80245F54,
      0x80245F84, 0x802464D8, 0x80246478, 0x8023E0E8, 0x8023F0E0, 0x8023D258, 0x80246140, 0x80245FB4}},
    {"TextObject::destroy", {0x80246338}},
    {"LockedList::destroy", {0x8029ED74, 0x8029ED38}},
    {"FrameworkObject::destroy", {0x8029ED20}},
    {"Delegate::run", {0x8029ECA4}},
    {"TaskNode::nothing", {0x8029ED2C, 0x8029EF20, 0x8029EF24, 0x8029EE74, 0x8029EDE4, 0x8029EC70, 0x8029ECA8,
                           0x8029ECE8, 0x8029EE88, 0x8023C0FC, 0x8023C100, 0x802465AC, 0x8029EFA4, 0x8029EFDC,
                           0x8024650C, 0x80246510, 0x80246018, 0x802461A0, 0x80245F2C, 0x80245F5C, 0x80245F8C,
                           0x802464E0, 0x80246480, 0x8023E0F0, 0x8023F0E8, 0x8023D260, 0x80243980, 0x80243BC8}},
    {"SystemManager::run", {0x80246A6C, 0x80246A74}},
    {"TaskNode::resume", {0x8029EC38}},
    {"TaskNode::pause", {0x8029EC44}},
    {"TaskNode::finish", {0x8029EC50}},
    {"LockedList::clear", {0x8029EC5C}},
};

}  // namespace

void register_table_functions() {
    for (const Known& known : kKnown) {
        const FunctionEntry* entry = function_named(known.function);
        for (Address place : known.places) {
            Address address = *at<be_u32>(place);
            if (address != 0 && !function_at(address)) register_function(address, entry->function, entry->name);
        }
    }
}
