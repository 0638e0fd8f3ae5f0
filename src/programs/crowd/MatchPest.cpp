#include "programs/crowd/MatchPest.h"

#include "sim/content/MatchRequest.h"
#include "sim/kernel/Serialize.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr int TicksPerSecond = 120;
constexpr double SecondsBetweenMessages = 1.0 / 60;

}  // namespace

// Its two bots fight from the start, so that it waits for nobody.
MatchOffer MatchPest::Offer() {
    static const sim::MatchSetup match = sim::PrepareMatch({.Players = {"Spartacus"}, .Bots = {"Thor", "Thor"}});
    MatchOffer offer{match.RuntimeConfig.ToByteArray(), match.Session, 2};
    offer.Session.TicksPerSecond = TicksPerSecond;
    offer.Session.PlayerCount = Seats;  // all that two bots leave free
    return offer;
}

MatchPest::MatchPest(sim::SimConnection& itsLine, const MatchPlace& place)
    : line(itsLine), link(itsLine, Offer().Session, place.Seat, place.ClosedTick), random(unsigned(place.Seat) + 1) {}

sim::SimSeatInput MatchPest::Press() {
    std::vector<uint8_t> input(sim::MaxInputBytes);
    std::ranges::generate(input, [this] { return uint8_t(random()); });
    return {sim::SimInputFlags::Repeatable, std::move(input), {}};
}

void MatchPest::Fight(double now, bool lies) {
    link.Receive(now - std::exchange(updatedTime, now));
    while (const auto tick = link.NextClosed())
        if (lies && tick->Tick % Offer().Session.ChecksumInterval == 0) lie = {tick->Tick, random()};
    link.PollInputs([this] { return Press(); });
    link.Send(lie, false);
}

void MatchPest::Deny(double now) {
    constexpr int TicksDenied = 2000, TicksAhead = 30;
    while (line.Receive())
        if (!startTime) startTime = now;
    if (now < sentTime + SecondsBetweenMessages) return;
    sentTime = now;
    const int closed = startTime ? int((now - *startTime) * TicksPerSecond) : 0;
    sim::SimClientMessage message{
        .SentTime = int32_t(now * 1000), .ReceivedTick = std::max(closed - TicksDenied, 0), .FirstTick = closed + 1};
    for (int i = 0; i < TicksAhead; ++i) message.Inputs.push_back(Press());
    line.Send(sim::ToBytes(message));
}

}  // namespace vorlan
