#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <string>
#include <vector>

namespace vorlan {

// A point in time: tenths of microseconds since the year 1601.
struct JsonDateTime {
    int64_t value = 0;
};
VORLAN_DESCRIBE(JsonDateTime, (), (value))

struct ChatChannelHistory {
    std::string ChannelName;
    JsonDateTime LastMessageDate;
    std::vector<std::string> Messages;  // one line each
    bool IsUnread = false;              // something in it
};
VORLAN_DESCRIBE(ChatChannelHistory, (), (ChannelName, LastMessageDate, Messages, IsUnread))

// What was said lately, as this device remembers it.
struct ChatHistory {
    std::vector<ChatChannelHistory> History;

    static ChatHistory Load();
    void Save() const;

    const ChatChannelHistory* Find(const std::string& channel) const;
    void Add(const std::string& channel, const std::vector<std::string>& lines, size_t linesKept);
    // In channels that begin so, whoever was called `before` is called `now`.
    void Rename(const std::string& channels, const std::string& before, const std::string& now);
    bool SetUnread(const std::string& channel, bool isUnread);  // false when that was known
    void Clear(const std::string& channel);                     // a talk that goes on
    void Remove(const std::string& channel);                    // one that is over
};
VORLAN_DESCRIBE(ChatHistory, (), (History))

}  // namespace vorlan
