#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"
#include "match/flow/MatchManager.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/fighters/CharacterInventoryElement.h"
#include "menu/home/StartingOverlay.h"
#include "ui/HomePopups.h"
#include "ui/TrailTweenToTarget.h"

namespace vorlan {

// The screen that everything begins from.
class MainMenuManager : public DebuggableComponent, public HomePopup {
public:
    Ref<StartingOverlay> startingOverlay;  // while a ranked match is looked for
    Ref<SceneObject> tutorialWrapper;
    Ref<SceneObject> tutorialChest;  // while it is to be opened
    Ref<SceneObject> tutorialMatch;  // while it is to be played
    Ref<Slider> tutorialProgressionSlider;
    float tutorialProgressionSliderMultiplier = 10;
    float crownsWaitTime = 2;  // seconds until those won in a match fly in
    Ref<TrailTweenToTarget> crownsTrail;
    Ref<SceneObject> rankedXpRewardWrapper;
    Ref<Label> rankedXpReward;
    Ref<SceneObject> reconnectButton;  // while there is a match to come back to
    Ref<SceneObject> inItsPlace;       // until then
    Ref<CharacterInventoryElement> selectedCharacter;

    void OnVersusClick();
    void OnRankedClick();
    void OnQuickClick();
    void OnReconnectClick();

    // Whoever was torn out of a match finds nothing over the way back.
    bool IsDue() const override;
    void OpenOnHome() override {}

private:
    void OnStart() override;
    void OnEnable() override { ShowSelectedCharacter(); }
    void OnFrame() override;
    void BeginLike(const char* button);
    void ShowSelectedCharacter();
    void UpdateUIElements();
    void UpdateRewardsText();
    Routine CRShowCrownsAnimation();

    static inline const char* lastWay = "Ranked";  // the button of the last match
    std::vector<Subscription> news;
};

}  // namespace vorlan
