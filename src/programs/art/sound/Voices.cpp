/*
 * Sings without recordings: Sing sends a buzz and some breath through a row of resonances that
 * glide between vowels, and Perform evens out the peak and roughens the result. MakeVoices turns
 * each Throat into shouts, cries and a laugh and ends with the common greeting, MakeNames strings
 * vowels and Consonant noises into calls, and MakeHowl layers one throat three times. Each creates
 * its Mix before it sings, because the Mix seeds the chances that Sing and Consonant draw.
 */
#include "programs/art/sound/Sounds.h"
#include "programs/art/sound/Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan::art::sound {
namespace {

// Who is heard. Nobody speaks; vowels are a e i o u.
struct Throat {
    // Begins the names of his files, and MakeHowl finds its wolf by it.
    std::string_view name;
    float pitch;         // Hz
    float size;          // of mouth and neck; a grown man has 1
    // It also makes the length of the waves uneven and sets how hard Perform drives the voice.
    float rough = 0.1f;  // growls with every second wave
    // Adds air and takes up to 60% off the buzz at 1.
    float breath = 0.1f;
    float wobble = 0.02f;    // of the pitch,
    float wobbles = 6;       // so many a second
    float pace = 1;          // of his syllables
    // Needs three letters, since MakeVoices makes three of each blow and reads one for each.
    std::string_view shout;  // vowels of his blows
    // A single letter makes a howl instead of a laugh.
    std::string_view joy;    // and of his laughter, one for each syllable
    float joyRise;           // pitch of its last syllable beside the first
};
// The order counts: SaveWelcome takes each singer's delay and side from his place here.
constexpr Throat Throats[] = {
    {"Spartacus", 128, 1.0f, 0.12f, 0.08f, 0.01f, 6, 1, "aea", "aaa", 0.8f},
    {"Thor", 88, 1.14f, 0.4f, 0.1f, 0.02f, 5, 0.8f, "oao", "oooo", 0.7f},
    {"Anubis", 104, 1.06f, 0.05f, 0.45f, 0.01f, 4, 0.9f, "uou", "uu", 0.75f},
    {"Cupid", 345, 0.7f, 0, 0.15f, 0.03f, 8, 1.4f, "iei", "iiiii", 1.3f},
    {"WukongJunior", 268, 0.78f, 0.15f, 0.08f, 0.05f, 11, 1.7f, "aia", "uauaua", 1.5f},
    {"Djinn", 160, 0.94f, 0.05f, 0.12f, 0.13f, 7, 0.8f, "oio", "ouiou", 1.1f},
    {"Amaterasu", 250, 0.87f, 0, 0.2f, 0.025f, 5, 0.9f, "aia", "eaa", 1.12f},
    {"Fenrir", 112, 0.98f, 0.85f, 0.25f, 0.02f, 19, 0.9f, "aoa", "u", 2.2f},
    {"Imoogi", 68, 1.32f, 0.55f, 0.6f, 0.03f, 13, 0.65f, "eue", "eue", 0.7f},
    {"Tonatiuh", 74, 1.24f, 0.2f, 0.06f, 0.02f, 4, 0.7f, "aoa", "aoao", 1},
    {"Athena", 208, 0.9f, 0.04f, 0.08f, 0.01f, 6, 1.1f, "eae", "ea", 1.25f},
    {"Raijin", 142, 1.05f, 0.5f, 0.08f, 0.02f, 9, 1.3f, "oeo", "oeoeaa", 1.2f},
    {"Fujin", 290, 0.84f, 0, 0.85f, 0.06f, 4, 1, "uiu", "uiu", 1.6f},
};

// A breath of voice that glides from one vowel and pitch to others. Pitches are beside the throat's own.
struct Syllable {
    float seconds;
    char from, to;
    float low, high, end;  // pitch at the start, after a third, and at the end
    float level = 1;
    float gap = 0;  // silence behind it
};

// What resounds in a mouth, in Hz. The first three make the vowel.
constexpr size_t Count = 8;

}  // namespace

