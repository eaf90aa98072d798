#pragma once

#include "guest/kernel/vec2.h"
#include "guest/stage_maps/resource_file.h"

struct EnemySpawner;

enum SpawnMode : s32 {
    kEntersField,  // from the right
    kStandsInField,
};

// Creates what a record of the stage's map names, unless the game isn't that hard yet. A row of enemies moves the
// position along.
void create_stage_object(EnemySpawner* spawner, const PlacementRecord* record, Vec2* position, SpawnMode mode);
