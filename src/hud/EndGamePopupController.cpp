/*
 * Leads the player from the end of a match out of it. GameEnd opens the popup and starts a routine
 * that shows the winner alone for a while, then brings the results, the rematch wishes and
 * Continue. From there two ways part: a rematch, for which clicks and room events mark who wants
 * one, and Continue, which takes the wish back, waits for pending rewards, shows what there is and
 * leaves the match. What happened is read from the GameManager's gameEndData and current frame,
 * and as the simulation may stop meanwhile, the routine asks for it again after its waits.
 */
#include "hud/EndGamePopupController.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Tween.h"
#include "hud/CharacterPortrait.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "match/view/CharacterEventHandler.h"
#include "player/ads/AdvertisementManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(EndGamePopupController, Component,
    (content, headerWrapper, header, lessonsOver, victoryClip, defeatedClip, results, decidedBy, portraits,
        continueButton, winnerPreview, winnerAnimationTime, rematchWrapper, rematchTextElement, rematchTotalTime,
        rematchTimer, rematchAdPopup, rewardsPopup),
    (OnRematchClicked, OnWatchBeforeRematch, OnRematchTimeOver, OnContinueClicked, OnContinueRewardsPopup,
        OnWatchRewardedAd))

static const GameEndData& TheEnd() { return GameManager::Instance()->gameEndData; }

static std::string WinnersHeader(const sim::Frame& frame) {
    const auto& winners = sim::GetTeamData(frame, {TheEnd().TeamId}).Characters;
    // Only members who still have a character in the frame count, so a team of two with one of
    // them gone is spoken of as one.
    const bool areMany =
        std::ranges::count_if(winners, [&](auto member) { return bool(frame.GetCharacter(member)); }) > 1;
    const std::string word = areMany ? LocalizationManager::GetLocalizedValue("general.wins", "win")
                                     : LocalizationManager::GetLocalizedValue("general.win", "wins");
    return ToUpper(Format("{0} {1}!", {WinnersOf(frame, TheEnd()), word}));
}

void EndGamePopupController::OnEnable() {
    GameManager* match = GameManager::Instance();
    if (!match) return;
    // GameEnd leaves Continue locked while a ranked match has no rating yet. Its arrival unlocks
    // it here, and the rows are filled again because they now have a change of rating to show.
    ratingUpdated = match->RatingUpdated.Add([this] {
        ShowWinner();
        continueButton->interactable = true;
    });
    rematchStarting = match->RematchStarting.Add([this] { OnRematchStarting(); });
    rematchWanted = match->RematchWanted.Add(
        [this](const RoomMember& player) { OnRematchPlayer(PhotonExtensionMethods::GetRoomIndex(player)); });
    playerLeft =
        match->PlayerLeftAfterMatch.Add([this](const RoomMember& player) { OnPlayerLeftCheckRematch(player); });
}

// gameEndData has to be filled in before this is called, since the sound, the button and the
// header are all chosen by it.
void EndGamePopupController::GameEnd(const std::string& reason) {
    SetShown(content, true);
    for (bool isShown : {false, true}) SetShown(winnerPreview, isShown);  // its light begins anew with each match
    rewardsPopup->Object().SetActive(false);
    VorlanManager::PlayAudio((TheEnd().HasWon() ? victoryClip : defeatedClip).Get(), AudioTypes::Voices);
    continueButton->interactable = !TheEnd().isRanked || TheEnd().isRated;
    SetText(decidedBy, reason);
    ShowWinner();
    StartRoutine(CRShowEndScreen());
}

// Of a team, its first member.
void EndGamePopupController::ShowWinner() {
    // This also runs when the rating arrives. Without a running simulation there is no frame to
    // read, so what is on the screen stays as it is.
    if (!GameManager::SimRunning()) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    SetText(header, WinnersHeader(frame));
    SetShown(headerWrapper, !TheEnd().isLesson);
    SetShown(lessonsOver, TheEnd().isLesson);
    CreateResults();
    const auto& winners = sim::GetTeamData(frame, {TheEnd().TeamId}).Characters;
    // A team's list may hold creatures and members without a character. Both are passed over, so
    // the preview gets a real fighter.
    const auto best = std::find_if(winners.begin(), winners.end(), [&](auto member) {
        const sim::Character* character = frame.GetCharacter(member);
        return character && !character->CreatureInfo.IsCreature;
    });
    if (best == winners.end())
        LogError("Best player is null! This shouldn't be possible since a team with no characters just won!");
    // One body at most goes to the preview and the others are hidden. When no best one was found,
    // all of them are.
    for (const auto& [character, view] : GameManager::Instance()->Characters) {
        if (!view) continue;
        if (best != winners.end() && character == *best) view->ShowAt(winnerPreview);
        else view->HideBody();
    }
}

