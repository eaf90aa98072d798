#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/kernel/worker.h"
#include "guest/saves/flash_files.h"
#include "guest/saves/save_dialog_host.h"

// One piece of work with the saved data, with everything that the player sees of it: a message while a worker does it,
// questions when files are missing, damaged or don't fit, and a notice when nothing helps. Whoever made the job learns
// from a flag whether the game can save.
//
// A state runs once everything that the one before it has queued is done: it reads an answer, or starts the next step.
struct SaveJob : FrameworkObject {
    static constexpr Address kTable = 0x8029F704;

    struct vt : FrameworkObject::vt {
        using start = Slot<24, void()>;
    };

    Ptr<SaveDialogHost> dialogs;  // its own
    Ptr<SaveCatalog> catalog;
    u8 succeeded;  // the worker's last operation
    Member state_function;
    Member return_state;  // where a question leads back to
    Ptr<u8> can_save;
    be_s32 answer;      // to the last question: 0 or 1
    u8 ends_otherwise;  // once the missing files are made; always 0
    SpaceNeeded space;

    void construct(SaveDialogHost* dialogs, SaveCatalog* catalog, u8* can_save);
    void* destroy(s32 flag);
    void step() { state_function.call(this); }

    // What is done on the worker's thread.
    struct Work {
        Text message;
        Constant<Member> entry;
        Address worker_table;
    };
    void start_work(const Work& work);

    // save_job.cpp: the work, and the end
    void state_begin();
    void state_create_files();
    void work_create_files();
    void finish_true();
    void finish_false();
    void go_to_data_manager();

    // save_job_states.cpp: what came of it, and what the player says to that
    void state_check_result();
    void state_check_space();
    void state_delete_damaged();
    void state_check_written();
    void show_error();
    void ask_to_delete();
    void after_ask_to_delete();
    void ask_space();
    void after_ask_space();
    void ask_files();
    void after_ask_files();
    void ask_to_manage();
    void after_ask_to_manage();
    void ask_to_play_on();
    void after_ask_to_play_on();

private:
    void ask(const GameString& question, const Text& choice_0, const Text& choice_1, const Member& next);
};
static_assert(sizeof(SaveJob) == 176 && offsetof(SaveJob, state_function) == 124 && offsetof(SaveJob, space) == 160);

struct SaveCheckJob : SaveJob {  // finds out what there is, and mends it
    static constexpr Address kTable = 0x8029F6BC;

    void construct(SaveDialogHost* dialogs, SaveCatalog* catalog, u8* can_save);
    void start();
    void work_check_files();
};

// With one of the files, whole.
struct SaveFileJob : SaveJob {
    be_u32 file;
    Ptr<void> buffer;

protected:
    void construct(Address table, const Member& first_state, SaveDialogHost* dialogs, SaveCatalog* catalog,
                   u8* can_save, u32 file, void* buffer);
};
static_assert(sizeof(SaveFileJob) == 184);

struct SaveReadJob : SaveFileJob {
    static constexpr Address kTable = 0x8029F674;

    void construct(SaveDialogHost* dialogs, SaveCatalog* catalog, u8* can_save, u32 file, void* buffer);
    void start();
    void work_read_file();
};

struct SaveWriteJob : SaveFileJob {
    static constexpr Address kTable = 0x8029F628;

    void construct(SaveDialogHost* dialogs, SaveCatalog* catalog, u8* can_save, u32 file, void* buffer);
    void start();
    void work_write_file();
};

// Calls a member function of its job on the worker's thread. There is a table for each kind of work, all alike.
struct SaveWorkerJob : WorkerJob {
    Ptr<SaveJob> job;
    Member entry;

    void construct(Address table, SaveJob* job, const Member& entry);
    void* destroy(s32 flag);
    void run();
};
static_assert(sizeof(SaveWorkerJob) == 64);
