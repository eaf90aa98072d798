/*
 * Runs the saving work on a worker's thread while a message is shown, and ends the job. step calls
 * the current state; state_begin calls the start of the derived job, which hands a Work to
 * start_work, and the state after it looks at the outcome. The worker and the states share
 * succeeded and the catalogue, so a state may read them only when the queued work is done.
 * finish_true and finish_false report through can_save whether the game can save.
 */
#include "guest/saves/save_job.h"

#include "guest/kernel/delegate.h"

namespace {

constexpr Constant<Member> kBeginCheck{0x8029F458}, kBeginRead{0x8029F490}, kBeginWrite{0x8029F4C0};
constexpr Constant<Member> kCheckResult{0x8029F0D8}, kCheckWritten{0x8029F374};

// In each of these: the key of the message, the function that the worker calls, and the table for
// its SaveWorkerJob.
constexpr SaveJob::Work kCheckFiles{{0x8029F470}, {0x8029F464}, 0x8029F590};
constexpr SaveJob::Work kReadFile{{0x8029F4A8}, {0x8029F49C}, 0x8029F540};
constexpr SaveJob::Work kWriteFile{{0x8029F4D8}, {0x8029F4CC}, 0x8029F4F0};
constexpr SaveJob::Work kCreateFiles{{0x8029F380}, {0x8029F368}, 0x8029F5E0};

constexpr s32 kWorker = 1;
constexpr s32 kMessageFrames = 30;  // at least, so that it can be read

}  // namespace

// Sets the table of the base, so a derived job must call this first and set its own table
// afterwards. The first state is also left to the derived job.
void SaveJob::construct(SaveDialogHost* dialogs_, SaveCatalog* catalog_, u8* can_save_) {
    FrameworkObject::construct();
    vtable = kTable;
    dialogs = dialogs_;
    catalog = catalog_;
    can_save = can_save_;
    ends_otherwise = 0;
}

