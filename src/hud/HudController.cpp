#include "hud/HudController.h"

#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/Verdict.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimRunner.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/kernel/SimRelay.h"
#include "ui/AnimatedView.h"
#include "ui/EventSelector.h"

#include <cmath>
#include <cstdio>
#include <numeric>

namespace vorlan {

VORLAN_COMPONENT(HudController, Component,
    (settingsPanel, pauseTitle, pauseWarning, mainHudCanvasGroup, matchCountDown, sessionInfo, pingWrapper, pingText,
        secondsToHoldPing, pingColorChanger, slowLine, portraits, maxLifesToShow, timer, timerText, timeToChangeText,
        timeToChangeColor, spectatorsWrapper, spectatorsAmountText, pauseButton, endGameController, out, outText,
        leaveOthers, toResults, toResultsKey, outAmongBots, place, back, felledBy, goesOn, knockout, knockoutText,
        timeUp, left, leaveText, leaving),
    (OnPauseClick, OnResumeAfter, OnLeaveClick, OnGiveUpClick, OnToResultsClick))

void HudController::OnCreate() {
    instance = this;
    if (timerText) timerColour = timerText->colour;
    ChangeVisibilityAllPlayerStatus(false);
    SetShown(endGameController, false);
}

void HudController::OnStart() {
    for (int i = 0; i < int(portraits.size()); ++i)
        if (auto* portrait = GetPortrait(i)) portrait->UpdateAffectedAssets(VorlanManager::TeamConfigurationOf(i));
    if (VorlanManager::Instance() && VorlanManager::Instance()->cinematicMode) HideAll();
    SetShown(pauseButton, false);  // until the match runs; from now on its key may press it
    someoneStruck = sim::EventCharacterKill::OnRaised.Add([this](const auto&) { isStruckOut = true; });
    someoneLost = sim::EventCharacterDeath::OnRaised.Add(
        [this](const auto&) { hasFallenAlone = !std::exchange(isStruckOut, false); });
    if (auto* match = GameManager::Instance()) {
        gameEnded = match->Ended.Add([this](GameEndData data) { EndGame(data); });
        rematchWanted = match->RematchWanted.Add([this](const RoomMember& player) { OnRematchPlayer(player); });
        playerLeft = match->PlayerLeftAfterMatch.Add([this](const RoomMember& player) {
            if (endGameController) endGameController->OnPlayerLeftCheckRematch(player);
        });
    }
}

void HudController::OnFrame() {
    if (GameManager::SimRunning()) UpdateUsingSim();
    UpdateSpectators();
    const GameManager* match = GameManager::Instance();
    if (allHidden || (match && match->gameEnded)) return;
    auto isShown = [](const Ref<SceneObject>& object) { return object && object->IsActive(); };
    SetShown(sessionInfo, isShown(spectatorsWrapper) || isShown(pingWrapper));
}

void HudController::UpdateUsingSim() {
    SetShown(pingWrapper, VorlanManager::onlineMode);
    ShowPing(GameManager::Game()->Ping(), Time().delta);
    SetShown(slowLine, GameManager::Game()->IsLineTooSlow());
    UpdatePause();
    UpdateOut();
    UpdateBack();
    const sim::GameState& state = GameManager::CurrentFrame()->Global().GameState;
    ShowTimer(state, *state.GameType(), GameManager::CurrentRuntimeConfig().GameConfig.InfiniteMode);
}

void HudController::ShowPing(int ping, float secondsSinceLast) {
    pingStats.push_back(ping);
    const double framesToHold =
        secondsSinceLast > 0 ? std::nearbyint(secondsToHoldPing / secondsSinceLast) : double(pingStats.size());
    while (double(pingStats.size()) > std::max(framesToHold, 1.0)) pingStats.pop_front();
    const int average = std::accumulate(pingStats.begin(), pingStats.end(), 0) / int(pingStats.size());
    SetText(pingText, std::to_string(average));
    if (pingColorChanger) pingColorChanger->UpdateColor(average);
}

static void Say(const Ref<LocalizedText>& text, const char* key) {
    if (!text || text->key == key) return;
    text->key = key;
    text->Fill();
}

// Nothing on the screen leads a newcomer away from his lessons. Whoever looks for the way out has the usual key, until all is
// decided.
void HudController::UpdatePause() {
    if (allHidden || !pauseButton) return;
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const bool isLearning = isLesson || TutorialManager::GuidesNow();
    const bool isPlaying = GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    const bool standsStill = GameManager::Game()->MayPause();
    SetShown(pauseWarning, !standsStill);
    Say(pauseTitle, standsStill ? "match.pause.title" : "match.pause.menu");
    pauseButton->Object().SetActive(isPlaying && !isLearning);
    if (isPlaying && isLearning && !settingsPanel->IsActive())
        EventInputAction{.type = EventInputTypes::Pause, .buttonToClick = pauseButton}.CheckAndExecute();
}

// The controls of whoever is out, or has only come to watch, have nobody to fight with: they work as in menus.
void HudController::UpdateOut() {
    const bool isPlaying = !allHidden && GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    const sim::Character* player = GameManager::GetLocalPlayer();
    const bool isOut = isPlaying && player && player->CharacterInfo.GeneralInfo.IsGameOver;
    const bool hasComeToWatch =
        isPlaying && PhotonExtensionMethods::IsSpectator(PhotonExtensionMethods::Realtime().LocalPlayer());
    const bool areOthersFighting = hasComeToWatch || (isOut && GameManager::AreOthersFighting());
    const bool isCovered = outAmongBots && outAmongBots->Object().IsActive();
    if (isOut || hasComeToWatch) VorlanManager::UpdateGamepadInputSettings(false);
    SetShown(out, isOut || hasComeToWatch);
    Say(outText, hasComeToWatch      ? "match.out.watching"
                 : areOthersFighting ? "match.out.among_others"
                                     : "match.out.among_bots");
    SetShown(leaveOthers, areOthersFighting);
    OfferResults(isOut && !areOthersFighting && !isCovered);
    if (isOut && isCovered && outAmongBots->IsClosed()) SimRunner::Default()->PlayOut();
}

void HudController::OfferResults(bool isOffered) {
    SetShown(toResults, isOffered);
    if (!isOffered) return;
    const bool hasKeys = InputControlManager::GetInputType() == InputControlType::Keyboard;
    SetText(toResultsKey, BoundControl("Submit"));
    SetShown(toResultsKey ? toResultsKey->Object().Parent() : nullptr, hasKeys);
}

// He reads how far he has come while the rest is decided unseen, and then who has won.
void HudController::OnToResultsClick() {
    const sim::Character* player = GameManager::SimRunning() ? GameManager::GetLocalPlayer() : nullptr;
    if (!player) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::GameState& state = frame.Global().GameState;
    const sim::TeamOrder order = state.GameType()->GetWinningTeamsInOrder(frame);
    const int reached = int(std::ranges::find(order, player->Fields.TeamId) - order.begin()) + 1;
    const bool isPlaceSure = !state.Teams.at(size_t(player->Fields.TeamId)).TeamAlive;
    SetText(place, ToUpper(LocalizationManager::FormatLocalizedValue("match.out.place", {std::to_string(reached)})));
    SetShown(place, isPlaceSure);
    SetShown(outAmongBots, true);
}

static std::string WhatFelled(const sim::Frame& frame, sim::EntityRefCharacter striker) {
    const sim::Character* character = frame.GetCharacter(striker);
    const sim::Character* owner = character ? frame.GetCharacter(character->CreatureInfo.Owner) : nullptr;
    if (!character) return LocalizationManager::GetLocalizedValue("match.felled.nobody");
    return LocalizationManager::FormatLocalizedValue(
        "match.felled.by", {NameOf(frame.GetPlayerConfig(owner ? *owner : *character))});
}

void HudController::UpdateBack() {
    const sim::Character* player = GameManager::GetLocalPlayer();
    const sim::CharacterInfo* info = player ? &player->CharacterInfo : nullptr;
    const bool isAway = info && info->GeneralInfo.IsDead && info->RespawnInfo.IsRespawning &&
                        GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    SetShown(back, isAway && !allHidden);
    if (player && !info->GeneralInfo.IsDead) lastStriker = player->Fields.HitByLastCharacter;
    if (!isAway) return;
    SetText(felledBy, ToUpper(WhatFelled(*GameManager::CurrentFrame(), lastStriker)));
    const int seconds = std::max(int(std::ceil(info->RespawnInfo.CurrentRespawnDelay.ToFloat())), 1);
    SetText(back, ToUpper(LocalizationManager::FormatLocalizedValue("match.back", {std::to_string(seconds)})));
}

void HudController::UpdateSpectators() {
    if (!spectatorsAmountText) return;
    const int count = PhotonExtensionMethods::GetSpectatorsAmount(PhotonExtensionMethods::Realtime().CurrentRoom());
    const MatchManager* match = MatchManager::Instance();
    SetShown(spectatorsWrapper, count > 0 && match && match->GameRunning());
    spectatorsAmountText->text = std::to_string(count);
}

void HudController::OnGameStarted() {
    StopRoutine(ending);
    ClosePauseMenu();
    HideAll();
    allHidden = VorlanManager::Instance() && VorlanManager::Instance()->cinematicMode;
    SetShown(endGameController, false);
    for (const Ref<PortraitView>& portrait : portraits)
        if (portrait) portrait->Delivered = false;
    if (timerText) timerText->colour = timerColour;
    SetShown(matchCountDown, true);
}

void HudController::HideAll() {
    ChangeVisibilityAllPlayerStatus(false);
    for (const auto& part : {timer, sessionInfo, out, toResults, knockout, timeUp, matchCountDown})
        SetShown(part, false);
    SetShown(left, false);
    SetShown(pauseButton, false);
    if (outAmongBots) AnimatedView::Switch(&outAmongBots->Object(), nullptr);
    allHidden = true;
}

void HudController::ChangeVisibilityAllPlayerStatus(bool isVisible) {
    for (const Ref<PortraitView>& portrait : portraits) SetShown(portrait, isVisible);
}

PortraitView* HudController::GetPortrait(int index) const {
    return index >= 0 && size_t(index) < portraits.size() ? portraits[size_t(index)].Get() : nullptr;
}

PortraitView* HudController::DeliverPortrait(int index, int teamId) {
    PortraitView* portrait = GetPortrait(index);
    if (!portrait) return nullptr;
    portrait->Object().SetActive(true);
    portrait->EmptyLives();
    portrait->UpdateAffectedAssets(VorlanManager::TeamConfigurationOf(teamId));
    portrait->Delivered = true;
    return portrait;
}

void HudController::ShowTimer(const sim::GameState& state, const sim::AbstractGameType& type, bool isInfinite) {
    if (state.Phase == sim::GamePhase::GameOver) return;
    const double seconds = state.TimeLeft.ToDouble();
    const bool isShown = !allHidden && !isInfinite &&
                         (type.GetGameType() == sim::GameTypes::Time || seconds <= type.ShowTimerFrom.ToDouble());
    SetShown(timer, isShown);
    if (!isShown || !timerText) return;
    const int whole = std::max(int(seconds), 0);
    char text[16];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60 % 60, whole % 60);
    timerText->text = text;
    if (seconds <= timeToChangeText) timerText->colour = timeToChangeColor;
}

