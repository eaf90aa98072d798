#include "runtime/audio/level.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr f32 kSilence = -90.4f, kAlmostFull = -0.003f;
constexpr f32 kMilliseconds = 1000.0f * Level::kStep / kSampleRate;  // in a step
constexpr u8 kHighest = 127;

// What an attack leaves of the decibels in a step. Its numbers stand for 256ths that are left in 5 ms.
f32 attack_factor(u8 attack) {
    constexpr u8 kFirstFast = 109;
    constexpr u8 kFast[] = {143, 137, 132, 127, 123, 116, 109, 100, 92, 84, 73, 63, 51, 38, 26, 14, 5, 1, 0};
    u32 part = attack < kFirstFast ? 255 - attack : kFast[std::min(attack, kHighest) - kFirstFast];
    return std::pow(f32(part) / 256, kMilliseconds / 5);
}

// How many decibels the level falls in a step.
f32 fall_of(u8 speed) {
    if (speed >= kHighest) return -kSilence;
    f32 tenths = speed == 126 ? 24 : speed < 50 ? f32(2 * speed + 1) / 640 : 12 / f32(126 - speed);
    return tenths / 10 * kMilliseconds;
}

}  // namespace

void Level::start(const Envelope& envelope) {
    attack = attack_factor(envelope.attack);
    decay = fall_of(envelope.decay);
    fall = fall_of(envelope.release);
    sustain = 40 * std::log10(f32(std::clamp<u8>(envelope.sustain, 1, kHighest)) / kHighest);
    hold = u32(std::lrint(f32((envelope.hold + 1) * (envelope.hold + 1)) / 4 / kMilliseconds));
    stage = attack > 0 ? kAttack : kHold;
    decibels = attack > 0 ? kSilence : hold == 0 && envelope.decay >= kHighest ? sustain : 0;
}

void Level::advance() {
    switch (stage) {
    case kAttack:
        decibels *= attack;
        if (decibels > kAlmostFull) decibels = 0, stage = kHold;
        break;
    case kHold:
        if (hold) {
            --hold;
            break;
        }
        stage = kDecay;
        [[fallthrough]];
    case kDecay: decibels = std::max(decibels - decay, sustain); break;
    case kRelease: decibels = std::max(decibels - fall, kSilence); break;
    }
}

f32 Level::gain() const {
    constexpr f32 kDoublings = 0.166096405f;  // in a decibel
    return decibels <= kSilence ? 0 : std::exp2(decibels * kDoublings);
}

bool Level::is_silent() const { return stage == kRelease && decibels <= kSilence; }