// Only small letters are known; capitals and anything else sound like u. The upper five are the
// same for all vowels and just give the voice its brightness.
static std::array<float, Count> Formants(char vowel) {
    auto with = [](float first, float second, float third) {
        return std::array<float, Count>{first, second, third, 3500, 4500, 5500, 6500, 7500};
    };
    switch (vowel) {
        case 'a':
            return with(760, 1200, 2500);
        case 'e':
            return with(530, 1800, 2500);
        case 'i':
            return with(290, 2250, 3000);
        case 'o':
            return with(520, 880, 2450);
        default:
            return with(320, 800, 2250);
    }
}

static float LengthOf(const std::vector<Syllable>& syllables) {
    // A little silence at the end, which the tone and its mix both count on.
    float length = 0.06f;
    for (const Syllable& syllable : syllables) length += syllable.seconds + syllable.gap;
    return length;
}

static Tone Sing(const Throat& throat, const std::vector<Syllable>& syllables) {
    Tone tone(LengthOf(syllables));
    // Kept from one syllable to the next, so the mouth goes on ringing and nothing clicks where
    // they meet.
    std::array<std::array<float, 2>, Count> rings{};  // what each formant sounded like in the last two samples
    float phase = 0, jitter = 0, mouth = 0, lastAir = 0;
    bool isSecondWave = false;
    size_t at = 0;
    for (const Syllable& syllable : syllables) {
        const auto from = Formants(syllable.from), to = Formants(syllable.to);
        const auto count = size_t(syllable.seconds * Frequency), silence = size_t(syllable.gap * Frequency);
        std::array<std::array<float, 3>, Count> filters{};
        for (size_t i = 0; i < count + silence && at < tone.samples.size(); ++i, ++at) {
            const float place = std::min(float(i) / float(count), 1.0f), time = float(i) / Frequency;
            // Two thirds of a millisecond is too short to be heard as a step, and it spares the
            // costly functions on most samples. The first sample of a syllable always sets the
            // filters.
            if (i % 32 == 0) {
                for (size_t k = 0; k < Count; ++k) {
                    // The second vowel is reached after five eighths of the syllable and then
                    // held. A bigger throat lowers them all: 760 Hz at size 1.14 becomes 667.
                    const float pitch = std::lerp(from[k], to[k], std::min(place * 1.6f, 1.0f)) / throat.size;
                    // Higher resonances are wider, 108 Hz at 760. The result stays below 1, so the
                    // ringing dies out.
                    const float width = std::exp(-std::numbers::pi_v<float> * (70 + pitch * 0.05f) / Frequency);
                    const float turn = 2 * width * std::cos(FullTurn * pitch / Frequency);
                    // The first factor lets the lowest sounds through unchanged, so eight filters
                    // in a row don't shift the level there.
                    filters[k] = {1 - turn + width * width, turn, -width * width};
                }
            }
            // Both halves meet at `high`: the first gets there at a third, and the second goes
            // from there to `end`.
            const float bend = place < 0.33f ? std::lerp(syllable.low, syllable.high, place * 3)
                                             : std::lerp(syllable.high, syllable.end, place * 1.5f - 0.5f);
            const float wobble =
                1 + throat.wobble * std::sin(float(at) / Frequency * throat.wobbles * FullTurn) + jitter;
            phase += throat.pitch * bend * wobble / Frequency;
            // Roughness changes only between waves: every second one is weaker, and each gets its
            // own small error in pitch, up to 2.8% for a roughness of 0.4.
            if (phase >= 1) {
                phase -= 1;
                isSecondWave = !isSecondWave;
                jitter = Chance() * (0.008f + throat.rough * 0.05f);
            }
            // The vocal cords open slowly and close at once.
            const float wave = (phase < 0.65f ? std::sin(phase / 0.65f * std::numbers::pi_v<float> * 1.5f)
                                              : -std::exp((0.65f - phase) * 60));
            // Taking away most of the last value leaves mainly the high part of the noise.
            const float noise = Chance(), hiss = noise - lastAir * 0.8f;
            lastAir = noise;
            // Each syllable starts with a puff that is mostly gone after some 30 milliseconds, a
            // bit like an h. While the cords are closed, less air gets through.
            const float air = hiss * (throat.breath * 3 + 1.2f * std::exp(-time * 60)) * (phase < 0.65f ? 1 : 0.4f);
            // Rises in 8 milliseconds and falls over the last quarter. In the gap `place` stays 1,
            // so this is 0 and only the resonances fade out.
            const float loud = std::min({1.0f, time / 0.008f, (1 - place) * 4}) * (1 - place * 0.4f) * syllable.level;
            float sound =
                (wave * (isSecondWave ? 1 - throat.rough * 0.75f : 1) * (1 - throat.breath * 0.6f) + air) * loud;
            // Each resonance feeds the next, so their levels follow from the vowel and need no
            // table.
            for (size_t k = 0; k < Count; ++k) {
                const float next = filters[k][0] * sound + filters[k][1] * rings[k][0] + filters[k][2] * rings[k][1];
                rings[k] = {next, rings[k][0]};
                sound = next;
            }
            tone.samples[at] = sound - mouth * 0.96f;  // low sounds don't get far from a mouth
            mouth = sound;
        }
    }
    return tone.HighPass(throat.pitch * 1.2f);
}