void HudController::OnRematchPlayer(const RoomMember& player) {
    if (endGameController) endGameController->OnRematchPlayer(PhotonExtensionMethods::GetRoomIndex(player));
}

void HudController::EndGame(GameEndData data) {
    if (!ending.IsRunning()) ending = StartRoutine(CROnGameEnded(data));
}

Routine HudController::CROnGameEnded(GameEndData data) {
    if (!GameManager::SimRunning()) co_return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const std::string reason = WhatDecided(frame), whoLeft = WhoHasLeft(frame);
    const bool isTimeUp = !frame.RuntimeConfig().GameConfig.InfiniteMode && GameManager::TimeLeft() <= 0;
    Say(knockoutText, hasFallenAlone ? "match.fallen" : "match.knockout");
    SetText(left, ToUpper(whoLeft));
    SetShown(left, !whoLeft.empty());
    if (whoLeft.empty()) SetShown(isTimeUp ? timeUp : knockout, true);
    co_await Until([] { return !GameManager::SimRunning() || GameManager::EndgameTimeLeft() <= 0; });
    ClosePauseMenu();
    HideAll();
    if (!endGameController || !GameManager::SimRunning()) co_return;
    endGameController->Object().SetActive(true);
    endGameController->GameEnd(data, reason);
    VorlanManager::UpdateGamepadInputSettings(false);
}

