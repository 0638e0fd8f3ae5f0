#pragma once

#include "hud/ExperienceGained.h"
#include "hud/WonChest.h"
#include "menu/account/EndGamePlayerSeasonStatistics.h"

namespace vorlan {

// What the match, and those since the last visit to the menu, have brought: silver, sometimes chests, and after ranked matches
// how the season stands.
class EndGameRewardsPopup : public Component {
public:
    Ref<Label> header;
    std::string headerMls = "menu.end_game.rewards_header";
    Ref<SceneObject> goldCoinsRewardWrapper;
    Ref<Label> goldCoinsRewardText;
    Ref<WonChest> chestRewardWrapper;  // copied for each kind
    Ref<SceneObject> noChestRewardWrapper;
    Ref<Label> noChestHeader, noChestText;  // why there is none, and what brings the next one
    int chestPlaces = 4;                    // on Home
    Ref<SceneObject> enoughWrapper;         // in its place when matches bring nothing more today
    Ref<Label> enoughText;
    Ref<EndGamePlayerSeasonStatistics> statistics;  // after ranked matches
    Ref<ExperienceGained> experience;

    static bool HasSomethingToShow();
    int ShowChests(const std::vector<accounts::ItemInstance>& chests);  // returns of how many kinds they are

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    Routine CRCountCoins(int amount);
};

}  // namespace vorlan
