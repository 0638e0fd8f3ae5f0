/*
 * Whispers lie in a multimap under the pair of their players, while a queue of iterators keeps the
 * order in which they came and a table adds up each speaker's bytes. Keep and ForgetOld must
 * change all three together. Whispers have to come with rising times, since ForgetOld stops at the
 * first one that is young enough.
 */
#include "services/chat/RecentWhispers.h"

#include <algorithm>
#include <ranges>

namespace vorlan {

constexpr double SecondsKept = 60;
constexpr size_t MostBytesOfOne = 64 * 1024;

static std::pair<std::string, std::string> TalkOf(const std::string& one, const std::string& other) {
    // Sorted, so ben to ada and ada to ben share one key.
    return std::minmax(one, other);
}

static size_t SizeOf(const RecentWhispers::Whisper& whisper) {
    constexpr size_t Around = 512;  // what the tables need besides
    return Around + whisper.Version.size() + whisper.Id.size() + whisper.Text.size();
}

void RecentWhispers::Keep(const std::string& listener, Whisper whisper) {
    size_t& taken = bytes[whisper.Speaker];
    const size_t size = SizeOf(whisper);
    // With 100 bytes of version, id and text a whisper counts 612, so 107 of them fit.
    if (taken + size > MostBytesOfOne) return;
    taken += size;
    auto talk = TalkOf(whisper.Speaker, listener);
    oldestFirst.push_back(talks.emplace(std::move(talk), std::move(whisper)));
}

bool RecentWhispers::Contains(const std::string& speaker, const std::string& listener, const std::string& id) const {
    return std::ranges::any_of(Between(speaker, listener),
        [&](const Whisper* whisper) { return whisper->Speaker == speaker && whisper->Id == id; });
}

std::vector<const RecentWhispers::Whisper*> RecentWhispers::Between(
    const std::string& one, const std::string& other) const {
    std::vector<const Whisper*> whispers;
    const auto [first, last] = talks.equal_range(TalkOf(one, other));
    // Equal keys keep the order of insertion. The pointers hold until ForgetOld erases their
    // whispers.
    for (auto each = first; each != last; ++each) whispers.push_back(&each->second);
    return whispers;
}

void RecentWhispers::ForgetOld(double now) {
    while (!oldestFirst.empty() && oldestFirst.front()->second.Time + SecondsKept < now) {
        const Whisper& whisper = oldestFirst.front()->second;
        const auto taken = bytes.find(whisper.Speaker);
        // The size must be taken off before the whisper is erased below.
        taken->second -= SizeOf(whisper);
        if (taken->second == 0) bytes.erase(taken);
        talks.erase(oldestFirst.front());
        oldestFirst.pop_front();
    }
}

}  // namespace vorlan
