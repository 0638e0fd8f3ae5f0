#include "sim/kernel/SimRelay.h"

#include "base/Log.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {
namespace {

constexpr double LongestWaitForPlayers = 5;    // once there are enough for a match
constexpr double LongestWaitForOpponent = 20;  // as long as a slow phone may load
constexpr double LongestStep = 5;              // who hears nothing for longer has slept, and the match with him
constexpr double LongestSilence = 0.05;        // between two messages to a client
constexpr int MostLongMessages = 3;            // at once, or other matches would wait
constexpr double SecondsBetweenPayloads = 1;   // of one client
constexpr double SilenceOfAbsent = 1;          // who says nothing for longer isn't there, whatever his line claims
constexpr double PatienceWithQuitters = 3;
constexpr int MaxEarlyTicks = 6;  // a match can't be rushed by clients that all run ahead
constexpr int MaxTicksUnderway = 15 * MaxTicksInMessage;
constexpr size_t MaxChecksums = 64;
constexpr size_t MaxPayloadBytesInMatch = 32 * MaxPayloadBytes;  // of one client, since all of it is kept
constexpr size_t MaxMessageBytes = MaxPayloadBytes + MaxTicksInMessage * (MaxInputBytes + 16);

}  // namespace

SimRelay::SimRelay(SimRelaySetup what)
    : setup(std::move(what)),
      tickTime(1.0 / setup.Session.TicksPerSecond),
      seats(size_t(setup.Session.PlayerCount)),
      closed(setup.StartTick) {
    for (size_t i = 0; i < std::min(seats.size(), setup.Fighters.size()); ++i) {
        seats[i].Member = std::move(setup.Fighters[i].Member);
        seats[i].StandIn = std::move(setup.Fighters[i].StandIn);
    }
}

// Fighters find theirs again. Who has only watched leaves his to the next.
std::optional<SimRelayPlace> SimRelay::Enter(const SimRelayMember& member, Sender send) {
    if (member.ClientId.empty()) return std::nullopt;
    const auto isHis = [&](const Seat& seat) { return seat.Member.ClientId == member.ClientId; };
    const auto isNew = [](const Seat& seat) { return seat.Member.ClientId.empty(); };
    const auto isLeft = [](const Seat& seat) { return seat.Member.IsWatcher && !seat.Send; };
    auto seat = std::ranges::find_if(seats, isHis);
    if (seat == seats.end()) seat = std::ranges::find_if(seats, isNew);
    if (seat == seats.end()) seat = std::ranges::find_if(seats, isLeft);
    if (seat == seats.end()) return std::nullopt;
    const bool isBack = seat->Line > 0 && isHis(*seat);  // he keeps his place and his team
    if (isBack && seat->IsRefused) return std::nullopt;
    const SimRelayMember& who = isBack ? seat->Member : member;
    *seat = Seat{.Member = who,
        .Line = seat->Line + 1,
        .Send = std::move(send),
        // Which the frame has by now, and his game doesn't send again
        .HasRecord = hasStarted && seat->HasRecord && !who.IsWatcher,
        .StandIn = std::move(seat->StandIn),
        .PayloadBytes = isBack ? seat->PayloadBytes : 0,
        .Told = isBack ? seat->Told : member.Told};
    return SimRelayPlace{int(seat - seats.begin()), seat->Line, ClosedTick()};
}

std::vector<SimRelayFighter> SimRelay::Fighters() const {
    std::vector<SimRelayFighter> fighters;
    for (const Seat& seat : seats) fighters.push_back({seat.Member, {}});
    return fighters;
}

SimRelay::Seat* SimRelay::Find(const SimRelayPlace& place) {
    Seat& seat = seats.at(size_t(place.Seat));
    return seat.Line == place.Line && seat.Send ? &seat : nullptr;
}

void SimRelay::Leave(const SimRelayPlace& place, bool mayReturn) {
    Seat* seat = Find(place);
    if (!seat) return;
    seat->MayReturn = mayReturn;
    seat->Send = nullptr;
    seat->Inputs.clear();
}

bool SimRelay::Receive(const SimRelayPlace& place, std::span<const uint8_t> bytes, double now) {
    Seat* found = Find(place);
    if (!found) return !seats[size_t(place.Seat)].IsRefused;  // the last words of somebody who has left
    Seat& seat = *found;
    SimClientMessage message;
    if (bytes.size() > MaxMessageBytes || !FromBytes(bytes, message) || !IsSound(seat, message)) {
        LogWarning("The client at seat {0} sends what no client should and is refused.", place.Seat);
        Leave(place, false);
        seat.IsRefused = true;
        return false;
    }
    TakeTime(seat, message.SentTime, now);
    if (seat.ReceivedTick && message.ReceivedTick < *seat.ReceivedTick) return true;  // overtaken by a newer one
    seat.ReceivedTick = message.ReceivedTick;
    seat.IsPaused = message.IsPaused;
    TakePayload(seat, message, now);
    TakeInputs(seat, message);
    CompareChecksum(place.Seat, message.Checksum);
    return true;
}

