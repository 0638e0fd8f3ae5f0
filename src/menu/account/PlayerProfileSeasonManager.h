#pragma once

#include "menu/account/PlayerSeasonStatistics.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// Leafs through the seasons that a player has played.
class PlayerProfileSeasonManager : public DebuggableComponent {
public:
    static std::string HeaderSeasonTag();  // of the profile's own, with or without one

    std::string headerSeasonTag = "menu.profile.seasons.season";  // of the headers' keys, before the season's number
    Ref<PlayerSeasonStatistics> singleRanked;
    Ref<PlayerSeasonStatistics> coopRanked;
    bool showAllSeasons = false;
    Ref<SceneObject> seasonElementWrapper;  // the earlier ones are put below it
    Ref<SceneObject> seasonElement;
    Ref<VorlanButton> backButton;
    Ref<VorlanButton> nextButton;

    void UpdateSeason(const accounts::PlayerProfileModel& newProfile);
    void OnBackClicked();
    void OnNextClicked();

private:
    void UpdateSeasons(int version);
    void ShowAllSeasons();
    void UpdateButtons();

    accounts::PlayerProfileModel profile;
    int highestVersion = 0, lowestVersion = 0, currentVersion = 0;
};

}  // namespace vorlan
