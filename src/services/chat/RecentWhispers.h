#pragma once

#include "services/chat/ChatMessages.h"

#include <deque>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace vorlan {

// What two players have said to each other in the last minute, for whoever had no line just then. Words take of their speaker's
// place alone, so nobody pushes out what another one has said.
class RecentWhispers {
public:
    struct Whisper {
        double Time = 0;
        std::string Speaker, Version, Id, Text;
    };

    // What goes beyond the speaker's place isn't kept.
    void Keep(const std::string& listener, Whisper whisper);
    bool Contains(const std::string& speaker, const std::string& listener, const std::string& id) const;
    std::vector<const Whisper*> Between(const std::string& one, const std::string& other) const;  // in their order
    void ForgetOld(double now);

private:
    using Talks = std::multimap<std::pair<std::string, std::string>, Whisper>;  // by the two who talk

    Talks talks;
    std::deque<Talks::iterator> oldestFirst;
    std::map<std::string, size_t> bytes;  // of each speaker
};

}  // namespace vorlan
