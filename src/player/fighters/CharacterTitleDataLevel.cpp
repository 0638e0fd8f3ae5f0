/*
 * Measures a fighter's level, experience and stars against price tables held by the backend. The
 * tables are fetched anew through two small helpers, and nothing is kept here, so the answers
 * follow whatever tables are in force. A missing backend or table ends in a null pointer, which
 * the questions turn into 0, false or, for the share of experience, 1.
 */
#include "player/fighters/CharacterTitleDataLevel.h"

#include "player/account/PlayFabManager.h"
#include "services/accounts/Rules.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

static const accounts::CharacterLevelUpConfiguration* Prices() {
    const PlayFabManager* backend = PlayFabManager::Instance();
    return backend ? backend->CharacterLevelUpPriceConfig() : nullptr;
}

static const accounts::CharacterSculpturesConfig* StarsOf(CatalogItemLevel levelType) {
    const PlayFabManager* backend = PlayFabManager::Instance();
    const accounts::CharacterSculpturesConfiguration* stars = backend ? backend->CharacterSculpturesConfig() : nullptr;
    return stars ? accounts::GetSculptureConfig(*stars, levelType) : nullptr;
}

const CharacterLevelUpConfig* CharacterTitleDataLevel::LevelUpConfig() const {
    // Costs are filed under the level to be reached: at level 4 the entry for 5 is looked up.
    return Prices() ? accounts::GetLevelUpConfig(*Prices(), Level + 1) : nullptr;
}

int CharacterTitleDataLevel::ExperienceRequired() const {
    return LevelUpConfig() ? LevelUpConfig()->ExperienceRequired : 0;
}

float CharacterTitleDataLevel::ExperienceForLevelUpPercentage() const {
    const int required = ExperienceRequired();
    // Without a requirement the bar is full, which also keeps 0 out of the division. With 150 of
    // 200 the result is 0.75, and surplus experience stops at 1.
    return required <= 0 ? 1 : std::min(float(CurrentExperience) / float(required), 1.0f);
}

int CharacterTitleDataLevel::MaxLevel() const { return Prices() ? Stars * Prices()->LevelsPerStar : 0; }

bool CharacterTitleDataLevel::IsMaximumLevelPossible(CatalogItemLevel levelType) const {
    const accounts::CharacterSculpturesConfig* stars = StarsOf(levelType);
    // The number of prices gives the number of stars: 5 prices at 10 levels per star make 50 the
    // top, however many stars he has now.
    return Prices() && stars && Level == Prices()->LevelsPerStar * int(stars->Prices.size());
}

bool CharacterTitleDataLevel::HasEnoughFundsLevelUp() const {
    const CharacterLevelUpConfig* next = LevelUpConfig();
    return next && PlayFabAccount::Instance().BalanceOf(next->Currency) >= next->Price;
}

int CharacterTitleDataLevel::MissingFundsAmount() const {
    const CharacterLevelUpConfig* next = LevelUpConfig();
    return next ? std::abs(PlayFabAccount::Instance().BalanceOf(next->Currency) - next->Price) : 0;
}

int CharacterTitleDataLevel::TotalTalentTreePointsFromLevel() const {
    return Prices() ? accounts::TalentTreePointsFromLevel(*this, *Prices()) : 0;
}

int CharacterTitleDataLevel::GetTotalTalentTreePointsFromStars(CatalogItemLevel levelType) const {
    return StarsOf(levelType) ? accounts::TalentTreePointsFromStars(*this, *StarsOf(levelType)) : 0;
}

}  // namespace vorlan
