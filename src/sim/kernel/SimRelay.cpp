#include "sim/kernel/SimRelay.h"

#include "base/Log.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {
namespace {

constexpr double LongestWaitForPlayers = 5;
constexpr double LongestStep = 5;        // who hears nothing for longer has slept, and the match with him
constexpr double LongestSilence = 0.05;  // between two messages to a client
constexpr int MaxEarlyTicks = 6;         // a match can't be rushed by clients that all run ahead
constexpr int MaxTicksUnderway = 15 * MaxTicksInMessage;
constexpr size_t MaxChecksums = 64;
constexpr size_t MaxInputBytes = 64;
constexpr size_t MaxPayloadBytesInMatch = 32 * MaxPayloadBytes;  // of one client, since all of it is kept
constexpr size_t MaxMessageBytes = MaxPayloadBytes + MaxTicksInMessage * (MaxInputBytes + 16);
constexpr double MessagesPerSecond = 200;
constexpr double MessagesAtOnce = 2000;  // after a stall of the line they arrive together

}  // namespace

SimRelay::SimRelay(const SimSessionConfig& config, int clients)
    : session(config),
      tickTime(1.0 / config.TicksPerSecond),
      expectedClients(clients),
      seats(size_t(config.PlayerCount)) {}

std::optional<int> SimRelay::Enter(const std::string& clientId, int32_t actorNumber, Sender send) {
    auto seat = std::ranges::find(seats, clientId, &Seat::ClientId);
    if (seat == seats.end()) seat = std::ranges::find(seats, "", &Seat::ClientId);
    if (seat == seats.end() || seat->IsRefused || clientId.empty()) return std::nullopt;
    *seat = Seat{.ClientId = clientId,
        .ActorNumber = actorNumber,
        .Send = std::move(send),
        .PayloadBytes = seat->PayloadBytes,
        .MessageBudget = MessagesAtOnce};
    return int(seat - seats.begin());
}

void SimRelay::Leave(int index) {
    Seat& seat = seats.at(size_t(index));
    seat.Send = nullptr;
    seat.Inputs.clear();
}

bool SimRelay::Receive(int index, std::span<const uint8_t> bytes, double now) {
    Seat& seat = seats.at(size_t(index));
    if (!seat.Send) return !seat.IsRefused;  // the last words of somebody who has left
    SimClientMessage message;
    if (!MayTalk(seat, now) || bytes.size() > MaxMessageBytes || !FromBytes(bytes, message) ||
        !IsSound(seat, message)) {
        LogWarning("The client at seat {0} sends what no client should and is refused.", index);
        Leave(index);
        seat.IsRefused = true;
        return false;
    }
    if (seat.ReceivedTick && message.ReceivedTick < *seat.ReceivedTick) return true;  // overtaken by a newer one
    seat.ReceivedTick = message.ReceivedTick;
    seat.MessageSentTime = message.SentTime;
    seat.MessageArrivedTime = now;
    if (message.PayloadNumber == seat.PayloadNumber + 1 && !seat.Payload) {
        seat.PayloadNumber = message.PayloadNumber;
        seat.PayloadBytes += message.Payload.Payload.size();
        seat.Payload = std::move(message.Payload);
    }
    TakeInputs(seat, message);
    CompareChecksum(message.Checksum);
    return true;
}

bool SimRelay::MayTalk(Seat& seat, double now) const {
    seat.MessageBudget = std::min(seat.MessageBudget + (now - seat.BudgetTime) * MessagesPerSecond, MessagesAtOnce);
    seat.BudgetTime = now;
    return --seat.MessageBudget >= 0;
}

bool SimRelay::IsSound(const Seat& seat, const SimClientMessage& message) const {
    auto fits = [](const SimSeatInput& input) { return input.Input.size() <= MaxInputBytes; };
    const int32_t furthest = ClosedTick() + session.MaxPredictedTicks + session.InputDelay;
    return message.ReceivedTick >= 0 && message.ReceivedTick <= ClosedTick() && message.FirstTick >= 0 &&
           message.FirstTick <= furthest + 1 && message.FirstTick + int32_t(message.Inputs.size()) <= furthest + 1 &&
           std::ranges::all_of(message.Inputs, fits) && message.PayloadNumber >= 0 &&
           message.PayloadNumber <= seat.PayloadNumber + 1 && message.Payload.Payload.size() <= MaxPayloadBytes &&
           seat.PayloadBytes <= MaxPayloadBytesInMatch && message.Checksum.Tick <= ClosedTick();
}

void SimRelay::TakeInputs(Seat& seat, SimClientMessage& message) {
    int32_t tick = message.FirstTick;
    for (SimSeatInput& input : message.Inputs) {
        if (tick > ClosedTick()) {
            // Everything else is the relay's to say.
            input.Flags = SimInputFlags(int(input.Flags) & int(SimInputFlags::Repeatable));
            seat.Inputs[tick] = std::move(input);
        }
        ++tick;
    }
}