// Each syllable of a laugh is a little shorter than the one before.
static std::vector<Syllable> Laugh(const Throat& throat) {
    std::vector<Syllable> laugh;
    const size_t count = throat.joy.size();
    // It also keeps the division by count - 1 below from being one by zero.
    if (count == 1) return {{1.5f, throat.joy[0], 'o', 1.5f, 1.5f * throat.joyRise, 1.9f}};  // he howls
    for (size_t i = 0; i < count; ++i) {
        // Goes from 1.25 to 1.25 times joyRise in equal ratios: 0.8 over three syllables gives
        // 1.25, 1.12 and 1.
        const float rise = 1.25f * std::pow(throat.joyRise, float(i) / float(count - 1));
        // The last syllable is held twice as long.
        const float seconds = (i + 1 == count ? 0.3f : 0.15f) / throat.pace;
        laugh.push_back({seconds, throat.joy[i], throat.joy[i], rise, rise * 1.12f, rise * 0.85f, i % 2 ? 0.8f : 1,
            0.05f / throat.pace});
    }
    return laugh;
}

// Sings it as loud as every other voice.
static Tone Perform(const Throat& throat, const std::vector<Syllable>& syllables) {
    Tone voice = Sing(throat, syllables);
    // Evened out before the drive, so that it bends every voice by its roughness and not by how
    // loud it came out. The small start keeps silence from dividing by zero.
    float peak = 1e-6f;
    for (float sample : voice.samples) peak = std::max(peak, std::abs(sample));
    for (float& sample : voice.samples) sample /= peak;
    return voice.Drive(1.2f + throat.rough * 2);
}

// All of them greet whoever starts the game, with the leap that the theme begins with: "Vo-la!", in F.
static void SaveWelcome(const std::filesystem::path& folder) {
    constexpr float F = 174.6f;
    Mix mix(folder / "welcome", 2.2);
    int place = 0;
    // A copy, since its pitch and wobble are changed for this song only.
    for (Throat throat : Throats) {
        // Everyone sings the F nearest his range, in one of three octaves: 128 Hz goes down to
        // 87.3, 142 up to 174.6 and 345 to 349.2.
        throat.pitch = throat.pitch < 130 ? F / 2 : throat.pitch < 240 ? F : F * 2;
        // A wide wobble would blur the chord; 0.13 comes down to 0.02.
        throat.wobble = std::min(throat.wobble, 0.02f);
        const Tone voice =
            Perform(throat, {{0.3f, 'u', 'o', 0.94f, 1, 1, 0.8f, 0.03f}, {1.1f, 'a', 'a', 1.4f, 1.5f, 1.5f}});
        // Steps of 5 modulo 13 scatter the entries over 0.14 seconds, and with thirteen throats no
        // two start together. Five places from left to right repeat in turn.
        mix.Add(voice, 0.012f * float(place * 5 % 13), 0.3f, float(place % 5 - 2) * 0.35f);
        ++place;
    }
    mix.Echo(0.5f, 0.8f);
    mix.SaveAt(-18);
}

