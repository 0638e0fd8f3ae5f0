#pragma once

#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "player/account/PlayFabManager.h"

#include <functional>

namespace vorlan {

// A rating of a season inside its division, and how far it is to the next one. Every part is optional.
class PlayerSeasonStatistics : public DebuggableComponent {
public:
    using TopPlayer = std::function<void(const accounts::PlayerLeaderboardEntry& best, bool isThisPlayer)>;

    std::string statistic;  // its name
    Ref<SceneObject> content;
    Ref<Label> header;
    Ref<Label> value;
    Ref<Label> maxValue;
    Ref<Image> icon;
    Ref<Image> nextDivisionImage;
    Ref<Slider> percentileSlider;

    void UpdateStatistic(const accounts::PlayerProfileModel& profile, int version);
    // The bar runs from nothing to what was reached inside the division.
    void UpdateValues(int rating, int reached, float timeInSeconds, const std::string& playFabId,
        const LeaderboardDivision* division, TopPlayer callback);

protected:
    void SetSeason(int version);

private:
    void ShowDivision(const LeaderboardDivision& division);
    void ShowWayToNext(const LeaderboardDivision& division, int reached, float timeInSeconds);

    std::string season;
    int shownRating = 0;
    RoutineHandle filling;
};

}  // namespace vorlan
