/*
 * Takes the arena from play to its end and back again. BeginGame restores the hidden objects and
 * the music; the game-ended event leads to EndGame, which swaps the music for the fanfare. OnFrame
 * waits for the fanfare to finish before it starts the results music, and hasEnded is what tells
 * it that an end has come. ShowWinner is a separate step for the camera and the scenery.
 */
#include "match/view/ArenaManager.h"

#include "app/BankAudioManager.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/view/CameraController.h"
#include "sim/frame/Events.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ArenaManager, SimCallbacks,
    (bankAudioManager, bankEndGameAudioManager, bankResultsAudioManager, ground, onGameEndedCameraPosition,
        gameEndedCharacterScaling, onGameEndedObjectsToHide, scenery, winnersClearing),
    ())

void ArenaManager::OnStart() {
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded&) { EndGame(); });
}

// In the last half minute, or once somebody fights for his last life.
static bool IsDecisive(const sim::Frame& frame) {
    constexpr float LastSeconds = 30;
    const sim::GameState& state = frame.Global().GameState;
    const sim::GameConfig& config = frame.RuntimeConfig().GameConfig;
    // Endless matches and tutorials never count as decisive, whatever their clock or lives say.
    if (state.Phase != sim::GamePhase::Gameplay || config.InfiniteMode || config.TutorialEnabled()) return false;
    if (state.TimeLeft.ToFloat() <= LastSeconds) return true;
    if (state.GameType()->GetGameType() != sim::GameTypes::Lifes) return false;
    for (const sim::Character& character : frame.GetAllCharacters()) {
        const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
        if (!character.CreatureInfo.IsCreature && !info.IsGameOver && info.Lifes == 1) return true;
    }
    return false;
}

void ArenaManager::OnFrame() {
    // With no fanfare set this is true at once, so the results music doesn't wait for one.
    const bool isFanfareOver = !bankEndGameAudioManager || !bankEndGameAudioManager->IsPlaying();
    // Asked every frame, so results music that has run out is started again.
    if (hasEnded && isFanfareOver && bankResultsAudioManager && !bankResultsAudioManager->IsPlaying())
        bankResultsAudioManager->Play();
    constexpr float SecondsToSwell = 0.5f;
    const bool isDecisive = GameManager::SimRunning() && IsDecisive(*GameManager::CurrentFrame());
    // A full swing takes half a second: a frame of 0.05 s moves hurry by 0.1, up or down, so the
    // layer fades instead of jumping.
    const float step = Time().delta / SecondsToSwell;
    hurry = std::clamp(hurry + (isDecisive ? step : -step), 0.0f, 1.0f);
    if (const auto* audio = BankAudioManager::Instance()) audio->hurryParameter.UpdateParameter(hurry);
}

void ArenaManager::BeginGame() {
    for (const auto& object : onGameEndedObjectsToHide) SetShown(object, true);
    if (scenery) scenery->clearing = glm::vec2(0);
    // Must be cleared, or OnFrame would start the results music again during the new match.
    hasEnded = false;
    for (const auto& later : {bankEndGameAudioManager, bankResultsAudioManager})
        if (later) later->Stop();
    if (bankAudioManager && !bankAudioManager->IsPlaying()) bankAudioManager->Play();
}

void ArenaManager::ShowWinner() {
    if (scenery) scenery->clearing = winnersClearing;
    if (CameraController* camera = CameraController::Instance()) camera->LookAheadFrom(onGameEndedCameraPosition);
}

void ArenaManager::EndGame() {
    for (const auto& object : onGameEndedObjectsToHide) SetShown(object, false);
    hasEnded = true;
    if (bankAudioManager) bankAudioManager->Stop();
    if (bankEndGameAudioManager) bankEndGameAudioManager->Play();
}

}  // namespace vorlan
