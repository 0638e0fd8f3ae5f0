#include "programs/fuzz/Readers.h"

#include "services/rooms/RoomLimits.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/SystemSetup.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimRelay.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

namespace vorlan {

// What was accepted must be written and read again without a loss.
template <class Record>
static void ReadRecord(std::span<const uint8_t> bytes) {
    Record record{}, again{};
    if (!sim::FromBytes(bytes, record)) return;
    std::vector<uint8_t> written = sim::ToBytes(record);
    if (!sim::FromBytes(written, again) || sim::ToBytes(again) != written) std::abort();
}

static void LoadMatchContent() {
    static const bool isLoaded = [] {
        sim::SimAssetDB::Init(sim::LoadContent(VORLAN_CONTENT));
        return true;
    }();
    (void)isLoaded;
}

// Changes single bytes of what is sound, as it would take too long to guess the whole. Four bytes say where, one what.
static std::vector<uint8_t> Change(std::vector<uint8_t> sound, std::span<const uint8_t> bytes) {
    for (; bytes.size() >= 5; bytes = bytes.subspan(5)) {
        uint32_t place;
        std::memcpy(&place, bytes.data(), 4);
        sound[place % sound.size()] ^= bytes[4];
    }
    return sound;
}

// The master of a room offers whatever he likes. Whoever takes it must be able to play it.
static void PlayOffer(std::span<const uint8_t> bytes) {
    LoadMatchContent();
    static const std::vector<uint8_t> sound = [] {
        const sim::MatchSetup setup =
            sim::PrepareMatch({.Players = {"Spartacus", "Cupid"}, .Bots = {"Thor:hard", "Anubis:easy"}});
        return ToMessage(request::OfferMatch{{setup.RuntimeConfig.ToByteArray(), setup.Session, 0}});
    }();
    const std::optional<RoomRequest> request = ReadRequest(Change(sound, bytes));
    const auto* offered = request && IsSound(*request) ? std::get_if<request::OfferMatch>(&*request) : nullptr;
    const auto config =
        offered ? sim::RuntimeConfig::FromByteArray(offered->Offer.RuntimeConfig) : std::optional<sim::RuntimeConfig>();
    if (!config) return;
    const sim::SimSessionConfig& session = offered->Offer.Session;
    try {
        sim::Frame frame(sim::SystemSetup::CreateFrameContext(*config, session));
        frame.Start();
        for (int tick = 1; tick < 400; ++tick) {
            frame.Simulate({.Tick = tick, .Seats = std::vector<sim::SimSeatInput>(size_t(session.PlayerCount))}, true);
            frame.Reset();
        }
    } catch (const std::invalid_argument&) {}  // refused
}

namespace {

// A match that has run for a while, and a frame that takes what others say about it.
class Running {
public:
    explicit Running(const char* mode)
        : setup(sim::PrepareMatch({.Mode = mode, .Players = {"Spartacus"}, .Bots = {"Thor", "Anubis", "Cupid"}})),
          frame(setup.FrameMaker()()) {
        frame->Start();
        Play(1, LastTick);
        good = frame->Serialize();
    }

    // A frame that accepts a changed snapshot must be able to run on it.
    void Restore(std::span<const uint8_t> bytes) {
        if (!frame->Deserialize(Change(good, bytes))) return;
        frame->Number = LastTick;  // so that a finding comes again without those before it
        Play(LastTick + 1, LastTick + 3);
    }

private:
    static constexpr int LastTick = 1500;

    void Play(int first, int last) {
        for (int tick = first; tick <= last; ++tick) {
            sim::SimSeatInput seat{.Input = sim::WriteInput({})};
            if (tick == 1) seat.Payload = setup.PlayerPayload(0);
            frame->Simulate({.Tick = tick, .Seats = {seat}}, true);
            frame->Reset();
        }
    }

    sim::MatchSetup setup;
    std::unique_ptr<sim::SimFrameBase> frame;
    std::vector<uint8_t> good;
};

}  // namespace

// The first byte chooses the mode.
static void ReadSnapshot(std::span<const uint8_t> bytes) {
    static std::vector<Running> matches = [] {
        LoadMatchContent();
        std::vector<Running> all;
        for (const char* mode : {"lives", "time", "survival", "tutorial"}) all.emplace_back(mode);
        return all;
    }();
    if (!bytes.empty()) matches[bytes[0] % matches.size()].Restore(bytes.subspan(1));
}

// One client sends whatever it likes, the first byte of each message telling its length. The match goes on for the other
// one, who is heard all the time: it rests while nobody is.
static void TalkToRelay(std::span<const uint8_t> bytes) {
    sim::SimSessionConfig session;
    session.PlayerCount = 2;
    sim::SimRelay relay({.Session = session});
    auto listen = [](std::vector<uint8_t> message) { ReadRecord<sim::SimRelayMessage>(message); };
    const sim::SimRelayPlace place = relay.Enter({"a", {}}, listen).value();
    const sim::SimRelayPlace other = relay.Enter({"b", {}}, [](std::vector<uint8_t>) {}).value();
    const std::vector<uint8_t> greeting = sim::ToBytes(sim::SimClientMessage());
    double now = 0;
    while (!bytes.empty()) {
        size_t length = std::min<size_t>(bytes[0], bytes.size() - 1);
        relay.Receive(place, bytes.subspan(1, length), now);
        if (!relay.Receive(other, greeting, now)) std::abort();
        relay.Update(now += 0.5);
        bytes = bytes.subspan(1 + length);
    }
    if (relay.ClosedTicks().Last() < std::max(now - 6, 0.0) * 60) std::abort();
}

const std::vector<FuzzReader>& FuzzReaders() {
    static const std::vector<FuzzReader> readers = {
        ReadRecord<sim::SimReplay>,
        ReadRecord<sim::SimTickInput>,
        ReadRecord<sim::RuntimeConfig>,
        ReadRecord<sim::RuntimePlayer>,
        ReadRecord<sim::SimClientMessage>,
        ReadRecord<sim::SimRelayMessage>,
        TalkToRelay,
        ReadSnapshot,
        PlayOffer,
        CallAccounts,
        TalkToRooms,
        TalkToStrangers,
        TalkToChat,
        HearRooms,
        HearChat,
        [](std::span<const uint8_t> bytes) { sim::WriteInput(sim::ReadInput(bytes)); },
    };
    return readers;
}

}  // namespace vorlan
