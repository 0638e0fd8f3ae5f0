/*
 * Fills the tile of one fighter from his config, with the parts, tint and marks that fit a locked
 * or an unlocked one. Initialise sets the sculpture slider only while he is locked, and other
 * callers can set it for the stars he has. His level is left to the CharacterLevelElement inside
 * the tile.
 */
#include "menu/fighters/CharacterInventoryElement.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/inventory/InventoryManager.h"
#include "services/accounts/Rules.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterInventoryElement, Component,
    (toHideWhenUnlocked, toHideWhenLocked, button, portrait, background, characterName, characterRegion, sculptureImage,
        sculptureProgressionSlider, characterLevel, talentPoints, selectedMark),
    ())

void CharacterInventoryElement::Initialise(vorlan::CharacterConfig& config) {
    // Inside the class this member hides the type of the same name, which is why the type is
    // written with its namespace.
    CharacterConfig = config;
    const bool isUnlocked = config.Unlocked();
    const glm::vec4 tint = isUnlocked ? glm::vec4(1) : VorlanManager::Instance()->characterLockedColor;
    for (const Ref<SceneObject>& part : toHideWhenUnlocked) SetShown(part, !isUnlocked);
    for (const Ref<SceneObject>& part : toHideWhenLocked) SetShown(part, isUnlocked);
    if (button) button->unread.ShowUnreadIcon(isUnlocked && config.HasUnreadItems());
    SetText(talentPoints, std::to_string(config.TalentTreeTokensLeft()));
    SetShown(selectedMark, config.IsSelectedCharacter());
    SetText(characterName, ToUpper(config.CharacterDisplayName()));
    SetText(characterRegion, config.RegionName());
    if (portrait) {
        portrait->sprite = PortraitOf(InventoryManager::Instance()->GetCharacterGear(config.characterName));
        portrait->colour = tint;
    }
    if (background) {
        background->look = ToLower(EnumName(config.characterName));
        background->colour = tint;
    }
    if (!isUnlocked) SetSliderValueAndSculptureImage(config, 0, 0);
    if (characterLevel) characterLevel->RetrieveAndUpdateUsingCharacter(config);
}

void CharacterInventoryElement::SetSliderValueAndSculptureImage(
    const vorlan::CharacterConfig& config, int stars, int amount) {
    if (sculptureImage) sculptureImage->sprite = config.sculptureSprite;
    if (!sculptureProgressionSlider) return;
    const CharacterSculpturesConfig* steps = config.SculptureConfig();
    // The price asked for is that of the star after those he has, so a locked fighter with 0 stars
    // is measured against star 1. If it costs 20 and he has 5 sculptures, the slider stands at 5
    // of 20. Without a price the slider keeps its former maximum.
    const CharacterSculpturePriceConfig* next = steps ? accounts::GetSculpturePrice(*steps, stars + 1) : nullptr;
    if (next) sculptureProgressionSlider->maxValue = float(next->SculpturesRequired);
    const auto sculpture = config.SculptureItem();
    sculptureProgressionSlider->SetValue(float(sculpture ? sculpture->InventoryAmount() : amount));
}

}  // namespace vorlan
