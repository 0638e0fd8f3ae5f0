/*
 * Shows a fighter's level, progress and stars from the player's record and keeps them current.
 * RetrieveAndUpdateUsingCharacter remembers the fighter in linkedCharacter and shows his record at
 * once, or after a wait if the service's answer is required. News subscribed to in OnStart then
 * refills the element for that fighter. Without a record the level stays hidden, but the
 * sculptures still fill his stars.
 */
#include "menu/fighters/CharacterLevelElement.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "services/accounts/Rules.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(
    CharacterLevelStarElement, Component, (starImage, outline, starClaimedImage, starFullImage, starFillImage), ())
VORLAN_COMPONENT(CharacterLevelElement, Component,
    (forceCharacterDataRemote, characterName, statisticAmount, levelWrapper, currentLevelText, maxLevelText,
        upgradableMark, levelProgressionSlider, starWrapper, starElement),
    (Reset))

void CharacterLevelStarElement::Initialise(float fillPercentage, bool claimed) {
    SetShown(outline, !claimed);
    // With 5 sculptures of 20 the star is a quarter full, and with 30 of 20 the share of 1.5 is
    // cut to 1 and takes the full image. A claimed star ignores the share.
    starImage->fillAmount = claimed ? 1 : std::min(fillPercentage, 1.0f);
    const Ref<Sprite>& unclaimed = fillPercentage >= 1 ? starFullImage : starFillImage;
    starImage->sprite = claimed ? starClaimedImage : unclaimed;
}

void CharacterLevelElement::OnStart() {
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend) return;
    news.push_back(backend->OnCharacterDataRetrievedFromServer.Add([this](CharacterResultWrapper& character) {
        const CharacterConfig* config = character.CharacterConfig();
        // While no fighter is linked the comparison with the empty optional is false, so news
        // before the first one changes nothing.
        if (config && config->characterName == linkedCharacter) Refill();
    }));
    news.push_back(backend->OnInventoryRetrievedFromServer.Add([this] { Refill(); }));
}

void CharacterLevelElement::Refill() {
    const CharacterConfig* character = linkedCharacter ? VorlanManager::GetCharacterConfig(*linkedCharacter) : nullptr;
    if (character && character->CharacterInstance()->CharacterResult)
        UpdateUsingRecord(*character->CharacterInstance());
}

void CharacterLevelElement::UpdateUsingCharacterCustomData(const CharacterResultWrapper& character) {
    const CharacterConfig* config = character.CharacterConfig();
    if (!config) return Reset();
    Object().SetActive(true);
    // Linked here as well, so that a record passed in directly is also followed by later news.
    linkedCharacter = config->characterName;
    const CharacterTitleDataLevel& level = character.TitleData.CharacterLevel;
    ShowLevel(level.Level > 0);  // otherwise it is still on its way
    SetText(characterName, config->CharacterDisplayName());
    UpdateLevel(level.Level);
    SetShown(upgradableMark, level.CanLevelUp());
    if (levelProgressionSlider) levelProgressionSlider->SetValue(level.ExperienceForLevelUpPercentage());
    SetText(maxLevelText, std::to_string(level.MaxLevel()));
    SetText(statisticAmount, InThousands(character.Statistics.GlobalStatistic()));
    UpdateStars(*config, level.Stars, false);
}

void CharacterLevelElement::UpdateLevel(int level) { SetText(currentLevelText, std::to_string(level)); }

// Sculptures that reach beyond the next star begin to fill those after it.
void CharacterLevelElement::UpdateStars(const CharacterConfig& characterConfig, int currentStars, bool onlyAddClaimed) {
    if (!starWrapper || !starElement) return;
    for (SceneObject* star : starWrapper->Children()) Destroy(star);
    const auto sculpture = characterConfig.SculptureItem();
    int sculptures = sculpture ? sculpture->InventoryAmount() : 0;
    for (int i = 0; i < characterConfig.MaxStars(); ++i) {
        const bool isClaimed = i < currentStars;
        // The next star is drawn even with no sculptures, those after it only while some are left.
        // Say he holds 2 stars and 30 sculptures, and the next stars cost 20 and 40: the third is
        // full, the remaining 10 fill a quarter of the fourth, and the loop ends there. With
        // onlyAddClaimed it ends after the held ones.
        if (!isClaimed && (onlyAddClaimed || (i > currentStars && sculptures <= 0))) return;
        CharacterLevelStarElement& star = Instantiate(*starElement, starWrapper.Get());
        star.Object().SetActive(true);
        const int price = accounts::GetSculpturePrice(*characterConfig.SculptureConfig(), i + 1)->SculpturesRequired;
        star.Initialise(float(sculptures) / float(price), isClaimed);
        if (!isClaimed) sculptures -= price;
    }
}

void CharacterLevelElement::RetrieveAndUpdateUsingCharacter(const CharacterConfig& characterConfig) {
    Object().SetActive(true);
    // A wait for the fighter asked for before must not end later and overwrite this one.
    StopRoutine(retrieving);
    linkedCharacter = characterConfig.characterName;
    const std::shared_ptr<CharacterResultWrapper> character = characterConfig.CharacterInstance();
    // He is linked already at this point, so Refill shows his level once news arrives and there is
    // a record.
    if (!character->CharacterResult) {
        Reset();
        return UpdateStars(characterConfig, 0, false);
    }
    if (forceCharacterDataRemote && !character->TitleData.dataRetrieved)
        retrieving = StartRoutine(CRRetrieveAndUpdate(character));
    else UpdateUsingRecord(*character);
}

// Whatever the service says later comes as news.
Routine CharacterLevelElement::CRRetrieveAndUpdate(std::shared_ptr<CharacterResultWrapper> character) {
    // The routine holds its own shared pointer, so the record outlives the wait even if everyone
    // else lets go of it.
    co_await Until([=] { return character->TitleData.dataRetrieved; });
    UpdateUsingRecord(*character);
}

void CharacterLevelElement::UpdateUsingRecord(CharacterResultWrapper& character) {
    // Title data marked as retrieved is kept, anything else is replaced before it is shown. This
    // writes into the shared record, hence the reference that isn't const.
    if (!character.TitleData.dataRetrieved) character.TitleData = character.GetCharacterTitleData(false);
    UpdateUsingCharacterCustomData(character);
}

void CharacterLevelElement::ShowLevel(bool isShown) {
    SetShown(levelWrapper, isShown);
    SetShown(currentLevelText, isShown);
    SetShown(levelProgressionSlider, isShown);
}

// Name and stars stay as they are, so a caller that needs other stars has to draw them itself.
void CharacterLevelElement::Reset() {
    ShowLevel(false);
    SetShown(upgradableMark, false);
}

}  // namespace vorlan