// Nobody waits who wants to go on.
static constexpr float TimeToSeeWinner = 0.8f;

// A touch counts only when it is new, so a finger still resting on the screen from the match
// doesn't cut the wait short.
static bool HasPressedAnything() {
    const Devices& devices = Devices::Current();
    return !InputMap::PressedControl(ControlKind::Key).empty() ||
           !InputMap::PressedControl(ControlKind::Button).empty() ||
           std::ranges::any_of(devices.Touches(), &TouchPoint::isNew);
}

// The order by room index matters to CreateResults: where two fighters want the same row, the
// earlier one in this list gets it.
static std::vector<const sim::Character*> Fighters(const sim::Frame& frame) {
    std::vector<const sim::Character*> fighters;
    for (sim::EntityRefCharacter fighter : frame.AllCharactersOrderedByRoomIndex()) {
        const sim::Character* character = frame.GetCharacter(fighter);
        if (character && !character->CreatureInfo.IsCreature) fighters.push_back(character);
    }
    return fighters;
}

// A friend may call from the next room, which is no contradiction.
static std::string WhoHasGoneOn() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::Character* other = nullptr;
    for (const sim::Character* fighter : Fighters(frame)) {
        // Bots and the local player aren't meant by the message. Exactly one other player is
        // called by name; at the second one found, or if there is none, the general sentence is
        // used.
        if (GameManager::IsLocalPlayer(fighter) || fighter->Fields.Player.IsNone()) continue;
        if (other) return LocalizationManager::GetLocalizedValue("match.end.all_gone_on");
        other = fighter;
    }
    if (!other) return LocalizationManager::GetLocalizedValue("match.end.all_gone_on");
    return LocalizationManager::FormatLocalizedValue("match.end.gone_on", {NameOf(frame.GetPlayerConfig(*other))});
}

// Whoever presses too soon has asked them, and may still go on. Bots would begin at once.
static bool HasOthersToAsk() {
    using namespace PhotonExtensionMethods;
    return !MatchManager::LocalGame() && GetPlayersWhoStay(Realtime().CurrentRoom()).size() > 1;
}

Routine EndGamePopupController::CRShowEndScreen() {
    for (const auto& part : {results, rematchWrapper}) part->SetActive(false);
    continueButton->Object().SetActive(false);
    rematchTimer->Hide();
    co_await Seconds(TimeToSeeWinner);
    // Together both waits last winnerAnimationTime: with 5 seconds, the first 0.8 can't be skipped
    // and a press can end the remaining 4.2 early.
    co_await UntilOrAfter(winnerAnimationTime - TimeToSeeWinner, HasPressedAnything);
    if (!GameManager::SimRunning()) co_return;  // those whom he has watched were quicker to agree on a rematch
    if (TheEnd().isLesson) co_return OnContinueClicked();  // there is nothing to read
    StopTweens(*headerWrapper, TweenKind::Move, true);     // it may still stand where they come
    results->SetActive(true);
    continueButton->Object().SetActive(true);
    rematchWrapper->SetActive(TheEnd().rematchEnabled);
    if (TheEnd().rematchEnabled) CreateRematchWishes();
    // Three cases: with rivals left the countdown runs, without them the timer closes and says who
    // has gone on, and where no timer is wanted it stays hidden as above.
    const bool isRematchOpen = TheEnd().showRematchTimer && GameManager::HasRivals(GameManager::CurrentRuntimeConfig());
    if (isRematchOpen) rematchTimer->StartTimer(rematchTotalTime);
    else if (TheEnd().showRematchTimer) rematchTimer->Close(WhoHasGoneOn());
    Object().GetComponent<EventSelector>()->BeginWith(
        isRematchOpen && HasOthersToAsk() ? *rematchTimer->rematchButton : *continueButton);
}

// Everybody has the row of his place in the room, or the first that is free.
void EndGamePopupController::CreateResults() {
    // This stays empty until the match is rated, and the portraits then show the rating without a
    // change. From 1200 to 1215 it is 15.
    std::optional<int> eloDelta;
    if (TheEnd().isRated) eloDelta = TheEnd().eloAfterCalculation - TheEnd().eloBeforeCalculation;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::TeamOrder order = frame.Global().GameState.GameType()->GetWinningTeamsInOrder(frame);
    std::vector<const sim::Character*> rows(portraits.size());
    for (const sim::Character* fighter : Fighters(frame)) {
        // With four portraits, a room index of 6 is held to row 3. If that row is taken the first
        // empty one serves, and once all are full the fighter gets none.
        auto row = rows.begin() + std::clamp(fighter->CharacterInfo.GeneralInfo.RoomIndex, 0, int(rows.size()) - 1);
        if (*row) row = std::ranges::find(rows, nullptr);
        if (row != rows.end()) *row = fighter;
    }
    for (size_t i = 0; i < rows.size(); ++i) {
        portraits[i]->Object().SetActive(rows[i]);
        if (!rows[i]) continue;
        // The place is the team's position in the order, counted from one: in the order 2, 0, 1
        // team 0 is second. It is passed on only with more than two teams, as hasWon already tells
        // it for two.
        const int team = rows[i]->Fields.TeamId, reached = int(std::ranges::find(order, team) - order.begin()) + 1;
        portraits[i]->UpdatePortrait(
            *rows[i], order.size() > 2 ? std::optional(reached) : std::nullopt, team == TheEnd().TeamId, eloDelta);
    }
}

