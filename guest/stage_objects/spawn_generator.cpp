#include "guest/stage_objects/spawn_generator.h"

#include "guest/kernel/delegate.h"
#include "guest/stage_objects/spawner_enemy.h"

void SpawnGenerator::construct(SpawnerEnemy* spawner_, s32 count_, s32 interval_) {
    FrameworkObject::construct();
    vtable = kTable;
    spawner = spawner_;
    interval = interval_;
    index = 0;
    count = count_;
}

GUEST_FUNCTION(80044170, SpawnGenerator::step)
void SpawnGenerator::step() {
    spawner->call<SpawnerEnemy::vt::spawn_child>(index, count);
    ++index;
    if (u32(index) < u32(count)) actions.append(wait(interval));
    else finish();
}

GUEST_FUNCTION(800442F0, FrameworkObject::destroy)
