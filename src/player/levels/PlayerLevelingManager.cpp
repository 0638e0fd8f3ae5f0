/*
 * Works out the experience that a match brings and hands it to the character's record. The caller
 * gets the amount at once, while a routine waits for the record and then lets it learn. The
 * calculator needs nothing but its own settings and the details of the match.
 */
#include "player/levels/PlayerLevelingManager.h"

#include "engine/objects/AuthoredType.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(PlayerLevelingManager, DebuggableComponent, (characterLevels, maxWaitTimeForExperienceGrant), ())

int LevelingCalculator::CalculateExperienceGainedAfterMatch(const LevelingMatchDetails& match) const {
    if (match.FixedXp) return experienceGainedAfterGame;
    return int(CalculateMatchExperienceIncrementer(match) * float(experienceGainedAfterGame));
}

float LevelingCalculator::CalculateMatchExperienceIncrementer(const LevelingMatchDetails& match) const {
    const float result = match.Won ? lossWinExperienceIncrementer.y : lossWinExperienceIncrementer.x;
    const float kind = match.Ranked ? friendlyRankedExperienceIncrementer.y : friendlyRankedExperienceIncrementer.x;
    // At least one second counts, and time beyond the full span adds nothing.
    const int seconds = std::min(std::max(match.TimeInSeconds, 1), timeInSecondsToGrantFullXp);
    // The increments are added before time scales them: 0.25 + 1 + 0.5 over half the span gives
    // 0.875. The clamp comes last, so it bounds the whole factor.
    return std::clamp((result + 1 + kind) * (float(seconds) / float(timeInSecondsToGrantFullXp)), 0.1f, 2.0f);
}

int LevelingCalculator::RankedBonus() const {
    const glm::vec2 more = friendlyRankedExperienceIncrementer + 1.0f;
    // Rounds to whole tens: increments of 0 and 0.33 give 13.3, then 13, then 30 per cent.
    return int(std::lround(more.y / more.x * 10)) * 10 - 100;
}

int PlayerLevelingManager::GrantExperienceAfterMatch(
    const LevelingMatchDetails& matchDetails, std::function<void(int refused)> hear) {
    if (!matchDetails.Character) {
        vorlan::LogError("Cannot calculate Character XP after match because character is null!");
        return 0;
    }
    const int experience = characterLevels.CalculateExperienceGainedAfterMatch(matchDetails);
    StartRoutine(CRGrantCharacterExperienceAfterMatch(*matchDetails.Character, experience, std::move(hear)));
    return experience;
}

// Who has just joined the player may have no record yet.
Routine PlayerLevelingManager::CRGrantCharacterExperienceAfterMatch(
    const CharacterConfig& character, int experience, std::function<void(int refused)> hear) {
    // Unscaled time keeps the wait independent of the game's time scale. The routine holds
    // `character` by reference, so it has to outlive the wait.
    const double end = Time().unscaledElapsed + maxWaitTimeForExperienceGrant;
    co_await Until([&] { return character.CharacterInstance()->CharacterResult || Time().unscaledElapsed >= end; });
    const std::shared_ptr<CharacterResultWrapper> record = character.CharacterInstance();
    // The wait may also have ended by its time limit, so the record is checked once more.
    if (record->CharacterResult) record->Learn(experience, hear);
    else vorlan::LogWarning("Unable to get the Characters title data of {0}", character.CharacterDisplayName());
}

}  // namespace vorlan
