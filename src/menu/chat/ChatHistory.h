#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

// A point in time: tenths of microseconds since the year 1601.
struct JsonDateTime {
    int64_t value = 0;
};
VORLAN_DESCRIBE(JsonDateTime, (), (value))

// What the player has written and hasn't heard himself say yet, since he may have no line.
struct UnsaidLine {
    std::string Id;
    std::string Text;
};
VORLAN_DESCRIBE(UnsaidLine, (), (Id, Text))

struct ChatChannelHistory {
    std::string ChannelName;
    JsonDateTime LastMessageDate;
    std::vector<std::string> Messages;  // one line each
    bool IsUnread = false;              // something in it
    std::vector<std::string> HeardIds;  // of the last whispers, which may be told again
    std::vector<UnsaidLine> Unsaid;     // stand below the others
    std::vector<UnsaidLine> Unsure;     // said, but the friend may have been gone already
};
VORLAN_DESCRIBE(ChatChannelHistory, (), (ChannelName, LastMessageDate, Messages, IsUnread, HeardIds, Unsaid, Unsure))

// What was said lately, as this device remembers it.
struct ChatHistory {
    std::vector<ChatChannelHistory> History;

    static ChatHistory Load();
    void Save() const;

    const ChatChannelHistory* Find(const std::string& channel) const;
    void Add(const std::string& channel, const std::vector<std::string>& lines, size_t linesKept);
    void AddUnsaid(const std::string& channel, UnsaidLine line);
    bool TakeUnsaid(
        const std::string& channel, const std::string& id);         // it is said now; false when it is no such line
    void Trust(const std::string& channel, const std::string& id);  // that the friend has heard it
    bool Hear(const std::string& channel, const std::string& id);   // false when it was heard before
    // In channels that begin so and don't end with any of these players. False when there is nothing.
    bool ForgetUnsaid(const std::string& channels, const std::set<std::string>& others);
    // In channels that begin so, whoever was called `before` is called `now`.
    void Rename(const std::string& channels, const std::string& before, const std::string& now);
    bool SetUnread(const std::string& channel, bool isUnread);  // false when that was known
    void Clear(const std::string& channel);                     // a talk that goes on
    void Remove(const std::string& channel);                    // one that is over

private:
    ChatChannelHistory& Open(const std::string& channel);
};
VORLAN_DESCRIBE(ChatHistory, (), (History))

}  // namespace vorlan
