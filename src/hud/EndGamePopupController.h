#pragma once

#include "hud/EndGamePopupPortrait.h"
#include "hud/EndGameRewardsPopup.h"
#include "hud/RematchTimer.h"
#include "services/rooms/Room.h"

#include <map>

namespace vorlan {

// Opens when a match is over: who has won, how everybody did, what it has brought, and whether there is another one.
class EndGamePopupController : public Component {
public:
    Ref<SceneObject> content;
    Ref<SceneObject> headerWrapper;
    Ref<Label> header;
    Ref<AudioClip> victoryClip, defeatedClip;
    Ref<SceneObject> results;
    Ref<Label> decidedBy;                              // heads them, where they don't speak for themselves
    std::vector<Ref<EndGamePopupPortrait>> portraits;  // by place in the room
    Ref<VorlanButton> continueButton;
    Ref<SceneObject> winnerPreview;   // where the winner stands
    float winnerAnimationTime = 5;    // seconds in which only he is looked at
    Ref<SceneObject> rematchWrapper;  // everybody's wishes; the next one is copied for each
    Ref<SceneObject> lessonsOver;     // what is said after the tutorial, in place of the header
    Ref<RematchTextElement> rematchTextElement;
    float rematchTotalTime = 10;
    Ref<RematchTimer> rematchTimer;
    Ref<SceneObject> rematchAdPopup;  // a video is due before the next match
    Ref<EndGameRewardsPopup> rewardsPopup;

    void GameEnd(const std::string& reason);
    Routine CRSkipResults();
    void OnRematchClicked();
    void OnWatchBeforeRematch();
    void OnRematchTimeOver();
    void OnContinueClicked();
    void OnContinueRewardsPopup();
    void OnWatchRewardedAd();

private:
    void OnEnable() override;
    void ShowWinner();
    void CreateResults();
    void ShowRewards();  // if there are any, before the way back to the menu
    void CreateRematchWishes();
    void ShowAwaited();
    void OnRematchPlayer(int playerRoomIndex);
    void OnPlayerLeftCheckRematch(const RoomMember& player);
    void OnRematchStarting();
    Routine CRShowEndScreen();
    Routine CRRestContinue();
    Routine CRContinue();
    Routine CRAskAfterVideo();
    Routine CRCountPaidVideo();

    std::map<int, Ref<RematchTextElement>> rematchTextElements;  // by place in the room
    Subscription ratingUpdated, rematchStarting, rematchWanted, playerLeft;
};

}  // namespace vorlan
