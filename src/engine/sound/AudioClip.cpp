/*
 * Decodes Ogg Vorbis and WAV files to one form, interleaved stereo floats at 48000 pairs a second,
 * which can be mixed without looking at the source. The first byte chooses the way: OggReader lets
 * vorbisfile read from memory, SDL reads WAV, and Convert brings other rates and formats into
 * line. An Ogg clip opens with just its length known and is decoded at the first call of Samples;
 * a WAV is decoded in the constructor.
 */
#include "engine/sound/AudioClip.h"

#include "engine/objects/AssetLibrary.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace vorlan {
namespace {

using Bytes = std::span<const uint8_t>;

// An Ogg file in memory.
class OggReader {
public:
    explicit OggReader(Bytes file) : file(file) {
        // The stream holds this as its source, hence no copies; without close_func, ov_clear
        // leaves the memory alone.
        const ov_callbacks ways{.read_func = Read, .seek_func = Seek, .close_func = nullptr, .tell_func = Tell};
        if (ov_open_callbacks(this, &stream, nullptr, 0, ways) != 0) throw std::runtime_error("is no Ogg Vorbis file");
    }
    ~OggReader() { ov_clear(&stream); }
    OggReader(const OggReader&) = delete;
    OggReader& operator=(const OggReader&) = delete;

    const vorbis_info& Format() { return *ov_info(&stream, -1); }
    // A negative total means an error and would become a huge size_t.
    size_t Count() { return size_t(std::max<ogg_int64_t>(ov_pcm_total(&stream, -1), 0)); }  // samples of each side

    std::vector<float> Samples() {
        if (ov_streams(&stream) > 1) throw std::runtime_error("has several streams");  // each with sides of its own
        const bool isStereo = Format().channels > 1;
        std::vector<float> samples;
        samples.reserve(Count() * AudioClip::Sides);
        float** sides = nullptr;
        int part = 0;
        // The count is 0 at the end and negative on an error, so errors enter the loop too.
        while (const long count = ov_read_float(&stream, &sides, 4096, &part)) {
            if (count < 0) throw std::runtime_error("is damaged");
            samples.resize(samples.size() + size_t(count) * AudioClip::Sides);
            // Taken after resize, which may move the samples. 4096 pairs add 8192 floats, and next
            // starts at the first of them.
            float* next = samples.data() + samples.size() - size_t(count) * AudioClip::Sides;
            // With one channel isStereo is 0, and both sides get the same samples.
            for (long i = 0; i < count; ++i) {
                *next++ = sides[0][i];
                *next++ = sides[isStereo][i];
            }
        }
        return samples;
    }

private:
    static size_t Read(void* target, size_t, size_t size, void* source) {
        // Binds the fields in the order of their declaration, so that order and their number
        // matter here and in Seek.
        auto& [file, position, stream] = *static_cast<OggReader*>(source);
        const size_t length = std::min(size, file.size() - position);
        std::memcpy(target, file.data() + position, length);
        position += length;
        return length;
    }
    static int Seek(void* source, ogg_int64_t way, int from) {
        auto& [file, position, stream] = *static_cast<OggReader*>(source);
        const size_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? position : file.size();
        // Going back before the start wraps to a huge number: from 100 by -120 fails the next
        // check like a jump past the end.
        const size_t wanted = start + size_t(way);
        if (wanted > file.size()) return -1;
        position = wanted;
        return 0;
    }
    static long Tell(void* source) { return long(static_cast<OggReader*>(source)->position); }

    Bytes file;
    size_t position = 0;
    OggVorbis_File stream;
};

std::vector<float> Convert(std::span<const uint8_t> samples, SDL_AudioFormat format, int sides, int frequency) {
    SDL_AudioCVT way;
    const int isNeeded =
        SDL_BuildAudioCVT(&way, format, Uint8(sides), frequency, AUDIO_F32SYS, AudioClip::Sides, AudioClip::Frequency);
    if (isNeeded < 0) throw std::runtime_error(SDL_GetError());
    // SDL converts in place and needs len_mult times the input; the 3 rounds up to whole floats,
    // so 5 bytes get 2.
    std::vector<float> converted((samples.size() * size_t(std::max(way.len_mult, 1)) + 3) / sizeof(float));
    std::memcpy(converted.data(), samples.data(), samples.size());
    way.buf = reinterpret_cast<Uint8*>(converted.data());
    // With no conversion needed, len_cvt stays the input's size.
    way.len = way.len_cvt = int(samples.size());
    if (isNeeded && SDL_ConvertAudio(&way) != 0) throw std::runtime_error(SDL_GetError());
    converted.resize(size_t(way.len_cvt) / sizeof(float));
    return converted;
}

std::vector<float> ReadOgg(Bytes file) {
    OggReader reader(file);
    std::vector<float> samples = reader.Samples();
    const auto frequency = int(reader.Format().rate);
    if (frequency == AudioClip::Frequency) return samples;
    // Samples has already made two sides of whatever the file had, so only the rate is left to
    // change.
    const Bytes bytes(reinterpret_cast<const uint8_t*>(samples.data()), samples.size() * sizeof(float));
    return Convert(bytes, AUDIO_F32SYS, AudioClip::Sides, frequency);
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
    auto clip = std::make_unique<AudioClip>(std::vector<uint8_t>(file.bytes.begin(), file.bytes.end()));
    if (AudioClip::AreHeard) clip->Samples();
    return clip;
}
[[maybe_unused]] const bool readsOgg = AssetLibrary::AddLoader(".ogg", ReadClip, AssetLibrary::Thread::Any);
[[maybe_unused]] const bool readsWav = AssetLibrary::AddLoader(".wav", ReadClip, AssetLibrary::Thread::Any);

}  // namespace

AudioClip::AudioClip(std::vector<uint8_t> itsFile) : file(std::move(itsFile)) {
    // WAV files begin with RIFF, Ogg files with OggS. An empty file goes to OggReader, which
    // throws.
    if (!file.empty() && file[0] == 'R') {
        // Counts the floats of both sides: 96000 / (2 × 48000) is one second.
        length = float(Samples()->size()) / float(Sides * Frequency);
    } else {
        OggReader reader(file);
        length = float(reader.Count()) / float(reader.Format().rate);
    }
}

const AudioClip::SharedSamples& AudioClip::Samples() const {
    if (samples) return samples;
    // When decoding throws, file is still there and the next call tries again.
    samples = std::make_shared<const std::vector<float>>(file[0] == 'R' ? ReadWav(file) : ReadOgg(file));
    file = {};
    return samples;
}

}  // namespace vorlan
