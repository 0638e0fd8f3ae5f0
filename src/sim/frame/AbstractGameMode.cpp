/*
 * Hands the start of the match, each character and each tick on to the game type in force. A mode
 * that overrides one of these has to call it here or do that work itself.
 */
#include "sim/frame/AbstractGameMode.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

const AbstractGameMode* GameState::GameMode() const { return GameMode_.Asset(); }
GameModes GameState::CurrentGameMode() const { return GameMode()->GetGameMode(); }

void AbstractGameMode::Initialize(Frame& frame) const { frame.Global().GameState.GameType()->Initialize(frame); }

void AbstractGameMode::InitCharacter(Frame& frame, Character& character) const {
    frame.Global().GameState.GameType()->InitCharacter(frame, character);
}

void AbstractGameMode::Update(Frame& frame) const { frame.Global().GameState.GameType()->Update(frame); }

}  // namespace vorlan::sim
