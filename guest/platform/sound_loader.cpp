#include "guest/platform/sound_loader.h"

#include "guest/platform/sound_banks.h"
#include "guest/platform/sound_places.h"
#include "runtime/audio/score_player.h"
#include "runtime/core/log.h"

#include <algorithm>

namespace {

constexpr u32 kMostSounds = 1 << 16;

class Loader {
public:
    explicit Loader(SoundArchive* archive) : archive(archive), files(archive) {
        SoundBlock info = info_of(archive);
        auto& sounds = info.table(info.at<ArchiveInfo>(0).sounds);
        for (u32 i = 0; i < sounds.count && !has_volumes; ++i)
            is_readable([&] { has_volumes = info.follow<ArchiveSound>(sounds.entries[i]).volume > 0; });
    }

    // The fault is what keeps a sound from being heard whole.
    SoundSource read(const ArchiveSound& sound, std::string& fault) {
        if (sound.kind < ArchiveSound::kSequence || sound.kind > ArchiveSound::kWave)
            throw Unreadable{"it is of kind " + std::to_string(sound.kind)};
        const ArchivedFile& file = files.find(sound.file);
        SoundBlock info = info_of(archive);
        switch (SoundBlock{file.data}.at<be_u32>(0)) {  // which tells more than the kind
        case sound_magic("RSEQ"):
            return read_score(file, info.follow<ArchiveScoreDetails>(sound.details), sound, fault);
        case sound_magic("RWSD"): {
            u32 index = info.follow<ArchiveWaveDetails>(sound.details).index;
            Wave wave = read_wave_sound(file.data, file.waves, index);
            notes_have_volumes |= !is_silent(wave);
            return finish(wave, sound, fault);
        }
        default: return finish(read_stream(file.data), sound, fault);
        }
    }

    // Effects whose notes would all be silent.
    void set_missing_volumes(std::vector<SoundSource>& sources) const {
        if (notes_have_volumes) return;
        for (SoundSource& source : sources)
            if (auto* wave = std::get_if<Wave>(&source); wave && is_silent(*wave)) wave->volume = wave->sides(kMiddle);
    }

    std::string describe(u32 number) {
        std::string text = "no entry";
        is_readable([&] {
            SoundBlock info = info_of(archive);
            auto& sound = info.entry<ArchiveSound>(info.at<ArchiveInfo>(0).sounds, number);
            text = "kind " + std::to_string(sound.kind) + ", file " + std::to_string(sound.file);
            text += ":" + sound_file_beginning(files.find(sound.file).data);
        });
        return text;
    }

private:
    static constexpr f32 kMiddle = 64;

    static bool is_silent(const Wave& wave) { return wave.volume.left <= 0 && wave.volume.right <= 0; }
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
        if (unchecked_scores) --unchecked_scores, fault = ScorePlayer::find_fault(score);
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
    auto& sounds = info.table(info.at<ArchiveInfo>(0).sounds);
    std::vector<SoundSource> sources(std::min<u32>(sounds.count, kMostSounds));
    Loader loader(archive);
    u32 heard = 0;
    for (u32 i = 0; i < sources.size(); ++i) {
        std::string fault, effect = " whole";
        try {
            sources[i] = loader.read(info.follow<ArchiveSound>(sounds.entries[i]), fault);
            ++heard;
            if (fault.empty()) continue;
        } catch (const Unreadable& reason) {
            fault = reason.what;
            effect = "";
        }
        log_line("[audio] sound %u won't be heard%s: %s [%s]", i, effect.c_str(), fault.c_str(),
                 loader.describe(i).c_str());
    }
    loader.set_missing_volumes(sources);
    log_line("[audio] %u of %u sounds can be heard. Their archive begins%s", heard, u32(sounds.count),
             sound_file_beginning(image_of(archive)).c_str());
    return sources;
}
