/*
 * Reports what a match has taught the fighter, then fills a bar up to his progress. Show looks him
 * up and keeps him before anything else, because Reached, WhatIsFull and CRFill all read his level
 * through that field. It then decides whether the panel appears, writes the texts and starts the
 * routine for the bar.
 */
#include "hud/ExperienceGained.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/MatchManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/levels/PlayerLevelingManager.h"
#include "player/rooms/PlayerConfigs.h"

namespace vorlan {

VORLAN_COMPONENT(ExperienceGained, Component, (level, bar, amount, bonus, bonusWrapper), ())

void ExperienceGained::Show(int experience) {
    const MatchManager& match = *MatchManager::Instance();
    fighter = PhotonExtensionMethods::GetCharacterConfig(match.playerConfig.PlayerConfig);
    // Reached dereferences the fighter, so he must be tested before it. A level that requires 0
    // experience hides the panel as well.
    const bool isShown = experience > 0 && fighter && Reached().ExperienceRequired() > 0;
    Object().SetActive(isShown);
    if (!isShown) return;
    level->RetrieveAndUpdateUsingCharacter(*fighter);
    const bool isFull = Reached().HasEnoughExperience();
    SetText(amount, isFull ? WhatIsFull() : "+" + InThousands(experience) + " XP");
    const int more = PlayerLevelingManager::Instance()->characterLevels.RankedBonus();
    SetShown(bonusWrapper, match.IsRankedMatch() && more > 0 && !isFull);
    SetText(bonus, "+" + std::to_string(more) + "%");
    StartRoutine(CRFill());
}

// What a fighter learns beyond his next level is lost, so nobody is told that he has it, but what he can do about it.
std::string ExperienceGained::WhatIsFull() const {
    if (Reached().CanLevelUp()) return LocalizationManager::GetLocalizedValue("menu.fighter.next_level");
    const std::string required = InThousands(Reached().ExperienceRequired());
    return required + "/" + required + " XP";
}

const CharacterTitleDataLevel& ExperienceGained::Reached() const {
    return fighter->CharacterInstance()->GetCharacterTitleData(false).CharacterLevel;
}

Routine ExperienceGained::CRFill() {
    constexpr float Pause = 0.5f, Duration = 0.8f;
    // Read once before the first wait, so that the bar has a fixed goal.
    const float part = Reached().ExperienceForLevelUpPercentage();
    bar->SetNormalizedValue(0);
    co_await Seconds(Pause);
    // With a part of 0.6, the bar stands at 0.3 after 0.4 seconds. Frames seldom end exactly at
    // Duration, so the goal itself is set after the loop.
    for (float time = 0; time < Duration; time += Time().delta) {
        bar->SetNormalizedValue(part * time / Duration);
        co_await NextFrame();
    }
    bar->SetNormalizedValue(part);
}

}  // namespace vorlan
