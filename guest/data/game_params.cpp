#include "guest/data/game_params.h"

#include "guest/data/tokeniser.h"
#include "guest/platform/os.h"

#include <map>

constexpr Text kPath{0x80246CE0}, kAssignment{0x803992A8};

// Defaults; several fields share one.
constexpr Constant<f32> kAnimationSpeed{0x8039CF78}, kSlowdownRate{0x8039CF7C}, kAimDistance{0x8039CF80},
    kBulletSpeed{0x8039CF84}, kCappedShots{0x8039CF88}, kMissileSpeed{0x8039CF8C}, kBombSpeed{0x8039CF90};
constexpr Table<be_s32> kGaugeItems{0x80231370};

constexpr Text kUnusedKeys[] = {{0x803992AC}, {0x803992B4}, {0x803992BC}};

// What else the file can set.
struct Descriptor {
    enum Kind { kFlag, kFloat, kInteger };

    be_s32 kind;
    Ptr<const char> key;  // null after the last
    Ptr<void> value;
};
constexpr Table<Descriptor> kDescriptors{0x8023138C};

constexpr Text kGaugeKey{0x80246D44}, kSeparator{0x803992D0}, kUnknownItem{0x80246D54};
constexpr struct {
    Text name;
    GaugeItem item;
} kItemNames[] = {{{0x80246CF4}, kSpeedItem},     {{0x80246D00}, kMissileItem}, {{0x803992C8}, kSpreadItem},
                  {{0x80246D0C}, kBeamItem},      {{0x80246D18}, kOptionItem},  {{0x80246D24}, kFrontShieldItem},
                  {{0x80246D30}, kBodyShieldItem}};

namespace {

using Values = std::map<GameString, GameString, std::less<std::string_view>>;

void set_defaults(GameParams& params) {
    params = {};
    params.drop_interval = 16;
    params.unused_4 = 3;
    params.option_limit = 2;
    params.slowdown_rate = kSlowdownRate;
    params.unused_28 = kAnimationSpeed;
    params.fade_frames = 16;
    params.unlock_frames = 120;
    params.bullet_limit = 128;
    params.aim_away_distance = params.hold_fire_distance = kAimDistance;
    params.bullet_speed = params.capped_shot_step = kBulletSpeed;
    params.capped_shot_base = kCappedShots;
    params.unused_84 = params.missile_speed = kMissileSpeed;
    params.unused_88[0] = 10;
    params.unused_88[1] = 5;
    params.unused_88[2] = 32;
    params.rotated_projectiles = 1;
    params.shot_animation_speed = kAnimationSpeed;
    params.appear_animation_speed = kSlowdownRate;
    params.bomb_speed = kBombSpeed;
    std::copy_n(kGaugeItems.begin(), std::size(params.gauge_items), params.gauge_items);
}

// KEY = VALUE; of several lines for a key the last counts.
Values read_values() {
    Values values;
    for (GameString& line : load_text_lines(kPath, kShiftJis)) {
        StringVector tokens = tokenize_line(line, 1, kShiftJis);
        if (tokens.size() < 3 || !(tokens[1] == kAssignment)) continue;
        GameString& value = values[tokens[0]] = tokens[2];
        for (u32 i = 3; i < tokens.size(); ++i) value += tokens[i];
    }
    return values;
}

void store(const Descriptor& descriptor, const char* text) {
    void* value = descriptor.value;
    switch (descriptor.kind) {
    case Descriptor::kFlag: *static_cast<u8*>(value) = game_atoi(text) != 0; break;
    case Descriptor::kFloat: *static_cast<be_f32*>(value) = f32(game_strtod(text)); break;
    case Descriptor::kInteger: *static_cast<be_s32*>(value) = game_atoi(text); break;
    }
}

// Names of items with separators between them. The last place is for the zero at the end.
void read_gauge_items(GameParams& params, const GameString& names) {
    be_s32* next = params.gauge_items;
    be_s32* end = std::end(params.gauge_items) - 1;
    for (u32 start = 0, stop = 0; stop != GameString::kNotFound && next != end; start = stop + 1) {
        stop = names.find(kSeparator, start);
        GameString name = names.substr(start, stop - start);
        auto known =
            std::find_if(std::begin(kItemNames), std::end(kItemNames), [&](auto& entry) { return name == entry.name; });
        if (known != std::end(kItemNames)) *next++ = s32(known->item);
        else OSReport(kUnknownItem, name);
    }
    *next = 0;
}

}  // namespace

GUEST_FUNCTION(800B0880, load_game_params)
void load_game_params() {
    GameParams& params = game_params;
    set_defaults(params);
    Values values = read_values();
    auto find = [&](const char* key) {
        auto found = values.find(key);
        return found == values.end() ? nullptr : &found->second;
    };
    for (u32 i = 0; i < std::size(kUnusedKeys); ++i)
        if (GameString* value = find(kUnusedKeys[i])) params.unused_88[i] = game_atoi(value->c_str());
    if (params.unused_88[2] == 0) params.unused_88[2] = 1;
    for (const Descriptor* descriptor = kDescriptors.begin(); descriptor->key; ++descriptor)
        if (GameString* value = find(descriptor->key)) store(*descriptor, value->c_str());
    params.aim_away_distance *= params.aim_away_distance;
    params.hold_fire_distance *= params.hold_fire_distance;
    if (GameString* names = find(kGaugeKey)) read_gauge_items(params, *names);
    params.fade_frames = std::max<s32>(params.fade_frames, 0);  // others would never end
    params.unlock_frames = s32(u32(params.unlock_frames) * 60 * 60);
}
