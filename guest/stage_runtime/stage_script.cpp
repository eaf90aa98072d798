#include "guest/stage_runtime/stage_script.h"

#include "guest/data/loaded_file.h"
#include "guest/display/rect_object.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/script_nodes.h"

#include <algorithm>
#include <cstring>

// A script's file. It is little-endian, and StageScript::swap_records turns it in place.
struct StageData {
    be_s32 entries[2];
    be_u32 record_bytes;

    u32 record_count() const { return record_bytes / sizeof(StageRecord); }
    StageRecord* records() { return reinterpret_cast<StageRecord*>(this + 1); }
    be_u32& name_count() { return *reinterpret_cast<be_u32*>(records() + record_count()); }
    be_u32* name_offsets() { return &name_count() + 1; }
    const char* names() { return reinterpret_cast<const char*>(name_offsets() + name_count()); }
};
static_assert(sizeof(StageData) == 12);

namespace {

constexpr Global<Ptr<const char>> stage_path{0x80398AE8}, extra_stage_path{0x80398AEC};  // their formats
constexpr Text kUnreadable{0x80241FD8};
constexpr s32 kAbsent = -1, kNoCommand = -1;

constexpr Vec2i kBarSize{640, 240};
constexpr s32 kBarKey = -100;

// Lies before a script's records. Behind them is the file's path.
struct RecordsHead {
    Ptr<RecordsHead> replaced;  // those of the last file: objects of the stage may still follow them
    be_u32 count;

    static RecordsHead* of(StageRecord* records) {
        return records ? reinterpret_cast<RecordsHead*>(records) - 1 : nullptr;
    }
};

}  // namespace

GUEST_FUNCTION(8006ED00, StageScript::swap_records)
bool StageScript::swap_records(StageData* data, u32 size) {
    if (size < sizeof(StageData) + sizeof(be_u32)) return false;
    u32 left = size - sizeof(StageData) - sizeof(be_u32);
    swap_bytes(data->entries[0], data->entries[1], data->record_bytes);
    if (data->record_bytes % sizeof(StageRecord) != 0 || data->record_bytes > left) return false;
    left -= data->record_bytes;
    for (StageRecord& r : each(data->records(), data->record_count()))
        swap_bytes(r.command, r.param1, r.param2, r.param3, r.param4, r.param5, r.param6);

    swap_bytes(data->name_count());
    if (data->name_count() > left / sizeof(be_u32)) return false;
    left -= data->name_count() * sizeof(be_u32);
    for (be_u32& offset : each(data->name_offsets(), data->name_count())) {
        swap_bytes(offset);
        if (offset >= left || !std::memchr(data->names() + offset, 0, left - offset)) return false;
    }
    return true;
}

void StageScript::construct_lists(PlayStage* owner_, u8 finish_on_end_, RemoteChannel* controls_) {
    FrameworkObject::construct();
    vtable = kTable;
    owner = owner_;
    finish_on_end = finish_on_end_;
    controls = controls_;
    music_track = kNoMusic;
    object_list = make_parallel_list(0);
    action_list = make_parallel_list(0);
    children.append(action_list);
    children.append(object_list);
}

GUEST_FUNCTION(8006B860, StageScript::construct_for_stage)
void StageScript::construct_for_stage(PlayStage* owner_) {
    construct_lists(owner_, 0, nullptr);
    reload();
}

GUEST_FUNCTION(8006BA50, StageScript::construct)
void StageScript::construct(const char* path, u8 finish_on_end_, RemoteChannel* controls_, PlayStage* owner_) {
    construct_lists(owner_, finish_on_end_, controls_);
    for (Ptr<RectObject>* bar : {&bar_top, &bar_bottom}) {
        *bar = create<RectObject>(Vec2i{0, 0}, kBarSize, Rgba(255));
        (*bar)->set_key(kBarKey);
        children.append(*bar);
    }
    bar_top->set_position(Vec2i{0, -kBarSize.y});
    bar_bottom->set_position(Vec2i{0, 480});
    load(path);
}

GUEST_FUNCTION(8006BCB0, StageScript::destroy)
void* StageScript::destroy(s32 flag) {
    if (RecordsHead* head = RecordsHead::of(records)) {
        game_delete_array(head->replaced);
        game_delete_array(head);
    }
    names.destroy(-1);
    return FrameworkObject::destroy(flag);
}

GUEST_FUNCTION(8006BDB0, StageScript::reload)
void StageScript::reload() {
    StageMap* map = owner->stage_map();
    start_scroll = map->scroll;
    u32 number = u32(map->stage + 1);
    char path[128];
    if (number <= kStages) game_sprintf(path, stage_path, number);
    else game_sprintf(path, extra_stage_path, number - kStages);
    load(path);
}

GUEST_FUNCTION(8006BF40, StageScript::load)
void StageScript::load(const char* path) {
    drop_objects();
    names.clear();
    call_depth = 0;
    loop_start = nullptr;
    loop_count = 0;
    LoadedFile file(path);
    auto* data = reinterpret_cast<StageData*>(file.data());
    if (data && swap_records(data, file.size())) return take_data(data, path);
    OSReport(kUnreadable, path);
    entries[0] = entries[1] = kAbsent;
    end();
}

void StageScript::take_data(StageData* data, const char* path) {
    u32 count = data->record_count(), path_size = u32(std::strlen(path)) + 1;
    u32 size = sizeof(RecordsHead) + (count + 1) * sizeof(StageRecord) + path_size;
    auto* head = static_cast<RecordsHead*>(game_new_array(size));
    head->count = count;
    head->replaced = RecordsHead::of(records);
    if (head->replaced) {
        game_delete_array(head->replaced->replaced);
        head->replaced->replaced = nullptr;
    }
    auto* first = reinterpret_cast<StageRecord*>(head + 1);
    std::copy_n(data->records(), count, first);
    first[count] = {.command = kNoCommand, .param6 = s32(address_of(first + count))};
    std::memcpy(first + count + 1, path, path_size);
    records = first;
    current = first;
    done = 0;
    for (u32 i : times(2)) entries[i] = record_at(data->entries[i]) ? s32(data->entries[i]) : kAbsent;
    for (u32 offset : each(data->name_offsets(), data->name_count())) names.push_back(data->names() + offset);
}

const StageRecord* StageScript::record_at(s32 number) {
    RecordsHead* head = RecordsHead::of(records);
    return head && u32(number) < head->count ? records + number : nullptr;
}

// The record behind them all tells where it lies, so none from a file is taken for it.
const char* StageScript::path_of(const StageRecord* record) {
    while (record->command != kNoCommand || Address(record->param6) != address_of(record)) ++record;
    return reinterpret_cast<const char*>(record + 1);
}

// What moves an object goes before it.
void StageScript::drop_objects() {
    action_list->clear();
    object_list->clear();
    for (auto& slot : slots) slot = nullptr;
    for (auto& thread : threads) thread = nullptr;
}

GUEST_FUNCTION(8006BE50, StageScript::reset)
void StageScript::reset() {
    drop_objects();
    release_pending_node();
}

GUEST_FUNCTION(8006C5D0, StageScript::release_pending_node)
void StageScript::release_pending_node() {
    if (pending_node) pending_node->finish();
    pending_node = nullptr;
}

GUEST_FUNCTION(8006EC80, StageScript::rewind)
s32 StageScript::rewind(s32 entry) {
    if (entries[entry] < 0) return 0;
    done = 0;
    call_depth = 0;
    actions.clear();
    current = records + entries[entry];
    return 1;
}
