/*
 * Keeps one fighter's new level waiting until the home screen opens its popup, then shows him with
 * his old level and puts the new one in its place after a delay. Celebrate only stores the fighter
 * and the level he came from, and OpenOnHome dereferences that fighter, so it may run only while
 * IsDue is true. The new level, the gains and the talent points come from his title data at the
 * time of opening, not from the time of Celebrate.
 */
#include "menu/fighters/CharacterUpgradeScreen.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterPanels.h"
#include "player/account/PlayFabManager.h"
#include "player/catalogue/CatalogItemLevelConfig.h"
#include "player/fighters/CharacterConfig.h"
#include "services/accounts/Rules.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterUpgradeScreen, Component,
    (characterSpawnDelay, levelDelay, characterPreviewController, characterLevel, header, characterName,
        currentLevelText, gains, talentPointWrapper, talentPointText, confettiWrapper, talentsButton, levelAudio),
    (OnTalents))

void ShowConfetti(const CharacterConfig& character, SceneObject& wrapper) {
    const CatalogItemLevelConfig* rarity = character.ItemLevelConfig();
    if (rarity && rarity->confettiParticle) Instantiate(*rarity->confettiParticle->object, &wrapper);
}

// Two levels of the same fighter before the popup opens become one party: after 3 to 4 and 4 to 5,
// levelBefore is still 3. Another fighter takes the place of the one who waits.
void CharacterUpgradeScreen::Celebrate(const CharacterConfig& characterConfig, int fromLevel) {
    if (fighter != &characterConfig) levelBefore = fromLevel;
    fighter = characterConfig;
    earnedOn = MenuScreen::Current();
}

void CharacterUpgradeScreen::OpenOnHome() {
    // Emptying the field makes IsDue false, so the same level isn't celebrated again.
    const CharacterConfig& characterConfig = *std::exchange(fighter, nullptr);
    if (confettiWrapper)
        for (SceneObject* old : confettiWrapper->Children()) Destroy(old);
    Object().SetActive(true);
    characterPreviewController->UpdateCharacter(
        {.characters = {characterConfig.characterName}, .autoRetrieveInventoryGear = true}, characterSpawnDelay);
    if (characterLevel) characterLevel->UpdateUsingCharacterCustomData(*characterConfig.CharacterInstance());
    SetText(characterName, ToUpper(characterConfig.CharacterDisplayName()));
    SetText(currentLevelText, std::to_string(levelBefore));
    const auto data = characterConfig.TitleData(true);
    const CharacterTitleDataLevel& reached = data->CharacterLevel;
    SetText(header, LocalizationManager::FormatLocalizedValue("menu.upgrade.level.header", {reached.Level}));
    // Only the level differs in this copy, so the gains show what the level alone has brought.
    CharacterTitleDataLevel before = reached;
    before.Level = levelBefore;
    if (gains)
        for (const auto* gain : gains->GetComponentsInChildren<CharacterGain>(true))
            gain->Show(characterConfig, before);
    const int tokens = reached.TotalTalentTreePointsFromLevel() - before.TotalTalentTreePointsFromLevel();
    SetShown(talentPointWrapper, tokens > 0);
    SetText(talentPointText, "+" + std::to_string(tokens));
    // Stays hidden until the routine has looked for talents to learn, as the last party may have
    // left it shown.
    SetShown(talentsButton, false);
    StartRoutine(CRCelebrate(characterConfig, reached.Level));
}

void CharacterUpgradeScreen::OnTalents() { CharacterInventory::Instance()->ShowTalents(); }

// The fighter comes by value, as the routine goes on after OpenOnHome has returned.
Routine CharacterUpgradeScreen::CRCelebrate(Ref<const CharacterConfig> character, int level) {
    co_await Seconds(levelDelay);
    SetText(currentLevelText, std::to_string(level));
    if (!levelAudio.empty()) VorlanManager::PlayAudio(levelAudio, this);
    if (confettiWrapper) ShowConfetti(*character, *confettiWrapper);
    SetShown(talentsButton, CharacterInventory::Instance()->HasTalentsToLearn(*character));
}

}  // namespace vorlan
