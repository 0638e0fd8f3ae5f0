#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

namespace vorlan {

// What the match has brought: silver, sometimes a chest, and after ranked matches the new rating.
class EndGameRewardsPopup : public Component {
public:
    Ref<Label> header;
    std::string headerMls = "menu.end_game.rewards_header";
    Ref<SceneObject> goldCoinsRewardWrapper;
    Ref<Label> goldCoinsRewardText;
    Ref<SceneObject> chestRewardWrapper;
    Ref<Image> chestImage;
    Ref<SceneObject> ratingWrapper;
    Ref<Label> ratingText, ratingChangeText;

    static bool HasSomethingToShow();

private:
    void OnEnable() override;
    void ShowRating();
    Routine CRCountCoins(int amount);
};

}  // namespace vorlan
