/*
 * Plays a fighter's sounds by two paths: clips go through a pool of copied sources that grows when
 * none is free, and bank events go through VorlanManager and are remembered so that they can be
 * stopped. Shouts are kept apart from both, so that a new one can end the last.
 */
#include "match/view/CharacterAudioManager.h"

#include "app/AudioManager.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "match/view/ArenaManager.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <boost/algorithm/string/replace.hpp>

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterAudioManager, Component, (source, weapon, voice), ())

void CharacterAudioManager::PlayAudio(const EffectConfigAudio& audio) {
    if (audio.UsesBankAudio()) {
        PlayEvent(audio.bankEvent);
    } else if (AudioSource* playing = audio.audioClip ? PlayAudio(*audio.audioClip) : nullptr) {
        // Multiplies the SFX volume that PlayAudio has just set, so 0.5 means half of that and not
        // an absolute volume.
        if (audio.overrideVolume) playing->volume *= audio.volume;
    }
}

AudioSource* CharacterAudioManager::PlayAudio(AudioClip& clip) {
    AudioSource* free = GetAvailableSource();
    if (!free) return nullptr;
    free->clip = clip;
    // Set for each clip, because a reused source still has the volume of its last one.
    free->volume = AudioManager::SourceVolume(AudioTypes::SFX);
    free->Play();
    return free;
}

std::shared_ptr<SoundEventInstance> CharacterAudioManager::PlayEvent(const std::string& event) {
    std::string name = event;
    const ArenaManager* arena = ArenaManager::Instance();
    boost::replace_all(name, "{weapon}", weapon);
    boost::replace_all(name, "{ground}", arena ? arena->ground : "stone");
    // Kept under the name with its placeholders, since StopAudio looks for the name as the effect
    // spells it.
    return events[event] = VorlanManager::PlayAudio(name, this);
}

void CharacterAudioManager::Shout(std::string_view occasion) {
    if (voice.empty()) return;
    if (shout) shout->Stop(StopMode::AllowFadeout);
    shout = VorlanManager::PlayAudio(Format("event:/voice/{0}/{1}", {voice, occasion}), this);
}

void CharacterAudioManager::ShoutWithBlow(const sim::CharacterStateData& state) {
    const sim::AttackData* attack = state.AttackData.Instance();
    if (!attack) return;
    const sim::AttackCategories category = attack->General.Category;
    if (category == sim::AttackCategories::Heavy || category == sim::AttackCategories::Special) return Shout("heavy");
    // If 2 is drawn, the next two light blows are silent and the third is heard and draws anew.
    // The count starts at 0, so the first one is heard; heavy and special blows leave it alone.
    if (silentBlows-- > 0) return;
    silentBlows = RandomInt(1, 3);
    Shout("light");
}

void CharacterAudioManager::CryOut(float damage, float launchPower) {
    constexpr float Hurts = 9, OutOfView = 120;
    if (launchPower >= OutOfView) Shout("launched");
    else if (damage >= Hurts) Shout("hurt");
}

void CharacterAudioManager::StopAudio(const EffectConfigAudio& audio) {
    if (audio.UsesBankAudio()) {
        // Takes the entry out of the map as well; it may hold null if the event could not be
        // played.
        auto playing = events.extract(audio.bankEvent);
        if (playing && playing.mapped()) playing.mapped()->Stop(audio.stopMode);
    } else if (AudioSource* playing = audio.audioClip ? FindAudioSourceByClip(*audio.audioClip) : nullptr) {
        playing->Stop();
    }
}

AudioSource* CharacterAudioManager::FindAudioSourceByClip(const AudioClip& clip) const {
    for (const Ref<AudioSource>& each : audioSources)
        if (each && each->clip == &clip) return each.Get();
    return nullptr;
}

AudioSource* CharacterAudioManager::GetAvailableSource() {
    for (const Ref<AudioSource>& each : audioSources)
        if (each && !each->IsPlaying()) return each.Get();
    if (!source) return nullptr;
    return audioSources.emplace_back(Instantiate(*source, &Object())).Get();
}

}  // namespace vorlan
