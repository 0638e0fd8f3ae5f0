/*
 * Keeps the ticks of a match in order, the older ones serialized in packs of equal size, the
 * newest as they came. Range picks the packs that overlap a request and leaves the unpacking to
 * TakeNext. Places are computed from tick numbers, so ticks have to be added without gaps,
 * beginning right after the start.
 */
#include "sim/kernel/SimTickStore.h"

#include "sim/kernel/SimRelayMessages.h"

#include <algorithm>
#include <iterator>

namespace vorlan::sim {
namespace {

constexpr int32_t TicksInPack = MaxTicksInMessage / 5;  // few, since hundreds of matches may pack in the same moment
constexpr int32_t PacksOfMinute = 5 * 60;

}  // namespace

// Of ticks without gaps those after `after` up to `upTo`.
static std::vector<SimTickInput> Among(const std::vector<SimTickInput>& ticks, int32_t after, int32_t upTo) {
    if (ticks.empty()) return {};
    // Of ticks 10 to 14, those after 11 up to 13 lie from place 2 to before place 4.
    const auto placeAfter = [&](int32_t tick) {
        return ticks.begin() + std::clamp(tick + 1 - ticks[0].Tick, 0, int32_t(ticks.size()));
    };
    return {placeAfter(after), placeAfter(upTo)};
}

void SimTickStore::Add(SimTickInput tick) {
    last = tick.Tick;
    newest.push_back(std::move(tick));
    if (int32_t(newest.size()) < MaxTicksInMessage + TicksInPack) return;
    // Only the oldest are packed, so MaxTicksInMessage ticks stay readable without unpacking.
    const auto end = newest.begin() + TicksInPack;
    const std::vector<uint8_t> pack =
        ToBytes(SimTickPack{{std::make_move_iterator(newest.begin()), std::make_move_iterator(end)}});
    packs.push_back(std::make_shared<const std::vector<uint8_t>>(pack));  // a copy has no room to spare
    newest.erase(newest.begin(), end);
}

int32_t SimTickStore::FirstOfLastMinute() const {
    return start + 1 + TicksInPack * (forgottenPacks + std::max(int32_t(packs.size()) - PacksOfMinute, 0));
}

void SimTickStore::Forget(int32_t upTo) {
    // A pack that also holds a later tick stays. Counting the forgotten ones keeps the places of
    // the rest right.
    for (; !packs.empty() && start + (forgottenPacks + 1) * TicksInPack <= upTo; ++forgottenPacks) packs.pop_front();
}

SimTickRange SimTickStore::Range(int32_t after, int32_t upTo) const {
    SimTickRange range;
    range.After = after;
    range.UpTo = upTo;
    if (after >= upTo) return range;
    const auto count = int32_t(packs.size());
    // Were a pack 10 ticks long and start 0, after 25 up to 41 would choose packs 2 to 4 with
    // ticks 21 to 50, and TakeNext would cut both ends.
    const int32_t first = std::clamp((after - start) / TicksInPack - forgottenPacks, 0, count);
    const int32_t end = std::clamp((upTo - start + TicksInPack - 1) / TicksInPack - forgottenPacks, first, count);
    range.Packs.assign(packs.begin() + first, packs.begin() + end);
    range.Newest = Among(newest, after, upTo);
    return range;
}

SimTickRange SimTickStore::Next(int32_t after) const {
    constexpr int32_t PacksInMessage = 6;
    const int32_t lastPacked = last - int32_t(newest.size());
    if (after >= lastPacked) return Range(after, std::min(last, after + MaxTicksInMessage));
    // A pack that `after` falls into counts as one of the six, so the range still ends where a
    // pack ends.
    const int32_t packsBefore = std::max(after - start, 0) / TicksInPack;
    return Range(after, std::min(lastPacked, start + (packsBefore + PacksInMessage) * TicksInPack));
}

std::vector<SimTickInput> SimTickRange::TakeNext() {
    if (takenPacks == Packs.size()) return std::exchange(Newest, {});
    SimTickPack pack;
    FromBytes(*Packs[takenPacks++], pack);
    return Among(pack.Ticks, After, UpTo);
}

std::vector<SimTickInput> SimTickStore::Read(int32_t after, int32_t upTo) const {
    std::vector<SimTickInput> ticks;
    SimTickRange range = Range(after, upTo);
    for (std::vector<SimTickInput> next = range.TakeNext(); !next.empty(); next = range.TakeNext())
        std::ranges::move(next, std::back_inserter(ticks));
    return ticks;
}

}  // namespace vorlan::sim
