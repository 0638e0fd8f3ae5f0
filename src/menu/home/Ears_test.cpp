/*
 * Plays tones and silence in place of the banks' clips and judges the mixed sound by its samples.
 * Ears rewrites the sound banks for the kinds of events that a test names, then steps the engine
 * and mixes as much sound as each frame lasts, split by side. The tests compare the two sides,
 * count the samples of one jump and look at the sum of many sounds. The engine must have its
 * content open before Ears is made, and must outlive it, since Ears keeps a reference.
 */
#include "engine/objects/SceneFile.h"
#include "engine/objects/TextAsset.h"
#include "engine/sound/SoundEventEmitter.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterPreviewController.h"
#include "match/view/MatchSceneTest.h"
#include "ui/MenuScreen.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <regex>

namespace vorlan {
namespace {

// Samples for one side in a tenth of a second, which is six of the frames that Hear steps by.
constexpr size_t ToneLength = AudioClip::Frequency / 10;
constexpr float ToneLevel = 0.01f;

std::unique_ptr<AudioClip> MakeTone(float level) {
    const std::vector<float> samples(AudioClip::Sides * ToneLength, level);
    // Counted in bytes over both sides; the header gives it once alone and once with 36 added,
    // which is the whole file of 44 + size bytes less 8.
    const auto size = uint32_t(samples.size() * sizeof(float));
    const uint32_t head[] = {0x46464952, 36 + size, 0x45564157, 0x20746d66, 16, 2 << 16 | 3, AudioClip::Frequency,
        AudioClip::Frequency * 8, 32 << 16 | 8, 0x61746164, size};
    std::vector<uint8_t> file(sizeof(head) + size);
    std::memcpy(file.data(), head, sizeof(head));
    std::memcpy(file.data() + sizeof(head), samples.data(), size);
    return std::make_unique<AudioClip>(file);
}

// What a player hears. The events of some kinds are a steady tone, so that whatever is missing of it shows, and all others
// are silent.
class Ears {
public:
    Ears(Engine& engine, const std::string& kinds) : engine(engine) {
        AudioClip::AreHeard = true;
        engine.assets.Add("tone", MakeTone(ToneLevel));
        engine.assets.Add("silence", MakeTone(0));
        const std::regex heard("(\"path\": \"event:/(" + kinds + ")[^\"]*\", \"clips\": .)[^\\]]*");
        // The second pass spares lists that begin with a "t", because the first has just written
        // "tone" into those to be heard. An empty list has no quote after its bracket and stays
        // empty.
        const std::regex others("(\"clips\": .)\"[^t][^\\]]*"), layers("(\"clip\": )\"[^\"]*\"");
        for (const char* bank : {"game", "cast", "surroundings"}) {
            std::string text = engine.assets.Load<TextAsset>("sounds/" + std::string(bank) + ".bank")->text;
            text = std::regex_replace(text, heard, "$1\"tone\"");
            text = std::regex_replace(text, others, "$1\"silence\"");
            SoundBanks::Current().Load(bank, std::regex_replace(text, layers, "$1\"silence\""));
        }
    }
    ~Ears() { AudioClip::AreHeard = false; }

    using Sides = std::array<std::vector<float>, AudioClip::Sides>;
    Sides Hear(int frames) {
        Sides heard;
        for (int i = 0; i < frames; ++i) {
            engine.Step(1 / 60.0f);
            // One frame's share of samples with the sides taking turns, so even places go to
            // heard[0] and odd ones to heard[1].
            std::array<float, AudioClip::Sides * AudioClip::Frequency / 60> next;
            Sound::Current().Mix(next);
            for (size_t k = 0; k < next.size(); ++k) heard[k % 2].push_back(next[k]);
        }
        return heard;
    }

private:
    Engine& engine;
};

struct EarsTest : MatchSceneTest {
    EarsTest() : MatchSceneTest({.Players = {"Thor", "Spartacus"}, .Items = false}) {}
};

TEST_F(EarsTest, HearMusicAndAnnouncementsInTheMiddleOfAMatch) {
    Ears ears(engine, "music|crowd|match/count|match/go");
    SetKey(SDL_SCANCODE_D, true);
    float farthest = 0;
    for (int i = 0; i < 600; ++i) {
        const Ears::Sides heard = ears.Hear(1);
        ASSERT_EQ(heard[0], heard[1]) << i;
        if (const auto* camera = CameraController::Instance())
            farthest = std::max(farthest, std::abs(camera->Object().transform.Position().x));
    }
    EXPECT_GT(ears.Hear(1)[0].back(), 0);
    // Equal sides prove something only if the camera has really moved away from the middle.
    EXPECT_GT(farthest, 2) << "the camera has stayed where everything is in the middle";
}

TEST_F(EarsTest, HearAJumpFromItsFirstSampleToItsLast) {
    Ears ears(engine, "character/jump");
    // Ten seconds go by unexamined, so that the jump comes well after the start.
    ears.Hear(600);
    SetKey(SDL_SCANCODE_SPACE, true);
    std::vector<float> heard = ears.Hear(30)[0];
    // Half a second is five times the tone's length, so the rest is zeros. A tone cut at either
    // end leaves fewer samples than ToneLength, and a second one after it leaves more.
    std::erase(heard, 0.0f);
    EXPECT_EQ(heard.size(), ToneLength);
}

// Pages count in pixels, and fighters stand on stages far from each other.
TEST(MenuEarsTest, HearEverythingInTheMiddle) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    Ears ears(engine, "music|hit");
    const auto menu = ReadObjectTree(engine.assets.Load<SceneText>("scenes/Menu")->document);
    for (const auto* music : menu->GetComponentsInChildren<SoundEventEmitter>(true))
        SoundBanks::Current().Play(music->event, &music->Object());
    for (const auto* stage : menu->GetComponentsInChildren<CharacterPreviewController>(true))
        SoundBanks::Current().Play("event:/hit/light", &stage->Object());
    for (const auto* screen : menu->GetComponentsInChildren<MenuScreen>(true))
        SoundBanks::Current().Play("event:/hit/heavy", &screen->Object());
    const Ears::Sides heard = ears.Hear(1);
    // Two silent sides would be equal too, so the sum must first exceed ten times the level of one
    // tone.
    EXPECT_GT(heard[0].back(), 10 * ToneLevel);
    EXPECT_EQ(heard[0], heard[1]);
}

}  // namespace
}  // namespace vorlan