// Whoever is called away from a fight that can wait finds it as he has left it.
void HudController::OnPause(bool isAway) {
    const bool mayOpen = pauseButton && pauseButton->IsActiveAndEnabled() && !settingsPanel->IsActive();
    if (isAway && mayOpen && GameManager::SimRunning() && GameManager::Game()->MayPause()) pauseButton->Click();
}

// A match with other fighters goes on meanwhile.
void HudController::OnPauseClick() {
    StopRoutine(resuming);
    SetShown(goesOn, false);
    SetShown(leaving.popup, false);
    NameWayOut();
    VorlanManager::IsPaused = true;
    VorlanManager::UpdateGamepadInputSettings(false);
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = false;
}

// Whoever leaves his lessons loses nothing.
void HudController::NameWayOut() {
    if (!GameManager::SimRunning()) return;
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    Say(leaveText, isLesson ? "match.pause.skip_lessons" : "match.pause.leave");
}

void HudController::OnResume() {
    VorlanManager::IsPaused = false;
    VorlanManager::UpdateGamepadInputSettings(true);
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = true;
}

void HudController::ClosePauseMenu() {
    SetShown(settingsPanel, false);
    SetShown(goesOn, false);
    StopRoutine(resuming);
    OnResume();
}

// Only the fighter waits: whoever wants to pause again may do so at once.
void HudController::OnResumeAfter(float delay) {
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = true;
    resuming = StartRoutine(CROnResume(delay));
}

