/*
 * Plays the menu's click or the caller's own as an effect; without a VorlanManager neither sounds.
 */
#include "ui/PlayClick.h"

#include "app/VorlanManager.h"

namespace vorlan {

void PlayClick(bool menuSound, const Ref<AudioClip>& own) {
    const VorlanManager* game = VorlanManager::Instance();
    if (game) VorlanManager::PlayAudio((menuSound ? game->MenuConfig.uiClickAudio : own).Get(), AudioTypes::SFX);
}

}  // namespace vorlan
