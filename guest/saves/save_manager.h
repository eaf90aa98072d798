#pragma once

#include "guest/kernel/framework_object.h"
#include "guest/platform/nand.h"
#include "guest/saves/save_catalog.h"

struct SaveJobTask;
struct SaveWatchTask;

// Knows the game's save files, and makes the tasks that read and write them. Nothing runs it.
struct SaveManager : FrameworkObject {
    static constexpr Address kTable = 0x802469A8;

    enum File : u32 { kData = 0, kRecords = 1 };

    u8 can_save;  // until a job has found that it can't
    Ptr<SaveCatalog> catalog;

    void construct();
    u8 is_enabled() { return can_save; }

    // Whoever wants to save appends the task to its actions and goes on when it is done. The recorded plays are saved
    // as they are now, the other data as it is when the writing starts. With a backdrop the rest of the screen is
    // dimmed.
    SaveJobTask* create_job_task(u32 file, u8 backdrop);
    SaveWatchTask* create_watch_task();  // at the game's start: reads everything, and makes what is missing

    bool is_saved(File file) { return can_save && !catalog->files[file].unsaved; }  // as it was to be
    void keep_data();  // when the game is left: at once and without a word
};
static_assert(sizeof(SaveManager) == 120);

constexpr Global<Ptr<SaveManager>> save_manager{0x8039A5E0};
constexpr Global<NANDBanner> g_save_banner{0x802D9D98};
