#include "runtime/audio/track.h"

#include <iterator>

void Track::advance() {
    for (Ramp* ramp : {&volume, &second_volume, &pan, &bend}) ramp->next();
    if (wait) --wait;
}

Envelope Track::envelope(const Envelope& instruments) const {
    return {attack.value_or(instruments.attack), decay.value_or(instruments.decay),
            sustain.value_or(instruments.sustain), release.value_or(instruments.release),
            hold.value_or(instruments.hold)};
}

void Track::set(u8 code, s32 number, u32 ticks) {
    switch (code) {
    case Command::kInstrument: instrument = u32(number); break;
    case Command::kVelocityScale: velocity_scale = number; break;
    case Command::kTranspose: transposed = number; break;
    case Command::kNotePan: note_pan = number; break;
    case Command::kNotesWait: notes_wait = number; break;
    case Command::kPedal: pedal = number >= 64; break;

    case Command::kTrackVolume: volume.move(f32(number), ticks); break;
    case Command::kSecondVolume: second_volume.move(f32(number), ticks); break;
    case Command::kPan: pan.move(f32(number), ticks); break;
    case Command::kBend: bend.move(f32(number), ticks); break;
    case Command::kBendRange: bend_range = number; break;

    case Command::kSlideFrom: slides = true, last_key = number + transposed; break;
    case Command::kSlides: slides = number; break;
    case Command::kSlideTime: slide_time = number; break;
    case Command::kSweep: sweep = number; break;

    case Command::kVibratoDepth: vibrato_depth = number; break;
    case Command::kVibratoSpeed: vibrato_speed = number; break;
    case Command::kVibratoTarget: vibrato_target = u8(number); break;
    case Command::kVibratoRange: vibrato_range = number; break;
    case Command::kVibratoDelay: vibrato_delay = number; break;

    case Command::kAttack: attack = u8(number); break;
    case Command::kDecay: decay = u8(number); break;
    case Command::kSustain: sustain = u8(number); break;
    case Command::kRelease: release = u8(number); break;
    case Command::kHold: hold = u8(number); break;
    case Command::kInstrumentsEnvelope: attack = decay = sustain = release = hold = std::nullopt; break;
    }
}

bool Track::enter(Frame frame) {
    if (depth == std::size(frames)) return false;
    frames[depth++] = frame;
    return true;
}

void Track::repeat_loop() {
    if (!depth || frames[depth - 1].is_call) return;
    Frame& loop = frames[depth - 1];
    if (loop.rounds == 0 || --loop.rounds > 0) place = loop.place;
    else --depth;
}

bool Track::call(u32 target) {
    bool fits = enter({place, 0, true});
    place = target;
    return fits;
}

// Loops that were begun in the call are left, too.
void Track::leave_call() {
    u32 call = depth;
    while (call && !frames[call - 1].is_call) --call;
    if (!call) return;
    depth = call - 1;
    place = frames[depth].place;
}
