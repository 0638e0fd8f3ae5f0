#include "Readers.h"

#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimReplay.h"

#include <cstdlib>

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

}  // namespace

const std::vector<FuzzReader>& FuzzReaders() {
    static const std::vector<FuzzReader> readers = {
        ReadRecord<sim::SimReplay>,
        ReadRecord<sim::SimTickInput>,
    };
    return readers;
}

}  // namespace vorlan
