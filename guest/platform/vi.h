#pragma once

#include "guest/platform/gx.h"

// The console's video output: the retrace that paces the game, and which finished picture is on the screen.

void VIInit();
void VIConfigure(const GXRenderModeObj* mode);
u32 VIGetTvFormat();  // 0: NTSC, 60 pictures a second
u32 VIGetScanMode();  // 2: progressive
u32 VIGetNextField();

// These take effect together, at the first retrace after VIFlush.
void VISetNextFrameBuffer(void* frame_buffer);
void VISetBlack(u32 black);
void VIFlush();

void VIWaitForRetrace();
