#include "Readers.h"

#include "sim/frame/AfterSystem.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PhysicsSystem.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimReplay.h"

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
    static const auto context = [] {
        auto shared = std::make_shared<sim::SimFrameContext>();
        shared->BlackboardDataSize = 16;
        shared->AddSystem<sim::PhysicsSystem>();
        shared->AddSystem<sim::AfterSystem>();
        return shared;
    }();
    static const std::vector<uint8_t> good = [] {
        sim::Frame frame(context);
        for (int i = 0; i < 5; ++i) {
            frame.CreateAttack()->DynamicBody.Initialise(sim::SimShapeConfig::Box({1, 1}), 1);
            frame.CreateCharacter()->DynamicBody.Initialise(sim::SimShapeConfig::Box({1, 1}), 1);
        }
        frame.DestroyCharacter(frame.GetCharacter({2, 2}));
        frame.AddPlayerConfigData({});
        frame.Simulate({}, true);
        return frame.Serialize();
    }();

    std::vector<uint8_t> snapshot = good;
    for (; bytes.size() >= 5; bytes = bytes.subspan(5)) {
        uint32_t place;
        std::memcpy(&place, bytes.data(), 4);
        snapshot[place % snapshot.size()] ^= bytes[4];
    }
    static sim::Frame frame(context);
    if (frame.Deserialize(snapshot)) frame.Simulate({}, true);
}

}  // namespace

const std::vector<FuzzReader>& FuzzReaders() {
    static const std::vector<FuzzReader> readers = {
        ReadRecord<sim::SimReplay>,
        ReadRecord<sim::SimTickInput>,
        ReadRecord<sim::RuntimeConfig>,
        ReadRecord<sim::RuntimePlayer>,
        ReadSnapshot,
        [](std::span<const uint8_t> bytes) { sim::WriteInput(sim::ReadInput(bytes)); },
    };
    return readers;
}

}  // namespace vorlan
