/*
 * Drives a match from elapsed time. Update either steps alone, on local or recorded inputs, or
 * follows a relay link, whose closed ticks are verified first and then extended by predicted ones.
 * Both ways verify and record through Advance, while the timeline's callback hands events to the
 * queue. These are delivered after the ticks and before the view handlers, which thus see the
 * settled state. The presence of the link, not the mode, picks the way, so a multiplayer match can
 * go on alone.
 */
#include "sim/kernel/SimGame.h"

#include "base/Log.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim {
namespace {

constexpr int MaxTicksPerUpdate = 5;
constexpr int MaxTicksToCatchUp = 60;  // an update, when others are ahead

}  // namespace

// setup and events are declared before timeline, so both are ready when its frame maker and
// callback are used.
SimGame::SimGame(SimGameSetup what)
    : setup(std::move(what)), timeline(setup.NewFrame, [this](SimFrameBase& frame) { events.TakeFrom(frame); }) {
    recording.Session = setup.Session;
    recording.RuntimeConfig = setup.RuntimeConfig;
    if (setup.Mode == SimGameMode::Replay) {
        if (!setup.Replay) throw std::invalid_argument("There is no recorded match to play.");
        if (!setup.Replay->Start.Data.empty()) setup.Snapshot = setup.Replay->Start;
    }
    if (setup.Snapshot) {
        // The recording starts at the same tick, from which PlayedTicks counts: after a snapshot
        // of tick 30, the input of tick 31 has index 0.
        recording.Start = std::move(*setup.Snapshot);
        const auto& [tick, data] = recording.Start;
        if (tick < 0 || tick > setup.ClosedTick || !timeline.Restore(data, tick))
            throw std::runtime_error("The snapshot of the running match is damaged.");
    } else {
        timeline.Start();
    }
    if (setup.Mode == SimGameMode::Multiplayer) {
        if (!setup.Connection || setup.LocalSeats.size() != 1)
            throw std::invalid_argument("A multiplayer match needs a connection and one seat.");
        link.emplace(*setup.Connection, setup.Session, setup.LocalSeats[0], Verified().Number);
    }
    events.Deliver(this);
}

void SimGame::StepAlone(double elapsedSeconds) {
    double tickTime = 1.0 / setup.Session.TicksPerSecond;
    // Time beyond five ticks is dropped: at 60 ticks a second, a pause of 10 seconds yields 5
    // ticks, not 600.
    waitingTime = std::min(waitingTime + elapsedSeconds, MaxTicksPerUpdate * tickTime);
    while (waitingTime >= tickTime && !HasEnded()) {
        waitingTime -= tickTime;
        bool isReplay = setup.Mode == SimGameMode::Replay;
        Advance(isReplay ? setup.Replay->Ticks[PlayedTicks()] : NextLocalInput());
    }
    interpolation = std::clamp(waitingTime / tickTime, 0.0, 1.0);
}

// Takes in what the relay has closed, then predicts the rest of the way to the present.
void SimGame::StepWithOthers(double elapsedSeconds) {
    link->Receive(elapsedSeconds);
    // Stops at the link's clock and after 60 ticks, so a long backlog spreads over several
    // updates.
    for (int i = 0; i < MaxTicksToCatchUp && link->HasClosed() && Verified().Number < int(link->Clock()); ++i) {
        Advance(*link->NextClosed());
        if (Verified().Number == link->DumpTick())
            LogError("The frame of tick {0}, as the clients have drifted apart:\n{1}", Verified().Number,
                Verified().DumpFrame());
    }
    if (link->IsRunning()) link->PollInputs([this] { return Poll(setup.LocalSeats[0]); });
    if (!link->HasClosed()) {
        // With the clock at 108.4, tick 100 verified and at most 5 predicted ticks, prediction
        // stops at 105 and interpolation is held at 1; with 10 allowed it reaches 108 and
        // interpolation is 0.4.
        int present = std::min(int(link->Clock()), Verified().Number + setup.Session.MaxPredictedTicks);
        while (Current().Number < present) timeline.Predict(link->Predict(Current().Number + 1));
    }
    link->Send(checksum, isPaused);
    interpolation = std::clamp(link->Clock() - Current().Number, 0.0, 1.0);
}

void SimGame::Update(double elapsedSeconds) {
    if (link) StepWithOthers(elapsedSeconds);
    else if (!isPaused) StepAlone(elapsedSeconds);
    events.Deliver(this);

    // Handlers may add or remove others while they run, so the loop goes over copied handles and
    // looks each up again; one added now waits for the next update.
    std::vector<int> handles;
    for (auto& [handle, handler] : viewUpdates) handles.push_back(handle);
    for (int handle : handles)
        if (auto entry = viewUpdates.find(handle); entry != viewUpdates.end()) {
            auto handler = entry->second;  // it may remove itself
            handler(*this);
        }
}

void SimGame::Advance(const SimTickInput& input) {
    timeline.Verify(input);
    if (setup.RecordsInputs) recording.Ticks.push_back(input);
    if (Verified().Number % setup.Session.ChecksumInterval != 0) return;
    // Taken from verified ticks only, since predicted ones may still change.
    checksum = {Verified().Number, Verified().CalculateChecksum()};
    if (setup.RecordsChecksums) recording.Checksums.push_back(checksum);
}

SimTickInput SimGame::NextLocalInput() {
    SimTickInput input{Verified().Number + 1, std::vector<SimSeatInput>(size_t(setup.Session.PlayerCount))};
    for (int seat = 0; seat < setup.Session.PlayerCount; ++seat) {
        SimSeatInput& entry = input.Seats[size_t(seat)];
        if (!IsLocalPlayer(seat)) {
            entry.Flags = SimInputFlags::PlayerNotPresent;
            continue;
        }
        entry = Poll(seat);
        // Finds the seat's oldest payload; later ones wait for later ticks.
        auto payload = std::ranges::find(payloads, seat, [](const auto& waiting) { return waiting.first; });
        if (payload == payloads.end()) continue;
        entry.Payload = std::move(payload->second.Payload);
        entry.Flags = entry.Flags | payload->second.Flags;
        payloads.erase(payload);
    }
    return input;
}

bool SimGame::IsLocalPlayer(int seat) const {
    return std::ranges::find(setup.LocalSeats, seat) != setup.LocalSeats.end();
}

bool SimGame::HasEnded() const {
    return setup.Mode == SimGameMode::Replay && PlayedTicks() >= setup.Replay->Ticks.size();
}

void SimGame::SendPlayerData(int localIndex, std::vector<uint8_t> data) {
    Send(localIndex, {SimInputFlags::None, {}, std::move(data)});
}

void SimGame::SendCommand(int localIndex, std::vector<uint8_t> command) {
    Send(localIndex, {SimInputFlags::Command, {}, std::move(command)});
}

void SimGame::Send(int localIndex, SimSeatInput payload) {
    int seat = setup.LocalSeats.at(size_t(localIndex));
    if (link) link->QueuePayload(std::move(payload));
    else payloads.push_back({seat, std::move(payload)});
}

int SimGame::AddViewUpdate(std::function<void(SimGame&)> handler) {
    viewUpdates[nextHandle] = std::move(handler);
    return nextHandle++;
}

void SimGame::RemoveViewUpdate(int handle) { viewUpdates.erase(handle); }

}  // namespace vorlan::sim
