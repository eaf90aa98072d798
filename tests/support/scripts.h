#pragma once

#include "guest/stage_runtime/stage_script.h"
#include "sample/script_assembler.h"
#include "tests/support/stage.h"

// Scene scripts written in the test, in the sample's language for them.
class ScriptTest : public StageTest {
protected:
    static std::string assembled(const std::string& text) {
        Bytes file = assemble_script(text);
        return {file.begin(), file.end()};
    }

    StageScript* start(const std::string& file, PlayStage* owner) {
        files.put("script", file);
        return create<StageScript>("script", u8(0), nullptr, owner);
    }
    StageScript* start_text(const std::string& text) { return start(assembled(text), stage); }

    // -> in which frame the script has ended; 0: not in so many
    static u32 frames_to_end(StageScript* script, u32 most = 200) {
        for (u32 frame = 1; frame <= most; ++frame) {
            draw_buffer_single->reset();
            current_draw_buffer_large->reset();
            script->run_frame();
            if (script->done) return frame;
        }
        return 0;
    }
};