// A player may have been faster than the results were shown here.
static void ShowWishSoFar(RematchTextElement& wish, int place) {
    using namespace PhotonExtensionMethods;
    const auto staying = GetPlayersWhoStay(Realtime().CurrentRoom());
    const auto player = std::ranges::find(staying, place, [](const RoomMember* other) { return GetRoomIndex(*other); });
    // Whoever isn't among those staying is marked as gone. For the others the wish is read from
    // their room properties, which hold it even if its event came before this row existed.
    if (player == staying.end()) wish.PlayerLeft();
    else SetShown(wish.wantsToRematch, GetRematch((*player)->Properties));
}

void EndGamePopupController::CreateRematchWishes() {
    // The map is emptied before the old rows are destroyed, so that this can run again without
    // doubling them or leaving entries that lead to destroyed ones.
    for (const auto& [place, wish] : std::exchange(rematchTextElements, {}))
        if (wish) Destroy(&wish->Object());
    for (const sim::Character* character : Fighters(*GameManager::CurrentFrame())) {
        SceneObject& copy = Instantiate(rematchTextElement->Object(), rematchWrapper.Get());
        copy.SetActive(true);
        auto* wish = copy.GetComponent<RematchTextElement>();
        wish->InitialiseUsingCharacter(*character);
        const int place = character->CharacterInfo.GeneralInfo.RoomIndex;
        rematchTextElements[place] = wish;
        // Bots, and everybody in a local game, have no wish of their own in the room, so their
        // rows stay as they were initialised.
        if (!character->Fields.Player.IsNone() && !MatchManager::LocalGame()) ShowWishSoFar(*wish, place);
    }
}

// Whoever has asked sees for whom he waits.
void EndGamePopupController::ShowAwaited() {
    using namespace PhotonExtensionMethods;
    if (MatchManager::LocalGame() || !GetRematch(Realtime().LocalPlayer().Properties)) return;
    const auto staying = GetPlayersWhoStay(Realtime().CurrentRoom());
    // The first who hasn't asked yet is named. Each new wish or departure runs this again, so the
    // name moves on to the next one; when all have asked, the timer is left alone.
    const auto other =
        std::ranges::find_if(staying, [](const RoomMember* each) { return !GetRematch(each->Properties); });
    if (other != staying.end() && rematchTimer->rematchButton->Object().IsActive())
        rematchTimer->WaitFor(GetPlayerName(**other));
}

void EndGamePopupController::OnRematchPlayer(int playerRoomIndex) {
    // During the winner's scene there are no rows yet and nothing is found. The wish isn't lost,
    // since ShowWishSoFar reads it from the room when the row is made.
    auto wish = rematchTextElements.find(playerRoomIndex);
    if (wish != rematchTextElements.end()) SetShown(wish->second->wantsToRematch, true);
    ShowAwaited();
}

void EndGamePopupController::OnPlayerLeftCheckRematch(const RoomMember& player) {
    if (!GameManager::SimRunning()) return;  // all have set out for the rematch, which is in another room
    auto wish = rematchTextElements.find(PhotonExtensionMethods::GetRoomIndex(player));
    if (wish != rematchTextElements.end()) wish->second->PlayerLeft();
    // When the last rival is gone, a player who has asked for a rematch goes on at once, while one
    // who hasn't sees the timer close with the reason. As long as rivals remain, only the awaited
    // name may change.
    const bool isOver = !GameManager::HasRivals(GameManager::CurrentRuntimeConfig());
    if (isOver && PhotonExtensionMethods::GetRematch(PhotonExtensionMethods::Realtime().LocalPlayer().Properties))
        return OnContinueClicked();  // where the others have gone, since he wants to go on with them
    if (isOver && rematchTimer->rematchButton->Object().IsActive()) rematchTimer->Close(WhoHasGoneOn());
    ShowAwaited();
}

