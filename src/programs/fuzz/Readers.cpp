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
namespace {

// What was accepted must be written and read again without a loss.
template <class Record>
void ReadRecord(std::span<const uint8_t> bytes) {
    Record record{}, again{};
    if (!sim::FromBytes(bytes, record)) return;
    std::vector<uint8_t> written = sim::ToBytes(record);
    if (!sim::FromBytes(written, again) || sim::ToBytes(again) != written) std::abort();
}

// Changes single bytes of a good snapshot, as a whole one would take too long to guess. Four bytes say where, one
// what. A frame that accepts the result must be able to run on it.
void ReadSnapshot(std::span<const uint8_t> bytes) {
    static const sim::SimTimeline::FrameMaker newFrame = [] {
        sim::RegisterSimulationAssets();
        sim::SimAssetDB::Init(sim::LoadContent(VORLAN_CONTENT));
        sim::MatchRequest request;
        request.Bots = {"Spartacus", "Thor", "Anubis", "Cupid"};
        return sim::PrepareMatch(request).FrameMaker();
    }();
    static const std::vector<uint8_t> good = [] {
        auto frame = newFrame();
        frame->Start();
        for (int tick = 1; tick <= 1500; ++tick) {
            frame->Simulate({.Tick = tick}, true);
            frame->Reset();
        }
        return frame->Serialize();
    }();

    std::vector<uint8_t> snapshot = good;
    for (; bytes.size() >= 5; bytes = bytes.subspan(5)) {
        uint32_t place;
        std::memcpy(&place, bytes.data(), 4);
        snapshot[place % snapshot.size()] ^= bytes[4];
    }
    static const auto frame = newFrame();
    if (!frame->Deserialize(snapshot)) return;
    frame->Number = 1500;  // so that a finding comes again without those before it
    for (int tick = 1501; tick <= 1503; ++tick) {
        frame->Simulate({.Tick = tick}, true);
        frame->Reset();
    }
}

// One client sends whatever it likes, the first byte of each message telling its length. The match goes on.
void TalkToRelay(std::span<const uint8_t> bytes) {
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

}  // namespace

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
        [](std::span<const uint8_t> bytes) { sim::WriteInput(sim::ReadInput(bytes)); },
    };
    return readers;
}

}  // namespace vorlan
