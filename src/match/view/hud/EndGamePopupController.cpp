/*
 * Shows the end of a match in two stages. GameEnd writes the header, puts the winner on his stage
 * and fills the portraits, while a routine keeps results and buttons hidden until the winner has
 * had his time. Winners come from the game type, and the fighters' numbers from the current frame.
 * Afterwards OnFrame keeps the countdown of a local match up to date, and a click on rematch goes
 * either to the room or to that local match.
 */
#include "match/view/hud/EndGamePopupController.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/flow/GameManager.h"
#include "match/flow/LocalMatch.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/hud/CharacterPortrait.h"
#include "match/view/hud/OptionalParts.h"
#include "match/view/hud/PortraitView.h"
#include "rooms/properties/PhotonExtensionMethods.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(EndGamePopupPortrait, Component,
    (portrait, playerName, winnerWrapper, wantsToRematch, killsAmount, deathsAmount, damageDone, damageRecieved,
        colorAffectedImages),
    ())
VORLAN_COMPONENT(EndGamePopupController, Component,
    (header, results, portraits, continueButton, rematchWrapper, rematchTimer, winnerPreview, winnerAnimationTime),
    (OnRematchClicked))

void EndGamePopupPortrait::UpdatePortrait(const sim::Character& character, bool hasWon) {
    const sim::PlayerConfig& config = GameManager::CurrentFrame()->GetPlayerConfig(character);
    const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    if (portrait) portrait->sprite = PortraitOf(character, config);
    SetText(playerName, InCapitals(NameOf(character, config)));
    SetShown(winnerWrapper, hasWon);
    // Starts hidden; OnRematchPlayer shows it when the wish arrives.
    SetShown(wantsToRematch, false);
    SetText(killsAmount, std::to_string(info.TotalKills));
    SetText(deathsAmount, std::to_string(info.TotalDeaths));
    SetText(damageDone, std::to_string(info.TotalDamageDone.ToInt()));
    SetText(damageRecieved, std::to_string(info.TotalDamageRecieved.ToInt()));
    const TeamConfiguration team = VorlanManager::TeamConfigurationOf(character.Fields.TeamId);
    // Each entry is dereferenced, so the list must not hold empty ones.
    for (const Ref<Graphic>& image : colorAffectedImages) Tint(*image, team.color);
}

static std::string WinnersHeader(const sim::Frame& frame) {
    if (frame.RuntimeConfig().GameConfig.TutorialEnabled()) return "";
    std::string names;
    int count = 0;
    for (sim::EntityRefCharacter member : frame.Global().GameState.GameType()->GetWinningTeam(frame).Characters) {
        const sim::Character* character = frame.GetCharacter(member);
        if (!character) continue;
        // Counts only members found in the frame, so that commas and the verb fit the names: one
        // gives "Thor wins!", two give "Thor, Athena win!", before the capitals.
        if (count++ > 0) names += ", ";
        names += NameOf(*character, frame.GetPlayerConfig(*character));
    }
    return InCapitals(names + (count > 1 ? " win!" : " wins!"));
}

void EndGamePopupController::GameEnd(GameEndData data) {
    SetText(header, WinnersHeader(*GameManager::CurrentFrame()));
    ShowWinner();
    CreateResults();
    StartRoutine(CRShowEndScreen(data));
}

// Of a team, its first member.
void EndGamePopupController::ShowWinner() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const auto& winners = frame.Global().GameState.GameType()->GetWinningTeam(frame).Characters;
    // Creatures can belong to the winning team, but don't stand for it.
    const auto best = std::find_if(winners.begin(), winners.end(), [&](auto member) {
        const sim::Character* character = frame.GetCharacter(member);
        return character && !character->CreatureInfo.IsCreature;
    });
    for (const auto& [character, view] : GameManager::Instance()->Characters) {
        if (!view) continue;
        // The test against the end has to come first, as there may be no such member. Then all
        // bodies are hidden.
        if (best != winners.end() && character == *best) view->ShowAt(winnerPreview);
        else view->HideBody();
    }
}

// The data is taken by value: the routine reads it again after the wait, when a reference to the
// caller's could be dead.
Routine EndGamePopupController::CRShowEndScreen(GameEndData data) {
    // Hidden before the wait, so that nothing covers the winner meanwhile.
    for (const auto& part : {results, rematchWrapper}) part->SetActive(false);
    continueButton->Object().SetActive(false);
    co_await Seconds(winnerAnimationTime);
    results->SetActive(true);
    continueButton->Object().SetActive(true);
    rematchWrapper->SetActive(data.rematchEnabled);
    rematchTimer->Object().SetActive(data.showRematchTimer);
}

// Everybody's result stands at his place in the room, or else at the first free one.
void EndGamePopupController::CreateResults() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    std::vector<bool> taken(portraits.size());
    const int winners = frame.Global().GameState.GameType()->GetWinningTeam(frame).TeamId;
    for (sim::EntityRefCharacter fighter : frame.AllCharactersOrderedByRoomIndex()) {
        const sim::Character& character = *frame.GetCharacter(fighter);
        if (character.CreatureInfo.IsCreature) continue;
        auto place = size_t(character.CharacterInfo.GeneralInfo.RoomIndex);
        // Two fighters with room index 1: the first gets place 1, the second the first free one,
        // say 0. A negative index turns into a huge size_t and is caught by the same test.
        if (place >= taken.size() || taken[place]) place = size_t(std::ranges::find(taken, false) - taken.begin());
        // No place is free any more, so whoever is left goes without a portrait.
        if (place == taken.size()) break;
        taken[place] = true;
        portraits[place]->UpdatePortrait(character, character.Fields.TeamId == winners);
    }
    // Places that nobody took are hidden, and those shown before are shown again if taken now.
    for (size_t i = 0; i < portraits.size(); ++i) portraits[i]->Object().SetActive(taken[i]);
}

// Outside a room the arena begins the next match by itself.
void EndGamePopupController::OnFrame() {
    const auto* match = FindFirst<LocalMatch>();
    // Rounds to the nearest second, with halves to the even number in the default mode: 2.6 shows
    // 3, 2.5 shows 2.
    if (match && rematchTimer) rematchTimer->text = std::to_string(int(std::nearbyint(match->SecondsToNext())));
}

void EndGamePopupController::OnRematchPlayer(int playerRoomIndex, bool wantsToRematch) {
    // A room index beyond the portraits is passed over.
    if (playerRoomIndex < 0 || size_t(playerRoomIndex) >= portraits.size()) return;
    SetShown(portraits[size_t(playerRoomIndex)]->wantsToRematch, wantsToRematch);
}

void EndGamePopupController::OnRematchClicked() {
    const RoomClient& room = PhotonExtensionMethods::Realtime();
    // In a room the click only records the player's wish. Outside there is nobody to wait for, and
    // the local match is told to go on.
    if (room.InRoom()) return PhotonExtensionMethods::SetRematch(room.LocalPlayer(), true);
    if (auto* match = FindFirst<LocalMatch>()) match->PlayNext();
}

}  // namespace vorlan