Routine HudController::CROnResume(float delay) {
    const bool hasStoodStill = GameManager::SimRunning() && GameManager::Game()->MayPause();
    if (hasStoodStill) co_await CRCountDown();
    else co_await RealSeconds(delay);
    OnResume();
}

// Where the fight has stood still nobody is hit before he has found himself in it again. It counts from the press on and
// is over before anybody could think that his keys are dead.
Routine HudController::CRCountDown() {
    constexpr float Step = 0.35f;
    for (int steps = 3; steps > 0 && goesOn; --steps) {
        goesOn->text = std::to_string(steps);
        goesOn->Object().SetActive(true);
        co_await RealSeconds(Step);
        goesOn->Object().SetActive(false);  // the next one slams in anew
    }
}

// Nobody waits for whoever gives up a ranked match, nor are there others to fight on when he leaves bots alone.
static bool MayComeBack() {
    return PhotonExtensionMethods::GetPlayablePlayerCount() > 1 && !MatchManager::Instance()->IsRankedMatch();
}

static std::string WayBack() {
    const char* text = GameManager::IsDuelOfPlayers() ? "match.leave.duel" : "match.leave.among_others";
    return LocalizationManager::FormatLocalizedValue(
        text, {sim::SecondsToReturn, LocalizationManager::GetLocalizedValue("menu.home.reconnect")});
}

static std::string WhatGivingUpCosts() {
    const MatchManager& match = *MatchManager::Instance();
    const std::string cost = LocalizationManager::GetLocalizedValue("match.give_up.cost");
    const int before = MatchManager::PlayerElo(), after = match.RatingAfter(false);
    if (!match.RankedEloGrant() || after >= before) return cost;
    return cost + "\n" +
           LocalizationManager::FormatLocalizedValue("match.give_up.rating", {InThousands(before), InThousands(after)});
}

// Whoever has found strangers takes the bots among them for people, also in the rematch.
static bool HasCompany() {
    const MatchManager* match = MatchManager::Instance();
    const Room* room = PhotonExtensionMethods::Realtime().CurrentRoom();
    const bool isRematch = room && PhotonExtensionMethods::GetRoomType(room) == RoomTypes::CustomRoom &&
                           PhotonExtensionMethods::GetNextRoomName(room).empty();
    return match && (match->MainGameStarted() || isRematch || PhotonExtensionMethods::GetPlayablePlayerCount() > 1);
}

// Who leaves others may lose the match, which shouldn't happen by a slip of the thumb. Whoever only watches, or is out by now,
// loses nothing.
void HudController::OnLeaveClick() {
    if (!leaving.popup || !HasCompany() || GameManager::AllLocalCharactersDead()) return OnGiveUpClick();
    const bool mayComeBack = MayComeBack();
    Say(leaving.title, mayComeBack ? "match.leave.title" : "match.give_up.title");
    Say(leaving.answer, mayComeBack ? "match.leave.answer" : "match.give_up.answer");
    SetText(leaving.text, mayComeBack ? WayBack() : WhatGivingUpCosts());
    leaving.popup->SetActive(true);
}

void HudController::OnGiveUpClick() {
    MatchManager* match = MatchManager::Instance();
    if (match && !MayComeBack()) match->ForgetWayBack();
    SetShown(settingsPanel, false);
    GameManager::Instance()->LeaveMatch();
}

}  // namespace vorlan
