#pragma once

#include "base/TaskThread.h"
#include "net/Limit.h"
#include "services/chat/ChatMessages.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

// Where strangers talk. There are only the channels that the content names. Nobody is heard who says more than a lively talk
// has, or more than can be sent to everybody who listens, and a few of the last lines are all that is remembered.
class PublicChannels {
public:
    // How the accounts call somebody, since a message may claim any name. None for whoever has no say. It may take a while.
    using NameOf = std::function<std::optional<std::string>(const std::string& userId)>;

    PublicChannels(const std::vector<std::string>& names, NameOf nameOf);

    bool Enter(const std::string& channel, int client);  // false where there is none, or no place
    void Leave(const std::string& channel, int client);
    void Leave(int client);  // all of them
    const std::set<int>& Listeners(const std::string& channel) const { return talks.at(channel).Listeners; }

    // Only clients of one version hear each other.
    void Say(int client, const std::string& userId, const std::string& version, const chat::Publish& line, double now);
    std::vector<chat::PublicMessage> LastLines(
        const std::string& channel, const std::string& version, int32_t count) const;

    struct News {
        std::string Version;
        chat::PublicMessages Messages;
    };
    std::vector<News> TakeNews(double now);

private:
    struct Line {
        std::string Version;
        chat::PublicMessage Message;
    };
    struct Talk {
        std::set<int> Listeners;
        std::deque<Line> Last, New;  // the newest at the end
        double NextTelling = 0;
    };
    struct Unnamed {  // until the accounts have answered
        Talk* Where;
        Line TheLine;
        std::future<std::optional<std::string>> Name;
    };
    static void Remember(Talk& talk, const Line& line);
    void HearAccounts();

    const NameOf nameOf;
    const std::string ownName;  // of this run, which the ids of lines begin with
    int64_t lineCount = 0;
    std::map<std::string, Talk> talks;  // by their channels
    std::deque<Unnamed> unnamed;
    Limit lines{10, std::chrono::seconds(1)};           // of one speaker in a channel
    Limit sent{3000, std::chrono::milliseconds(5)};     // kilobytes, to all who hear one speaker
    Limit allLines{30, std::chrono::milliseconds(50)};  // of a channel
    std::optional<TaskThread> clerk;                    // asks the accounts
};

}  // namespace vorlan
