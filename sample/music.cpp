#include "sample/sound_writer.h"
#include "sample/synthesizer.h"

#include <cmath>
#include <sstream>

namespace {

// A part of a piece of music. Each word of the text takes one step: notes that sound together or one after another,
// "." for none, "A3C4*4" for four words "A3C4". The text begins again until the piece ends.
struct Part {
    Note sound;  // from and to are multiples of the written pitch
    enum { kTogether, kInTurn } order;
    f32 echo;  // its volume
    f32 beats_per_step;
    const char* text;
};

struct Piece {
    const char* label;
    f32 beats_per_minute;
    u32 beats;
    std::vector<Part> parts;
};

const Note kKick{kSine, 0, 0.22, 1, 0.3, 0.6, 0.003, 4};
const Note kSnare{kNoise, 0, 0.16, 1, 0.5, 0.22, 0.003, 5};
const Note kHat{kNoise, 0, 0.05, 1, 1, 0.07, 0.003, 5, 0.3};

const Piece kPieces[] = {
    {"stage", 138, 32, {
        {{kReed, 0, 0.26, 1, 1, 0.3, 0.005, 3}, Part::kTogether, 0, 0.5,
         "A2*8 F2*8 C3*8 G2*8 A2*8 F2*8 D3*8 E2*8"},
        {{kTriangle, 0, 0.3, 1, 1, 0.13, 0.005, 4, -0.5}, Part::kInTurn, 0.3, 1,
         "A3C4E4C4*4 A3C4F4C4*4 G3C4E4C4*4 G3B3D4B3*4 A3C4E4C4*4 A3C4F4C4*4 A3D4F4D4*4 G#3B3E4B3*4"},
        {{kReed, 0, 0.5, 1, 1, 0.17, 0.012, 2.5, 0.15}, Part::kTogether, 0.25, 0.5,
         "E5 . . E5 D5 . C5 . A4 . . C5 C5 . D5 . E5 . . G5 E5 . D5 . D5 . . B4 . . G4 . "
         "E5 . . E5 D5 . C5 . A4 . . C5 F5 . E5 . D5 . . F5 E5 . D5 . E5 . . . G#5 . B5 ."},
        {kKick, Part::kTogether, 0, 1, "A3"},
        {kSnare, Part::kTogether, 0, 1, ". A8"},
        {kHat, Part::kTogether, 0, 0.5, ". A9"}}},
    {"calm", 92, 16, {
        {{kSine, 0, 3, 1, 1, 0.12, 0.25, 1}, Part::kTogether, 0, 4, "C3E3G3B3 A2C3E3G3 F2A2C3E3 G2B2D3G3"},
        {{kTriangle, 0, 0.7, 1, 1, 0.1, 0.006, 4, -0.5}, Part::kInTurn, 0.35, 2,
         "C4E4G4B4*2 A3C4E4G4*2 F3A3C4E4*2 G3B3D4G4*2"},
        {{kSine, 0, 1.1, 1, 1, 0.2, 0.008, 4, 0.3}, Part::kTogether, 0.35, 0.5,
         "E5 . . G5 . . B5 . A5 . . G5 . . E5 . F5 . . A5 . . C6 . B5 . A5 . G5 . D5 ."}}},
    {"boss", 156, 32, {
        {{kReed, 0, 0.18, 1, 1, 0.32, 0.004, 3}, Part::kTogether, 0, 0.5,
         "E2 E2 E3 E2*3 E3 D3 E2 E2 E3 E2*3 G2 F#2 C3*8 D3*8 "
         "E2 E2 E3 E2*3 E3 D3 E2 E2 E3 E2*3 G2 F#2 F2*8 B2*8"},
        {{kTriangle, 0, 0.22, 1, 1, 0.14, 0.004, 4, -0.4}, Part::kInTurn, 0.25, 1,
         "E4G4B4G4*8 E4G4C5G4*4 F#4A4D5A4*4 E4G4B4G4*8 F4A4C5A4*4 F#4B4D#5B4*4"},
        {{kReed, 0, 0.7, 1, 1, 0.16, 0.015, 2, 0.2}, Part::kTogether, 0.25, 1,
         "B4 . E5 . F#5 G5 . F#5 E5 . C5 . D5 . A4 . B4 . E5 . G5 B5 . A5 A5 . F5 . F#5 . D#5 ."},
        {kKick, Part::kTogether, 0, 1, "A3"},
        {kSnare, Part::kTogether, 0, 1, ". A8"}}},
};

std::vector<f32> read_pitches(const std::string& word) {
    constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // of A to G above C
    std::vector<f32> pitches;
    for (std::size_t i = 0; i + 1 < word.size() && word[i] != '*'; ++i) {
        int step = kSteps[word[i] - 'A'];
        if (word[++i] == '#') ++step, ++i;
        pitches.push_back(440 * std::exp2(f32(step - 9) / 12 + f32(word[i] - '4')));
    }
    return pitches;
}

std::vector<std::vector<f32>> read_steps(const char* text) {
    std::vector<std::vector<f32>> steps;
    std::istringstream in(text);
    for (std::string word; in >> word;) {
        std::size_t star = word.find('*');
        steps.insert(steps.end(), star == word.npos ? 1 : std::stoul(word.substr(star + 1)), read_pitches(word));
    }
    return steps;
}

// The first notes come once more after the last ones, which still ring: there it goes on from the second beginning.
Bytes play(const Piece& piece) {
    constexpr f32 kLevel = 0.4, kEchoDelay = 0.28;
    constexpr u32 kRinging = 3 * kRate / 2;
    f32 beat = 60 / piece.beats_per_minute;
    u32 loop = u32(f32(piece.beats) * beat * kRate);
    Track track(loop + kRinging);
    for (const Part& part : piece.parts) {
        auto steps = read_steps(part.text);
        for (u32 i = 0; f32(i) * part.beats_per_step < f32(piece.beats); ++i) {
            Note note = part.sound;
            note.start = f32(i) * part.beats_per_step * beat;
            const auto& pitches = steps[i % steps.size()];
            for (f32 pitch : pitches) {
                note.from = pitch * part.sound.from;
                note.to = pitch * part.sound.to;
                Note echo = note;
                echo.start += kEchoDelay, echo.volume *= part.echo, echo.pan = -note.pan;
                for (u32 later : {0u, loop}) {
                    track.add(note, later);
                    if (part.echo > 0) track.add(echo, later);
                }
                if (part.order == Part::kInTurn) note.start += part.beats_per_step * beat / f32(pitches.size());
            }
        }
    }
    return make_stream({{samples(track.left, kLevel), samples(track.right, kLevel)}, Wave::kAdpcm, kRate, kRinging});
}

}  // namespace

std::vector<std::string> make_music(GameFiles& files) {
    std::vector<std::string> streams;
    for (const Piece& piece : kPieces) {
        streams.push_back(std::string("sound/") + piece.label + ".stream");
        files.add(2, streams.back(), play(piece));
    }
    return streams;
}