void EndGamePopupController::OnRematchStarting() {
    rematchTimer->Hide();
    SetShown(rematchTimer->overlay, true);
    // Continue is locked while the rematch is being set up, but only for ten seconds, so a rematch
    // that never comes can't hold the player here.
    StartRoutine(CRRestContinue());
}

// Whoever presses once too often doesn't mean to leave his friends. He does when one of them keeps all waiting.
Routine EndGamePopupController::CRRestContinue() {
    continueButton->interactable = false;
    co_await RealSeconds(10);
    continueButton->interactable = true;
}

// Whoever never goes back to the menu has to see the videos here.
void EndGamePopupController::OnRematchClicked() {
    const RoomMember& local = PhotonExtensionMethods::Realtime().LocalPlayer();
    // The wish in the room properties is the mark that he has asked already, so further presses
    // neither ask again nor count the match twice.
    if (PhotonExtensionMethods::GetRematch(local.Properties)) return;
    const auto* advertisements = AdvertisementManager::Instance();
    const bool isDue =
        advertisements && !PhotonExtensionMethods::IsSpectator(local) && advertisements->ShouldShowAdvertisement(1);
    // When a video is due, asking is put off: the popup opens, and the request goes out from
    // CRAskAfterVideo. Without a popup to open, the match is counted and the request made at once,
    // as if none were due. For spectators none ever is.
    if (isDue && rematchAdPopup) return rematchAdPopup->SetActive(true);
    if (advertisements) advertisements->IncrementMatchesPlayed();
    MatchManager::Instance()->AskForRematch();
}

void EndGamePopupController::OnWatchBeforeRematch() {
    SetShown(rematchAdPopup, false);
    AdvertisementManager::Instance()->OnAfterMatchShowVideo(false);
    StartRoutine(CRAskAfterVideo());
}

Routine EndGamePopupController::CRAskAfterVideo() {
    co_await Until([] { return !AdvertisementManager::Instance()->IsWatchingAdvertisement; });
    // The offer may have ended while the video ran. Only if the rematch button is still active
    // does the request go out.
    if (rematchTimer->rematchButton->Object().IsActive()) MatchManager::Instance()->AskForRematch();
}

// Whoever has read that there is none isn't called to one later. His wish is erased, since `false` would say that he has gone on.
void EndGamePopupController::OnRematchTimeOver() {
    SetShown(rematchAdPopup, false);
    PhotonExtensionMethods::Realtime().SetLocalProperties({{PlayerKeys::Rematch, {}}});
}

void EndGamePopupController::OnWatchRewardedAd() {
    // The answer can come when this popup is already destroyed. The Ref then tests false and
    // nothing is started, where a bare `this` would dangle.
    AdvertisementManager::Instance()->OnShowRewardedAd([self = Ref(this)](ShowResult, VorlanCurrencies, int) {
        if (self) self->StartRoutine(self->CRCountPaidVideo());
    });
}

// Its coins fly to their balance before he leaves.
Routine EndGamePopupController::CRCountPaidVideo() {
    co_await Seconds(2);
    OnContinueRewardsPopup();
}

void EndGamePopupController::OnContinueClicked() { StartRoutine(CRContinue()); }

// What the match has brought may still be on its way. Nobody is pulled out of it into another match.
Routine EndGamePopupController::CRContinue() {
    // The wish is taken back first, so that the others don't wait for him during the seconds this
    // may take. Locking the button keeps a second press from starting the routine twice.
    PhotonExtensionMethods::SetRematch(PhotonExtensionMethods::Realtime().LocalPlayer(), false);
    continueButton->interactable = false;
    rematchTimer->Hide();
    if (MatchManager::Instance()->IsMovingToRematch()) co_return OnContinueRewardsPopup();  // without reading
    // ShowRewards decides once, by what has arrived. Pending rewards therefore get up to three
    // seconds, and the wait ends as soon as nothing is pending.
    co_await UntilOrAfter(3, [] { return !GameManager::Instance()->isRewardPending; });
    ShowRewards();
}

// This isn't a coroutine itself: the content is hidden right at the call, and the caller receives
// CRContinue's routine to run.
Routine EndGamePopupController::CRSkipResults() {
    SetShown(content, false);
    return CRContinue();
}

void EndGamePopupController::ShowRewards() {
    SetShown(content, false);
    // This has to be asked before the popup is activated, because its OnEnable takes the new
    // rewards away.
    if (!EndGameRewardsPopup::HasSomethingToShow()) return OnContinueRewardsPopup();
    rewardsPopup->Object().SetActive(true);
}

// The ways out meet here: after the rewards, after a paid video, when there is nothing to show,
// and when a rematch is already under way.
void EndGamePopupController::OnContinueRewardsPopup() {
    if (GameManager* match = GameManager::Instance()) match->LeaveMatch();
}

}  // namespace vorlan
