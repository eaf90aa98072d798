/*
 * Loads the ship's pictures during construction, so when the object is queued, not when its turn
 * comes.
 */
#include "guest/stage_play/stage_wait_object.h"

#include "guest/app/video_system.h"
#include "guest/kernel/delegate.h"
#include "guest/platform/gx.h"

constexpr Text kShipPictures{0x80243308};

void StageWaitObject::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    actions.append(wait(1));
    video_system->load_texture_file(0, kShipPictures, kGXTlutRGB5A3);
}
