#pragma once

#include "guest/app/draw_commands.h"
#include "guest/kernel/vector.h"

// One animation: the header, its frames, the parts of all frames, and perhaps a tag for each part.
struct Animation {
    struct Frame {
        be_u16 first_part, part_count;
        be_s32 duration;
        be_u16 unused[2];
        be_u32 unused_end;
    };

    // A picture cut from a texture, placed relative to the model.
    struct Part {
        be_u32 flags;  // DrawFlags
        be_u16 unused[2];
        be_u16 source_x, source_y, width, height;
        Vec2 offset;   // of its middle
        be_s16 angle;  // in degrees
        be_u16 image;  // texture slot, from the model's first one
        be_s32 scale_x, scale_y;
        Rgba colour;
    };

    // What game objects look for among the parts of a frame.
    struct Tag {
        be_s16 unused;
        be_s16 number;
        be_s16 lag;  // in percent: 100 is none
        be_s16 unused_end[5];
    };

    struct FrameTags {
        be_u16 first, count;
    };

    enum Flags : u32 { kTagged = 1 };

    be_u32 unused;
    be_u32 frame_count, part_count;
    be_u32 flags;

    Frame* frames() { return reinterpret_cast<Frame*>(this + 1); }
    Part* parts() { return reinterpret_cast<Part*>(frames() + frame_count); }
    FrameTags* frame_tags() {
        return reinterpret_cast<FrameTags*>(reinterpret_cast<be_u32*>(parts() + part_count) + 1);
    }
    Tag* tags() { return reinterpret_cast<Tag*>(frame_tags() + frame_count); }
};
static_assert(sizeof(Animation) == 16 && sizeof(Animation::Frame) == 16 && sizeof(Animation::Part) == 40 &&
              sizeof(Animation::Tag) == 16 && offsetof(Animation::Part, scale_x) == 28);

struct AnimationFile {
    be_u32 unused[2];
    be_u32 animation_count;
    be_u32 unused_end;
    be_u32 offsets[];  // of each Animation, from the start of the file

    // The file is little-endian: turns it into what the game reads, in place. False when it is damaged; a part of it
    // may have been turned by then.
    bool convert(u32 size);
};

// All animations of the game's models, from one file, by number. Where there is no such animation, frame or part,
// nothing is drawn.
struct AnimationSet : Object {
    static constexpr Address kTable = 0x80246060;

    struct vt {
        using destroy = Slot<8, void*(s32 flag)>;
    };

    Ptr<AnimationFile> data;
    be_u32 size;

    void construct(const char* path);
    void* destroy(s32 flag);

    u32 frame_count(u32 animation);
    s32 frame_duration(u32 animation, u32 frame);  // -1 when there is none
    u32 part_count(u32 animation, u32 frame);
    bool is_tagged(u32 animation);
    Animation::Tag* part_tag(u32 animation, u32 frame, u32 part);  // null when the part has none
    void offset_parts(u32 animation, const Vec2i* by);

    // The draw commands of a frame's parts. Those that are returned have no palette, and exact places: the single
    // part's is relative to the model. A colour of white keeps the parts' own.
    void draw_frame(Ptr<DrawCommandBuffer>* target, u32 animation, u32 frame, u32 image_base, const Vec2& position,
                    s32 key, const Vec2& scale, f32 rotation, Rgba colour, const be_u16* palette, u8 grid);
    GuestVector<DrawCommand> build_geometry(u32 animation, u32 frame, u32 image_base, const Vec2& position, s32 unused,
                                            const Vec2& scale, f32 rotation, Rgba colour);
    DrawCommand frame_geometry(u32 animation, u32 frame, u32 part, u32 image_base, const Vec2& scale, Rgba colour,
                               f32 rotation);

private:
    Animation* find(u32 animation);  // null when there is none, here and below
    Animation::Frame* find(u32 animation, u32 frame);
};
static_assert(sizeof(AnimationSet) == 12);

constexpr Global<Ptr<AnimationSet>> animation_set{0x8039A5D4};
