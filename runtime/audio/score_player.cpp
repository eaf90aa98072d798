#include "runtime/audio/score_player.h"

#include <algorithm>
#include <cstdio>
#include <limits>
#include <memory>

namespace {

constexpr s32 kFull = 127;  // of volumes, velocities and keys
constexpr u32 kStepsPerSecond = kSampleRate / Level::kStep;

// Time is counted so that ticks a minute are added in each step, and a tick is due when they make up a minute's steps.
constexpr u32 kTick = 60 * kStepsPerSecond;

// A score may read many commands at once, but not for long. One that never waits has soon used them up.
constexpr u32 kMostCommands = 2000, kCommandsPerStep = 32, kTicksPerStep = 8;

constexpr u32 kCrowd = 512;  // as many notes as 128 scores need; more would only keep the mixer busy

constexpr char kTooDeep[] = "its loops and calls lie too deep in one another";

const Region* find_region(const Bank& bank, u32 instrument, u8 key, u8 velocity) {
    if (instrument >= bank.instruments.size()) return nullptr;
    for (const Region& region : bank.instruments[instrument])
        if (region.keys.hold(key) && region.velocities.hold(velocity)) return &region;
    return nullptr;
}

}  // namespace

std::string ScorePlayer::find_fault(const Score& score, bool bank_is_whole) {
    constexpr u32 kSteps = 30 * kStepsPerSecond;
    ScoreCommons commons;
    auto player = std::make_unique<ScorePlayer>();
    player->start(score, commons);
    bool is_heard = false;
    for (u32 i = 0; i < kSteps && !player->fault && player->plays(); ++i) {
        player->run_ticks();
        is_heard = is_heard || std::ranges::any_of(player->notes, &Note::has_volume);
        for (Note& note : player->notes) note.sounds = false;
    }
    if (player->lacking >= 0 && !(is_heard && bank_is_whole))
        player->report("its instrument %d has no such note", player->lacking);
    if (!is_heard) player->report("it has no note with a volume");
    if (!player->fault) return "";
    char text[100];
    std::snprintf(text, sizeof text, player->fault, player->fault_number);
    return text;
}

void ScorePlayer::start(const Score& wanted, ScoreCommons& shared) {
    score = wanted;
    commons = &shared;
    for (Note& note : notes) note.sounds = false;
    std::fill(std::begin(tracks), std::end(tracks), Track());
    tracks[0] = Track(score.start);
    variables = {};
    volume = kFull;
    ticks_per_quarter = 48;
    quarters_per_minute = 120;
    time = kTick;
    patience = kMostCommands;
    frames_left = 0;
    fault = nullptr;
    lacking = -1;
}

bool ScorePlayer::add(f32* sum, const f32* gains, u32 frames) {
    for (u32 part; frames; frames -= part, frames_left -= part, sum += 2 * part, gains += part) {
        if (frames_left == 0) {
            if (!advance()) return false;
            frames_left = Level::kStep;
        }
        part = std::min(frames, frames_left);
        for (Note& note : notes)
            if (note.sounds) note.add(sum, gains, part);
    }
    return true;
}

void ScorePlayer::release() {
    for (Track& track : tracks) track.plays = false;
    for (Note& note : notes) note.release();
}

bool ScorePlayer::plays() const { return std::ranges::any_of(tracks, &Track::plays); }

u32 ScorePlayer::sounding() const { return u32(std::ranges::count(notes, true, &Note::sounds)); }

bool ScorePlayer::advance() {
    run_ticks();
    bool goes_on = plays();
    f32 whole = f32(std::min(volume, kFull)) / kFull;
    for (Note& note : notes) {
        if (note.sounds) note.advance(tracks[note.track], whole * whole * score.volume);
        goes_on |= note.sounds;
    }
    return goes_on;
}

void ScorePlayer::run_ticks() {
    patience = std::min(patience + kCommandsPerStep, kMostCommands);
    for (; time >= kTick; time -= kTick) tick();
    time += std::min(u32(ticks_per_quarter * quarters_per_minute), kTicksPerStep * kTick);
}

void ScorePlayer::tick() {
    for (Note& note : notes)
        if (note.sounds) note.tick(tracks[note.track]);
    for (Track& track : tracks) {
        track.advance();  // also for notes that outlast it
        if (track.plays) follow(track);
    }
}

void ScorePlayer::follow(Track& track) {
    if (track.awaits_note) {
        track.awaits_note = false;
        each_note(track, [&](Note& note) { track.awaits_note |= note.is_awaited; });
    }
    while (track.plays && !track.wait && !track.awaits_note) {
        if (patience == 0) {
            patience = kMostCommands / kTracks;  // for the others
            return give_up(track, "it reads on without waiting");
        }
        --patience;
        Command command = read_command(score.commands, track.place);
        if (!command.is_whole) return give_up(track, "it leads out of its file");
        if (!command.is_known) report("it has the unknown command 0x%02X", command.code);
        if (!command.if_held || track.comparison) perform(track, command);
    }
}