bool SimRelay::IsSound(const Seat& seat, const SimClientMessage& message) const {
    auto fits = [](const SimSeatInput& input) { return input.Input.size() <= MaxInputBytes; };
    const int32_t furthest = ClosedTick() + MaxTicksInMessage;
    return message.ReceivedTick >= 0 && message.ReceivedTick <= ClosedTick() && message.FirstTick >= 0 &&
           message.FirstTick <= furthest + 1 && message.FirstTick + int32_t(message.Inputs.size()) <= furthest + 1 &&
           std::ranges::all_of(message.Inputs, fits) && message.PayloadNumber >= 0 &&
           message.PayloadNumber <= seat.PayloadNumber + 1 && message.Payload.Payload.size() <= MaxPayloadBytes &&
           seat.PayloadBytes <= MaxPayloadBytesInMatch && message.Checksum.Tick <= ClosedTick();
}

void SimRelay::TakeTime(Seat& seat, int32_t sentTime, double now) {
    seat.HeardTime = now;
    const double way = now - sentTime / 1000.0, slowest = seat.SlowestArrivedTime - seat.SlowestSentTime / 1000.0;
    if (!seat.IsAnswered && way <= slowest) return;
    seat.SlowestSentTime = sentTime;
    seat.SlowestArrivedTime = now;
    seat.IsAnswered = false;
}

// Each is repeated to all until it has arrived, so the next one has to wait. A record that can't be corrected isn't taken.
void SimRelay::TakePayload(Seat& seat, SimClientMessage& message, double now) {
    if (message.PayloadNumber != seat.PayloadNumber + 1 || seat.Payload) return;
    if (seat.PayloadNumber > 0 && now < seat.PayloadTime + SecondsBetweenPayloads) return;
    const size_t bytes = message.Payload.Payload.size();
    const bool isRecord = !seat.Member.IsWatcher && !HasFlag(message.Payload.Flags, SimInputFlags::Command);
    if (seat.Member.IsWatcher) message.Payload.Payload.clear();
    if (isRecord && seat.Member.Correct) seat.Member.Correct(message.Payload.Payload);
    if (isRecord) seat.Member.Origin.WriteBehind(message.Payload.Payload);
    seat.HasRecord |= isRecord && !message.Payload.Payload.empty();
    seat.PayloadTime = now;
    seat.PayloadNumber = message.PayloadNumber;
    seat.PayloadBytes += bytes;
    seat.Payload = std::move(message.Payload);
}

bool SimRelay::HasRecordOf(const SimRelayPlace& place) const { return seats.at(size_t(place.Seat)).HasRecord; }

// An input that comes too late goes into the next open tick, so that a slow line delays a press but doesn't eat it.
void SimRelay::TakeInputs(Seat& seat, SimClientMessage& message) {
    int32_t tick = message.FirstTick;
    for (SimSeatInput& input : message.Inputs) {
        // Everything else is the relay's to say.
        input.Flags = SimInputFlags(int(input.Flags) & int(SimInputFlags::Repeatable));
        if (seat.Member.IsWatcher) input.Input.clear();  // he has no fighter who could do that
        if (tick > ClosedTick()) seat.Inputs[tick] = input;
        else if (tick > seat.TakenTick) seat.Hand.GoOn(tick, input);
        seat.TakenTick = std::max(seat.TakenTick, tick++);
    }
}

void SimRelay::CompareChecksum(int seat, const SimTickChecksum& checksum) {
    if (checksum.Tick <= 0 || checksum.Tick % setup.Session.ChecksumInterval != 0) return;
    std::map<int, uint64_t>& told = checksums[checksum.Tick];
    told[seat] = checksum.Checksum;
    if (!hasJudge && checksum.Tick > agreed.Tick && IsOfMost(checksum.Checksum, told)) agreed = checksum;
    const bool isSame = told.begin()->second == checksum.Checksum;
    if (checksums.size() > MaxChecksums) checksums.erase(checksums.begin());
    if (!isSame) disputedTick = std::max(disputedTick, checksum.Tick);
    if (isSame || driftedTick != 0) return;
    driftedTick = checksum.Tick;
    LogError("The clients have drifted apart by tick {0}.", driftedTick);
    // Late enough for every client to hear of it before. But nobody who lies makes all games hang for a moment.
    if (!hasJudge) dumpTick = ClosedTick() + 2 * setup.Session.TicksPerSecond;
}

