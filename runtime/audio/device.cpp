#include "runtime/audio/device.h"

#include "runtime/audio/mixer.h"
#include "runtime/core/log.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <vector>

namespace {

// A copy of the output as a WAV file. The buffer keeps the device's thread from writing more than once in some seconds.
struct WavFile {
    static constexpr u32 kLargest = 0xF0000000;  // the format counts in 32 bits

    FILE* file = nullptr;
    std::vector<char> buffer;
    u32 size = 0;

    void open(const char* path) {
        file = std::fopen(path, "wb");
        if (!file) return log_line("[audio] can't write %s", path);
        buffer.resize(1 << 20);
        std::setvbuf(file, buffer.data(), _IOFBF, buffer.size());
        write_header();
    }
    void write_header() {
        constexpr u32 kFrameSize = 4;
        struct {
            char riff[4] = {'R', 'I', 'F', 'F'};
            u32 riff_size;
            char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
            u32 format_size = 16;
            u16 format = 1, channels = 2;
            u32 rate = kSampleRate, bytes_per_second = kSampleRate * kFrameSize;
            u16 frame_size = kFrameSize, bits = 16;
            char data[4] = {'d', 'a', 't', 'a'};
            u32 data_size;
        } header;
        static_assert(sizeof header == 44);
        header.riff_size = size + sizeof header - 8;
        header.data_size = size;
        std::fwrite(&header, sizeof header, 1, file);
    }
    void add(const void* samples, u32 bytes) {
        if (size > kLargest) return;
        std::fwrite(samples, bytes, 1, file);
        size += bytes;
    }
    void close() {
        std::rewind(file);
        write_header();
        std::fclose(file);
    }
};

SDL_AudioDeviceID device;
WavFile copy;

void fill(void*, Uint8* output, int size) {
    auto* samples = reinterpret_cast<s16*>(output);
    mix(samples, u32(size) / 4);
    if (copy.file) copy.add(samples, u32(size));
}

// Or the sound server keeps no more than one block, and clicks when other programs are busy. Larger blocks would help
// too, but sounds begin with a block, and rapid fire would limp. Set here, before other threads read the environment.
const int latency_set = ::setenv("PULSE_LATENCY_MSEC", "32", 0);

SDL_AudioDeviceID open_device() {
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.callback = fill;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
    SDL_AudioDeviceID opened = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!opened) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return opened;
}

void close_device() {
    SDL_CloseAudioDevice(device);  // returns when the device's thread has ended
    if (copy.file) copy.close();
}

}  // namespace

void audio_start() {
    if (device) return;
    device = open_device();
    if (!device) {
        log_line("[audio] no audio device: %s", SDL_GetError());
        // It keeps the time, so that sounds end. A restarted game looks for a device anew. SDL before 2.0.22 has no
        // constant for the hint.
        SDL_SetHintWithPriority("SDL_AUDIODRIVER", "dummy", SDL_HINT_OVERRIDE);
        device = open_device();
        if (!device) return;
    }
    if (const char* path = std::getenv("AUDIO_WAV")) copy.open(path);
    at_exit_run(close_device);
    SDL_PauseAudioDevice(device, 0);
}