void SimRelay::CompareChecksum(const SimTickChecksum& checksum) {
    if (checksum.Tick <= 0 || driftedTick != 0) return;
    auto known = checksums.insert({checksum.Tick, checksum.Checksum}).first;
    bool isSame = known->second == checksum.Checksum;
    if (checksums.size() > MaxChecksums) checksums.erase(checksums.begin());
    if (isSame) return;
    driftedTick = checksum.Tick;
    dumpTick = ClosedTick() + 2 * session.TicksPerSecond;  // late enough for every client to hear of it before
    LogError("The clients have drifted apart by tick {0}.", driftedTick);
}

void SimRelay::Update(double now) {
    if (!hasStarted && MayStart(now)) {
        hasStarted = true;
        startTime = updatedTime = now;
    }
    if (!hasStarted) return;
    startTime += std::max(now - updatedTime - LongestStep, 0.0);
    updatedTime = now;
    int32_t closedBefore = ClosedTick();
    while (now >= TimeOf(ClosedTick() + 1) ||
           (now >= TimeOf(ClosedTick() + 1 - MaxEarlyTicks) && HasEveryInput(ClosedTick() + 1)))
        CloseTick();
    if (ClosedTick() == closedBefore && now - sentTime < LongestSilence) return;
    sentTime = now;
    for (Seat& seat : seats)
        if (seat.Send && seat.ReceivedTick) SendTicks(seat);
}

// All players have to be in the first tick: who is alone in a match has won it.
bool SimRelay::MayStart(double now) {
    auto isHere = [](const Seat& seat) -> bool { return seat.Send != nullptr; };
    if (!firstEnteredTime && std::ranges::any_of(seats, isHere)) firstEnteredTime = now;
    if (!firstEnteredTime) return false;
    auto isReady = [](const Seat& seat) -> bool { return seat.Send && seat.Payload; };
    return now - *firstEnteredTime >= LongestWaitForPlayers || std::ranges::count_if(seats, isReady) >= expectedClients;
}

bool SimRelay::HasEveryInput(int32_t tick) const {
    return std::ranges::any_of(seats, [](const Seat& seat) { return bool(seat.Send); }) &&
           std::ranges::all_of(seats, [&](const Seat& seat) { return !seat.Send || seat.Inputs.contains(tick); });
}

void SimRelay::CloseTick() {
    SimTickInput tick{ClosedTick() + 1, {}};
    for (Seat& seat : seats) tick.Seats.push_back(TakeInput(seat, tick.Tick));
    closed.push_back(std::move(tick));
}

SimSeatInput SimRelay::TakeInput(Seat& seat, int32_t tick) const {
    if (!seat.Send) {
        seat.LastInput = {};
        return {SimInputFlags::PlayerNotPresent, {}, {}};  // no button of a leaver stays held
    }
    SimSeatInput input;
    if (auto sent = seat.Inputs.find(tick); sent != seat.Inputs.end()) {
        input = std::move(sent->second);
        seat.Inputs.erase(seat.Inputs.begin(), std::next(sent));
        seat.LastInput = input;
    } else if (HasFlag(seat.LastInput.Flags, SimInputFlags::Repeatable)) {
        input = seat.LastInput;
    }
    if (!seat.Payload) return input;
    input.Payload = std::move(seat.Payload->Payload);
    if (HasFlag(seat.Payload->Flags, SimInputFlags::Command)) {
        input.Flags = input.Flags | SimInputFlags::Command;
    } else if (input.Payload.size() >= 4) {
        for (size_t byte = 0; byte < 4; ++byte)
            input.Payload[input.Payload.size() - 4 + byte] = uint8_t(uint32_t(seat.ActorNumber) >> (8 * byte));
    }
    seat.Payload.reset();
    seat.ClosedPayloadNumber = seat.PayloadNumber;
    return input;
}

// Everything since the last tick that is known to have arrived. Who has a long way to go gets one piece after
// another, and from the first missing one again when the present is reached or too much underway.
void SimRelay::SendTicks(Seat& seat) {
    const int32_t received = *seat.ReceivedTick;
    const bool isFarBehind = ClosedTick() - received > MaxTicksInMessage;
    const bool isTooMuchUnderway = seat.SentTick - received > MaxTicksUnderway;
    const int32_t first = isFarBehind && !isTooMuchUnderway ? std::max(received, seat.SentTick) : received;
    const int32_t last = std::min(ClosedTick(), first + MaxTicksInMessage);
    seat.SentTick = last < ClosedTick() ? last : 0;
    SimRelayMessage message;
    message.SentTime = seat.MessageSentTime;
    message.ArrivedTime = int32_t(std::floor((seat.MessageArrivedTime - startTime) * 1000));
    message.PayloadNumber = seat.ClosedPayloadNumber;
    message.DumpTick = dumpTick;
    message.Ticks.assign(closed.begin() + first, closed.begin() + last);
    seat.Send(ToBytes(message));
}

}  // namespace vorlan::sim
