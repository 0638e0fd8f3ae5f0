#include "hud/ExperienceGained.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/MatchManager.h"
#include "menu/fighters/CharacterUpgradeScreen.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/ServerFunctions.h"

namespace vorlan {

VORLAN_COMPONENT(ExperienceGained, Component,
    (level, bar, amount, bonus, bonusWrapper, nextLevel, nextLevelPrice, talentsButton, stage, confetti, levelAudio),
    (OnNextLevelClick))

void ExperienceGained::Show(int experience) {
    const MatchManager& match = *MatchManager::Instance();
    fighter = PhotonExtensionMethods::GetCharacterConfig(match.playerConfig.PlayerConfig);
    const bool isShown = experience > 0 && fighter && Reached().ExperienceRequired() > 0;
    Object().SetActive(isShown);
    if (!isShown) return;
    level->RetrieveAndUpdateUsingCharacter(*fighter);
    // What a fighter learns beyond his next level is lost, so nobody is told that he has it.
    const bool isFull = Reached().HasEnoughExperience();
    const std::string required = InThousands(Reached().ExperienceRequired());
    SetText(amount, (isFull ? required + "/" + required : "+" + InThousands(experience)) + " XP");
    const int more = PlayerLevelingManager::Instance()->characterLevels.RankedBonus();
    SetShown(bonusWrapper, match.IsRankedMatch() && more > 0 && !isFull);
    SetText(bonus, "+" + std::to_string(more) + "%");
    SetShown(talentsButton, false);
    StartRoutine(CRFill());
}

const CharacterTitleDataLevel& ExperienceGained::Reached() const {
    return fighter->CharacterInstance()->GetCharacterTitleData(false).CharacterLevel;
}

// The coins of the match may still be on their way.
void ExperienceGained::OnFrame() {
    const CharacterTitleDataLevel& reached = Reached();
    const CharacterLevelUpConfig* next = reached.LevelUpConfig();
    SetShown(nextLevel, next && reached.CanLevelUp() && reached.HasEnoughFundsLevelUp());
    SetText(nextLevelPrice, next ? InThousands(next->Price) : "");
}

void ExperienceGained::OnNextLevelClick() {
    nextLevel->interactable = false;
    fighter->CharacterInstance()->LevelUp([self = Ref(this)](const accounts::CharacterLevelUpResult& result) {
        PlayFabManager::Instance()->GetUserInventory({}, true);  // what is left of the coins
        if (!self) return;
        self->nextLevel->interactable = true;
        if (result.Success) return self->Celebrate();
        VorlanManager::Instance()->ShowToast("toasts.character.no_level_up", true, nullptr, ToastLocation::Top);
    });
}

void ExperienceGained::Celebrate() {
    SetText(amount, LocalizationManager::FormatLocalizedValue("menu.upgrade.level.header", {Reached().Level}));
    for (bool isShown : {false, true}) SetShown(level, isShown);  // it pops up anew
    SetShown(bonusWrapper, false);
    SetShown(talentsButton, fighter->TalentTreeHasTokensLeft());
    if (!levelAudio.empty()) VorlanManager::PlayAudio(levelAudio, this);
    if (confetti) ShowConfetti(*fighter, *confetti);
    if (auto* shown = stage ? stage->GetComponentInChildren<CharacterPreview>() : nullptr) shown->Flourish();
    StartRoutine(CRFill());
}

Routine ExperienceGained::CRFill() {
    constexpr float Pause = 0.5f, Duration = 0.8f;
    const float part = Reached().ExperienceForLevelUpPercentage();
    bar->SetNormalizedValue(0);
    co_await Seconds(Pause);
    for (float time = 0; time < Duration; time += Time().delta) {
        bar->SetNormalizedValue(part * time / Duration);
        co_await NextFrame();
    }
    bar->SetNormalizedValue(part);
}

}  // namespace vorlan
