#include "hud/ExperienceGained.h"

#include "app/OptionalParts.h"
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
    const CharacterConfig* fighter = PhotonExtensionMethods::GetCharacterConfig(match.playerConfig.PlayerConfig);
    const auto reached =
        fighter ? fighter->CharacterInstance()->GetCharacterTitleData(false).CharacterLevel : CharacterTitleDataLevel();
    const bool isShown = experience > 0 && reached.ExperienceRequired() > 0;
    Object().SetActive(isShown);
    if (!isShown) return;
    level->RetrieveAndUpdateUsingCharacter(*fighter);
    SetText(amount, "+" + std::to_string(experience) + " XP");
    const int more = PlayerLevelingManager::Instance()->characterLevels.RankedBonus();
    SetShown(bonusWrapper, match.IsRankedMatch() && more > 0);
    SetText(bonus, "+" + std::to_string(more) + "%");
    StartRoutine(CRFill(reached.ExperienceForLevelUpPercentage()));
}

Routine ExperienceGained::CRFill(float part) {
    constexpr float Pause = 0.5f, Duration = 0.8f;
    bar->SetNormalizedValue(0);
    co_await Seconds(Pause);
    for (float time = 0; time < Duration; time += Time().delta) {
        bar->SetNormalizedValue(part * time / Duration);
        co_await NextFrame();
    }
    bar->SetNormalizedValue(part);
}

}  // namespace vorlan
