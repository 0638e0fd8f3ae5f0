/*
 * Keeps the talks in a list with one entry for each channel name, and reads and writes that list
 * whole under a single key. Changes stay in memory until Save is called. What adds to a talk goes
 * through Open, which makes a missing entry. A line of the player's own passes from Unsaid to
 * Unsure by TakeUnsaid and leaves there by Trust, while ForgetUnsaid empties both.
 */
#include "menu/chat/ChatHistory.h"

#include "engine/objects/Engine.h"
#include "engine/platform/StoredRecord.h"

#include <algorithm>

namespace vorlan {

constexpr const char* Key = "ChatHistory";

static JsonDateTime Now() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    constexpr auto Start = std::chrono::sys_days{std::chrono::year{1601} / 1 / 1};
    // One second after Start gives 10000000; anything finer than a tick is cut off.
    return {std::chrono::duration_cast<Ticks>(Engine::Current().time.Utc() - Start).count()};
}

ChatHistory ChatHistory::Load() { return ReadCopy<ChatHistory>(Key).value_or(ChatHistory()); }

void ChatHistory::Save() const { WriteCopy(Key, *this); }

const ChatChannelHistory* ChatHistory::Find(const std::string& channel) const {
    auto found = std::ranges::find(History, channel, &ChatChannelHistory::ChannelName);
    return found == History.end() ? nullptr : &*found;
}

ChatChannelHistory& ChatHistory::Open(const std::string& channel) {
    auto entry = std::ranges::find(History, channel, &ChatChannelHistory::ChannelName);
    // The new entry goes to the end, and the reference returned holds only until History grows or
    // shrinks again.
    if (entry == History.end()) entry = History.insert(entry, {.ChannelName = channel});
    return *entry;
}

static void KeepLast(std::vector<std::string>& texts, size_t count) {
    // With 5 texts and a count of 3 the first 2 go. Without the check, the range to erase would
    // end before a shorter list begins.
    if (texts.size() > count) texts.erase(texts.begin(), texts.end() - std::ptrdiff_t(count));
}

void ChatHistory::Add(const std::string& channel, const std::vector<std::string>& lines, size_t linesKept) {
    ChatChannelHistory& talk = Open(channel);
    talk.LastMessageDate = Now();
    talk.Messages.insert(talk.Messages.end(), lines.begin(), lines.end());
    KeepLast(talk.Messages, linesKept);
}

void ChatHistory::AddUnsaid(const std::string& channel, UnsaidLine line) {
    ChatChannelHistory& talk = Open(channel);
    talk.LastMessageDate = Now();
    talk.Unsaid.push_back(std::move(line));
}

bool ChatHistory::TakeUnsaid(const std::string& channel, const std::string& id) {
    ChatChannelHistory& talk = Open(channel);
    const auto line = std::ranges::find(talk.Unsaid, id, &UnsaidLine::Id);
    // A line that was moved earlier still counts, so the same id gives true again until Trust
    // drops it.
    if (line == talk.Unsaid.end()) return std::ranges::count(talk.Unsure, id, &UnsaidLine::Id) > 0;
    talk.Unsure.push_back(std::move(*line));
    talk.Unsaid.erase(line);
    return true;
}

void ChatHistory::Trust(const std::string& channel, const std::string& id) {
    std::erase_if(Open(channel).Unsure, [&](const UnsaidLine& line) { return line.Id == id; });
}

bool ChatHistory::ForgetUnsaid(const std::string& channels, const std::set<std::string>& others) {
    bool isForgotten = false;
    for (ChatChannelHistory& talk : History) {
        const std::string& name = talk.ChannelName;
        // With channels "p-" and others {"7"}, "p-7" is passed over and "p-8" loses its lines. The
        // prefix is tested first because substr throws when a name is shorter than it.
        if (!name.starts_with(channels) || others.contains(name.substr(channels.size()))) continue;
        // The right side of |= runs even when isForgotten is already true, so both lists are
        // emptied.
        for (auto* lines : {&talk.Unsaid, &talk.Unsure}) isForgotten |= !std::exchange(*lines, {}).empty();
    }
    return isForgotten;
}

bool ChatHistory::Hear(const std::string& channel, const std::string& id) {
    constexpr size_t MostInAMinute = 140;  // the service lets no more through, and tells nothing older again
    std::vector<std::string>& heard = Open(channel).HeardIds;
    if (std::ranges::count(heard, id) > 0) return false;
    heard.push_back(id);
    KeepLast(heard, MostInAMinute);
    return true;
}

// The colon is part of the test: from "Ann" to "Eve", "Ann: hi" becomes "Eve: hi" and "Anna: hi"
// stays.
void ChatHistory::Rename(const std::string& channels, const std::string& before, const std::string& now) {
    for (ChatChannelHistory& talk : History)
        for (std::string& line : talk.Messages)
            if (talk.ChannelName.starts_with(channels) && line.starts_with(before + ": "))
                line.replace(0, before.size(), now);
}

bool ChatHistory::SetUnread(const std::string& channel, bool isUnread) {
    auto entry = std::ranges::find(History, channel, &ChatChannelHistory::ChannelName);
    return entry != History.end() && std::exchange(entry->IsUnread, isUnread) != isUnread;
}

// HeardIds stay, so a whisper told again is still known; Remove drops them with the entry.
void ChatHistory::Clear(const std::string& channel) {
    auto entry = std::ranges::find(History, channel, &ChatChannelHistory::ChannelName);
    if (entry != History.end()) entry->Messages.clear();
}

void ChatHistory::Remove(const std::string& channel) {
    std::erase_if(History, [&](const ChatChannelHistory& entry) { return entry.ChannelName == channel; });
}

}  // namespace vorlan
