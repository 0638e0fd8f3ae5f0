#pragma once

#include "app/InstanceComponent.h"
#include "engine/objects/Authored.h"

namespace vorlan {

class CharacterConfig;

struct LevelingMatchDetails {
    bool Won = false;
    bool Ranked = false;
    int TimeInSeconds = 0;
    float DamageDone = 0;
    bool FixedXp = false;  // while the player learns the game
    const CharacterConfig* Character = nullptr;
};

// How much experience a match brings.
struct LevelingCalculator {
    int32_t experienceGainedAfterGame = 0;
    glm::vec2 friendlyRankedExperienceIncrementer{1};  // added to the factor: x in friendly, y in ranked matches
    glm::vec2 lossWinExperienceIncrementer{1};
    int32_t timeInSecondsToGrantFullXp = 60;

    int CalculateExperienceGainedAfterMatch(const LevelingMatchDetails& match) const;
    float CalculateMatchExperienceIncrementer(const LevelingMatchDetails& match) const;
    int RankedBonus() const;  // how many per cent more a ranked match teaches than one with friends
};
VORLAN_DESCRIBE(LevelingCalculator, (),
    (experienceGainedAfterGame, friendlyRankedExperienceIncrementer, lossWinExperienceIncrementer,
        timeInSecondsToGrantFullXp))

// Lets fighters learn from the matches in which the player steered them.
class PlayerLevelingManager : public InstanceComponent<PlayerLevelingManager> {
public:
    LevelingCalculator characterLevels;
    float maxWaitTimeForExperienceGrant = 5;  // seconds in which the fighter's record is asked for again

    // Tells how much it is, and `hear` how much of it the service has refused.
    int GrantExperienceAfterMatch(const LevelingMatchDetails& matchDetails, std::function<void(int refused)> hear = {});

private:
    Routine CRGrantCharacterExperienceAfterMatch(
        const CharacterConfig& character, int experience, std::function<void(int refused)> hear);
};

}  // namespace vorlan
