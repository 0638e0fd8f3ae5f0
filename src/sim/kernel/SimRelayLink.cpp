#include "sim/kernel/SimRelayLink.h"

#include "base/Log.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {
namespace {

constexpr double LongestRest = 0.05;
constexpr double WantedLead = 0.035;   // a frame until the input is polled, another until a message mends a loss
constexpr double WayForgotten = 0.05;  // a second, at least; one late message makes itself felt for a while
constexpr double StallForgotten = 6;   // times the square of its seconds, a second
constexpr double LargestStep = 10;     // ticks; who is further off by two messages jumps
constexpr double LargestRateChange = 0.05;
constexpr double LagForgotten = 0.5;  // ticks a second
constexpr size_t MaxOwnChecksums = 16;
constexpr double UsualHush = 0.1;  // between two messages of the relay's, at most

}  // namespace

SimRelayLink::SimRelayLink(SimConnection& line, const SimSessionConfig& config, int ownSeat, int knownTick)
    : connection(line), session(config), seat(ownSeat), takenTick(knownTick), receivedTick(knownTick) {
    lastClosed.Seats.resize(size_t(session.PlayerCount));
}

void SimRelayLink::Receive(double elapsedSeconds) {
    silence += elapsedSeconds;
    hush += elapsedSeconds;
    if (!isPaused) time += elapsedSeconds;
    if (isRunning && !isPaused) clock += elapsedSeconds * session.TicksPerSecond * rate;
    const bool isStalled = clock > receivedTick + session.MaxPredictedTicks;
    stalledTime = std::clamp(stalledTime + (isStalled ? elapsedSeconds : -elapsedSeconds), 0.0, 1.0);
    while (auto bytes = connection.Receive()) {
        SimRelayMessage message;
        if (FromBytes(*bytes, message)) Take(message);
        else LogWarning("A message of the relay can't be read.");
    }
    KeepPictureSteady(elapsedSeconds);
}

// What hasn't come yet is at least that late.
int SimRelayLink::Ping() const { return ping + int(std::max(hush - UsualHush, 0.0) * 1000); }

// So much may be predicted and no more. Rather than to stop there until the next message comes, everything is shown a
// little later.
void SimRelayLink::KeepPictureSteady(double elapsedSeconds) {
    const double needed = clock - (receivedTick + session.MaxPredictedTicks);
    if (lag - needed > 2 * LargestStep) lag = 0;  // the line hung, and is well again
    lag = std::max({needed, lag - LagForgotten * elapsedSeconds, 0.0});
}

void SimRelayLink::Take(SimTickPack& pack) {
    for (SimTickInput& tick : pack.Ticks)
        if (tick.Tick > receivedTick && tick.Seats.size() == lastClosed.Seats.size())
            closed.insert({tick.Tick, std::move(tick)});
}

void SimRelayLink::Take(SimRelayMessage& message) {
    hush = 0;
    Take(message.Closed);
    for (const std::vector<uint8_t>& bytes : message.Packs) {
        SimTickPack pack;
        if (FromBytes(bytes, pack)) Take(pack);
    }
    while (closed.contains(receivedTick + 1)) ++receivedTick;
    inputs.erase(inputs.begin(), inputs.upper_bound(receivedTick));
    if (!payloads.empty() && message.PayloadNumber == payloadNumber) {
        payloads.pop_front();
        ++payloadNumber;
    }
    dumpTick = std::max(dumpTick, message.DumpTick);
    oldestTick = std::max(oldestTick, message.OldestTick);
    mayPause = message.MayPause;
    isPaused = message.IsPaused;
    if (message.Agreed.Tick > agreed.Tick) agreed = message.Agreed;
    CompareChecksum();
    if (message.SentTime <= measuredTime || isPaused) return;
    KeepInTime((message.ArrivedTime - message.SentTime) / 1000.0, (message.SentTime - measuredTime) / 1000.0);
    measuredTime = message.SentTime;
    ping = int(time * 1000) - measuredTime;
}

void SimRelayLink::CompareChecksum() {
    const auto own = checksums.find(agreed.Tick);
    hasDrifted |= own != checksums.end() && own->second != agreed.Checksum;
}

// The way is the relay's time when a message arrived less this client's when it left. Running a little faster or
// slower goes unnoticed, while a halt would eat what the player presses.
void SimRelayLink::KeepInTime(double way, double secondsSinceLast) {
    const double tooLong = longestWay - way;  // a long stall is forgotten soon, what bursts need isn't
    const double forgotten = std::max(WayForgotten, StallForgotten * tooLong * tooLong) * secondsSinceLast;
    longestWay = isRunning ? std::max(way, longestWay - forgotten) : way;
    const double wanted = (time + longestWay + WantedLead) * session.TicksPerSecond - session.InputDelay;
    const double ticksOff = wanted - clock;
    const bool wasSkipped = receivedTick > polledTick;  // ticks have passed for which the player wasn't asked
    const bool isFarOff = std::abs(ticksOff) > LargestStep;
    if (!isRunning || wasSkipped || (isFarOff && wasFarOff)) clock = wanted;
    wasFarOff = isFarOff;
    rate = 1 + std::clamp(ticksOff / session.TicksPerSecond, -LargestRateChange, LargestRateChange);
    isRunning = true;
}

void SimRelayLink::PollInputs(const std::function<SimSeatInput()>& poll) {
    const int last = std::min(int(clock) + session.InputDelay, receivedTick + MaxTicksInMessage);
    // Where the clock was too far ahead the player is asked again.
    inputs.erase(inputs.upper_bound(last), inputs.end());
    polledTick = std::max(std::min(polledTick, last), receivedTick);
    sentTick = std::min(sentTick, polledTick);
    while (polledTick < last) inputs[++polledTick] = poll();
}

void SimRelayLink::Send(const SimTickChecksum& newest, bool asksToPause) {
    checksums[newest.Tick] = newest.Checksum;
    if (checksums.size() > MaxOwnChecksums) checksums.erase(checksums.begin());
    const int rest = int(inputs.size()) / TicksUnderwayForRest;  // as the relay does
    if (polledTick <= sentTick + rest && silence < LongestRest) return;
    sentTick = polledTick;
    silence = 0;
    SimClientMessage message;
    message.SentTime = int32_t(time * 1000);
    message.ReceivedTick = receivedTick;
    message.FirstTick = inputs.empty() ? 0 : inputs.begin()->first;
    for (const auto& [tick, input] : inputs) message.Inputs.push_back(input);
    if (!payloads.empty()) {
        message.PayloadNumber = payloadNumber;
        message.Payload = payloads.front();
    }
    message.Checksum = newest;
    message.IsPaused = asksToPause;
    connection.Send(ToBytes(message));
}

std::optional<SimTickInput> SimRelayLink::NextClosed() {
    auto next = closed.find(takenTick + 1);
    if (next == closed.end()) return std::nullopt;
    ++takenTick;
    lastClosed = next->second;
    return std::move(closed.extract(next).mapped());
}

SimTickInput SimRelayLink::Predict(int tick) const {
    SimTickInput guess{tick, lastClosed.Seats};
    for (SimSeatInput& other : guess.Seats) {
        other.Payload.clear();
        other.Flags = SimInputFlags(int(other.Flags) & ~int(SimInputFlags::Command));
    }
    if (auto own = inputs.find(tick); own != inputs.end()) guess.Seats[size_t(seat)] = own->second;
    return guess;
}

}  // namespace vorlan::sim
