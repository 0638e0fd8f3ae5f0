#pragma once

#include "base/Listeners.h"

#include <string>
#include <vector>

namespace vorlan {

enum class InvitationState { Waiting, Refused, Unanswered, Offline };

// A friend whom the player has asked into his room.
struct InvitedFriend {
    std::string friendId;
    InvitationState state = InvitationState::Waiting;
    double seconds = 0;  // that it has been so
};

// All of them, until each has come or it has been read why he doesn't.
class RoomInvitations {
public:
    static constexpr float SecondsToAnswer = 30;

    Listeners<> Changed;

    const std::vector<InvitedFriend>& Friends() const { return friends; }
    bool IsWaitingFor(const std::string& friendId) const;
    int WaitingCount() const;

    void Add(const std::string& friendId);
    void End(const std::string& friendId, InvitationState why);  // nothing for whoever isn't waited for
    void Remove(const std::string& friendId);
    void Wait(double seconds);  // for answers
    void Read(double seconds);  // what has come of them

private:
    InvitedFriend* FindWaiting(const std::string& friendId);

    std::vector<InvitedFriend> friends;
};

}  // namespace vorlan