void ScorePlayer::perform(Track& track, const Command& command) {
    s32 number = command.fit(value(track, command.number));
    u32 ticks = u32(std::max(value(track, command.ticks), 0));
    switch (command.code) {
    case Command::kWait: track.wait = u32(std::max(number, 0)); break;
    case Command::kJump: track.place = u32(number); break;
    case Command::kCall:
        if (!track.call(u32(number))) give_up(track, kTooDeep);
        break;
    case Command::kReturn: track.leave_call(); break;
    case Command::kLoop:
        if (!track.enter_loop(u8(number))) give_up(track, kTooDeep);
        break;
    case Command::kLoopEnd: track.repeat_loop(); break;
    case Command::kTrackEnd: end(track); break;
    case Command::kOpenTrack:
        if (command.first < kTracks) tracks[command.first] = Track(u32(number));
        break;

    case Command::kTicksPerQuarter: ticks_per_quarter = std::max(number, 1); break;
    case Command::kQuartersPerMinute: quarters_per_minute = std::max(number, 1); break;
    case Command::kWholeVolume: volume = number; break;
    case Command::kCalculate: calculate_variable(track, command, number); break;
    case Command::kTie:
        each_note(track, [](Note& note) {
            if (note.is_tied) note.release();
        });
        track.ties = number;
        break;
    default:
        if (command.code < Command::kWait) play(track, command.code, command.first, u32(std::max(number, 0)));
        else track.set(command.code, number, ticks);
    }
}

void ScorePlayer::calculate_variable(Track& track, const Command& command, s32 operand) {
    s16* changed = variable(track, command.second);
    if (!changed) return;
    if (is_comparison(command.first)) track.comparison = compare(command.first, *changed, operand);
    else *changed = s16(calculate(command.first, *changed, operand, *commons));
}

void ScorePlayer::play(Track& track, s32 written_key, u8 velocity, u32 length) {
    u8 key = u8(std::clamp(written_key + track.transposed, 0, kFull));
    velocity = u8(std::clamp(velocity * track.velocity_scale / kFull, 0, kFull));
    f32 away = f32(track.sweep) / 64 + f32(track.slides ? track.last_key - key : 0);
    track.last_key = key;

    Note* note = nullptr;
    if (track.ties)
        each_note(track, [&](Note& last) {
            if (last.is_tied && !last.is_released()) note = &last;
        });
    if (!note) note = new_note(track, key, velocity);
    if (track.notes_wait) track.wait = length, track.awaits_note = note && length == 0;
    if (!note) return;
    note->is_tied = track.ties;
    note->is_awaited = track.awaits_note;
    note->play(key, velocity, track.note_pan, track.ties ? 0 : length);
    f32 seconds = f32(length) * 60 / f32(ticks_per_quarter * quarters_per_minute);
    if (track.slide_time) seconds = f32(track.slide_time * track.slide_time) * std::abs(away) * 5 / 32 / 1000;
    note->slide(away, u32(std::min(seconds * kStepsPerSecond, 1e9f)));
}

// If all of them sound, the softest gives way, and in a crowd of scores as soon as one sounds that isn't new.
Note* ScorePlayer::new_note(const Track& track, u8 key, u8 velocity) {
    const Region* region = find_region(*score.bank, track.instrument, key, velocity);
    if (!region) {
        if (lacking < 0) lacking = s32(track.instrument);
        return nullptr;
    }
    const f32 free = commons->notes < kCrowd ? -1 : std::numeric_limits<f32>::max();
    auto rank = [&](const Note& note) { return note.sounds ? note.loudness() : free; };
    Note* note = &*std::ranges::min_element(notes, {}, rank);
    note->start(*region, track.envelope(region->wave.envelope), u8(&track - tracks));
    return note;
}

// Notes go on to their ends, if they have one.
void ScorePlayer::end(Track& track) {
    track.plays = track.pedal = false;
    each_note(track, [](Note& note) {
        if (note.is_endless()) note.release();
    });
}

void ScorePlayer::give_up(Track& track, const char* reason) {
    report(reason);
    end(track);
}

template<class F> void ScorePlayer::each_note(const Track& track, F act) {
    for (Note& note : notes)
        if (note.sounds && &tracks[note.track] == &track) act(note);
}

s32 ScorePlayer::value(Track& track, const ScoreNumber& number) {
    if (number.source == ScoreNumber::kWritten) return number.value;
    if (number.source == ScoreNumber::kRandom) return commons->random_between(number.value, number.highest);
    s16* from = variable(track, u32(number.value));
    return from ? *from : 0;
}

s16* ScorePlayer::variable(Track& track, u32 number) {
    Variables* groups[] = {&variables, &commons->variables, &track.variables};
    u32 group = number / 16;
    return group < std::size(groups) ? &(*groups[group])[number % 16] : nullptr;
}

void ScorePlayer::report(const char* what, s32 number) {
    if (!fault) fault = what, fault_number = number;
}
