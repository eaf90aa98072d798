/*
 * Decides what follows each step of a save job and puts the questions to the player. The check
 * states read what the worker or the flash memory reported and choose the next state. Each ask
 * function queues a question, and its after_ask partner reads the answer one state later. Damaged
 * files are dealt with first, then space, then missing files are made. Refusals lead to the
 * question about playing without saving, and a no there goes back to return_state, which must be
 * set on every way to it.
 */
#include "guest/kernel/power.h"
#include "guest/platform/nand.h"
#include "guest/saves/save_job.h"

namespace {

// Where each state leads. Where several lead to one function, the name also says what came before.
constexpr Constant<Member> kShowError{0x8029F0E4}, kAskToDelete{0x8029F0F0}, kCheckSpace{0x8029F0FC};
constexpr Constant<Member> kFinishTrue{0x8029F108};
constexpr Constant<Member> kShowErrorAfterDelete{0x8029F198}, kCheckSpaceAfterDelete{0x8029F1A4};
constexpr Constant<Member> kShowErrorAfterCheckSpace{0x8029F1D0}, kAskSpace{0x8029F1DC}, kAskFiles{0x8029F1E8};
constexpr Constant<Member> kCreateFiles{0x8029F1F4}, kShowErrorAfterWrite{0x8029F398};
constexpr Constant<Member> kFinishTrueAfterWrite{0x8029F3B0}, kFinishTrueAfterAll{0x8029F3A4};

constexpr Constant<Member> kAfterAskToDelete{0x8029F114}, kAskToDeleteAgain{0x8029F180};
constexpr Constant<Member> kDeleteDamaged{0x8029F174}, kAskToPlayOnAfterDelete{0x8029F18C};
constexpr Constant<Member> kAfterAskSpace{0x8029F200}, kAskSpaceAgain{0x8029F258};
constexpr Constant<Member> kAskToPlayOnAfterSpace{0x8029F264}, kAskToManageAfterSpace{0x8029F270};
constexpr Constant<Member> kAfterAskFiles{0x8029F27C}, kAskFilesAgain{0x8029F29C};
constexpr Constant<Member> kAskToPlayOnAfterFiles{0x8029F2A8}, kAskToManageAfterFiles{0x8029F2B4};
constexpr Constant<Member> kAfterAskToManage{0x8029F2C0}, kAskToManageAgain{0x8029F314};
constexpr Constant<Member> kGoToDataManager{0x8029F308}, kAskToPlayOnAfterManage{0x8029F320};
constexpr Constant<Member> kAfterAskToPlayOn{0x8029F32C}, kFinishFalse{0x8029F35C};
constexpr Constant<Member> kAskToPlayOnAfterError{0x8029F18C}, kBeginAgain{0x8029F458};

// The keys of messages and choices.
constexpr Text kDamagedQuestion{0x8029F120}, kDeleteChoice{0x8029F138}, kKeepChoice{0x8029F150};
constexpr Text kDeletedMessage{0x8029F1B0};
constexpr Text kSpaceQuestion{0x8029F20C}, kFilesQuestion{0x8029F288};
constexpr Text kPlayOnChoice{0x8029F220}, kManageChoice{0x8029F23C};
constexpr Text kManageQuestion{0x8029F2CC}, kWithoutSavingQuestion{0x8029F338}, kYesChoice{0x8029F2EC},
    kNoChoice{0x8029F2FC};

constexpr Text kErrorReport{0x8029F3BC};
constexpr Text kOtherError{0x8029F3DC}, kAccessError{0x8029F3F4}, kFatalError{0x8029F408}, kSpaceError{0x8029F420},
    kFullError{0x8029F440};

constexpr u32 kShownBlock = 128 << 10, kBlock = 16 << 10;  // the player is told larger blocks

}  // namespace

