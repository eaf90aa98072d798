#include "guest/platform/sound_loader.h"

#include "guest/platform/sound_banks.h"
#include "guest/platform/sound_places.h"
#include "runtime/audio/score_player.h"
#include "runtime/core/log.h"

#include <algorithm>
#include <set>

namespace {

constexpr u32 kMostSounds = 1 << 16;

u32 magic_of(const ArchivedFile& file) { return SoundBlock{file.data}.at<be_u32>(0); }
bool is_silent(const Wave& wave) { return wave.volume.left == 0 && wave.volume.right == 0; }

class Loader {
public:
    explicit Loader(SoundArchive* archive) : archive(archive), files(archive) {
        SoundBlock info = info_of(archive);
        auto& sounds = info.table(info.at<ArchiveInfo>(0).sounds);
        u32 count = std::min<u32>(sounds.count, kMostSounds);
        for (u32 i = 0; i < count && !(has_volumes && notes_have_volumes); ++i)
            is_readable([&] {
                auto& sound = info.follow<ArchiveSound>(sounds.entries[i]);
                has_volumes |= sound.volume > 0;
                const ArchivedFile& file = files.find(sound.file);
                if (magic_of(file) == kWaveSounds) notes_have_volumes |= !is_silent(read_effect(file, sound));
            });
    }

    // The fault is what keeps a sound from being heard whole.
    SoundSource read(u32 number, std::string& fault) {
        SoundBlock info = info_of(archive);
        auto& sound = info.entry<ArchiveSound>(info.at<ArchiveInfo>(0).sounds, number);
        if (sound.kind < ArchiveSound::kSequence || sound.kind > ArchiveSound::kWave)
            throw Unreadable{"it is of kind " + std::to_string(sound.kind)};
        if (has_volumes && sound.volume == 0) throw Unreadable{"its volume is 0"};
        const ArchivedFile& file = files.find(sound.file);
        switch (magic_of(file)) {  // which tells more than the kind
        case sound_magic("RSEQ"):
            return read_score(file, info.follow<ArchiveScoreDetails>(sound.details), sound, fault);
        case kWaveSounds: {
            constexpr f32 kMiddle = 64;
            Wave wave = read_effect(file, sound);
            if (is_silent(wave) && notes_have_volumes) throw Unreadable{"its note's volume is 0"};
            if (is_silent(wave)) wave.volume = wave.sides(kMiddle);
            return finish(wave, sound, fault);
        }
        default: return finish(read_stream(file.data), sound, fault);
        }
    }

    std::string describe(u32 number) {
        std::string text = "no entry";
        is_readable([&] {
            SoundBlock info = info_of(archive);
            auto& sound = info.entry<ArchiveSound>(info.at<ArchiveInfo>(0).sounds, number);
            text = "kind " + std::to_string(sound.kind) + ", file " + std::to_string(sound.file);
            text += ":" + first_bytes(files.find(sound.file).data);
        });
        return text;
    }

    // All that the archive says of a sound, as it stands there.
    std::string records(u32 number) {
        std::string text;
        auto add = [&](const char* name, auto read) {
            is_readable([&] {
                const auto& record = read();
                text += std::string(text.empty() ? "" : "; ") + name;
                text += first_bytes({reinterpret_cast<const u8*>(&record), sizeof record});
            });
        };
        SoundBlock info = info_of(archive);
        auto& tables = info.at<ArchiveInfo>(0);
        auto sound = [&]() -> auto& { return info.entry<ArchiveSound>(tables.sounds, number); };
        auto file = [&]() -> auto& { return info.entry<ArchiveFile>(tables.files, sound().file); };
        auto place = [&]() -> auto& { return info.entry<ArchivePlace>(file().places, 0); };
        auto group = [&]() -> auto& { return info.entry<ArchiveGroup>(tables.groups, place().group); };
        auto details = [&]() -> auto& { return info.follow<ArchiveScoreDetails>(sound().details); };
        auto item = [&]() -> auto& { return info.entry<ArchiveItem>(group().items, place().index); };
        add("sound", sound);
        add("details", details);
        add("file", file);
        add("place", place);
        add("group", group);
        add("item", item);
        return text;
    }

private:
    static constexpr u32 kWaveSounds = sound_magic("RWSD");

    Wave read_effect(const ArchivedFile& file, const ArchiveSound& sound) const {
        u32 index = info_of(archive).follow<ArchiveWaveDetails>(sound.details).index;
        return read_wave_sound(file.data, file.waves, index);
    }

    f32 volume(const ArchiveSound& sound) const { return has_volumes ? volume_of(sound.volume) : 1; }

    SoundSource finish(Wave wave, const ArchiveSound& sound, std::string& fault) const {
        if (!begins_as_recorded(wave)) fault = "its samples begin otherwise than its record says";
        wave.volume = wave.volume * volume(sound);
        return wave;
    }

    SoundSource read_score(const ArchivedFile& file, const ArchiveScoreDetails& details, const ArchiveSound& sound,
                           std::string& fault) {
        const InstrumentBank& bank = load_bank(details.bank);
        Score score{read_commands(file.data), details.start, bank.bank, volume(sound)};
        if (unchecked_scores) --unchecked_scores, fault = ScorePlayer::find_fault(score, bank.fault.empty());
        if (!fault.empty() && !bank.fault.empty()) fault += " (" + bank.fault + ")";
        return score;
    }

    const InstrumentBank& load_bank(u32 number) {
        auto known = banks.find(number);
        if (known != banks.end()) return known->second;
        SoundBlock info = info_of(archive);
        const ArchivedFile& file = files.find(info.entry<ArchiveBank>(info.at<ArchiveInfo>(0).banks, number).file);
        return banks[number] = read_bank(file.data, file.waves, room);
    }

    SoundArchive* archive;
    ArchivedFiles files;
    bool has_volumes = false, notes_have_volumes = false;  // if all are 0, they were never set
    std::map<u32, InstrumentBank> banks;
    BankRoom room;
    u32 unchecked_scores = 128;  // more would delay the start, and the game plays fewer
};

}  // namespace

std::vector<SoundSource> load_sounds(SoundArchive* archive) {
    SoundBlock info = info_of(archive);
    u32 count = info.table(info.at<ArchiveInfo>(0).sounds).count;
    std::vector<SoundSource> sources(std::min(count, kMostSounds));
    Loader loader(archive);
    u32 heard = 0;
    std::set<std::string> known_faults;  // up to a number or a path, which differ from sound to sound
    for (u32 i = 0; i < sources.size(); ++i) {
        std::string fault, effect = " whole";
        try {
            sources[i] = loader.read(i, fault);
            ++heard;
            if (fault.empty()) continue;
        } catch (const Unreadable& reason) {
            fault = reason.what;
            effect = "";
        }
        log_line("[audio] sound %u won't be heard%s: %s [%s]", i, effect.c_str(), fault.c_str(),
                 loader.describe(i).c_str());
        if (known_faults.insert(fault.substr(0, fault.find_first_of("0123456789/"))).second)
            log_line("[audio] its records: %s", loader.records(i).c_str());
    }
    log_line("[audio] %u of %u sounds can be heard. Their archive begins%s", heard, count,
             first_bytes(image_of(archive)).c_str());
    return sources;
}
