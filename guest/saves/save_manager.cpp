#include "guest/saves/save_manager.h"

#include "guest/data/record_table.h"
#include "guest/platform/tpl.h"
#include "guest/saves/flash_files.h"
#include "guest/saves/save_data.h"
#include "guest/saves/save_tasks.h"

#include <algorithm>
#include <cstring>
#include <memory>

namespace {

constexpr Global<u8> g_save_banner_ready{0x8039A958};
constexpr Global<Ptr<const be_u16>> banner_title{0x80399250}, banner_comment{0x80399254};
constexpr Text kDataReport{0x802468A4}, kRecordsReport{0x802468B8};

constexpr Address kIcons = 0x80247BE0, kPicture = 0x80250D60, kPictureEnd = 0x80256DA0;

constexpr u8 kOwnerOnly = 0x30;

// The console's data manager shows it beside the save. There are eight icons at most, which take turns.
void build_banner(NANDBanner* banner) {
    NANDInitBanner(banner, 1, banner_title.get(), banner_comment.get());
    auto *icons = at<TplFile>(kIcons), *picture = at<TplFile>(kPicture);
    if (!tpl_bind(icons, kPicture - kIcons) || !tpl_bind(picture, kPictureEnd - kPicture)) return;
    std::memcpy(banner->picture, tpl_get_descriptor(picture, 0)->image->texels, sizeof banner->picture);
    for (u32 i : times(std::min<u32>(icons->count, std::size(banner->icons)))) {
        std::memcpy(banner->icons[i], tpl_get_descriptor(icons, i)->image->texels, sizeof banner->icons[i]);
        banner->icon_speeds = u16((banner->icon_speeds & ~(3 << 2 * i)) | 1 << 2 * i);
    }
}

}  // namespace

GUEST_FUNCTION(800AEED0, SaveManager::construct)
void SaveManager::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    can_save = 1;
    if (!g_save_banner_ready) {
        build_banner(&g_save_banner);
        g_save_banner_ready = 1;
    }
    catalog = create<SaveCatalog>(&g_save_banner, 1u, 0u);
    catalog->add_file(sizeof(SaveData), kOwnerOnly);
    OSReport(kDataReport, u32(sizeof(SaveData)));
    catalog->add_file(sizeof(RecordImage), kOwnerOnly);
    OSReport(kRecordsReport, u32(sizeof(RecordImage)));
}

GUEST_FUNCTION(800AF2A0, SaveManager::is_enabled)

GUEST_FUNCTION(800AF100, SaveManager::create_job_task)
SaveJobTask* SaveManager::create_job_task(u32 file, u8 backdrop) {
    return create<SaveJobTask>(catalog, &can_save, file, backdrop);
}

GUEST_FUNCTION(800AF070, SaveManager::create_watch_task)
SaveWatchTask* SaveManager::create_watch_task() { return create<SaveWatchTask>(catalog, &can_save); }

// The console's game saves the options when the player has left them, and how far a journey led when it has ended. Here
// the window may be closed before. Without rankings the data hasn't been read yet, and nothing may be written over it.
void SaveManager::keep_data() {
    if (!can_save || !save_data->rankings_filled) return;
    FinishFirst finish;
    nand_write_file(catalog, kData, &save_data);
    if (is_saved(kRecords)) return;
    auto image = std::make_unique<RecordImage>();
    record_table->write_to(image.get());
    nand_write_file(catalog, kRecords, image.get());
}

GUEST_FUNCTION(800AF290, TaskNode::nothing)
