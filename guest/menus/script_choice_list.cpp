/*
 * Moves a cursor through a list of scripts and plays the chosen one while the list's owner is
 * paused; the action that resumes the owner is queued behind the script layer. The viewer checks
 * its script and the confirm button, then queues its own end.
 */
#include "guest/menus/script_choice_list.h"

#include "guest/input/controller_buttons.h"
#include "guest/input/remote_channel.h"
#include "guest/kernel/delegate.h"
#include "guest/menus/menu_items.h"
#include "guest/stage_runtime/script_layer.h"
#include "guest/stage_runtime/stage_script.h"

struct ScriptEntry {
    be_u32 unused;
    Ptr<const char> path;
};
constexpr Table<ScriptEntry> kScripts{0x802311E8};

GUEST_FUNCTION(8009CBA0, ScriptChoiceList::destroy)
void* ScriptChoiceList::destroy(s32 flag) {
    items.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(80098D20, ScriptChoiceList::handle_input)
void ScriptChoiceList::handle_input() {
    // Cancel has no case, but being in the mask it keeps a confirm pressed together with it from
    // matching.
    switch (controls->pressed() & (kDirectionButtons | kCancelButton | kConfirmButton)) {
    case kUpButton: return move(-1);
    case kDownButton: return move(1);
    case kConfirmButton: return play_script();
    }
}

void ScriptChoiceList::move(s32 step) {
    s32 count = s32(items.size());
    // Adding count keeps the sum from going negative: with 5 items, up from 0 gives (0 - 1 + 5) %
    // 5 = 4. The list must not be empty, as count is the divisor.
    choice = (choice + step + count) % count;
    place_beside(cursor, items[u32(choice)]->get_position());
}

void ScriptChoiceList::play_script() {
    owner->pause();
    actions.append_all({create<ScriptLayer>(kScripts[u32(choice)].path), resume_later(owner), wait(1)});
}

GUEST_FUNCTION(8009A870, ScriptViewer::wait_script_or_confirm)
void ScriptViewer::wait_script_or_confirm() {
    if (script->done || controls->pressed() & kConfirmButton) actions.append_all({wait(1), finish_later(this)});
}
