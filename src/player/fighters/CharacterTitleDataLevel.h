#pragma once

#include "services/accounts/Records.h"

namespace vorlan {

using accounts::CatalogItemLevel;
using accounts::CharacterLevelUpConfig;

// How far a player has brought a fighter, measured by the prices in force. Without prices nothing can be reached.
struct CharacterTitleDataLevel : accounts::CharacterTitleDataLevel {
    const CharacterLevelUpConfig* LevelUpConfig() const;  // of the next level; none when there is none
    int ExperienceRequired() const;                       // for the next level, 0 without one
    bool HasEnoughExperience() const { return CurrentExperience >= ExperienceRequired(); }
    float ExperienceForLevelUpPercentage() const;  // 0..1

    int MaxLevel() const;  // that the stars allow
    bool HasEnoughStarsForLevelUp() const { return Level < MaxLevel(); }
    bool MaxLevelForStars() const { return Level == MaxLevel(); }
    bool CanLevelUp() const { return HasEnoughExperience() && HasEnoughStarsForLevelUp(); }
    bool IsMaximumLevelPossible(CatalogItemLevel levelType) const;  // with every star of that rarity

    bool HasEnoughFundsLevelUp() const;
    int MissingFundsAmount() const;

    int TotalTalentTreePointsFromLevel() const;
    int GetTotalTalentTreePointsFromStars(CatalogItemLevel levelType) const;
};
VORLAN_DESCRIBE(CharacterTitleDataLevel, (accounts::CharacterTitleDataLevel), ())

}  // namespace vorlan
