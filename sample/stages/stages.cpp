#include "sample/script_assembler.h"
#include "sample/stages/stage.h"

#include <algorithm>

namespace {

constexpr s32 kCell = 2 * kTile;
constexpr u32 kApproach = 20;   // cells before the map begins
constexpr s32 kAboveGround = 16;  // for what finds the ground by itself
constexpr u32 kExtraMusic = 9;  // executable/sound.txt says which number plays what
constexpr u32 kFixedTypes[] = {kTurret, kTurretAbove, kStrongTurret, kStrongTurretAbove, kLauncher, kLauncherAbove};

// Between two loops, and when the journey is over.
constexpr char kNextLoop[] = R"(
    music 6
    text 0 3 "WELL FLOWN" 1
    move 0 160 220 0
    colour 0 255 255 255 0 0
    colour 0 255 255 255 255 30
    wait 190
    colour 0 255 255 255 0 30
    wait 30
    end
)";
struct Message {
    const char* text;
    int music, frames;
};
constexpr Message kAfterLoops[] = {
    {"THERE IS MORE OUT THERE", 12, 240},
    {"THE STARS KNOW YOUR NAME", 12, 240},
    {"THE LONG WAY IS DONE", 5, 300},  // to the music of coming home
};
constexpr char kHome[] = R"(
    music 5
    text 0 3 "HOME AGAIN" 1
    move 0 160 220 0
    colour 0 255 255 255 0 0
    colour 0 255 255 255 255 60
    wait 300
    end
)";

std::string message_script(const Message& message) {
    const std::string text = message.text;
    return "music " + std::to_string(message.music) + "\n"
           "text 0 3 \"" + text + "\" 0\n"
           "move 0 " + std::to_string(320 - 8 * int(text.size())) + " 232 0\n"
           "colour 0 255 255 255 0 0\n"
           "colour 0 255 255 255 255 60\n"
           "wait " + std::to_string(message.frames) + "\n"
           "end\n";
}

// Its name comes with the start, and not again when the player comes back.
std::string script_text(const Stage& stage) {
    std::string number = stage.number <= kStages ? "STAGE " + std::to_string(stage.number) : "EXTRA STAGE";
    auto centred = [](const std::string& text, int width) {
        return std::to_string(320 - int(text.size()) * width / 2);
    };
    std::string x = centred(number, 32), name_x = centred(stage.name, 16);
    std::string music = "music " + std::to_string(stage.number <= kStages ? stage.number - 1 : kExtraMusic) + "\n";
    return music +
           "sheet 17 \"2#font.bmp\"\n"
           "text 0 3 \"" + number + "\" 1\n"
           "move 0 " + x + " -40 0\n"
           "move 0 " + x + " 90 50 -3.0\n"
           "text 1 3 \"" + stage.name + "\" 0\n"
           "move 1 " + name_x + " 134 0\n"
           "colour 1 255 255 255 0 0\n"
           "wait 50\n"
           "colour 1 255 255 255 255 30\n"
           "wait 150\n"
           "move 0 -300 90 40 3.0\n"
           "colour 1 255 255 255 0 40\n"
           "wait 40\n"
           "delete 0\n"
           "delete 1\n"
           "goto way\n"
           "restart:\n" + music +
           "way:\n" + std::string(stage.script) +
           "lost:\n"
           "music 14\n"
           "end\n";
}

// The first ground below the middle of the field, or above it.
s32 land_at(const Stage& stage, const MaskSheet& masks, s32 x, int way) {
    int column = x / kCell, texel = x % kCell / 2;
    for (int y = stage.ground.height * kTile / 2; y >= 0 && y < stage.ground.height * kTile; y += way) {
        if (masks.is_solid(stage.ground.at(column, y / kTile), texel, y % kTile)) return 2 * y;
    }
    fail("stage " + std::to_string(stage.number) + ": no land at " + std::to_string(x));
}

// To the most level place that is near.
void settle(Placement& p, const Stage& stage, const MaskSheet& masks, int way) {
    constexpr s32 kNear = 96, kStep = 8, kHalfWidth = 20, kNone = 1000;
    const bool fixed = std::ranges::find(kFixedTypes, p.type) != std::end(kFixedTypes);
    auto height = [&](s32 x) { return land_at(stage, masks, x, way); };
    s32 wanted = p.x, best = kNone;
    for (s32 away = 0; away <= kNear; away += kStep) {
        for (s32 x : {wanted - away, wanted + away}) {
            if (x < kHalfWidth) continue;  // there is no land before the map
            s32 slope = std::abs(height(x - kHalfWidth) - height(x)) + std::abs(height(x + kHalfWidth) - height(x));
            if (slope >= best) continue;
            best = slope;
            p.x = x, p.y = height(x) - (fixed ? 0 : way * kAboveGround);
        }
    }
    if (best == kNone) fail("stage " + std::to_string(stage.number) + ": no land at " + std::to_string(wanted));
}

