/*
 * Reads the text that defines a stage map and applies it to the map, as a job that runs when its
 * turn comes. Each line is split into tokens and given to a reader: a keyword alone on its line
 * chooses a section, and the lines after it set values of that section. Placement records are
 * collected on the way and joined only after the last line. Then the start position is applied and
 * the owner, if there is one, is told to reset its restart point, or to give up when no map was
 * named.
 */
#include "guest/stage_maps/definition_job.h"

#include "guest/app/game_main.h"
#include "guest/data/tokeniser.h"
#include "guest/stage_maps/dot_field.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_maps/tile_layer.h"
#include "guest/stage_play/play_stage.h"

#include <algorithm>

constexpr Table<Ptr<const char>> kKeywords{0x802433B4};  // null after the last
constexpr Text kCommentMark{0x80398C28};
constexpr Table<be_s32> kKeys{0x80230D58};
constexpr s32 kLastKey = 5;
constexpr s32 kStartX = -720;  // the map begins a screen further on
constexpr s32 kScreenWidth = 640;

namespace {

// What a line can set, by the keyword above it.
enum Section { kNone = -1, kRecords, kResource, kColour, kDots, kLayer, kEnd, kSpeed = 7 };

struct Line {
    StringVector tokens;

    bool is_comment() const { return std::string_view(tokens[0]).substr(0, 2) == kCommentMark; }

    // The position in the keyword table is the section's number, so the table and Section must
    // keep the same order. A line with several tokens, or with one unknown token, holds values.
    s32 keyword() const {
        if (tokens.size() != 1) return kNone;
        for (s32 i = 0; const char* known = kKeywords[i]; ++i) {
            if (tokens[0] == known) return i;
        }
        return kNone;
    }

    // The commas between the values are tokens, too.
    u32 value_count() const { return (tokens.size() + 1) / 2; }
    // Skips the commas: "10 , 20 , 30" has 5 tokens and so 3 values, and value(1) is token 2, the
    // 20. A value that isn't there reads as empty text.
    const char* value(u32 i) const { return i < value_count() ? tokens[2 * i].c_str() : ""; }
    s32 number(u32 i) const { return game_atoi(value(i)); }
};

// Numbers outside the table take its nearest end: 9 gives key 5, and -1 gives key 0.
s32 key_at(s32 number) { return kKeys[std::clamp(number, 0, kLastKey)]; }

struct DefinitionReader {
    StageMap* map;
    s32 section = kNone;
    bool names_map = false, names_end = false;
    u32 layer = 0;
    GuestVector<PlacementRecord> approach, way;  // before the map begins, and along it

    void read(const Line& line) {
        // The test for an empty line has to come first, because is_comment looks at the first
        // token.
        if (line.tokens.empty() || line.is_comment()) return;
        s32 keyword = line.keyword();
        if (keyword != kNone) {
            // Stays in force until the next keyword. Lines in a section without a case below, such
            // as those before the first keyword, are ignored.
            section = keyword;
            return;
        }
        switch (section) {
        case kRecords: return read_records(line);
        case kResource: return read_resource(line);
        case kColour: map->colour = Rgba(u8(line.number(0)), u8(line.number(1)), u8(line.number(2)), 255); return;
        case kDots: return read_dots(line);
        case kLayer: return read_layer(line);
        case kEnd:
            // The position is the second value. names_end keeps definition_read from working it
            // out from the map's width.
            map->end_x = line.number(1);
            names_end = true;
            return;
        case kSpeed: map->speed = map->default_speed = f32(game_strtod(line.value(0))); return;
        }
    }

    void read_records(const Line& line) {
        Vec2i size{0, 0};
        approach = map->resource_load_records(map->make_resource_path(line.value(0)).c_str(), &size);
        // Moves the start to the left by the width of the approach, given in cells, so that its
        // records are passed before the map begins.
        map->start_x = s32(u32(kStartX) - u32(size.x) * StageMap::kCellSize);
    }

    void read_resource(const Line& line) {
        if (plays_chosen_definition()) {
            map->resource = line.value(0);
        } else {
            u32 choice = 0;
            if (map->owner) {
                // Variant 5 with 3 names picks name 2. Empty lines never get here, so the count is
                // at least 1 and the division is valid. Without an owner the first name is used.
                choice = map->owner->map_variant % line.value_count();
                map->owner->set_map_choice(s32(choice));
            }
            map->resource = map->make_resource_path(line.value(choice));
        }
        way = map->resource_load_binary(map->resource.c_str(), 0);
        names_map = true;
    }

