/*
 * Loads the file of animations, turns its numbers into the byte order the game reads, and makes
 * draw commands from its frames. AnimationSet::construct runs AnimationFile::convert once, before
 * any lookup; a second pass would turn the bytes back. Later calls reach the records through the
 * two find functions, which check the numbers they get, so a wrong one ends in a null, zero, -1 or
 * empty result. Frames, parts and tags lie one after another behind each animation's header, and
 * their addresses follow from its counts. part_command places a part relative to the model;
 * draw_frame and build_geometry add the position.
 */
#include "guest/display/animation_set.h"

#include "guest/data/loaded_file.h"
#include "guest/platform/os.h"

#include <cmath>
#include <cstring>
#include <set>

namespace {

constexpr Text kSizeReport{0x80245EE8}, kCopyReport{0x80245EF8};
constexpr Constant<f32> kScaleDivisor{0x8039CE68}, kPivotFactor{0x8039CE6C};
constexpr Constant<f32> kQuarterTurn{0x8039CE70}, kHalfTurn{0x8039CE74}, kThreeQuarterTurn{0x8039CE78};
constexpr Constant<f32> kHalfTurnRadians{0x8039CE7C};

void swap_bytes(Animation::Frame& frame) {
    swap_bytes(frame.first_part, frame.part_count, frame.duration, frame.unused[0], frame.unused[1], frame.unused_end);
}

// The colour stays as it is: it is made of single bytes, which have no order to turn.
void swap_bytes(Animation::Part& part) {
    swap_bytes(part.flags, part.unused[0], part.unused[1], part.source_x, part.source_y, part.width, part.height);
    swap_bytes(part.offset.x, part.offset.y, part.angle, part.image, part.scale_x, part.scale_y);
}

void swap_bytes(Animation::FrameTags& tags) { swap_bytes(tags.first, tags.count); }

void swap_bytes(Animation::Tag& tag) {
    swap_bytes(tag.unused, tag.number, tag.lag);
    for (be_s16& value : tag.unused_end) swap_bytes(value);
}

// Walks through a file whose length is known.
struct Reader {
    u8* next;
    u64 left;

    // Null, with the reader unmoved, when the records do not fit. Dividing what is left, instead
    // of multiplying the count, keeps a huge count from overflowing. A count of zero succeeds with
    // a pointer that is not null, which convert_tags relies on.
    template<class T> T* take(u64 count) {
        if (count > left / sizeof(T)) return nullptr;
        T* taken = reinterpret_cast<T*>(next);
        next += count * sizeof(T);
        left -= count * sizeof(T);
        return taken;
    }
    template<class T> T* convert(u64 count) {
        T* taken = take<T>(count);
        if (taken)
            for (T& record : each(taken, u32(count))) swap_bytes(record);
        return taken;
    }
};

// The file holds no total of tags, so it is the sum over the frames: counts of 2, 0 and 3 mean
// five tags.
bool convert_tags(Reader& reader, u32 frames) {
    if (!reader.convert<be_u32>(1)) return false;
    auto* frame_tags = reader.convert<Animation::FrameTags>(frames);
    if (!frame_tags) return false;
    u32 tags = 0;
    for (u32 frame : times(frames)) tags += frame_tags[frame].count;
    return reader.convert<Animation::Tag>(tags);
}

// Frames show only parts that exist.
void limit_parts(Animation& animation) {
    for (Animation::Frame& frame : each(animation.frames(), animation.frame_count)) {
        // Limiting the first part keeps the subtraction in the next line from wrapping. Of 10
        // parts, a frame with 5 from number 8 keeps 2, and one from number 12 keeps none.
        u32 first = std::min<u32>(frame.first_part, animation.part_count);
        frame.part_count = u16(std::min<u32>(frame.part_count, animation.part_count - first));
    }
}

// The header comes first because its counts size the reads that follow. On success the reader is
// left just behind the animation, where the next one may start.
bool convert_animation(Reader& reader) {
    auto* animation = reader.take<Animation>(1);
    if (!animation) return false;
    swap_bytes(animation->frame_count, animation->part_count, animation->flags);
    if (!reader.convert<Animation::Frame>(animation->frame_count)) return false;
    if (!reader.convert<Animation::Part>(animation->part_count)) return false;
    limit_parts(*animation);
    return !(animation->flags & Animation::kTagged) || convert_tags(reader, animation->frame_count);
}

// A frame's parts are placed by the model's scale and rotation: what all of them share.
struct Placing {
    Vec2 scale;
    f32 rotation;
    f32 cosine, sine;

