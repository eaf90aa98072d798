/*
 * Shows the caption for a finished game with its music, then finishes itself; if the player has
 * continued, it finishes without either.
 */
#include "guest/stage_play/stage_notice_object.h"

#include "guest/display/typewriter_text_object.h"
#include "guest/kernel/delegate.h"
#include "guest/sound/sound_actions.h"
#include "guest/stage_play/captions.h"

constexpr Text kGameOver{0x80242A08};
constexpr u32 kGameOverMusic = 7;
constexpr s32 kMusicFrames = 510;

void StageNoticeObject::construct(u8* continued_) {
    FrameworkObject::construct();
    vtable = kTable;
    // The pointer is kept, not the value, because the prompt queued before this object has yet to
    // write the answer. start reads it when the notice's turn comes.
    continued = continued_;
}

GUEST_FUNCTION(80074220, StageNoticeObject::start)
void StageNoticeObject::start() {
    if (!continued || !*continued) {
        add_caption(this, create<TypewriterTextObject>(kGameOver, kLargeFont, &current_draw_buffer_small, 0),
                    kCaptionY);
        actions.append_all({sound_interface->make_play_music_action(kGameOverMusic), wait(kMusicFrames),
                            sound_interface->make_stop_music_action()});
    }
    actions.append(finish_later(this));
}
