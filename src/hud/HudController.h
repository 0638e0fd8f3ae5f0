#pragma once

#include "app/LocalizedText.h"
#include "engine/drawing/SceneCover.h"
#include "hud/EndGamePopupController.h"
#include "hud/PortraitView.h"
#include "match/flow/SimCallbacks.h"
#include "services/rooms/RoomClient.h"
#include "sim/frame/Events.h"

#include <deque>
#include <vector>

namespace vorlan {

// Asks whether somebody means to leave the others.
struct LeavingQuestion {
    Ref<SceneObject> popup;
    Ref<LocalizedText> title;
    Ref<Label> text;  // whether he can come back, and what it costs
    Ref<LocalizedText> answer;
};
VORLAN_DESCRIBE(LeavingQuestion, (), (popup, title, text, answer))

// Everything flat over a match: the row of cards, the clock, the big words at its beginning and its end, the pause menu.
class HudController : public SimCallbacks {
public:
    static HudController* Instance() { return instance.Get(); }

    Ref<SceneObject> settingsPanel;       // the pause menu
    Ref<LocalizedText> pauseTitle;        // which is just a menu while the fight goes on
    Ref<SceneObject> pauseWarning;        // that the fight goes on, with others
    Ref<CanvasGroup> mainHudCanvasGroup;  // everything but the panels that open over it
    Ref<SceneObject> matchCountDown;
    Ref<SceneObject> sessionInfo;  // around the next two
    Ref<SceneObject> pingWrapper;
    Ref<Label> pingText;
    float secondsToHoldPing = 3;  // over which it is averaged
    Ref<ColorChanger> pingColorChanger;
    Ref<SceneObject> slowLine;                 // warns that presses come late
    std::vector<Ref<PortraitView>> portraits;  // by the fighters' places in the room
    int maxLifesToShow = 8;
    Ref<SceneObject> timer;
    Ref<Label> timerText;
    int timeToChangeText = 10;  // seconds left
    glm::vec4 timeToChangeColor{1, 0.4f, 0.25f, 1};
    Ref<SceneObject> spectatorsWrapper;
    Ref<Label> spectatorsAmountText;
    Ref<VorlanButton> pauseButton;
    Ref<EndGamePopupController> endGameController;
    Ref<SceneObject> out;  // said to whoever has lost his last life, or has come to watch, while others fight
    Ref<LocalizedText> outText;
    Ref<SceneObject> leaveOthers;  // who are people
    Ref<SceneObject> toResults;    // for whoever doesn't want to watch bots to the end
    Ref<Label> toResultsKey;
    Ref<SceneCover> outAmongBots;  // how far he has come; covers the rest of their fight then
    Ref<Label> place;              // on it
    Ref<Label> back;               // tells whoever has lost another life when he returns
    Ref<Label> felledBy;           // and who struck him last
    Ref<Label> goesOn;             // counts down after a pause
    Ref<SceneObject> knockout;     // how the match ended
    Ref<LocalizedText> knockoutText;
    Ref<SceneObject> timeUp;
    Ref<Label> left;               // by everybody else
    Ref<LocalizedText> leaveText;  // the way out of the pause menu
    LeavingQuestion leaving;

    // The card is empty and in the team's colours. None when there are fewer cards than that.
    PortraitView* DeliverPortrait(int index, int teamId);
    PortraitView* GetPortrait(int index) const;
    void ChangeVisibilityAllPlayerStatus(bool isVisible);
    void OnGameStarted();
    // Shows how it ended, and the results once the simulation has waited long enough.
    void EndGame(GameEndData data);
    void OnRematchPlayer(const RoomMember& player);
    void HideAll();
    void ShowPing(int ping, float secondsSinceLast);  // averaged
    // A match of lives shows its clock only when it matters, one against time always.
    void ShowTimer(const sim::GameState& state, const sim::AbstractGameType& type, bool isInfinite);

    void OnPauseClick();
    void OnResume();
    void OnResumeAfter(float delay);  // in seconds of real time
    void OnLeaveClick();
    void OnGiveUpClick();
    void OnToResultsClick();

    void OnGameStart(sim::SimGame&) override { OnGameStarted(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { OnGameStarted(); }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool isAway) override;
    void UpdateUsingSim();
    void UpdatePause();
    void UpdateOut();
    void OfferResults(bool isOffered);
    void UpdateBack();
    void ClosePauseMenu();
    void UpdateSpectators();
    Routine CROnGameEnded(GameEndData data);
    void NameWayOut();
    Routine CROnResume(float delay);
    Routine CRCountDown();

    static inline Ref<HudController> instance;
    glm::vec4 timerColour{1};
    std::deque<int> pingStats;
    bool allHidden = false;
    sim::EntityRefCharacter lastStriker = sim::EntityRefCharacter::None();  // of the player, before he was lost
    RoutineHandle ending;
    RoutineHandle resuming;
    bool isStruckOut = false, hasFallenAlone = false;  // whoever was lost last
    Subscription gameEnded, someoneStruck, someoneLost;
    Subscription rematchWanted, playerLeft;
};

}  // namespace vorlan