    // Colour tweens of the play stage may still hold a field that is taken away, so nobody deletes it.
    void read_dots(const Line& line) {
        s32 wanted = line.number(0);
        if (wanted == 0 && map->dot_field) {
            map->dot_field->finish();
            map->dot_field = nullptr;
        } else if (wanted == 1 && !map->dot_field) {
            // Only a missing field is created, so repeating the line doesn't replace it. Wanted
            // values other than 0 and 1 change nothing.
            map->dot_field = create<DotField>(key_at(line.number(1)), map);
        }
    }

    // The lines of a file stand for one layer after the other, whatever they set.
    void read_layer(const Line& line) {
        // Counted even when the map has no such layer, so that definition_read can report the
        // surplus.
        u32 index = layer++;
        if (index >= map->layers.size()) return;
        TileLayer* target = map->layers[index];
        // The key is the third value and the offscreen switch the fifth, so a line with 3 or 4
        // values sets only the key.
        if (line.value_count() >= 3) target->set_key(key_at(line.number(2)));
        if (line.value_count() >= 5) target->set_offscreen(line.number(4) != 0);
    }

    void finish() {
        // The old records go first, so a definition without any leaves the map with a null pointer
        // and a count of 0.
        game_delete_array(map->records);
        map->records = nullptr;
        map->record_count = 0;
        u32 total = approach.size() + way.size();
        if (total == 0) return;
        map->records = static_cast<PlacementRecord*>(game_new_array(total * u32(sizeof(PlacementRecord))));
        for (auto* list : {&approach, &way}) {
            // The count doubles as the write position: 3 approach records fill 0 to 2, and 5 along
            // the way fill 3 to 7.
            for (PlacementRecord& record : *list) map->records[map->record_count++] = record;
        }
    }
};

}  // namespace

GUEST_FUNCTION(8007C970, StageMap::definition_read)
void StageMap::definition_read(const char* path) {
    // Holds unless a records line moves the start further back.
    start_x = kStartX;
    DefinitionReader reader{this};
    for (GameString& line : load_text_lines(path, kShiftJis)) reader.read({tokenize_line(line, 1, kShiftJis)});
    if (reader.layer > layers.size()) {
        OSReport("%s has lines for %d layers, its map has %d", path, reader.layer, layers.size());
    }
    reader.finish();
    // Without an end line, the map ends when its last screen is in view, one screen width before
    // its right edge.
    if (!reader.names_end) end_x = width * kCellSize - kScreenWidth;
    update_positions({f32(start_x), scroll.y});
    if (!owner) return;
    owner->reset_restart_point();
    if (reader.names_map) return;
    OSReport("%s names no map: the play ends", path);
    owner->give_up();
}

void DefinitionJob::construct(StageMap* map_, const char* path_) {
    TaskNode::construct(kTable);
    path.construct(path_);
    map = map_;
}

GUEST_FUNCTION(80083670, DefinitionJob::destroy)
void* DefinitionJob::destroy(s32 flag) {
    // The string is a member, so it is only destroyed; its memory goes with the job.
    path.destroy(-1);
    return TaskNode::destroy(flag);
}

GUEST_FUNCTION(800836E0, FrameworkObject::destroy)
GUEST_FUNCTION(80083760, FrameworkObject::destroy)
GUEST_FUNCTION(800837E0, TaskNode::destroy)
GUEST_FUNCTION(80083820, TaskNode::destroy)

GUEST_FUNCTION(80083520, DefinitionJob::run)
void DefinitionJob::run() {
    map->definition_read(path.c_str());
    // Must follow the reading, so that the layers it brought are covered, too.
    for (TileLayer* layer : map->layers) layer->set_colour(0x000000FF);
    finish();
}

GUEST_FUNCTION(8007D000, PlayStage::set_map_choice)

static void clamp_int(be_s32& number, s32 low, s32 high) { number = std::clamp<s32>(number, low, high); }
GUEST_FUNCTION(8007D020, clamp_int)

GUEST_FUNCTION(8007D010, StringVector::data)
GUEST_FUNCTION(8007D170, GuestVector<PlacementRecord>::construct)
GUEST_FUNCTION(8007D190, GuestVector<PlacementRecord>::destroy)
GUEST_FUNCTION(8007D8E0, GuestVector<Ptr<TileLayer>>::operator[])
GUEST_FUNCTION(8007D8F0, GuestVector<Ptr<TileLayer>>::size)
GUEST_FUNCTION(8007D900, GuestVector<PlacementRecord>::operator[])
GUEST_FUNCTION(80083860, pair_static_init<0x8039A840, 0x8039CC2C, 0x8039CBE8>)
