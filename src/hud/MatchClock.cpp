/*
 * Writes the time left of a running match on every frame and recolours it near the end. The usual
 * colour is read from the label on creation and put back when a game starts, also from a snapshot.
 */
#include "hud/MatchClock.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

#include <cstdio>

namespace vorlan {

VORLAN_COMPONENT(MatchClock, Component, (timer, timerText, timeToChangeText, timeToChangeColor), ())

void MatchClock::OnCreate() {
    if (timerText) usualColour = timerText->colour;
}

void MatchClock::OnFrame() {
    if (!GameManager::SimRunning()) return;
    const sim::GameState& state = GameManager::CurrentFrame()->Global().GameState;
    ShowTimer(state, *state.GameType(), GameManager::CurrentRuntimeConfig().GameConfig.InfiniteMode);
}

void MatchClock::ShowTimer(const sim::GameState& state, const sim::AbstractGameType& type, bool isInfinite) {
    if (state.Phase == sim::GamePhase::GameOver) return;
    const double seconds = state.TimeLeft.ToDouble();
    // An infinite match hides the clock even when it is played against time.
    const bool isShown =
        !isInfinite && (type.GetGameType() == sim::GameTypes::Time || seconds <= type.ShowTimerFrom.ToDouble());
    SetShown(timer, isShown);
    if (!isShown) return;
    const int whole = std::max(int(seconds), 0);
    char text[16];
    // Fractions are cut off, so 75.9 seconds read 01:15, and time below zero reads 00:00.
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60 % 60, whole % 60);
    SetText(timerText, text);
    // At 10.4 seconds the clock reads 00:10 in its usual colour, which changes at 10.0.
    if (seconds <= timeToChangeText) SetColour(timeToChangeColor);
}

void MatchClock::SetColour(glm::vec4 colour) {
    if (timerText) timerText->colour = colour;
}

}  // namespace vorlan
