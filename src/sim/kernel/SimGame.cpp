#include "sim/kernel/SimGame.h"

#include "base/Log.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim {

SimGame::SimGame(SimGameSetup what)
    : setup(std::move(what)), timeline(setup.NewFrame, [this](SimFrameBase& frame) { events.TakeFrom(frame); }) {
    recording.Session = setup.Session;
    recording.RuntimeConfig = setup.RuntimeConfig;
    if (!setup.Snapshot) {
        timeline.Start();
    } else if (!timeline.Restore(setup.Snapshot->Data, setup.Snapshot->Tick)) {
        throw std::runtime_error("The snapshot of the running match is damaged.");
    }
    events.Deliver(this);
}

void SimGame::Update(double elapsedSeconds) {
    double tickTime = 1.0 / setup.Session.TicksPerSecond;
    waitingTime = std::min(waitingTime + elapsedSeconds, MaxTicksPerUpdate * tickTime);
    while (waitingTime >= tickTime && !HasEnded()) {
        waitingTime -= tickTime;
        bool isReplay = setup.Mode == SimGameMode::Replay;
        Advance(isReplay ? setup.Replay->Ticks[size_t(Verified().Number)] : NextLocalInput());
    }
    interpolation = std::clamp(waitingTime / tickTime, 0.0, 1.0);
    events.Deliver(this);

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
    recording.Ticks.push_back(input);
    if (Verified().Number % setup.Session.ChecksumInterval == 0)
        recording.Checksums.push_back({Verified().Number, Verified().CalculateChecksum()});
}

SimTickInput SimGame::NextLocalInput() {
    SimTickInput input{Verified().Number + 1, std::vector<SimSeatInput>(size_t(setup.Session.PlayerCount))};
    for (int seat = 0; seat < setup.Session.PlayerCount; ++seat) {
        SimSeatInput& entry = input.Seats[size_t(seat)];
        if (!IsLocalPlayer(seat)) {
            entry.Flags = SimInputFlags::PlayerNotPresent;
            continue;
        }
        if (setup.PollInput) entry = setup.PollInput(seat);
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
    return setup.Mode == SimGameMode::Replay && size_t(Verified().Number) >= setup.Replay->Ticks.size();
}

void SimGame::SendPlayerData(int localIndex, std::vector<uint8_t> data) {
    payloads.push_back({setup.LocalSeats.at(size_t(localIndex)), {SimInputFlags::None, {}, std::move(data)}});
}

void SimGame::SendCommand(int localIndex, std::vector<uint8_t> command) {
    payloads.push_back({setup.LocalSeats.at(size_t(localIndex)), {SimInputFlags::Command, {}, std::move(command)}});
}

int SimGame::AddViewUpdate(std::function<void(SimGame&)> handler) {
    viewUpdates[nextHandle] = std::move(handler);
    return nextHandle++;
}

void SimGame::RemoveViewUpdate(int handle) { viewUpdates.erase(handle); }

}  // namespace vorlan::sim
