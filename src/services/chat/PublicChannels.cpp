/*
 * A line spoken in a channel waits in a queue until a task thread has asked the accounts for its
 * speaker's name, and then joins the lines that the channel remembers and those still to be told.
 * Say fills the queue, and TakeNews empties it before it hands out what is due, so nobody hears
 * anything unless TakeNews is called again and again. Nothing here locks, so the caller must keep
 * the calls apart.
 */
#include "services/chat/PublicChannels.h"

#include "base/Log.h"

#include <algorithm>
#include <random>

namespace vorlan {

constexpr size_t MostListeners = 1000;
constexpr size_t MostUnnamed = 200;
constexpr size_t BytesAround = 300;  // a line, at most: names and ids
constexpr size_t MostTold = 30;      // at once, so that they fit into a message

// The count of lines starts at zero in each run, so this prefix keeps a new run's ids apart from
// those given out before.
static std::string NameByChance() {
    std::random_device random;
    return std::to_string(random()) + "." + std::to_string(random()) + ".";
}

PublicChannels::PublicChannels(const std::vector<std::string>& names, NameOf itsNameOf)
    : nameOf(std::move(itsNameOf)), ownName(NameByChance()) {
    for (const std::string& name : names) talks[name];
    // Say gets to the clerk only after it has found a channel, so without channels it isn't
    // needed.
    if (!talks.empty()) clerk.emplace();
}

bool PublicChannels::Enter(const std::string& channel, int client) {
    const auto talk = talks.find(channel);
    if (talk == talks.end()) return false;
    std::set<int>& listeners = talk->second.Listeners;
    if (listeners.size() < MostListeners) listeners.insert(client);
    // Whoever is in a full channel already gets true again.
    return listeners.contains(client);
}

void PublicChannels::Leave(const std::string& channel, int client) {
    if (const auto talk = talks.find(channel); talk != talks.end()) talk->second.Listeners.erase(client);
}

void PublicChannels::Leave(int client) {
    for (auto& [channel, talk] : talks) talk.Listeners.erase(client);
}

void PublicChannels::Say(
    int client, const std::string& userId, const std::string& version, const chat::Publish& line, double now) {
    const auto found = talks.find(line.Channel);
    if (found == talks.end() || !found->second.Listeners.contains(client) || unnamed.size() >= MostUnnamed) return;
    Talk& talk = found->second;
    // What counts is what goes out to all: 100 bytes of text for 50 listeners are 400 * 50 = 20000
    // bytes, so 20 kilobytes.
    const size_t bytes = (line.Text.size() + BytesAround) * talk.Listeners.size();
    // The channel's limit is asked last, so what the speaker's own limits refuse takes nothing
    // from the others.
    if (!lines.Take(userId + " " + line.Channel, now) || !sent.Take(userId, now, int64_t(bytes / 1000)) ||
        !allLines.Take(line.Channel, now))
        return;
    // The pointer to the talk holds, since no channel joins or leaves the map after the
    // constructor.
    unnamed.push_back(
        {&talk, {version, {.Sender = userId, .Text = line.Text, .Id = ownName + std::to_string(++lineCount)}},
            clerk->Do([this, userId] { return nameOf(userId); })});
}

// Nobody pushes out more than his own lines soon, also where the others can't hear him.
void PublicChannels::Remember(Talk& talk, const Line& line) {
    constexpr size_t MostLines = 100, MostOfOne = 10, MostBytes = 64 * 1024;
    std::deque<Line>& last = talk.Last;
    const auto isHis = [&](const Line& each) { return each.Message.Sender == line.Message.Sender; };
    if (std::ranges::count_if(last, isHis) >= ptrdiff_t(MostOfOne)) last.erase(std::ranges::find_if(last, isHis));
    last.push_back(line);
    size_t bytes = 0;
    for (const Line& each : last) bytes += each.Message.Text.size() + BytesAround;
    // With texts of 1000 bytes each line counts 1300, so 50 of them stay. A line that exceeds the
    // limit alone isn't kept either.
    for (; last.size() > MostLines || bytes > MostBytes; last.pop_front())
        bytes -= last.front().Message.Text.size() + BytesAround;
}

std::vector<chat::PublicMessage> PublicChannels::LastLines(
    const std::string& channel, const std::string& version, int32_t count) const {
    std::vector<chat::PublicMessage> found;
    const std::deque<Line>& last = talks.at(channel).Last;
    for (auto line = last.rbegin(); line != last.rend() && int32_t(found.size()) < count; ++line)
        if (line->Version == version) found.push_back(line->Message);
    std::ranges::reverse(found);
    return found;
}

// In the order in which they were said.
void PublicChannels::HearAccounts() {
    // A name that is still awaited holds back all lines behind it, in other channels too.
    for (; !unnamed.empty() && HasAnswer(unnamed.front().Name); unnamed.pop_front()) {
        Unnamed& said = unnamed.front();
        try {
            const std::optional<std::string> name = said.Name.get();
            if (!name) continue;
            said.TheLine.Message.Name = *name;
            // Remember copies the line, so it must come before the move.
            Remember(*said.Where, said.TheLine);
            said.Where->New.push_back(std::move(said.TheLine));
        } catch (const std::exception& error) {
            LogWarning("Nobody knows who speaks, so he isn't heard: {0}", error.what());
        }
    }
}

// What comes within a second is told together.
std::vector<PublicChannels::News> PublicChannels::TakeNews(double now) {
    HearAccounts();
    std::vector<News> all;
    for (auto& [channel, talk] : talks) {
        if (talk.New.empty() || now < talk.NextTelling) continue;
        talk.NextTelling = now + 1;
        std::map<std::string, News> byVersion;
        for (size_t left = MostTold; left > 0 && !talk.New.empty(); --left, talk.New.pop_front()) {
            Line& line = talk.New.front();
            News& news = byVersion.try_emplace(line.Version, News{line.Version, {channel, {}}}).first->second;
            news.Messages.Messages.push_back(std::move(line.Message));
        }
        for (auto& [version, news] : byVersion) all.push_back(std::move(news));
    }
    return all;
}

}  // namespace vorlan