void MakeVoices(const std::filesystem::path& folder) {
    for (const Throat& throat : Throats) {
        auto save = [&](const std::string& name, float loudness, const std::vector<Syllable>& syllables) {
            // Slightly longer than the voice, so its end doesn't wrap round onto its beginning.
            Mix mix(folder / (std::string(throat.name) + "_" + name), LengthOf(syllables) + 0.05f);
            mix.Add(Perform(throat, syllables), 0);
            mix.SaveAt(loudness);
        };
        // A pace of 1.7 makes a syllable 0.59 times as long.
        const float slow = 1 / throat.pace;
        for (int i = 0; i < 3; ++i) {
            // The last of the three takes the first vowel as its next.
            const char vowel = throat.shout[size_t(i)], next = throat.shout[size_t(i + 1) % 3];
            // The three versions rise by 7% each, so that repeated blows don't sound alike.
            const float change = 1 + 0.07f * float(i);
            const std::string number = std::to_string(i + 1);
            save("light_" + number, -23, {{0.17f * slow, vowel, vowel, 1.1f * change, 1.25f * change, 0.9f}});
            // A short, quieter u gathers strength before the long shout.
            save("heavy_" + number, -18,
                {{0.1f * slow, 'u', vowel, 0.9f, 1.0f, 1.2f * change, 0.6f},
                    {0.42f * slow, vowel, next, 1.3f * change, 1.55f * change, 0.85f}});
            // Starts high and falls below his own pitch, always towards an o.
            save("hurt_" + number, -20, {{0.3f * slow, next, 'o', 1.7f * change, 1.5f, 0.95f}});
        }
        save("launched", -17, {{0.95f, throat.shout[0], 'o', 1.6f, 2.1f, 0.8f}});
        // The leap that the theme of the game begins with: a fifth.
        save("victory", -17,
            {{0.2f * slow, throat.shout[1], throat.shout[1], 1, 1.05f, 1, 0.8f, 0.04f},
                {0.75f, throat.shout[0], throat.shout[0], 1.45f, 1.5f, 1.5f}});
        save("taunt", -18, Laugh(throat));
    }
    SaveWelcome(folder);
}

// How a name, or a way to play, is called. Capitals are stressed vowels, and neighbours glide into each other.
struct Call {
    // The first names the file; the second is what is heard, one letter a sound.
    std::string_view name, sounds;
};
static constexpr Call Calls[] = {{"spartacus", "spArtakus"}, {"thor", "tOr"}, {"anubis", "anUbis"}, {"cupid", "kiUpid"},
    {"wukongjunior", "wukOng"}, {"djinn", "jIn"}, {"amaterasu", "amaterAsu"}, {"fenrir", "fEnrir"}, {"imoogi", "imUgi"},
    {"tonatiuh", "tonatIu"}, {"athena", "atEna"}, {"raijin", "rAijin"}, {"fujin", "fUjin"}, {"freeforall", "frIforOl"},
    {"teams", "tIms"}, {"victory", "vIktori"}, {"defeat", "difIt"}};

static bool IsOneOf(std::string_view all, char sound) { return all.find(sound) != all.npos; }
// Whatever isn't one of these goes to Consonant.
static bool IsVowel(char sound) { return IsOneOf("aeiouAEIOU", sound); }

// Mouths hiss, burst open, or hum.
static Tone Consonant(char sound, float pitch) {
    // A very short noise between two limits; where it lies tells t from k from p. Voiced and
    // voiceless ones share it.
    const auto burst = [](float low, float high) {
        return Tone(0.035f).Noise(1.5f).LowPass(Steady(high)).HighPass(low).Shape(0.001f, 3);
    };
    switch (sound) {
        case 's':
            return Tone(0.12f).Noise(0.6f).HighPass(5000).Shape(0.03f, 1);
        case 'f':
            return Tone(0.09f).Noise(0.4f).LowPass(Steady(6000)).HighPass(1500).Shape(0.03f, 1);
        case 'j':
            return Tone(0.08f).Noise(0.8f).LowPass(Steady(5500)).HighPass(2300).Shape(0.004f, 2);
        case 't':
        case 'd':
            return burst(2800, 7000);
        case 'k':
        case 'g':
            return burst(1100, 2700);
        case 'p':
        case 'b':
            return burst(250, 1000);
        case 'r':
            // Three beats in 0.08 seconds, the flutter of a rolled r.
            return Tone(0.08f).Saw(pitch, 0.5f).LowPass(Steady(900)).Times([](float place) {
                return 0.5f + 0.5f * std::sin(place * 3 * FullTurn);
            });
        default:
            // The rest, such as m, n, l, v and w, are a dull hum.
            return Tone(0.08f).Saw(pitch, 0.5f).LowPass(Steady(420)).Shape(0.015f, 0.6f);
    }
}