std::vector<Placement> settled(const Stage& stage, const MaskSheet& masks) {
    std::vector<Placement> placements = stage.placements;
    for (Placement& p : placements) {
        if (p.y == kOnFloor) settle(p, stage, masks, 1);
        if (p.y == kOnCeiling) settle(p, stage, masks, -1);
    }
    std::stable_sort(placements.begin(), placements.end(), [](auto& a, auto& b) { return a.x < b.x; });
    return placements;
}

// A hoop as high as the place that takes the player away, and where it leads.
void draw_exit(Cells& land, TileSheet& sheet, s32 x, s32 y) {
    const int left = x / 2 - 24, top = y / 2 - 16, from_tile = left % kTile, below_tile = top % kTile;
    const Point middle{f32(from_tile + 24), f32(below_tile + 16)};
    Picture picture(56, 56);
    picture.fill(cut(ellipse(middle, 22, 32), ellipse(middle, 16, 26)), kBrass);
    for (int i = 0; i < 6; ++i) draw_small_letter(picture, "QUARRY"[i], from_tile + 8 * i, below_tile + 35);
    land.place(sheet.add(picture), left / kTile, top / kTile);
}

// Everything little-endian, as the game wants it.
void put_placements(Bytes& bytes, const std::vector<Placement>& placements, s32 from, s32 to) {
    Bytes records;
    u32 count = 0;
    for (const Placement& p : placements) {
        if (p.x < from || p.x >= to) continue;
        put(records, p.type, (p.x - from) / 2, p.y / 2, p.flags, p.a, p.b, p.c, u32(0), u16(0), p.min_level);
        ++count;
    }
    put(bytes, count);
    bytes.insert(bytes.end(), records.begin(), records.end());
}

Bytes map_head(u32 stage, u32 layers, u32 width, u32 height) {
    Bytes bytes;
    put(bytes, layers, width, height, u32(0), u64(0), stage, u32(sizeof(ResourceHeader)));
    return bytes;
}

Bytes approach_file(const std::vector<Placement>& placements) {
    Bytes bytes = map_head(0, 0, kApproach, 0);
    put_placements(bytes, placements, -s32(kApproach) * kCell, 0);
    return bytes;
}

Bytes map_file(const Stage& stage, const std::vector<Placement>& placements) {
    const Cells& ground = stage.ground;
    Bytes bytes = map_head(stage.number - 1, u32(stage.layers.size()), u32(ground.width), u32(ground.height));
    for (const Layer& layer : stage.layers) put(bytes, ResourceLayerEntry{layer.sheet, 0, 100, layer.parallax});
    for (const Layer& layer : stage.layers) for (u16 number : layer.cells.numbers) put(bytes, number);
    put_placements(bytes, placements, 0, ground.width * kCell);
    for (u16 number : ground.numbers) put(bytes, number);
    return bytes;
}

}  // namespace

Cells Stage::lay_ground(TileSheet& sheet, MaskSheet& masks, const Land& floor, const Land& ceiling) {
    Cells land{ground.width, ground.height};
    lay_floor(land, sheet, floor, ground.height);
    lay_ceiling(land, sheet, ceiling);
    lay_floor(ground, masks, floor, ground.height);
    lay_ceiling(ground, masks, ceiling);
    for (const Placement& p : placements) {
        if (p.type == kExit) draw_exit(land, sheet, p.x, p.y);
    }
    return land;
}

void make_stages(GameFiles& files) {
    MaskSheet masks;
    for (auto make : {stage_1, stage_2, stage_3, stage_4, stage_5, extra_stage}) {
        Stage stage = make(masks);
        std::string name = stage.number <= kStages ? "stage" + std::to_string(stage.number)
                                                   : "extra" + std::to_string(stage.number - kStages);
        std::vector<Placement> placements = settled(stage, masks);
        files.add(2, name + ".txt", line_bytes(stage.definition));
        files.add(2, name + ".script", assemble_script(script_text(stage)));
        files.add(2, name + "/before.map", approach_file(placements));
        files.add(2, name + "/way.map", map_file(stage, placements));
        for (auto& [picture, bytes] : stage.pictures) files.add(2, name + "/" + picture + ".bmp", bytes);
    }
    files.add(2, "loop.script", assemble_script(kNextLoop));
    for (int loop = 0; const Message& message : kAfterLoops)
        files.add(2, "after" + std::to_string(++loop) + ".script", assemble_script(message_script(message)));
    files.add(2, "home.script", assemble_script(kHome));
    files.add(2, "masks.bmp", bitmap_4(masks.picture()));
    files.data("script_commands", script_commands());
}