// Watchers have their frame from others. And whoever is heard alone, while the others' lines hang, may be the one who is wrong.
bool SimRelay::IsOfMost(uint64_t checksum, const std::map<int, uint64_t>& told) const {
    int players = 0, votes = 0;
    for (size_t i = 0; i < seats.size(); ++i) {
        if (!IsPresent(seats[i]) || seats[i].Member.IsWatcher) continue;
        ++players;
        const auto own = told.find(int(i));
        votes += own != told.end() && own->second == checksum;
    }
    return votes > 1 && 2 * votes > players;
}

void SimRelay::Update(double now) {
    if (!hasStarted && MayStart(now)) Start(now);
    if (!hasStarted) return;
    const int32_t closedBefore = ClosedTick();
    PassTime(now);
    const bool isNew = ClosedTick() > closedBefore;
    if (!isNew && now - sentTime < LongestSilence) return;
    sentTime = now;
    SendTicks(now, isNew);
}

// Of many who have missed much each gets his turn.
void SimRelay::SendTicks(double now, bool areNew) {
    std::optional<size_t> next;
    int longMessages = 0;
    for (size_t i = 0; i < seats.size(); ++i) {
        const size_t number = (firstSeat + i) % seats.size();
        Seat& seat = seats[number];
        if (!seat.Send || !seat.ReceivedTick || (areNew && !IsDue(seat)) || !MayHear(seat, now)) continue;
        const bool isLong = ClosedTick() - *seat.ReceivedTick > MaxTicksInMessage / 2;
        if (!isLong || ++longMessages <= MostLongMessages) SendTicks(seat, now);
        else if (!next) next = number;
    }
    firstSeat = next.value_or(firstSeat);
}

void SimRelay::PassTime(double now) {
    const double passed = now - std::exchange(updatedTime, now);
    if (IsPaused() || IsDeserted()) return void(startTime += passed);
    startTime += std::max(passed - LongestStep, 0.0);
    while (now >= TimeOf(ClosedTick() + 1) ||
           (now >= TimeOf(ClosedTick() + 1 - MaxEarlyTicks) && HasEveryInput(ClosedTick() + 1)))
        CloseTick();
}

bool SimRelay::IsDeserted() const {
    return std::ranges::none_of(seats, [this](const Seat& seat) { return IsPresent(seat); });
}

// Whoever only watches waits with him.
bool SimRelay::MayPause(const Seat& seat) const {
    const auto fights = [](const Seat& each) { return each.Send && !each.Member.IsWatcher; };
    return setup.StopsForPauses && fights(seat) && std::ranges::count_if(seats, fights) == 1;
}

bool SimRelay::IsPaused() const {
    return std::ranges::any_of(seats, [this](const Seat& seat) { return seat.IsPaused && MayPause(seat); });
}

// Each message repeats what hasn't arrived yet. They get rarer as they grow, or a slow line would fall behind for ever.
bool SimRelay::IsDue(const Seat& seat) const {
    if (seat.SentTick > 0) return true;  // what follows is new to him
    const int32_t underway = std::min(ClosedTick() - *seat.ReceivedTick, MaxTicksInMessage);
    return ClosedTick() - seat.ToldTick > underway / TicksUnderwayForRest;
}

// Who asks for more than any game needs hears less often. And whoever isn't heard himself hears little, so that he may ask for
// all that he has missed once he is back.
bool SimRelay::MayHear(Seat& seat, double now) const {
    constexpr double SecondsBetweenSigns = 1;
    return IsPresent(seat) ? seat.Told.Take(now, 0) : now >= seat.ToldTime + SecondsBetweenSigns;
}

// All players have to be in the first tick: who is alone in a match has won it. Where it goes on their records are in its frame.
bool SimRelay::MayStart(double now) {
    auto isHere = [](const Seat& seat) -> bool { return seat.Send != nullptr; };
    if (!firstEnteredTime && std::ranges::any_of(seats, isHere)) firstEnteredTime = now;
    if (!firstEnteredTime || isCalledOff) return false;
    const bool goesOn = setup.StartTick > 0;
    auto isReady = [=](const Seat& seat) {
        return seat.Send && (goesOn ? seat.ReceivedTick && !seat.Member.IsWatcher : seat.HasRecord);
    };
    const auto ready = std::ranges::count_if(seats, isReady);
    if (ready >= setup.ExpectedPlayers) return true;
    const double waited = now - *firstEnteredTime;
    const bool areEnough = goesOn || setup.ExpectedPlayers < 2 || ready + setup.BotCount >= setup.FewestPlayers;
    isCalledOff = !areEnough && waited >= LongestWaitForOpponent;
    return areEnough && waited >= LongestWaitForPlayers;
}

