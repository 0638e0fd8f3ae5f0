#pragma once

#include "base/Describe.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/sound/Sound.h"

#include <glm/glm.hpp>

#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Sounds by the name of what happens: "event:/hit/heavy". A bank is a text that lists them; each belongs to a volume
// control, "vca:/VCA_SFX", and may grow louder with a parameter that the game sets.
namespace vorlan {

class SceneObject;

// Runs beside a clip that loops, in step with it, and is heard as far as a parameter of the game is between 0 and 1.
struct SoundLayer {
    std::string clip;
    float volume = 1;
    std::string parameter;
};
VORLAN_DESCRIBE(SoundLayer, (), (clip, volume, parameter))

struct SoundEvent {
    std::string path;
    std::vector<std::string> clips;  // one of them is played, never the same twice in a row; read when it is needed
    SoundLayer layer;
    float volume = 1;
    bool loops = false;
    float fadeOut = 0.3f;   // seconds, when it is stopped gently
    std::string control;    // of its volume
    std::string parameter;  // silent at the first value of the range, at full volume from the second one on
    glm::vec2 parameterRange{0, 1};
    bool isAllAround = false;  // as its bank is
};
VORLAN_DESCRIBE(SoundEvent, (), (path, clips, layer, volume, loops, fadeOut, control, parameter, parameterRange))

struct SoundBank {
    std::vector<std::string> controls;
    std::string masterControl;  // over those of all events, in any bank
    bool isAllAround = false;   // its events have no place, whatever plays them
    std::vector<SoundEvent> events;
};
VORLAN_DESCRIBE(SoundBank, (), (controls, masterControl, isAllAround, events))

struct UnknownSoundEvent : std::runtime_error {
    using std::runtime_error::runtime_error;
};

enum class StopMode { AllowFadeout, Immediate };
VORLAN_DESCRIBE_ENUM(StopMode, AllowFadeout, Immediate)

class SoundEventInstance {
public:
    ~SoundEventInstance();
    void Start();
    void Stop(StopMode mode);
    void Release();  // it may still end, but can't be started again
    bool IsValid() const { return event != nullptr; }
    bool IsPlaying() const { return coming || (voice && voice->IsPlaying()); }
    void AttachTo(const SceneObject& object);  // which may move

private:
    friend class SoundBanks;
    void Begin();

    std::shared_ptr<const SoundEvent> event;
    std::string clip;                                // the chosen one
    std::shared_ptr<const AssetPreparation> coming;  // while it is read
    std::shared_ptr<Voice> voice, layer;
    Ref<SceneObject> carrier;
    std::optional<glm::vec3> position;  // none: in front of the player
};

class VolumeControl {
public:
    bool IsValid() const { return volume != nullptr; }
    void SetVolume(float value);

private:
    friend class SoundBanks;
    std::shared_ptr<float> volume;
};

class SoundBanks {
public:
    explicit SoundBanks(Engine& engine);
    static SoundBanks& Current();

    // Gives the bank's number, above 0. Throws JsonError for a wrong text, and nothing of it is loaded then.
    int Load(std::string name, std::string text);
    void UnloadAll();  // ends all instances
    bool AreLoaded() const { return !events.empty(); }

    std::shared_ptr<SoundEventInstance> CreateInstance(std::string_view path);  // throws UnknownSoundEvent
    // Plays it to its end, also when nobody keeps what this returns; one that loops ends then. With a carrier it sounds
    // where that is.
    std::shared_ptr<SoundEventInstance> Play(std::string_view path, const SceneObject* carrier = nullptr);
    VolumeControl Control(std::string_view path) const;  // invalid when no bank has it
    void SetGlobalParameter(const std::string& name, float value) { parameters[name] = value; }

    std::optional<glm::vec3> listener;  // what happens to its right is heard on the right. None in menus

private:
    friend class SoundEventInstance;
    void Update();
    void Apply(SoundEventInstance& instance) const;
    float VolumeOf(const std::string& control) const;
    float ValueOf(const std::string& parameter) const;
    void ReleaseLoops();

    Subscription eachFrame;
    int count = 0;
    std::string masterControl;
    std::map<std::string, std::shared_ptr<const SoundEvent>, std::less<>> events;
    std::map<std::string, std::shared_ptr<float>, std::less<>> controls;
    std::map<std::string, float> parameters;
    std::map<std::string, int> lastClips;
    std::vector<std::weak_ptr<SoundEventInstance>> instances;
    std::vector<std::shared_ptr<SoundEventInstance>> oneShots;
    std::map<std::string, double> loops;  // clips, and until when they are needed
};

}  // namespace vorlan
