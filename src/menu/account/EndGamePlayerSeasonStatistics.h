#pragma once

#include "engine/sound/AudioClip.h"
#include "menu/account/PlayerSeasonStatistics.h"

namespace vorlan {

// What a ranked match has done to the player's rating.
class EndGamePlayerSeasonStatistics : public PlayerSeasonStatistics {
public:
    Ref<Label> newEloText;
    Ref<Label> earnedText;
    std::string earnedTextFormat = "({0}{1})";  // sign and amount
    glm::vec4 increasedColor{1}, decreasedColor{1};
    Ref<AudioClip> audioToPlay;  // the rating moves as long as it lasts
    Ref<SceneObject> nextDivisionWrapper;
    Ref<SceneObject> bestPlayerWrapper;

    void UpdateValues(int eloAfterCalculation, int eloBeforeCalculation);

private:
    float TimeOnTheWay() const;
    void ShowWay(int from, int to, const LeaderboardDivision& division);
    Routine CRShowNewDivision(int rating, const LeaderboardDivision& last);
    void ShowWhatComes(bool isBest);

    RoutineHandle movingOn;
    Subscription accountRead;
};

}  // namespace vorlan
