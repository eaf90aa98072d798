#pragma once

#include "guest/kernel/framework_object.h"

struct RemoteChannel;
struct StageScript;

// Plays a cut-scene over everything else, until its script has ended or the player skips it. Scenes put it among their
// actions:
//     actions.append(create<ScriptLayer>(kOpeningScript));
struct ScriptLayer : FrameworkObject {
    static constexpr Address kTable = 0x80242278;

    Ptr<RemoteChannel> controls;
    Ptr<StageScript> script;

    void construct(const char* path);
    void update();

private:
    void close();
};
static_assert(sizeof(ScriptLayer) == 120);