GUEST_FUNCTION(800BF3C0, SaveJob::destroy)
GUEST_FUNCTION(800C2320, SaveJob::destroy)
GUEST_FUNCTION(800C23B0, SaveJob::destroy)
GUEST_FUNCTION(800C2440, SaveJob::destroy)
void* SaveJob::destroy(s32 flag) {
    // The dialogs belong to the job and go with it; catalog and can_save are only borrowed.
    game_delete(dialogs);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(800BF450, SaveJob::step)

void SaveJob::start_work(const Work& work) {
    OnGuestStack<GameString> text(catalog->text(work.message));
    TaskNode* message = dialogs->call<SaveDialogHost::vt::make_message>(text.get(), 0);
    children.append(message);
    // The message goes away when both the work and the wait are over: work of 5 frames still shows
    // it for 30, work of 90 frames for 90. finish_later stands behind the pair in the queue, so it
    // can't close the message early.
    actions.append_all({together({create<SaveWorkerJob>(work.worker_table, this, work.entry), wait(kMessageFrames)}),
                        finish_later(message)});
}

GUEST_FUNCTION(800BF480, SaveJob::state_begin)
void SaveJob::state_begin() {
    // Called through the table, so one state serves the check, read and write jobs.
    call<vt::start>();
    // start has only queued the work, so succeeded can't be read here but must wait for the next
    // state.
    state_function = kCheckResult;
}

GUEST_FUNCTION(800C0660, SaveJob::state_create_files)
void SaveJob::state_create_files() {
    start_work(kCreateFiles);
    state_function = kCheckWritten;
}

// Runs on the worker's thread. Its outcome is read by state_check_written, not by
// state_check_result as for the other kinds of work.
GUEST_FUNCTION(800C08A0, SaveJob::work_create_files)
void SaveJob::work_create_files() { succeeded = nand_safe_write(catalog); }

GUEST_FUNCTION(800C0960, SaveJob::finish_true)
void SaveJob::finish_true() {
    *can_save = 1;
    // The flag is written before the job ends, so whoever waits for the end finds it set.
    finish();
}

GUEST_FUNCTION(800C0980, SaveJob::finish_false)
void SaveJob::finish_false() {
    *can_save = 0;
    finish();
}

// Leaves the game for the console's data manager, so no next state is set and can_save stays as it
// was.
GUEST_FUNCTION(800C09A0, SaveJob::go_to_data_manager)
void SaveJob::go_to_data_manager() { OSReturnToDataManager(); }

GUEST_FUNCTION(800C0DD0, SaveCheckJob::construct)
void SaveCheckJob::construct(SaveDialogHost* dialogs_, SaveCatalog* catalog_, u8* can_save_) {
    SaveJob::construct(dialogs_, catalog_, can_save_);
    state_function = kBeginCheck;
    vtable = kTable;
}

GUEST_FUNCTION(800C0E70, SaveCheckJob::start)
void SaveCheckJob::start() { start_work(kCheckFiles); }

GUEST_FUNCTION(800C1090, SaveCheckJob::work_check_files)
void SaveCheckJob::work_check_files() { succeeded = nand_read_verify(catalog); }

// Table and first state are parameters because the read and write jobs differ only in these and in
// their work. The buffer isn't copied here: it must stay valid until the worker is done with it.
void SaveFileJob::construct(Address table, const Member& first_state, SaveDialogHost* dialogs_, SaveCatalog* catalog_,
                            u8* can_save_, u32 file_, void* buffer_) {
    SaveJob::construct(dialogs_, catalog_, can_save_);
    vtable = table;
    state_function = first_state;
    file = file_;
    buffer = buffer_;
}

GUEST_FUNCTION(800C10D0, SaveReadJob::construct)
void SaveReadJob::construct(SaveDialogHost* dialogs_, SaveCatalog* catalog_, u8* can_save_, u32 file_, void* buffer_) {
    SaveFileJob::construct(kTable, kBeginRead, dialogs_, catalog_, can_save_, file_, buffer_);
}

GUEST_FUNCTION(800C1170, SaveReadJob::start)
void SaveReadJob::start() { start_work(kReadFile); }

GUEST_FUNCTION(800C1390, SaveReadJob::work_read_file)
void SaveReadJob::work_read_file() { succeeded = nand_read_file(catalog, file, buffer); }

GUEST_FUNCTION(800C13D0, SaveWriteJob::construct)
void SaveWriteJob::construct(SaveDialogHost* dialogs_, SaveCatalog* catalog_, u8* can_save_, u32 file_, void* buffer_) {
    SaveFileJob::construct(kTable, kBeginWrite, dialogs_, catalog_, can_save_, file_, buffer_);
}

GUEST_FUNCTION(800C1470, SaveWriteJob::start)
void SaveWriteJob::start() { start_work(kWriteFile); }

GUEST_FUNCTION(800C1690, SaveWriteJob::work_write_file)
void SaveWriteJob::work_write_file() { succeeded = nand_write_file(catalog, file, buffer); }

void SaveWorkerJob::construct(Address table, SaveJob* job_, const Member& entry_) {
    WorkerJob::construct(kWorker);
    vtable = table;
    job = job_;
    entry = entry_;
}

GUEST_FUNCTION(800C20A0, SaveWorkerJob::destroy)
GUEST_FUNCTION(800C2140, SaveWorkerJob::destroy)
GUEST_FUNCTION(800C21E0, SaveWorkerJob::destroy)
GUEST_FUNCTION(800C2280, SaveWorkerJob::destroy)
void* SaveWorkerJob::destroy(s32 flag) {
    // Cancelled before the base part is taken down, because run needs job and entry.
    cancel();
    return WorkerJob::destroy(flag);
}

// One body serves all four tables: the entry that start_work passed on decides which function of
// the job is called.
GUEST_FUNCTION(800C2110, SaveWorkerJob::run)
GUEST_FUNCTION(800C21B0, SaveWorkerJob::run)
GUEST_FUNCTION(800C2250, SaveWorkerJob::run)
GUEST_FUNCTION(800C22F0, SaveWorkerJob::run)
void SaveWorkerJob::run() { entry.call(job); }
