#pragma once

#include "guest/kernel/mt_random.h"
#include "guest/stage_play/play_stage.h"
#include "guest/stage_runtime/formation_group.h"

// The state of everything on the play field, as one number. Recorded plays hold nothing but buttons: the same ones must
// lead to the same play for ever, whatever is optimised.
struct Course {
    u32 digest = 2166136261;

    void add_frame(PlayStage* stage) {
        for (LockedList* list : {stage->early_objects, stage->players, stage->objects}) add_objects(list);
        for (TaskNode* effect : nodes(*stage->effects)) add(effect->vtable);
        add(stage->score, stage->weight, stage->map->scroll, stage->random->left, random_generator->left);
    }

private:
    template<class... T> void add(const T&... fields) { (add_bytes(&fields, sizeof fields), ...); }

    void add_objects(LockedList* list) {
        for (TaskNode* node : nodes(*list)) {
            add(node->vtable, node->state);
            if (node->vtable == FormationGroup::kTable) {
                add_objects(static_cast<FormationGroup*>(node)->members);
            } else {
                auto* object = static_cast<SimpleObject*>(node);
                add(object->position, object->velocity, object->phase, object->hit_strength);
            }
        }
    }

    void add_bytes(const void* bytes, std::size_t size) {
        for (std::size_t i = 0; i < size; ++i) digest = (digest ^ static_cast<const u8*>(bytes)[i]) * 16777619;
    }
};
