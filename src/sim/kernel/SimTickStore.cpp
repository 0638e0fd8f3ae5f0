#include "sim/kernel/SimTickStore.h"

#include "sim/kernel/SimRelayMessages.h"

#include <algorithm>

namespace vorlan::sim {
namespace {

constexpr int32_t TicksInPack = MaxTicksInMessage;
constexpr size_t PacksKept = 60;

}  // namespace

void SimTickStore::Add(SimTickInput tick) {
    last = tick.Tick;
    newest.push_back(std::move(tick));
    if (int32_t(newest.size()) < TicksInPack) return;
    packs.push_back(ToBytes(SimTickPack{std::exchange(newest, {})}));
    if (keepsAll || packs.size() <= PacksKept) return;
    packs.pop_front();
    first += TicksInPack;
}

std::vector<SimTickInput> SimTickStore::Read(int32_t after, int32_t upTo) const {
    std::vector<SimTickInput> ticks;
    auto take = [&](const std::vector<SimTickInput>& source) {
        std::ranges::copy_if(source, std::back_inserter(ticks),
            [&](const SimTickInput& tick) { return tick.Tick > after && tick.Tick <= upTo; });
    };
    for (size_t pack = size_t(after + 1 - first) / TicksInPack; pack < packs.size(); ++pack) {
        if (first + int32_t(pack) * TicksInPack > upTo) return ticks;
        SimTickPack unpacked;
        FromBytes(packs[pack], unpacked);
        take(unpacked.Ticks);
    }
    take(newest);
    return ticks;
}

}  // namespace vorlan::sim