    // Quarter turns are exact.
    Placing(Vec2 scale_, f32 rotation_) : scale(scale_), rotation(rotation_) {
        // Cosine and sine computed in floating point miss 0 slightly at these angles, and the
        // floor in draw_frame could make a whole pixel of that. A rotation of 0 needs no case: its
        // cosine and sine come out as 1 and 0.
        if (rotation == kQuarterTurn) {
            cosine = 0, sine = 1;
        } else if (rotation == kHalfTurn) {
            cosine = -1, sine = 0;
        } else if (rotation == kThreeQuarterTurn) {
            cosine = 0, sine = -1;
        } else {
            f32 radians = rotation * kHalfTurnRadians / kHalfTurn;
            cosine = f32(std::cos(f64(radians)));
            sine = f32(std::sin(f64(radians)));
        }
    }

    Vec2 turned(Vec2 offset) const {
        return {offset.x * cosine - offset.y * sine, offset.x * sine + offset.y * cosine};
    }
};

// Relative to the model.
DrawCommand part_command(const Animation::Part& part, const Placing& placing, u32 image_base, Rgba colour) {
    Vec2 scale{f32(part.scale_x), f32(part.scale_y)};
    Vec2 size{f32(part.width), f32(part.height)};
    // Mirroring along one axis reverses the sense of a turn, so the part's own angle is
    // subtracted; along both it is a half turn and the angle counts as usual. With the model at 30
    // and the part at 10, that is 20 against 40.
    bool mirrored = !(part.flags & kMirrorX) != !(part.flags & kMirrorY);
    return {
        .flags = part.flags,
        .texture = part.image + image_base,
        .position = placing.turned({part.offset.x * (scale.x / kScaleDivisor * placing.scale.x),
                                    part.offset.y * (scale.y / kScaleDivisor * placing.scale.y)}),
        .size = size,
        .source = {f32(part.source_x), f32(part.source_y)},
        .pivot = size * kPivotFactor,
        .scale = {scale.x * placing.scale.x / kScaleDivisor, scale.y * placing.scale.y / kScaleDivisor},
        .rotation = mirrored ? placing.rotation - part.angle : placing.rotation + part.angle,
        .colour = tinted(part.colour, colour),
        .palette = nullptr,
    };
}

}  // namespace

bool AnimationFile::convert(u32 size) {
    Reader header{reinterpret_cast<u8*>(this), size};
    if (!header.take<AnimationFile>(1)) return false;
    swap_bytes(animation_count);
    if (!header.convert<be_u32>(animation_count)) return false;

    // Numbers may share an animation, but no byte may be turned twice.
    std::set<u32> starts(offsets, offsets + animation_count);
    // The first byte not yet turned: 28 behind a header of 16 bytes and three offsets.
    u32 end = size - u32(header.left);
    for (u32 start : starts) {
        // In rising order, one comparison finds an overlap: after an animation that ends at 500, a
        // start of 480 fails and 500 passes. A start beyond the size would make the subtraction
        // below wrap.
        if (start < end || start > size) return false;
        Reader reader{reinterpret_cast<u8*>(this) + start, size - start};
        if (!convert_animation(reader)) return false;
        end = size - u32(reader.left);
    }
    return true;
}

GUEST_FUNCTION(800A3610, AnimationSet::construct)
void AnimationSet::construct(const char* path) {
    vtable = kTable;
    LoadedFile file(path);
    if (!file.data()) fail(kStartFailure, "[game] the animation file %s is missing", path);
    size = file.size();
    // The set owns this copy, and destroy frees it; the LoadedFile object lasts only as long as
    // this function.
    data = static_cast<AnimationFile*>(game_new_array(size));
    std::memcpy(data, file.data(), size);
    OSReport(kSizeReport, size);
    OSReport(kCopyReport, data, file.data());
    if (!data->convert(size) || data->animation_count == 0)
        fail(kStartFailure, "[game] the animation file %s is damaged", path);
}

GUEST_FUNCTION(800A3E60, AnimationSet::destroy)
void* AnimationSet::destroy(s32 flag) {
    game_delete_array(data);
    if (flag > 0) game_delete(this);
    return this;
}

Animation* AnimationSet::find(u32 animation) {
    if (!data || animation >= data->animation_count) return nullptr;
    return at<Animation>(data.address + data->offsets[animation]);
}

