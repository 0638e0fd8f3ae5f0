#include "engine/sound/SoundBank.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Random.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SoundEventEmitter, Component, (event, playsWhenEnabled, ringsOut), (Play, Stop))

static constexpr float HearingRange = 12;  // this far to the side a sound is heard on that side alone

SoundBanks::SoundBanks(Engine& engine) : eachFrame(engine.At(FrameStage::LateStep).Add([this] { Update(); })) {}

SoundBanks& SoundBanks::Current() { return Engine::Current().Part<SoundBanks>(); }

int SoundBanks::Load(std::string name, std::string text) {
    JsonDocument document = ParseJson(std::move(name), std::move(text));
    document.RefuseUnknownKeys = true;
    SoundBank bank;
    ReadJson(JsonPlace(document), bank);
    for (const std::string& control : bank.controls) controls.try_emplace(control, std::make_shared<float>(1.0f));
    if (!bank.masterControl.empty()) masterControl = bank.masterControl;
    for (SoundEvent& event : bank.events) {
        std::string path = event.path;
        events[path] = std::make_shared<SoundEvent>(std::move(event));
    }
    return ++count;
}

void SoundBanks::UnloadAll() {
    for (const auto& each : instances) {
        if (auto instance = each.lock()) {
            instance->Stop(StopMode::Immediate);
            instance->Release();
        }
    }
    instances.clear();
    oneShots.clear();
    events.clear();
    controls.clear();
}

std::shared_ptr<SoundEventInstance> SoundBanks::CreateInstance(std::string_view path) {
    auto found = events.find(path);
    if (found == events.end()) throw UnknownSoundEvent("there is no sound event " + std::string(path));
    auto instance = std::make_shared<SoundEventInstance>();
    instance->event = found->second;
    instances.push_back(instance);
    return instance;
}

std::shared_ptr<SoundEventInstance> SoundBanks::Play(std::string_view path, const SceneObject* carrier) {
    std::shared_ptr<SoundEventInstance> instance = CreateInstance(path);
    if (carrier) instance->AttachTo(*carrier);
    else instance->SetPosition(listener);
    instance->Start();
    if (!instance->event->loops) oneShots.push_back(instance);
    return instance;
}

VolumeControl SoundBanks::Control(std::string_view path) const {
    VolumeControl control;
    if (auto found = controls.find(path); found != controls.end()) control.volume = found->second;
    return control;
}

void VolumeControl::SetVolume(float value) {
    if (volume) *volume = std::clamp(value, 0.0f, 1.0f);
}

float SoundBanks::VolumeOf(const std::string& control) const {
    auto found = controls.find(control);
    return found == controls.end() ? 1 : *found->second;
}

void SoundBanks::Apply(SoundEventInstance& instance) const {
    const SoundEvent& event = *instance.event;
    float volume = event.volume * VolumeOf(event.control) * VolumeOf(masterControl);
    if (!event.parameter.empty()) {
        auto parameter = parameters.find(event.parameter);
        float value = parameter == parameters.end() ? 0 : parameter->second;
        float span = event.parameterRange.y - event.parameterRange.x;
        volume *= span == 0 ? 1 : std::clamp((value - event.parameterRange.x) / span, 0.0f, 1.0f);
    }
    if (instance.carrier) instance.position = instance.carrier->transform.Position();
    instance.voice->volume = volume;
    instance.voice->pan = std::clamp((instance.position.x - listener.x) / HearingRange, -1.0f, 1.0f);
}

void SoundBanks::Update() {
    std::erase_if(oneShots, [](const auto& instance) { return !instance->IsPlaying(); });
    std::erase_if(instances, [](const auto& instance) { return instance.expired(); });
    for (const auto& each : instances) {
        auto instance = each.lock();
        if (instance->event && instance->IsPlaying()) Apply(*instance);
    }
}

SoundEventInstance::~SoundEventInstance() {
    if (event && event->loops && IsPlaying()) Stop(StopMode::AllowFadeout);
}

void SoundEventInstance::Start() {
    if (!event || event->clips.empty()) return;
    SoundBanks& banks = SoundBanks::Current();
    const int choices = int(event->clips.size());
    int& last = banks.lastClips[event->path];
    last = choices < 2 ? 0 : (last + RandomInt(1, choices)) % choices;
    const Ref<AudioClip>& clip = event->clips[size_t(last)];
    if (!clip) return;
    Stop(StopMode::Immediate);
    voice = Sound::Current().Play(*clip, 0, 0, event->loops);
    banks.Apply(*this);
}

void SoundEventInstance::Stop(StopMode mode) {
    if (voice) voice->Stop(mode == StopMode::AllowFadeout && event ? event->fadeOut : 0);
    voice = nullptr;
}

void SoundEventInstance::Release() { event = nullptr; }

void SoundEventInstance::AttachTo(const SceneObject& object) { carrier = const_cast<SceneObject*>(&object); }

void SoundEventInstance::SetPosition(glm::vec3 place) {
    carrier = nullptr;
    position = place;
}

void SoundEventEmitter::Play() {
    Stop();
    try {
        instance = SoundBanks::Current().CreateInstance(event);
        instance->AttachTo(Object());
        instance->Start();
    } catch (const UnknownSoundEvent& error) { LogWarning("{0}: {1}", Object().Path(), error.what()); }
}

void SoundEventEmitter::Stop() {
    if (instance) instance->Stop(StopMode::AllowFadeout);
    instance = nullptr;
}

void SoundEventEmitter::OnDisable() {
    if (ringsOut) instance = nullptr;
    else Stop();
}

void SoundEventEmitter::OnEnable() {
    if (playsWhenEnabled) Play();
}

}  // namespace vorlan
