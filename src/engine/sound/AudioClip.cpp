#include "engine/sound/AudioClip.h"

#include "engine/objects/AssetLibrary.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace vorlan {
namespace {

using Bytes = std::span<const uint8_t>;

size_t ReadOn(void* target, size_t, size_t size, void* source) {
    auto& rest = *static_cast<Bytes*>(source);
    const size_t length = std::min(size, rest.size());
    std::memcpy(target, rest.data(), length);
    rest = rest.subspan(length);
    return length;
}

std::vector<float> Convert(std::span<const uint8_t> samples, SDL_AudioFormat format, int sides, int frequency) {
    SDL_AudioCVT way;
    const int isNeeded =
        SDL_BuildAudioCVT(&way, format, Uint8(sides), frequency, AUDIO_F32SYS, AudioClip::Sides, AudioClip::Frequency);
    if (isNeeded < 0) throw std::runtime_error(SDL_GetError());
    std::vector<float> converted((samples.size() * size_t(std::max(way.len_mult, 1)) + 3) / sizeof(float));
    std::memcpy(converted.data(), samples.data(), samples.size());
    way.buf = reinterpret_cast<Uint8*>(converted.data());
    way.len = way.len_cvt = int(samples.size());
    if (isNeeded && SDL_ConvertAudio(&way) != 0) throw std::runtime_error(SDL_GetError());
    converted.resize(size_t(way.len_cvt) / sizeof(float));
    return converted;
}

std::vector<float> ReadOgg(Bytes file) {
    OggVorbis_File opened;
    if (ov_open_callbacks(&file, &opened, nullptr, 0, {.read_func = ReadOn}) != 0)
        throw std::runtime_error("is no Ogg Vorbis file");
    const std::unique_ptr<OggVorbis_File, decltype(&ov_clear)> stream(&opened, &ov_clear);
    const vorbis_info format = *ov_info(stream.get(), -1);
    std::vector<float> samples;
    float** sides = nullptr;
    int part = 0;
    while (const long count = ov_read_float(stream.get(), &sides, 4096, &part)) {
        if (count < 0) throw std::runtime_error("is damaged");
        for (long i = 0; i < count; ++i) samples.insert(samples.end(), {sides[0][i], sides[format.channels > 1][i]});
    }
    samples.shrink_to_fit();  // a piece of music takes forty megabytes
    if (format.rate == AudioClip::Frequency) return samples;
    const Bytes bytes(reinterpret_cast<const uint8_t*>(samples.data()), samples.size() * sizeof(float));
    return Convert(bytes, AUDIO_F32SYS, AudioClip::Sides, int(format.rate));
}

std::vector<float> ReadWav(Bytes file) {
    SDL_AudioSpec format;
    Uint8* samples = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, &format, &samples, &size))
        throw std::runtime_error(SDL_GetError());
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> owner(samples, &SDL_FreeWAV);
    return Convert({samples, size}, format.format, format.channels, format.freq);
}

std::unique_ptr<Asset> ReadClip(const AssetFile& file) {
    return std::make_unique<AudioClip>(Bytes(reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size()));
}
[[maybe_unused]] const bool readsOgg = AssetLibrary::AddLoader(".ogg", ReadClip, AssetLibrary::Thread::Any);
[[maybe_unused]] const bool readsWav = AssetLibrary::AddLoader(".wav", ReadClip, AssetLibrary::Thread::Any);

}  // namespace

// SDL_mixer could read them, too, but all sound and whoever changes a volume would have to wait until it is done.
AudioClip::AudioClip(Bytes file)
    : samples(!file.empty() && file[0] == 'R' ? ReadWav(file) : ReadOgg(file)), chunk(std::make_unique<Mix_Chunk>()) {
    chunk->abuf = reinterpret_cast<Uint8*>(samples.data());
    chunk->alen = Uint32(samples.size() * sizeof(float));
    chunk->volume = MIX_MAX_VOLUME;
}

AudioClip::~AudioClip() {
    for (int channel = Mix_AllocateChannels(-1) - 1; channel >= 0; --channel)
        if (Mix_GetChunk(channel) == chunk.get()) Mix_HaltChannel(channel);
}

}  // namespace vorlan
