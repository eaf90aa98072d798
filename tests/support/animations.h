#pragma once

#include "guest/display/animation_set.h"

#include <cstring>
#include <vector>

// Animation files made by tests, little-endian like the game's own.
struct AnimationFileMaker {
    struct Part {
        u32 flags = 0;
        u16 source_x = 0, source_y = 0, width = 8, height = 8;
        f32 x = 0, y = 0;
        s16 angle = 0;
        u16 image = 0;
        s32 scale = 100;
        Rgba colour = 0xFFFFFFFF;
        s16 tag = 0, lag = 100;
    };
    struct Frame {
        s32 duration;
        std::vector<Part> parts = {{}};
    };
    struct Animation {
        std::vector<Frame> frames;
        bool tagged = false;
    };

    static std::vector<u8> make(const std::vector<Animation>& animations) {
        AnimationFileMaker file;
        file.put(u64(0), u32(animations.size()), u32(0));
        std::size_t offsets = file.bytes.size();
        for (std::size_t i = 0; i < animations.size(); ++i) file.put(u32(0));
        for (const Animation& animation : animations) {
            u32 start = u32(file.bytes.size());
            std::memcpy(&file.bytes[offsets], &start, 4);
            offsets += 4;
            file.put(animation);
        }
        return file.bytes;
    }

    // A set that holds them, as the game has it after loading.
    static AnimationSet* load(const std::vector<Animation>& animations) {
        std::vector<u8> bytes = make(animations);
        auto* set = static_cast<AnimationSet*>(game_new(sizeof(AnimationSet)));
        set->size = u32(bytes.size());
        set->data = static_cast<AnimationFile*>(game_new_array(set->size));
        std::memcpy(set->data, bytes.data(), bytes.size());
        set->data->convert(set->size);
        return set;
    }

private:
    template<class... T> void put(const T&... values) {
        (bytes.insert(bytes.end(), reinterpret_cast<const u8*>(&values), reinterpret_cast<const u8*>(&values + 1)),
         ...);
    }

    void put(const Animation& animation) {
        u16 count = 0;
        for (const Frame& frame : animation.frames) count += u16(frame.parts.size());
        put(u32(0), u32(animation.frames.size()), u32(count), u32(animation.tagged));
        u16 first = 0;
        for (const Frame& frame : animation.frames) {
            put(first, u16(frame.parts.size()), frame.duration, u32(0), u32(0));
            first += u16(frame.parts.size());
        }
        for (const Frame& frame : animation.frames) {
            for (const Part& part : frame.parts) {
                put(part.flags, u32(0), part.source_x, part.source_y, part.width, part.height, part.x, part.y);
                put(part.angle, part.image, part.scale, part.scale, part.colour);
            }
        }
        if (!animation.tagged) return;
        put(u32(0));
        first = 0;
        for (const Frame& frame : animation.frames) {
            put(first, u16(frame.parts.size()));
            first += u16(frame.parts.size());
        }
        for (const Frame& frame : animation.frames) {
            for (const Part& part : frame.parts) put(u16(0), part.tag, part.lag, u16(0), u64(0));
        }
    }

    std::vector<u8> bytes;
};
