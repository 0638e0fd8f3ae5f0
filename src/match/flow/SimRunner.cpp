/*
 * Carries a match from its start parameters to its end. Start builds the game, subscribes Update
 * to the simulation stage of each engine frame and then tells the SimCallbacks; End undoes this in
 * reverse. The game asks back through PollInput for what local seats do. Since hooks may end or
 * replace the match in the middle of an update, the updating methods hold their own share of the
 * game.
 */
#include "match/flow/SimRunner.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/flow/SimCallbacks.h"
#include "sim/content/SystemSetup.h"
#include "sim/frame/Frame.h"

namespace vorlan {

VORLAN_COMPONENT(SimRunner, Component, (), ())

SimRunner& SimRunner::StartGame(SimStartParameters parameters) {
    ShutdownAll(true);
    SceneObject& object = NewObject("SimRunner");
    KeepAcrossScenes(object);
    auto& runner = object.AddComponent<SimRunner>();
    // The game is built before the runner subscribes or becomes the default, so when that fails
    // only the object has to go.
    try {
        runner.Start(std::move(parameters));
    } catch (...) {
        Destroy(&object);
        throw;
    }
    return runner;
}

void SimRunner::Start(SimStartParameters start) {
    parameters = std::move(start);
    auto context = sim::SystemSetup::CreateFrameContext(parameters.RuntimeConfig, parameters.SessionConfig);
    sim::SimGameSetup setup;
    setup.Mode = parameters.Mode;
    setup.Session = parameters.SessionConfig;
    setup.NewFrame = [context] { return std::make_unique<sim::Frame>(context); };
    setup.RuntimeConfig = parameters.RuntimeConfig.ToByteArray();
    const int recorded = int(parameters.RuntimeConfig.RecordingFlags);
    setup.RecordsInputs = (recorded & int(sim::RecordingFlags::Input)) != 0;
    setup.RecordsChecksums = (recorded & int(sim::RecordingFlags::Checksums)) != 0;
    setup.LocalSeats = parameters.LocalSeats;
    setup.Connection = parameters.Connection;
    setup.PollInput = [this](int seat) { return PollInput(seat); };
    setup.Snapshot = parameters.Snapshot;
    setup.ClosedTick = parameters.ClosedTick;
    // A bare pointer: the share in parameters keeps the replay alive for the game.
    setup.Replay = parameters.Replay.get();
    game = std::make_shared<sim::SimGame>(std::move(setup));
    running = this;
    eachFrame = Engine::Current().At(FrameStage::Simulation).Add([this] { Update(); });
    const sim::SimSnapshot& begin = game->Recording().Start;  // also that of a match which is watched
    // Everything is set up by now, so hooks can already reach the game through Default(). Without
    // start data the match begins anew.
    if (!begin.Data.empty())
        SimCallbacks::Notify(&SimCallbacks::OnGameStartFromSnapshot, "OnGameStartFromSnapshot", *game, int(begin.Tick));
    else SimCallbacks::Notify(&SimCallbacks::OnGameStart, "OnGameStart", *game);
}

void SimRunner::Update() {
    const std::shared_ptr<sim::SimGame> updated = game;  // whoever is called may end the match or start the next one
    updated->SetPaused(VorlanManager::IsPaused);
    const double elapsed = parameters.IsShared() ? Time().unscaledDelta : Time().delta;
    if (IsHurrying()) Hurry();
    else updated->Update(elapsed);
}

bool SimRunner::IsHurrying() const {
    return isPlayedOut && game && static_cast<const sim::Frame&>(game->Current()).Global().GameState.IsPlaying();
}

// In steps that are short enough for the game not to slow down.
void SimRunner::Hurry() {
    // Gives 38 steps in a frame, as the 38th begins at 37/15 = 2.47 seconds, unless the match is
    // decided earlier.
    constexpr double SecondsEachFrame = 2.5, LongestStep = 1.0 / 15;
    for (double played = 0; played < SecondsEachFrame && IsHurrying(); played += LongestStep) {
        const std::shared_ptr<sim::SimGame> updated = game;
        updated->Update(LongestStep);
    }
}

void SimRunner::PlayOut() {
    // Only the first call reaches the game, which has to exist by then.
    if (std::exchange(isPlayedOut, true)) return;
    game->PlayOnAlone();
}

sim::SimSeatInput SimRunner::PollInput(int seat) const {
    SimInputProvider* provider = parameters.InputProvider ? parameters.InputProvider.Get() : SimInputProvider::Newest();
    if (!provider) return {sim::SimInputFlags::Repeatable, sim::WriteInput({}), {}};
    auto [input, flags] = provider->PollInput(seat);
    return {flags, sim::WriteInput(input), {}};
}

void SimRunner::ShutdownAll(bool immediate) {
    SimRunner* runner = running.Get();
    if (!runner) return;
    // Hooks are called before this returns. When the object goes later, OnDestroy calls End again,
    // which finds no game and does nothing.
    if (immediate) runner->End();
    Destroy(&runner->Object());
}

void SimRunner::End() {
    if (!game) return;
    // No update may come any more once the hooks run; they still get the game, which is released
    // after them.
    eachFrame.Cancel();
    SimCallbacks::Notify(&SimCallbacks::OnGameDestroyed, "OnGameDestroyed", *game);
    game.reset();
    // Another runner may have been started beside this one and stays the default.
    if (running == this) running = nullptr;
}

}  // namespace vorlan
