#include "programs/fuzz/Readers.h"

#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SimRelay.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace vorlan {

// What was accepted must be written and read again without a loss.
template <class Record>
static void ReadRecord(std::span<const uint8_t> bytes) {
    Record record{}, again{};
    if (!sim::FromBytes(bytes, record)) return;
    std::vector<uint8_t> written = sim::ToBytes(record);
    if (!sim::FromBytes(written, again) || sim::ToBytes(again) != written) std::abort();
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

    // Changes single bytes, as a whole snapshot would take too long to guess. Four bytes say where, one what. A frame
    // that accepts the result must be able to run on it.
    void Restore(std::span<const uint8_t> bytes) {
        std::vector<uint8_t> snapshot = good;
        for (; bytes.size() >= 5; bytes = bytes.subspan(5)) {
            uint32_t place;
            std::memcpy(&place, bytes.data(), 4);
            snapshot[place % snapshot.size()] ^= bytes[4];
        }
        if (!frame->Deserialize(snapshot)) return;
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
        sim::RegisterSimulationAssets();
        sim::SimAssetDB::Init(sim::LoadContent(VORLAN_CONTENT));
        std::vector<Running> all;
        for (const char* mode : {"lives", "time", "survival", "tutorial"}) all.emplace_back(mode);
        return all;
    }();
    if (!bytes.empty()) matches[bytes[0] % matches.size()].Restore(bytes.subspan(1));
}

// One client sends whatever it likes, the first byte of each message telling its length. The match goes on.
static void TalkToRelay(std::span<const uint8_t> bytes) {
    sim::SimSessionConfig session;
    session.PlayerCount = 2;
    sim::SimRelay relay({.Session = session});
    auto listen = [](std::vector<uint8_t> message) { ReadRecord<sim::SimRelayMessage>(message); };
    const sim::SimRelayPlace place = relay.Enter({"a", {}}, listen).value();
    relay.Enter({"b", {}}, [](std::vector<uint8_t>) {});  // stays, or there would be no match to go on
    double now = 0;
    while (!bytes.empty()) {
        size_t length = std::min<size_t>(bytes[0], bytes.size() - 1);
        relay.Receive(place, bytes.subspan(1, length), now);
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
        CallAccounts,
        TalkToRooms,
        TalkToChat,
        HearRooms,
        HearChat,
        [](std::span<const uint8_t> bytes) { sim::WriteInput(sim::ReadInput(bytes)); },
    };
    return readers;
}

}  // namespace vorlan
