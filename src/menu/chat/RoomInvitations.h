#pragma once

#include "base/Listeners.h"
#include "services/rooms/ExpectedPlayer.h"

#include <string>
#include <vector>

namespace vorlan {

enum class InvitationState { OnHisWay, Waiting, Refused, Unanswered, Offline };

// Whom the player has asked into his room, or who comes by himself from their last match.
struct InvitedFriend {
    std::string friendId;
    std::string name;
    InvitationState state = InvitationState::Waiting;
    double seconds = 0;       // that it has been so
    bool isOfOthers = false;  // somebody else in the room has asked him

    bool MayCome() const { return state == InvitationState::OnHisWay || state == InvitationState::Waiting; }
};

// All of them, until each has come or it has been read why he doesn't.
class RoomInvitations {
public:
    static constexpr float SecondsToAnswer = 30;

    Listeners<> Changed;

    const std::vector<InvitedFriend>& Friends() const { return friends; }
    bool IsWaitingFor(const std::string& friendId) const { return Has(friendId, InvitationState::Waiting); }
    bool IsOnHisWay(const std::string& friendId) const { return Has(friendId, InvitationState::OnHisWay); }
    const InvitedFriend* FirstAwaited() const;  // who may still come
    int AwaitedCount() const;

    void Add(const std::string& friendId, const std::string& name);
    void Expect(const std::vector<ExpectedPlayer>& players);     // nobody else is on his way
    void End(const std::string& friendId, InvitationState why);  // nothing for whoever isn't waited for
    void Remove(const std::string& friendId);
    void Wait(double seconds);  // for answers, and for whoever is on his way. He may have left his machine there
    void Read(double seconds);  // what has come of them

private:
    bool Has(const std::string& friendId, InvitationState state) const;

    std::vector<InvitedFriend> friends;
    std::vector<ExpectedPlayer> expected;
};

}  // namespace vorlan
