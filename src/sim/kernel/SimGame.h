#pragma once

#include "sim/kernel/SimEventQueue.h"
#include "sim/kernel/SimRelayLink.h"
#include "sim/kernel/SimReplay.h"
#include "sim/kernel/SimTimeline.h"

#include <functional>
#include <map>
#include <optional>

namespace vorlan::sim {

enum class SimGameMode : int32_t { Multiplayer, LocalDebug, Local, Replay };
VORLAN_DESCRIBE_ENUM(SimGameMode, Multiplayer, LocalDebug, Local, Replay)

// What a match is started with.
struct SimGameSetup {
    SimGameMode Mode = SimGameMode::Local;
    SimSessionConfig Session;
    SimTimeline::FrameMaker NewFrame;
    std::vector<uint8_t> RuntimeConfig;  // goes into the recording
    bool RecordsInputs = false;
    bool RecordsChecksums = false;
    std::vector<int> LocalSeats = {0};
    std::function<SimSeatInput(int seat)> PollInput;  // once for every new tick and local seat
    std::optional<SimSnapshot> Snapshot;              // continues a running match; that of a replay is its own
    int32_t ClosedTick = INT32_MAX;                   // the relay's last one; what says to be newer is no snapshot
    const SimReplay* Replay = nullptr;                // what is played in that mode; must outlive the game
    SimConnection* Connection = nullptr;              // of a multiplayer match; must outlive the game
};

// A running match: stepped by the time that passes, it keeps the frames that the presentation reads.
class SimGame {
public:
    explicit SimGame(SimGameSetup setup);

    // Simulates what is due, delivers the events and calls the view handlers. After a long pause time slows down, but
    // in a multiplayer match, which went on.
    void Update(double elapsedSeconds);
    // Stops the time for whoever fights alone. With others it goes on.
    void SetPaused(bool paused) { isPaused = paused; }
    bool MayPause() const { return !link || link->MayPause(); }
    // From here on this device plays by itself, and nobody else takes part.
    void PlayOnAlone() { link.reset(); }

    SimFrameBase& Verified() const { return timeline.Verified(); }
    SimFrameBase& Predicted() const { return timeline.Predicted(); }
    SimFrameBase& Current() const { return timeline.Predicted(); }
    SimFrameBase& PredictedPrevious() const { return timeline.BeforePredicted(); }
    double InterpolationFactor() const { return interpolation; }  // 0 at PredictedPrevious, 1 at Predicted

    const SimSessionConfig& SessionConfig() const { return setup.Session; }
    const std::vector<int>& LocalPlayers() const { return setup.LocalSeats; }
    bool IsLocalPlayer(int seat) const;
    bool HasEnded() const;                                // a replay that has come to its end
    int Ping() const { return link ? link->Ping() : 0; }  // to the relay and back, in milliseconds
    bool IsLineTooSlow() const { return link && link->IsTooSlow(); }
    bool NeedsSnapshot() const { return link && link->NeedsSnapshot(); }
    const SimTimeline& Timeline() const { return timeline; }

    // The payload of the seat's next tick that carries none yet.
    void SendPlayerData(int localIndex, std::vector<uint8_t> data);
    void SendCommand(int localIndex, std::vector<uint8_t> command);

    // Handlers called once a rendered frame, after its ticks and events. They may come and go while it runs.
    int AddViewUpdate(std::function<void(SimGame&)> handler);
    void RemoveViewUpdate(int handle);

    void Record() { setup.RecordsInputs = setup.RecordsChecksums = true; }  // before the first tick
    const SimReplay& Recording() const { return recording; }

private:
    void StepAlone(double elapsedSeconds);
    void StepWithOthers(double elapsedSeconds);
    SimTickInput NextLocalInput();
    SimSeatInput Poll(int seat) const { return setup.PollInput ? setup.PollInput(seat) : SimSeatInput(); }
    void Send(int localIndex, SimSeatInput payload);
    void Advance(const SimTickInput& input);
    size_t PlayedTicks() const { return size_t(Verified().Number - recording.Start.Tick); }

    SimGameSetup setup;
    SimEventQueue events;
    SimTimeline timeline;
    SimReplay recording;
    SimTickChecksum checksum;  // the newest
    std::optional<SimRelayLink> link;
    std::vector<std::pair<int, SimSeatInput>> payloads;  // waiting, with their seats
    std::map<int, std::function<void(SimGame&)>> viewUpdates;
    int nextHandle = 1;
    double waitingTime = 0;
    double interpolation = 1;
    bool isPaused = false;
};

}  // namespace vorlan::sim
