#include "sim/kernel/SimTickStore.h"

#include "sim/kernel/SimRelayMessages.h"

#include <algorithm>
#include <iterator>

namespace vorlan::sim {
namespace {

constexpr int32_t TicksInPack = MaxTicksInMessage / 5;  // few, since hundreds of matches may pack in the same moment
constexpr int32_t PacksOfMinute = 5 * 60;

}  // namespace

// Those after `after` up to `upTo`, from ticks without gaps.
static void Take(
    const std::vector<SimTickInput>& source, int32_t after, int32_t upTo, std::vector<SimTickInput>& ticks) {
    if (source.empty()) return;
    const auto placeAfter = [&](int32_t tick) {
        return source.begin() + std::clamp(tick + 1 - source[0].Tick, 0, int32_t(source.size()));
    };
    if (after < upTo) ticks.insert(ticks.end(), placeAfter(after), placeAfter(upTo));
}

void SimTickStore::Add(SimTickInput tick) {
    last = tick.Tick;
    newest.push_back(std::move(tick));
    if (int32_t(newest.size()) < MaxTicksInMessage + TicksInPack) return;
    const auto end = newest.begin() + TicksInPack;
    packs.push_back(ToBytes(SimTickPack{{std::make_move_iterator(newest.begin()), std::make_move_iterator(end)}}));
    newest.erase(newest.begin(), end);
}

int32_t SimTickStore::FirstOfLastMinute() const {
    return 1 + TicksInPack * (forgottenPacks + std::max(int32_t(packs.size()) - PacksOfMinute, 0));
}

void SimTickStore::Forget(int32_t upTo) {
    for (; !packs.empty() && (forgottenPacks + 1) * TicksInPack <= upTo; ++forgottenPacks) packs.pop_front();
}

std::vector<SimTickInput> SimTickStore::Read(int32_t after, int32_t upTo) const {
    std::vector<SimTickInput> ticks;
    for (int32_t pack = std::max(after / TicksInPack - forgottenPacks, 0); pack < int32_t(packs.size()); ++pack) {
        if ((forgottenPacks + pack) * TicksInPack >= upTo) return ticks;
        SimTickPack unpacked;
        FromBytes(packs[size_t(pack)], unpacked);
        Take(unpacked.Ticks, after, upTo, ticks);
    }
    Take(newest, after, upTo, ticks);
    return ticks;
}

}  // namespace vorlan::sim
