/*
 * Leads the match through the phases Countdown, Gameplay and GameOver, which are kept in the
 * frame's global GameState. OnInit fills that state, picks the mode and the game type and enables
 * the systems that the mode asks for; Update then moves the match on tick by tick. During play the
 * game type decides whether the match is over, and if not, the mode updates. EndMatch announces
 * the winner by a signal, and once the end timer has run out the characters get theirs.
 */
#include "sim/rules/GameSystem.h"

#include "sim/frame/AbstractGameMode.h"
#include "sim/frame/Frame.h"
#include "sim/rules/CreatureSystem.h"
#include "sim/rules/SurvivalSystem.h"
#include "sim/tuning/GameData.h"

namespace vorlan::sim {

static const GeneralGameData& GeneralData(const Frame& frame) {
    return frame.RuntimeConfig().GameData.Instance()->GeneralGameData;
}

// Stops at exactly zero: with 0.05 left, a step of 0.1 gives 0 and not -0.05.
static void CountDown(Fixed& seconds, const Frame& frame) { seconds = FixedMath::Max(0, seconds - frame.DeltaTime()); }

static void EnableSystems(const AbstractGameMode& mode, Frame& frame) {
    for (Systems system : mode.EnableSystems) {
        switch (system) {
            case Systems::Survival:
                frame.SystemEnable<SurvivalSystem>();
                break;
            case Systems::Creatures:
                frame.SystemEnable<CreatureSystem>();
                break;
            default:
                LogError(
                    "System: {0} is not implemented inside the ExtensionMethods class inside the sim.systems project!",
                    int(system));
        }
    }
}

// True once the match runs.
static bool PassCountdown(Frame& frame) {
    GameState& state = frame.Global().GameState;
    if (state.Phase != GamePhase::Countdown) return true;
    // Tested before the subtraction, so the tick in which the timer reaches zero still belongs to
    // the countdown, and play begins with the next one.
    if (state.CountdownTimeLeft <= 0) {
        state.Phase = GamePhase::Gameplay;
        return true;
    }
    CountDown(state.CountdownTimeLeft, frame);
    return false;
}

static bool HasEnded(Frame& frame) {
    const GameState& state = frame.Global().GameState;
    // Comes before the tutorial check, so a forced end works in a tutorial too. Lives and time
    // can't end one, since the game type isn't asked there.
    if (state.ForceGameEnd) return true;
    return !frame.RuntimeConfig().GameConfig.TutorialEnabled() && state.GameType()->GameEnd(frame);
}

static void EndMatch(Frame& frame) {
    GameState& state = frame.Global().GameState;
    // From the next tick on this phase sends Update to UpdateGameOver, so the match isn't ended a
    // second time.
    state.Phase = GamePhase::GameOver;
    frame.Global().TutorialInfo.CurrentStepInfo.StepType = TutorialStepTypes::None;
    state.EndgameTimeLeft = GeneralData(frame).EndgameWaitTime;
    // The winner is determined while all characters are still there, as OnGameEnded destroys some
    // of them and updates the teams.
    frame.Signals.OnGameEnded(SimGameEndData{state.GameType()->GetWinningTeam(frame).TeamId});
}

// The winner's last moments, then everybody takes a pose.
static void UpdateGameOver(Frame& frame) {
    GameState& state = frame.Global().GameState;
    if (state.EndgameSent) return;
    if (state.EndgameTimeLeft > 0) return CountDown(state.EndgameTimeLeft, frame);
    frame.Global().FreezeFrameData.TotalFrames = 0;
    for (Character& character : frame.GetAllCharacters()) frame.Signals.OnCharacterGameEnded(character.EntityRef());
    state.EndgameSent = true;
}

void GameSystem::OnInit(Frame& frame) {
    const RuntimeConfig& config = frame.RuntimeConfig();
    GameState& state = frame.Global().GameState;
    state.Phase = GamePhase::Countdown;
    state.CountdownTimeLeft = GeneralData(frame).CountdownTime;
    const AbstractGameMode* mode = config.GameModeData.GameMode.Instance();
    const AbstractGameType* ownType = mode->OverrideGameType.Instance();
    // SurvivalSystem::OnInit copies this link into its wave, so it has to be set before that runs.
    state.GameMode_.Set(mode);
    // A type named by the mode takes precedence over the one in the runtime config.
    state.GameType_.Set(ownType ? ownType : config.GameModeData.GameType.Instance());
    frame.RNG().Seed(config.Seed);

    state.TeamsCount = int32_t(state.Teams.size());
    for (int32_t i = 0; i < state.TeamsCount; ++i) {
        // Clears what an earlier state may have left, then makes TeamId equal to the index, which
        // other rules rely on when they look up a team by its id.
        state.Teams[size_t(i)] = {};
        state.Teams[size_t(i)].TeamId = i;
        state.Teams[size_t(i)].TeamAlive = true;
    }
    mode->Initialize(frame);
    EnableSystems(*mode, frame);
}

void GameSystem::Update(Frame& frame) {
    if (frame.Global().GameState.Phase == GamePhase::GameOver) return UpdateGameOver(frame);
    // A freeze holds up both the end check and the mode, so a match doesn't end in the middle of
    // one. The countdown is asked first and runs on regardless.
    if (!PassCountdown(frame) || frame.Global().FreezeFrameData.IsFreezing()) return;
    if (HasEnded(frame)) EndMatch(frame);
    else frame.Global().GameState.GameMode()->Update(frame);
}

void GameSystem::OnGameStarted(Frame& frame) {
    if (frame.Global().GameStarted) return;
    frame.Events.GameStarted();
    frame.Global().GameStarted = true;
}

void GameSystem::OnGameEnded(Frame& frame, SimGameEndData end) {
    for (Attack& attack : frame.GetAllAttacks()) frame.DestroyAttack(&attack);
    for (Item& item : frame.GetAllItems()) frame.DestroyItem(&item);
    for (Character& character : frame.GetAllCharacters())
        frame.Events.CharacterWeaponVisibility(character.EntityRef(), true);
    for (Character& character : frame.GetAllCharacters()) {
        // A positive DestroyOnFrame marks a character that is already due to go, so it is removed
        // now together with the creatures.
        const bool isReplaced = character.CharacterInfo.DestroyOnFrame > 0;
        if (!character.CreatureInfo.IsCreature && !isReplaced) continue;
        frame.Signals.OnCharacterReleaseAll(character.EntityRef());
        frame.DestroyCharacter(&character);
    }
    UpdateTeams(frame);  // once, or a creature that is still there would return to its team
    frame.Events.GameEnded(end);
}

void GameSystem::OnGlobalEffect(Frame& frame, AssetRefEffectConfig effect, FixedVector2 position) {
    frame.Events.GlobalEffect(effect, position);
}

}  // namespace vorlan::sim