Animation::Frame* AnimationSet::find(u32 animation, u32 frame) {
    Animation* found = find(animation);
    return found && frame < found->frame_count ? found->frames() + frame : nullptr;
}

GUEST_FUNCTION(800A3ED0, AnimationSet::frame_count)
u32 AnimationSet::frame_count(u32 animation) {
    Animation* found = find(animation);
    return found ? u32(found->frame_count) : 0;
}

GUEST_FUNCTION(800A3F00, AnimationSet::frame_duration)
s32 AnimationSet::frame_duration(u32 animation, u32 frame) {
    Animation::Frame* found = find(animation, frame);
    return found ? s32(found->duration) : -1;
}

GUEST_FUNCTION(800A4E80, AnimationSet::part_count)
u32 AnimationSet::part_count(u32 animation, u32 frame) {
    Animation::Frame* found = find(animation, frame);
    return found ? u32(found->part_count) : 0;
}

bool AnimationSet::is_tagged(u32 animation) {
    Animation* found = find(animation);
    return found && found->flags & Animation::kTagged;
}

GUEST_FUNCTION(800A5340, AnimationSet::part_tag)
Animation::Tag* AnimationSet::part_tag(u32 animation, u32 frame, u32 part) {
    if (!is_tagged(animation)) return nullptr;
    Animation* found = find(animation);
    if (frame >= found->frame_count) return nullptr;
    // Computed in 64 bits, so that large numbers cannot wrap round past the check below. A first
    // tag of 4 and part 2 give 6 * 16 = 96 bytes behind the start of the tags.
    u64 tag = address_of(found->tags()) + (u64(found->frame_tags()[frame].first) + part) * sizeof(Animation::Tag);
    return tag + sizeof(Animation::Tag) <= data.address + u64(size) ? at<Animation::Tag>(u32(tag)) : nullptr;
}

// Changes the loaded data itself: all frames, later draws and other numbers that share the
// animation move too, and repeated calls add up.
GUEST_FUNCTION(800A3F40, AnimationSet::offset_parts)
void AnimationSet::offset_parts(u32 animation, const Vec2i* by) {
    Animation* found = find(animation);
    if (!found) return;
    for (Animation::Part& part : each(found->parts(), found->part_count)) part.offset += Vec2(*by);
}

// The last part first: of equal keys the first pushed ends on top.
GUEST_FUNCTION(800A4910, AnimationSet::draw_frame)
void AnimationSet::draw_frame(Ptr<DrawCommandBuffer>* target, u32 animation, u32 frame, u32 image_base,
                              const Vec2& position, s32 key, const Vec2& scale, f32 rotation, Rgba colour,
                              const be_u16* palette, u8 grid) {
    Animation::Frame* found = find(animation, frame);
    if (!found) return;
    Placing placing(scale, rotation);
    Animation::Part* parts = find(animation)->parts() + found->first_part;
    for (u32 i : times(found->part_count)) {
        DrawCommand command = part_command(parts[found->part_count - 1 - i], placing, image_base, colour);
        command.position += position;
        // Rounded down after the sum, not before: 0.6 and 0.6 give 1, where rounding each would
        // give 0.
        command.position = {std::floor(command.position.x), std::floor(command.position.y)};
        command.palette = palette;
        if (grid) command.flags |= kGrid;
        (*target)->push_command(command, key);
    }
}

// The commands come in the order of the parts, the reverse of draw_frame.
GUEST_FUNCTION(800A3FF0, AnimationSet::build_geometry)
GuestVector<DrawCommand> AnimationSet::build_geometry(u32 animation, u32 frame, u32 image_base, const Vec2& position,
                                                      s32, const Vec2& scale, f32 rotation, Rgba colour) {
    GuestVector<DrawCommand> commands;
    for (u32 part : times(part_count(animation, frame))) {
        commands.push_back(frame_geometry(animation, frame, part, image_base, scale, colour, rotation));
        commands.back().position += position;
    }
    return commands;
}

GUEST_FUNCTION(800A4EB0, AnimationSet::frame_geometry)
DrawCommand AnimationSet::frame_geometry(u32 animation, u32 frame, u32 part, u32 image_base, const Vec2& scale,
                                         Rgba colour, f32 rotation) {
    Animation::Frame* found = find(animation, frame);
    // The count was limited when the file was converted, so this check keeps the index within the
    // animation's parts.
    if (!found || part >= found->part_count) return {};
    return part_command(find(animation)->parts()[found->first_part + part], {scale, rotation}, image_base, colour);
}
