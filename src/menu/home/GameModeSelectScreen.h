#pragma once

#include "engine/controls/Dropdown.h"
#include "menu/home/StartingOverlay.h"
#include "services/rooms/Room.h"

namespace vorlan {

// The ways to strangers, and where strangers are to be met.
class GameModeSelectScreen : public DebuggableComponent {
public:
    std::vector<Ref<SceneObject>> toHideInSingleplayer;
    std::vector<Ref<SceneObject>> toHideInMultiplayer;
    Ref<Label> rankedElo;
    Ref<StartingOverlay> startingOverlay;
    std::string serverSelectKeyPrefix = "menu.region";
    Ref<Dropdown> serverSelectDropdown;

    void OnRegionSelectedClick(int option);
    void OnRankedClick();
    void OnQuickMatchClick();

private:
    void OnEnable() override;
    void OnFrame() override;
    void UpdateServerSelect();

    std::vector<CloudRegionCode> regions;  // as the dropdown lists them
    CloudRegionCode shownRegion = CloudRegionCode::none;
};

}  // namespace vorlan
