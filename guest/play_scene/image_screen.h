#pragma once

#include "guest/display/model_instance_b.h"
#include "guest/display/rect_object.h"
#include "guest/kernel/framework_object.h"
#include "guest/kernel/strings.h"

// Shows a picture from a file for a while, in the middle of the screen.
struct ImageScreen : FrameworkObject {
    static constexpr Address kTable = 0x80243B48;

    enum Ending : s32 { kPictureFades, kScreenFades };

    be_s32 ending;
    be_u32 slot;  // of the texture
    GameString file;
    Vec2i size;
    Ptr<ModelInstanceB> picture;

    void construct(s32 ending, u32 slot, const GameString& file, const Vec2i& size);
    void* destroy(s32 flag);

    void start();  // its step
};
static_assert(sizeof(ImageScreen) == 144 && offsetof(ImageScreen, picture) == 140);

// What full screens are made of.
ModelInstanceB* make_screen_picture(const ImageRect& image, s32 key, Rgba colour);
RectObject* make_screen_cover(s32 key, Rgba colour);
LockedList* make_screen_fade(DrawObject* drawable, const Rgba& from, const Rgba& to);