GUEST_FUNCTION(800BF4E0, SaveJob::state_check_result)
void SaveJob::state_check_result() {
    // True if at least one file has the status; false for an empty catalogue.
    auto any = [&](FileStatus status) {
        for (const SaveFileRecord& file : catalog->files)
            if (file.status == status) return true;
        return false;
    };
    // The order matters: after a failure the statuses aren't looked at, and damaged files come
    // before missing ones, because deleting them leads on to the space check and the making of
    // files anyway. A file that is kTakenInPart counts as neither and lets the job finish.
    if (!succeeded) state_function = kShowError;
    else if (any(kDamaged)) state_function = kAskToDelete;
    else if (any(kMissing)) state_function = kCheckSpace;
    else state_function = kFinishTrue;
}

GUEST_FUNCTION(800BFA70, SaveJob::state_check_space)
void SaveJob::state_check_space() {
    // Fills space, which ask_space reads later. Lacking blocks are asked about before lacking
    // files, so when both are short the player first hears about the blocks.
    if (!nand_free_space_check(catalog, &space)) state_function = kShowErrorAfterCheckSpace;
    else if (space.lacking_blocks != 0) state_function = kAskSpace;
    else if (space.lacking_files != 0) state_function = kAskFiles;
    else state_function = kCreateFiles;
}

GUEST_FUNCTION(800BF8A0, SaveJob::state_delete_damaged)
void SaveJob::state_delete_damaged() {
    if (!nand_delete_damaged(catalog)) {
        state_function = kShowErrorAfterDelete;
        return;
    }
    OnGuestStack<GameString> text(catalog->text(kDeletedMessage));
    // Unlike the message during work, this one is made with input, and the next state waits until
    // it is done.
    actions.append(dialogs->call<SaveDialogHost::vt::make_message>(text.get(), 1));
    // The deleted files have to be made again, so this goes straight to the space check without
    // another look at the statuses.
    state_function = kCheckSpaceAfterDelete;
}

GUEST_FUNCTION(800C08E0, SaveJob::state_check_written)
void SaveJob::state_check_written() {
    // Both ways out of a success end the job with saving possible; ends_otherwise only picks
    // between two entries for that.
    if (!succeeded) state_function = kShowErrorAfterWrite;
    else state_function = ends_otherwise ? kFinishTrueAfterAll : kFinishTrueAfterWrite;
}

// The console would have to be switched off now. Here the play goes on, and the next save tries again. But before the
// saved data has been read, nothing may be written over it: the player can only try again now, or play without saving.
GUEST_FUNCTION(800C09B0, SaveJob::show_error)
void SaveJob::show_error() {
    s32 result = catalog->result;
    OSReport(kErrorReport, result);
    Text message = kOtherError;
    // Results not listed keep the general message. Only -4 also sets the global error byte, which
    // outlasts this job.
    switch (result) {
    case -2:
    case -3: message = kAccessError; break;
    case -4:
        message = kFatalError;
        g_flash_error_byte = 1;
        break;
    case kNandNoSpace: message = kSpaceError; break;
    case -11: message = kFullError; break;
    }
    OnGuestStack<GameString> text(catalog->text(message));
    actions.append(dialogs->call<SaveDialogHost::vt::make_message>(text.get(), 1));
    // A no to playing without saving starts the job's own work again, since state_begin calls
    // start through the table. A write job doesn't get to that question, so the value has no
    // effect there.
    return_state = kBeginAgain;
    // The table tells which kind of job this is. A write job ends with can_save at 1, so later
    // saves are still tried; check and read jobs let the player choose.
    state_function = vtable == SaveWriteJob::kTable ? kFinishTrue : kAskToPlayOnAfterError;
}

void SaveJob::ask(const GameString& question, const Text& choice_0, const Text& choice_1, const Member& next) {
    // 1 means choice_0, and the after_ask functions take anything else as choice_1. Setting it
    // here keeps the answer to an earlier question from being read again.
    answer = 1;
    OnGuestStack<GameString> text(question), first(catalog->text(choice_0)), second(catalog->text(choice_1));
    // The answer is a member because the question is still open when this function returns; only
    // the next state may read it.
    actions.append(dialogs->call<SaveDialogHost::vt::make_question>(text.get(), first.get(), second.get(), &answer));
    state_function = next;
}

