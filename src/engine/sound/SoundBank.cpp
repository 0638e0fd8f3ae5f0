/*
 * Turns sound events, which banks name by path, into voices that play and follow the game. Load
 * checks a bank's text and merges it into shared maps; CreateInstance and Play look events up
 * there. Start picks a clip and has it prepared, and Begin hands it to Sound once it is ready, at
 * once or in a later Update. Update then sets volume and pan of what plays, and lets go of looping
 * clips that are no longer needed. The banks hold instances weakly, except for one-shots, which
 * they keep until they have ended.
 */
#include "engine/sound/SoundBank.h"

#include "base/Log.h"
#include "engine/objects/Authored.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Random.h"

#include <algorithm>

namespace vorlan {

static constexpr float HearingRange = 12;  // this far to the side a sound is heard on that side alone

SoundBanks::SoundBanks(Engine& engine) : eachFrame(engine.At(FrameStage::LateStep).Add([this] { Update(); })) {}

SoundBanks& SoundBanks::Current() { return Engine::Current().Part<SoundBanks>(); }

static void CheckClips(const JsonPlace& file, const SoundBank& bank) {
    const AssetLibrary& assets = AssetLibrary::Current();
    for (size_t i = 0; i < bank.events.size(); ++i) {
        const SoundEvent& event = bank.events[i];
        for (size_t k = 0; k < event.clips.size(); ++k)
            if (!assets.Contains(event.clips[k])) file.At("events").At(i).At("clips").At(k).Fail("no such sound");
        // A layer is optional, so an empty name is no mistake here.
        const std::string& layer = event.layer.clip;
        if (!layer.empty() && !assets.Contains(layer)) file.At("events").At(i).At("layer").Fail("no such sound");
    }
}

int SoundBanks::Load(std::string name, std::string text) {
    JsonDocument document = ParseJson(std::move(name), std::move(text));
    document.RefuseUnknownKeys = true;
    SoundBank bank;
    ReadJson(JsonPlace(document), bank);
    // Whatever may refuse the text runs on the local bank, before the maps are touched. That is
    // why a wrong bank leaves nothing behind.
    CheckClips(JsonPlace(document), bank);
    // A control that exists already keeps its volume, and the handles given out for it stay
    // connected.
    for (const std::string& control : bank.controls) controls.try_emplace(control, std::make_shared<float>(1.0f));
    if (!bank.masterControl.empty()) masterControl = bank.masterControl;
    for (SoundEvent& event : bank.events) {
        // The path is copied first because the event is moved from before the map has its key. An
        // event of a later bank replaces one with the same path; instances of the former keep
        // their own pointer to it.
        std::string path = event.path;
        event.isAllAround = bank.isAllAround;
        events[path] = std::make_shared<SoundEvent>(std::move(event));
    }
    return ++count;
}

void SoundBanks::UnloadAll() {
    for (const auto& each : instances) {
        if (auto instance = each.lock()) {
            // Stop has to silence the voices here: Release alone lets them play on.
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
    instance->Start();
    // This keeps a one-shot alive when the caller drops the result. A loop is left out, so it ends
    // with its last owner.
    if (!instance->event->loops) oneShots.push_back(instance);
    return instance;
}

VolumeControl SoundBanks::Control(std::string_view path) const {
    VolumeControl control;
    // The handle shares the number with the map, so a change reaches all events of this control
    // with the next Apply.
    if (auto found = controls.find(path); found != controls.end()) control.volume = found->second;
    return control;
}

void VolumeControl::SetVolume(float value) {
    if (volume) *volume = std::clamp(value, 0.0f, 1.0f);
}

float SoundBanks::VolumeOf(const std::string& control) const {
    auto found = controls.find(control);
    // An unknown control leaves the volume as it is, while an unset parameter below counts as 0.
    return found == controls.end() ? 1 : *found->second;
}

float SoundBanks::ValueOf(const std::string& parameter) const {
    auto found = parameters.find(parameter);
    return found == parameters.end() ? 0 : found->second;
}

void SoundBanks::Apply(SoundEventInstance& instance) const {
    const SoundEvent& event = *instance.event;
    const float controlled = VolumeOf(event.control) * VolumeOf(masterControl);
    float volume = event.volume * controlled;
    if (!event.parameter.empty()) {
        const float span = event.parameterRange.y - event.parameterRange.x;
        // With a range from 2 to 6, a value of 3 gives (3 - 2) / 4 = 0.25 of the volume. A range
        // from 1 to 0 works too and gets quieter as the value grows. An empty range would divide
        // by zero and counts as full volume.
        volume *= span == 0 ? 1 : std::clamp((ValueOf(event.parameter) - event.parameterRange.x) / span, 0.0f, 1.0f);
    }
    if (instance.layer)
        instance.layer->volume =
            event.layer.volume * controlled * std::clamp(ValueOf(event.layer.parameter), 0.0f, 1.0f);
    // Without a carrier the position stays at what it was last, so the sound doesn't jump to the
    // middle.
    if (instance.carrier) instance.position = instance.carrier->transform.Position();
    instance.voice->volume = volume;
    const float way = instance.position && listener ? instance.position->x - listener->x : 0;
    // 6 to the right of the listener gives a pan of 0.5; from 12 on it stays at 1. Without a
    // position or a listener it is 0, the middle.
    instance.voice->pan = std::clamp(way / HearingRange, -1.0f, 1.0f);
}

void SoundBanks::Update() {
    // One-shots go first: this may drop the last owner of an instance, whose weak pointer the next
    // line then removes. The loops over instances rely on that, as they use what lock() gives
    // without a check.
    std::erase_if(oneShots, [](const auto& instance) { return !instance->IsPlaying(); });
    std::erase_if(instances, [](const auto& instance) { return instance.expired(); });
    for (const auto& each : instances) {
        auto instance = each.lock();
        if (instance->coming && instance->coming->IsDone()) instance->Begin();
        if (instance->event && instance->voice) Apply(*instance);
    }
    ReleaseLoops();
}

// A piece of music takes forty megabytes, so it goes once it has faded away.
void SoundBanks::ReleaseLoops() {
    const double now = Engine::Current().time.unscaledElapsed;
    for (const auto& each : instances) {
        const auto instance = each.lock();
        if (!instance->event || !instance->event->loops || !instance->IsPlaying()) continue;
        // The time is pushed forward in each frame in which the loop plays or is still being read.
        // With a fadeOut of 0.3, a clip last seen at second 10 is released once 11.3 is reached,
        // after its fade.
        for (const std::string& clip : {instance->clip, instance->event->layer.clip})
            loops[clip] = now + instance->event->fadeOut + 1;
    }
    std::erase_if(loops, [now](const auto& entry) {
        if (now < entry.second) return false;
        AssetLibrary::Current().Release(entry.first);
        return true;
    });
}

SoundEventInstance::~SoundEventInstance() {
    // The fade goes on without this instance, because Sound has its own pointers to the voices. A
    // one-shot that has begun isn't stopped and rings on.
    if (event && event->loops && IsPlaying()) Stop(StopMode::AllowFadeout);
}

void SoundEventInstance::Start() {
    if (!event || event->clips.empty()) return;
    SoundBanks& banks = SoundBanks::Current();
    const int choices = int(event->clips.size());
    int& last = banks.lastClips[event->path];
    // A step smaller than the number of clips can't lead back to the same one: with 3 clips, 2 and
    // a step of 1 give 0. The remainder also brings an index into range that was kept from a
    // longer list under this path.
    last = choices < 2 ? 0 : (last + RandomInt(1, choices)) % choices;
    // This also clears coming, so it must happen before the new preparation is stored.
    Stop(StopMode::Immediate);
    clip = event->clips[size_t(last)];
    coming = AssetLibrary::Current().Prepare({clip, event->layer.clip});
    if (coming->IsDone()) Begin();
}

void SoundEventInstance::Begin() {
    coming = nullptr;
    AssetLibrary& assets = AssetLibrary::Current();
    const auto* sound = assets.Load<AudioClip>(clip);
    const auto* beside = event->layer.clip.empty() ? nullptr : assets.Load<AudioClip>(event->layer.clip);
    if (!sound) return;
    // It starts silent, and Apply gives it its real volume and pan before this method returns.
    // Both clips are started in the same frame, which keeps them in step.
    voice = Sound::Current().Play(*sound, 0, 0, event->loops);
    if (beside) layer = Sound::Current().Play(*beside, 0, 0, event->loops);
    SoundBanks::Current().Apply(*this);
}

void SoundEventInstance::Stop(StopMode mode) {
    const float fade = mode == StopMode::AllowFadeout && event ? event->fadeOut : 0;
    for (const auto& each : {voice, layer})
        if (each) each->Stop(fade);
    // Dropping the preparation keeps a clip that is still being read from beginning later.
    coming = nullptr;
    voice = layer = nullptr;
}

void SoundEventInstance::Release() {
    // Start does nothing without an event, and Update no longer changes the volume or place of a
    // voice that still plays.
    event = nullptr;
    coming = nullptr;
}

// A canvas counts in pixels.
static bool IsOnCanvas(const SceneObject* object) {
    while (object && !object->GetRectangle()) object = object->Parent();
    // Null here means that neither the object nor one of its parents has a rectangle.
    return object;
}

void SoundEventInstance::AttachTo(const SceneObject& object) {
    // When this is refused, the position stays empty and the sound is heard in the middle.
    if (event && !event->isAllAround && !IsOnCanvas(&object)) carrier = const_cast<SceneObject*>(&object);
}

}  // namespace vorlan
