/*
 * Finds the fighter's config on creation and, whenever the slot is enabled, tints the portrait
 * white if he is unlocked, or in the locked colour if he isn't or has no config.
 */
#include "menu/room/spare/CharacterSlot.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterSlot, DebuggableComponent, (character, selectAudio, portrait, comingSoonPopup), ())

void CharacterSlot::OnCreate() {
    rect = Object().GetRectangle();
    config = VorlanManager::GetCharacterConfig(character);
}

void CharacterSlot::OnEnable() {
    const bool isUnlocked = config && config->Unlocked();
    if (portrait) portrait->colour = isUnlocked ? glm::vec4(1) : VorlanManager::Instance()->characterLockedColor;
}

}  // namespace vorlan
