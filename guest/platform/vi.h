#pragma once

#include "runtime/core/memory.h"

#include <memory>

struct GXRenderModeObj;
struct GpuPicture;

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

// What a display copy has put into a frame buffer.
void vi_fill_frame_buffer(void* frame_buffer, std::shared_ptr<GpuPicture> picture);

std::shared_ptr<GpuPicture> vi_newest_frame();  // what the player sees, or will at the next retrace; null at the start
