/*
 * Runs the offer of another match after a fight. The button is open, taken while somebody's answer
 * is awaited, or replaced by a reason why there will be no match. StartTimer and Close both go
 * through Hide first, which stops the countdown and clears whatever was shown. The second
 * component shows one fighter and whether he has stayed.
 */
#include "hud/RematchTimer.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/CharacterPortrait.h"
#include "hud/PortraitView.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(
    RematchTimer, Component, (rematchButton, deck, invitation, awaited, rematchTimer, overlay, closed, timerEnded), ())
VORLAN_COMPONENT(RematchTextElement, Component, (portrait, ground, wantsToRematch, hasGoneOn, leftColor), ())

void RematchTimer::StartTimer(float totalTime) {
    Hide();
    rematchButton->Object().SetActive(true);
    // In a local game or without a time limit no countdown starts, and the button stays open.
    if (totalTime > 0 && !MatchManager::LocalGame()) StartRoutine(CRStartTimer(totalTime));
}

void RematchTimer::WaitFor(const std::string& player) {
    // An empty name means that nobody is awaited, which brings the invitation back; Hide relies on
    // this.
    const bool isTaken = !player.empty();
    for (const auto& part : invitation) SetShown(part, !isTaken);
    deck->look = isTaken ? "green" : "violet";
    deck->hasEdge = !isTaken;
    awaited->Object().SetActive(isTaken);
    awaited->text = LocalizationManager::FormatLocalizedValue("match.end.waiting", {player});
}

void RematchTimer::Hide() {
    StopAllRoutines();
    WaitFor("");
    rematchButton->Object().SetActive(false);
    ShowTime(false);
    SetShown(overlay, false);
    SetShown(closed, false);
}

void RematchTimer::Close(const std::string& reason) {
    // Has to come first, as it would hide the reason again.
    Hide();
    SetText(closed, ToUpper(reason));
    SetShown(closed, true);
}

// Switches the label's parent, so that what surrounds the number goes with it.
void RematchTimer::ShowTime(bool isShown) const { rematchTimer->Object().Parent()->SetActive(isShown); }

Routine RematchTimer::CRStartTimer(float totalTime) {
    ShowTime(true);
    // Unscaled time keeps the countdown at its pace when the game's time is slowed.
    for (float timeLeft = totalTime; timeLeft > 0; timeLeft -= Time().unscaledDelta) {
        // Rounded to the nearest second: 9.6 shows 10, and 0.4 already shows 0.
        rematchTimer->text = std::to_string(std::lrint(timeLeft));
        co_await NextFrame();
    }
    timerEnded.Invoke();
    // Close stops all routines, this one included, so it stands last, after the listeners have
    // been told.
    Close(LocalizationManager::GetLocalizedValue("match.end.no_rematch"));
}

void RematchTextElement::InitialiseUsingCharacter(const sim::Character& character) {
    portrait->sprite = PortraitOf(character, *GameManager::CurrentFrame());
    Tint(*ground, VorlanManager::TeamConfigurationOf(character.Fields.TeamId).color);
    SetShown(wantsToRematch, character.Fields.Player.IsNone());  // bots always do
}

void RematchTextElement::PlayerLeft() {
    SetShown(wantsToRematch, false);
    SetShown(hasGoneOn, true);
    // The picture is wrapped as a Graphic so that both fit in one list.
    for (const Ref<Graphic>& part : {ground, Ref<Graphic>(portrait.Get())}) Tint(*part, leftColor);
}

}  // namespace vorlan