void SimRelay::Start(double now) {
    hasStarted = true;
    updatedTime = now;
    startTime = now - setup.StartTick * tickTime;
    for (Seat& seat : seats) {
        if (seat.HasRecord || seat.StandIn.empty()) continue;
        seat.Member.Origin.WriteBehind(seat.StandIn);
        seat.Payload = SimSeatInput{.Payload = std::move(seat.StandIn)};
        seat.HasRecord = true;
    }
}

bool SimRelay::IsPresent(const Seat& seat) const {
    return seat.Send && seat.ReceivedTick && updatedTime - seat.HeardTime <= SilenceOfAbsent;
}

// Nobody has to fight on alone with the bots of those who have left him for good.
bool SimRelay::HasGivenUp(const Seat& seat) const {
    if (seat.Member.IsWatcher || seat.MayReturn || setup.BotCount > 0) return false;
    const auto isFighting = [this](const Seat& other) { return IsPresent(other) && !other.Member.IsWatcher; };
    return seat.AbsentTicks * tickTime > PatienceWithQuitters && std::ranges::count_if(seats, isFighting) == 1;
}

bool SimRelay::HasEveryInput(int32_t tick) const {
    auto isAwaited = [&](const Seat& seat) { return IsPresent(seat) && !seat.Member.IsWatcher; };
    return std::ranges::any_of(seats, isAwaited) &&
           std::ranges::all_of(seats, [&](const Seat& seat) { return !isAwaited(seat) || seat.Inputs.contains(tick); });
}

void SimRelay::CloseTick() {
    SimTickInput tick{ClosedTick() + 1, {}};
    for (Seat& seat : seats) tick.Seats.push_back(TakeInput(seat, tick.Tick));
    closed.Add(std::move(tick));
}

SimSeatInput SimRelay::TakeInput(Seat& seat, int32_t tick) const {
    SimSeatInput input;
    seat.AbsentTicks = IsPresent(seat) ? 0 : seat.AbsentTicks + 1;
    if (seat.AbsentTicks > 0) {
        seat.Hand.Rest();  // no button of a leaver stays held
        input.Flags = SimInputFlags::PlayerNotPresent;
        if (HasGivenUp(seat)) input.Flags = input.Flags | SimInputFlags::PlayerGaveUp;
    } else {
        if (auto sent = seat.Inputs.find(tick); sent != seat.Inputs.end()) {
            seat.Hand.GoOn(tick, sent->second);
            seat.Inputs.erase(seat.Inputs.begin(), std::next(sent));
        }
        input = seat.Hand.Show(tick);
    }
    if (!seat.Payload) return input;
    input.Payload = std::move(seat.Payload->Payload);
    input.Flags = input.Flags | SimInputFlags(int(seat.Payload->Flags) & int(SimInputFlags::Command));
    seat.Payload.reset();
    seat.ClosedPayloadNumber = seat.PayloadNumber;
    return input;
}

// Everything since the last tick that is known to have arrived. Who has a long way to go gets one piece after
// another, and from the first missing one again when the present is reached or too much underway.
void SimRelay::SendTicks(Seat& seat, double now) {
    const int32_t received = *seat.ReceivedTick;
    seat.ToldTick = ClosedTick();
    const bool isFarBehind = ClosedTick() - received > MaxTicksInMessage;
    const bool isTooMuchUnderway = seat.SentTick - received > MaxTicksUnderway;
    const int32_t first = isFarBehind && !isTooMuchUnderway ? std::max(received, seat.SentTick) : received;
    SimTickRange ticks = closed.Next(first);
    seat.SentTick = ticks.UpTo < ClosedTick() ? ticks.UpTo : 0;
    SimRelayMessage message;
    if (first + 1 >= closed.FirstOfLastMinute()) {  // else only a snapshot helps
        for (const auto& pack : ticks.Packs) message.Packs.push_back(*pack);
        message.Closed.Ticks = std::move(ticks.Newest);
    }
    message.SentTime = seat.SlowestSentTime;
    message.ArrivedTime = int32_t(std::floor((seat.SlowestArrivedTime - startTime) * 1000));
    seat.IsAnswered = true;
    message.PayloadNumber = seat.ClosedPayloadNumber;
    message.DumpTick = dumpTick;
    message.OldestTick = closed.FirstOfLastMinute();
    message.Agreed = agreed;
    message.MayPause = MayPause(seat);
    message.IsPaused = IsPaused();
    std::vector<uint8_t> bytes = ToBytes(message);
    seat.ToldTime = now;
    seat.Told.Take(now, double(bytes.size()));
    seat.Send(std::move(bytes));
}

}  // namespace vorlan::sim
