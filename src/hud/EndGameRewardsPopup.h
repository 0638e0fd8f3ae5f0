#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "hud/ExperienceGained.h"
#include "menu/account/EndGamePlayerSeasonStatistics.h"

namespace vorlan {

// What the match has brought: silver, sometimes a chest, and after ranked matches how the season stands.
class EndGameRewardsPopup : public Component {
public:
    Ref<Label> header;
    std::string headerMls = "menu.end_game.rewards_header";
    Ref<SceneObject> goldCoinsRewardWrapper;
    Ref<Label> goldCoinsRewardText;
    Ref<SceneObject> chestRewardWrapper;
    Ref<Image> chestImage;
    Ref<Label> chestCount;                          // of more than one
    Ref<SceneObject> nextOpponent;                  // the way to him, after ranked matches
    Ref<EndGamePlayerSeasonStatistics> statistics;  // after ranked matches
    Ref<ExperienceGained> experience;

    static bool HasSomethingToShow();

private:
    void OnEnable() override;
    Routine CRCountCoins(int amount);
};

}  // namespace vorlan
