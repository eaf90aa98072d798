#pragma once

#include "guest/kernel/heap.h"
#include "guest/stage_maps/resource_file.h"
#include "guest/stage_maps/stage_map.h"

#include <cstring>
#include <string>
#include <vector>

// Files of stage maps, as the game's tools write them.
struct MapFile {
    struct Layer {
        ResourceLayerEntry entry;
        std::vector<u16> tiles;
    };
    struct Placed {
        u32 type, x, y;
        u16 parameters[8];
    };

    u32 stage = 0, width = 0, height = 0;
    std::vector<Layer> layers;
    std::vector<Placed> placed;
    std::vector<u16> ground;

    std::string bytes() const {
        std::string file;
        auto add = [&](const auto& value) { file.append(reinterpret_cast<const char*>(&value), sizeof value); };
        for (u32 word : {u32(layers.size()), width, height, 1u, 2u, 3u, stage, 36u, 4u}) add(word);
        for (const Layer& layer : layers) add(layer.entry);
        for (const Layer& layer : layers)
            for (u16 tile : layer.tiles) add(tile);
        add(u32(placed.size()));
        for (const Placed& record : placed) add(record);
        for (u16 cell : ground) add(cell);
        return file;
    }
};

// A map as a screen has it, without a stage.
inline StageMap* make_stage_map() {
    auto* map = static_cast<StageMap*>(game_new(sizeof(StageMap)));
    map->objects = make_parallel_list(0);
    return map;
}
