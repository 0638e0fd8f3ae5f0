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

VORLAN_COMPONENT(
    OutNotice, Component, (notice, text, leaveOthers, toResults, toResultsKey, cover, place), (OnToResultsClick))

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
    if (isOut || hasComeToWatch) VorlanManager::UpdateGamepadInputSettings(false);
    SetShown(notice, isOut || hasComeToWatch);
    SetKey(text, hasComeToWatch      ? "match.out.watching"
                 : areOthersFighting ? "match.out.among_others"
                                     : "match.out.among_bots");
    SetShown(leaveOthers, areOthersFighting);
    OfferResults(isOut && !areOthersFighting && !isCovered);
    if (isOut && isCovered && cover->IsClosed()) SimRunner::Default()->PlayOut();
}

void OutNotice::OfferResults(bool isOffered) {
    SetShown(toResults, isOffered);
    if (!isOffered) return;
    const bool hasKeys = InputControlManager::GetInputType() == InputControlType::Keyboard;
    SetText(toResultsKey, BoundControl("Submit"));
    SetShown(toResultsKey ? toResultsKey->Object().Parent() : nullptr, hasKeys);
}

// He reads how far he has come while the rest is decided unseen, and then who has won.
void OutNotice::OnToResultsClick() {
    const sim::Character* player = GameManager::SimRunning() ? GameManager::GetLocalPlayer() : nullptr;
    if (!player) return;
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::GameState& state = frame.Global().GameState;
    const sim::TeamOrder order = state.GameType()->GetWinningTeamsInOrder(frame);
    const int reached = int(std::ranges::find(order, player->Fields.TeamId) - order.begin()) + 1;
    const bool isPlaceSure = !state.Teams.at(size_t(player->Fields.TeamId)).TeamAlive;
    SetText(place, ToUpper(LocalizationManager::FormatLocalizedValue("match.out.place", {std::to_string(reached)})));
    SetShown(place, isPlaceSure);
    SetShown(cover, true);
}

}  // namespace vorlan
