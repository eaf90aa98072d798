#pragma once

#include "runtime/audio/instrument.h"
#include "runtime/audio/level.h"
#include "runtime/audio/resampler.h"
#include "runtime/audio/track.h"

// A note of a score.
class Note {
public:
    bool sounds = false;
    bool is_tied, is_awaited;  // the track's next note goes on in it; the track waits for its end
    u8 track;

    void start(const Region& region, const Envelope& envelope, u8 track);
    void play(u8 key, u8 velocity, s32 pan, u32 ticks);  // 0: until its wave has ended
    void slide(f32 semitones, u32 steps);                // begins so far away and comes home in that time
    void release() { level.release(); }
    bool is_released() const { return level.is_released(); }
    bool has_volume() const { return sounds && volume > 0; }
    bool is_endless() const { return ticks == 0 && sound.wave().loops(); }
    f32 loudness() const;

    void tick(const Track& setup);
    void advance(const Track& setup, f32 whole_volume);  // by Level::kStep frames, of which add takes no more at once
    void add(f32* sum, const f32* gains, u32 frames) { sound.add(sum, gains, frames, fade); }

private:
    const Region* region;
    u8 key;
    f32 volume, pan;
    u32 ticks;     // until its end; 0: it has none, or has passed it
    bool is_over;  // but a pedal may still hold it, or it plays through
    u32 age;       // steps
    f32 vibrato;   // turns
    Ramp away;     // semitones
    Resampler sound;
    Level level;
    Fade fade;  // of this step
};