void MakeNames(const std::filesystem::path& folder) {
    // The vowels and joyRise at the end only fill the struct; nothing used here reads them.
    const Throat announcer{"Announcer", 132, 1.06f, 0.12f, 0.05f, 0.012f, 5, 1, "aoa", "aa", 1};
    for (const Call& call : Calls) {
        Mix mix(folder / (std::string(call.name) + "_name"), 2.2);
        float at = 0.02f;
        for (size_t i = 0; i < call.sounds.size(); ++i) {
            const char sound = call.sounds[i];
            if (!IsVowel(sound)) {
                const bool isClosed = IsOneOf("tdkgpb", sound);
                const Tone tone = Consonant(sound, announcer.pitch);
                // The mouth is shut for a moment before it bursts open; without this pause the
                // burst would sound like a click on the vowel.
                if (isClosed) at += 0.03f;
                mix.Add(tone, at, 0.35f);
                // The next sound begins before this one has faded, so that the word holds
                // together.
                at += float(tone.samples.size()) / Frequency * 0.85f;
                continue;
            }
            const bool glides = i + 1 < call.sounds.size() && IsVowel(call.sounds[i + 1]);
            // Takes the second vowel along, so "kiU" is one syllable. `isLast` below relies on i
            // already standing on it.
            const char next = glides ? call.sounds[++i] : sound;
            // Capitals come before small letters in ASCII, and one in either place stresses the
            // whole glide.
            const bool isStressed = sound < 'a' || next < 'a',
                       isLast = call.sounds.find_first_of("aeiouAEIOU", i + 1) == call.sounds.npos;
            // Stress makes a vowel longer and higher, and the last one is drawn out: 0.44 seconds
            // for a stressed last vowel, 0.14 for a plain one within the word.
            const float seconds = (isStressed ? 0.3f : 0.14f) + (isLast ? 0.14f : 0), pitch = isStressed ? 1.35f : 1;
            // Formants knows only small letters, and this bit turns A into a.
            const auto small = [](char vowel) { return char(vowel | 0x20); };
            mix.Add(Perform(announcer,
                        {{seconds, small(sound), small(next), pitch * 0.95f, pitch, isLast ? pitch * 0.8f : pitch}}),
                at);
            at += seconds * 0.94f;
        }
        mix.Echo(0.35f, 0.45f);
        mix.SaveAt(-16);
    }
}

// Fenrir calls, and two answer from far away.
void MakeHowl(const std::filesystem::path& folder) {
    // A copy of the fighter, who must stay in the table under this name: the result is used
    // without a check.
    Throat wolf = *std::ranges::find(Throats, "Fenrir", &Throat::name);
    // Less growl and a slower wobble than in his other sounds, so that the long notes stay clear.
    wolf.rough = 0.3f;
    wolf.wobbles = 5;
    // At his 112 Hz this climbs from 179 to about 370 Hz and sinks to 235.
    const std::vector<Syllable> howl = {{0.25f, 'a', 'u', 1.6f, 2.2f, 3}, {1.3f, 'u', 'o', 3.1f, 3.3f, 2.1f}};
    Mix mix(folder / "howl", 2.8);
    mix.Add(Perform(wolf, howl), 0);
    // The changes add up: the second wolf is 1.19 times as high, and the third 1.33 times.
    wolf.pitch *= 1.19f;
    // Distance is made of a low cutoff, a lower level and a late start; the third wolf answers
    // from the other side, duller and later still.
    mix.Add(Perform(wolf, howl).LowPass(Steady(1500)), 0.5f, 0.3f, -0.7f);
    wolf.pitch *= 1.12f;
    mix.Add(Perform(wolf, howl).LowPass(Steady(1100)), 0.85f, 0.22f, 0.7f);
    mix.Echo(0.5f, 0.9f);
    mix.SaveAt(-17);
}

}  // namespace vorlan::art::sound