// Shall the damaged files go?
GUEST_FUNCTION(800BF600, SaveJob::ask_to_delete)
void SaveJob::ask_to_delete() { ask(catalog->text(kDamagedQuestion), kDeleteChoice, kKeepChoice, kAfterAskToDelete); }

GUEST_FUNCTION(800BF830, SaveJob::after_ask_to_delete)
void SaveJob::after_ask_to_delete() {
    // Keeping the files leads to the question about playing without saving, and a no there comes
    // back here: answer 0 sets return_state, and the second refusal takes it.
    if (answer != 1) return_state = kAskToDeleteAgain;
    state_function = answer == 1 ? kDeleteDamaged : kAskToPlayOnAfterDelete;
}

// There is no room.
GUEST_FUNCTION(800BFB60, SaveJob::ask_space)
void SaveJob::ask_space() {
    char question[1024];
    // Rounded up to the larger blocks, eight small ones to each: 8 blocks give (131072 + 131071) /
    // 131072 = 1, and 9 give (147456 + 131071) / 131072 = 2. The number comes from blocks, not
    // from the lacking_blocks that led here.
    game_sprintf(question, catalog->text(kSpaceQuestion).c_str(),
                 (space.blocks * kBlock + kShownBlock - 1) / kShownBlock);
    ask(question, kPlayOnChoice, kManageChoice, kAfterAskSpace);
}

GUEST_FUNCTION(800BFE30, SaveJob::after_ask_space)
void SaveJob::after_ask_space() {
    // Set only for the direct way to the question about playing on. The other way passes through
    // after_ask_to_manage, which sets its own return.
    if (answer == 1) return_state = kAskSpaceAgain;
    state_function = answer == 1 ? kAskToPlayOnAfterSpace : kAskToManageAfterSpace;
}

// There are too many files.
GUEST_FUNCTION(800BFEA0, SaveJob::ask_files)
void SaveJob::ask_files() { ask(catalog->text(kFilesQuestion), kPlayOnChoice, kManageChoice, kAfterAskFiles); }

GUEST_FUNCTION(800C00D0, SaveJob::after_ask_files)
void SaveJob::after_ask_files() {
    // As with the space question, 1 is the choice to play on, and a later no repeats this
    // question.
    if (answer == 1) return_state = kAskFilesAgain;
    state_function = answer == 1 ? kAskToPlayOnAfterFiles : kAskToManageAfterFiles;
}

// Leave the game to make room?
GUEST_FUNCTION(800C0140, SaveJob::ask_to_manage)
void SaveJob::ask_to_manage() { ask(catalog->text(kManageQuestion), kYesChoice, kNoChoice, kAfterAskToManage); }

GUEST_FUNCTION(800C0370, SaveJob::after_ask_to_manage)
void SaveJob::after_ask_to_manage() {
    // After a no the player may still play without saving; refusing that too brings this question
    // back, not the one about space or files before it.
    if (answer != 1) return_state = kAskToManageAgain;
    state_function = answer == 1 ? kGoToDataManager : kAskToPlayOnAfterManage;
}

// Play without saving?
GUEST_FUNCTION(800C03E0, SaveJob::ask_to_play_on)
void SaveJob::ask_to_play_on() { ask(catalog->text(kWithoutSavingQuestion), kYesChoice, kNoChoice, kAfterAskToPlayOn); }

// The only state here that ends the job with saving switched off. Otherwise it follows
// return_state, so the player goes round until one of the questions is accepted.
GUEST_FUNCTION(800C0610, SaveJob::after_ask_to_play_on)
void SaveJob::after_ask_to_play_on() { state_function = answer == 1 ? Member(kFinishFalse) : return_state; }
