/*
 * Lets only music be heard from being enabled until being disabled, and does nothing without an
 * audio manager.
 */
#include "hud/OnlyMusic.h"

#include "app/AudioManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(OnlyMusic, Component, (), ())

void OnlyMusic::OnEnable() {
    if (auto* audio = AudioManager::Instance()) audio->HearOnlyMusic(true);
}

void OnlyMusic::OnDisable() {
    if (auto* audio = AudioManager::Instance()) audio->HearOnlyMusic(false);
}

}  // namespace vorlan
