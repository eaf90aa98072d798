#include "guest/stage_objects/decor_model_object.h"
#include "guest/display/model_instance.h"
#include "guest/stage_play/texture_request_queue.h"
#include "tests/support/stage.h"

using DecorModels = StageTest;

TEST_F(DecorModels, FlareUpOneAfterTheOther) {
    stage->texture_requests->pause();
    auto* decor = create<DecorModelObject>(stage);
    stage->add_object(decor);
    draws();
    u32 frames = 0, drawn = 0, flared = 0, seen = 0;
    for (; !stage->objects->empty() && frames < 1000; ++frames) {
        run_frames(1);
        if (frames == 11) drawn = draws();
        if (frames < 11 || stage->objects->empty()) continue;
        u32 lights = 0;
        for (ModelInstance* light : nodes_of<ModelInstance>(static_cast<LockedList*>(+decor->actions.head)))
            lights += !light->is_hidden();
        flared += lights > seen;
        seen = lights;
    }
    EXPECT_EQ(flared, 4u);
    EXPECT_LT(frames, 11u + 10 + 3 * 35 + 60 + 20);
    EXPECT_EQ(stage->texture_requests->requests.size(), 1u);
    EXPECT_EQ(drawn, 12u);
    EXPECT_EQ(draws(), 0u);
}
