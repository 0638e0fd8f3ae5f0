/*
 * Decides in each frame what somebody who is out, or has come to watch, gets to read, and whether
 * he may skip the rest. OnFrame picks the texts and offers the button; a click on it names his
 * place and shows the cover; and once that has closed, OnFrame has the match played out behind it.
 * Choosing to skip among bots that pass for people is remembered in hasGoneOn.
 */
#include "hud/OutNotice.h"

#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimRunner.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(OutNotice, Component,
    (notice, text, leaveOthers, toResults, toResultsText, toResultsKey, cover, place, about), (OnToResultsClick))

static bool IsHisTeamOut(const sim::Frame& frame, const sim::Character& player) {
    return !frame.Global().GameState.Teams.at(size_t(player.Fields.TeamId)).TeamAlive;
}

// Bots that are out themselves don't count, so the answer can change as the fight goes on.
static bool TakesBotsForPeople(const sim::Frame& frame) {
    for (const sim::Character& other : frame.GetAllCharacters())
        if (!other.CharacterInfo.GeneralInfo.IsGameOver && frame.GetPlayerConfig(other).BotConfig.HideBotInformation)
            return true;
    return false;
}

// With others who are out as well he may want a rematch, and for his team he waits.
static bool MayGoOn(const sim::Frame& frame, const sim::Character& player) {
    return IsHisTeamOut(frame, player) && PhotonExtensionMethods::GetPlayablePlayerCount() <= 1 &&
           TakesBotsForPeople(frame);
}

// His controls have nobody to fight with: they work as in menus.
void OutNotice::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const bool isPlaying = GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    const sim::Character* player = GameManager::GetLocalPlayer();
    const bool isOut = isPlaying && player && player->CharacterInfo.GeneralInfo.IsGameOver;
    const bool hasComeToWatch =
        isPlaying && PhotonExtensionMethods::IsSpectator(PhotonExtensionMethods::Realtime().LocalPlayer());
    const bool areOthersFighting = hasComeToWatch || (isOut && GameManager::AreOthersFighting());
    const bool isCovered = cover && cover->Object().IsActive();
    // MayGoOn is asked only if he is out, which includes that there is a player; a spectator may
    // have none.
    const bool seemOthersReal = areOthersFighting || (isOut && MayGoOn(*GameManager::CurrentFrame(), *player));
    // This can only clear it; a click sets it. It lasts while he is out and after the match is
    // decided, and falls once a match is being played in which he isn't out.
    hasGoneOn &= isOut || !isPlaying;
    if (isOut || hasComeToWatch) VorlanManager::UpdateGamepadInputSettings(false);
    SetShown(notice, isOut || hasComeToWatch);
    // The order matters: seemOthersReal is also true while people fight, so that case has to be
    // asked for first.
    SetKey(text, hasComeToWatch      ? "match.out.watching"
                 : areOthersFighting ? "match.out.among_others"
                 : seemOthersReal    ? "match.out.fight_goes_on"  // and he needn't wait for what it brings him
                                     : "match.out.among_bots");
    SetKey(toResultsText, seemOthersReal ? "general.continue" : "match.out.results");
    SetShown(leaveOthers, areOthersFighting);
    OfferResults(isOut && !areOthersFighting && !isCovered);
    // Waits for the cover to be closed, or he would see the rest rush by.
    if (isOut && isCovered && cover->IsClosed()) SimRunner::Default()->PlayOut();
}

void OutNotice::OfferResults(bool isOffered) {
    SetShown(toResults, isOffered);
    if (!isOffered) return;
    const bool hasKeys = InputControlManager::GetInputType() != InputControlType::Touch && !IsControllerInHand();
    SetText(toResultsKey, BoundControl("Submit"));
    SetShown(toResultsKey ? toResultsKey->Object().Parent() : nullptr, hasKeys);
}

// He reads how far he has come while the rest is decided unseen.
void OutNotice::OnToResultsClick() {
    const sim::Character* player = GameManager::GetLocalPlayer();
    if (!player) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::TeamOrder order = frame.Global().GameState.GameType()->GetWinningTeamsInOrder(frame);
    // The first in the order has index 0, hence the 1: with teams 2, 0, 1 in order, team 0 comes
    // second.
    const int reached = int(std::ranges::find(order, player->Fields.TeamId) - order.begin()) + 1;
    // Settled before the cover is shown: playing out the rest can put the bots out, and the answer
    // would then be another.
    hasGoneOn = MayGoOn(frame, *player);
    SetText(place, ToUpper(LocalizationManager::FormatLocalizedValue("match.out.place", {std::to_string(reached)})));
    // While team mates still fight, the place isn't final and stays hidden.
    SetShown(place, IsHisTeamOut(frame, *player));
    SetKey(about, hasGoneOn ? "match.out.fight_goes_on" : "match.out.among_bots");
    SetShown(cover, true);
}

}  // namespace vorlan
