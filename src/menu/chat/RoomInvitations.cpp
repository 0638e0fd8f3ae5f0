#include "menu/chat/RoomInvitations.h"

#include <algorithm>

namespace vorlan {

static bool IsWaiting(const InvitedFriend& invited) { return invited.state == InvitationState::Waiting; }

InvitedFriend* RoomInvitations::FindWaiting(const std::string& friendId) {
    auto found = std::ranges::find(friends, friendId, &InvitedFriend::friendId);
    return found == friends.end() || !IsWaiting(*found) ? nullptr : &*found;
}

bool RoomInvitations::IsWaitingFor(const std::string& friendId) const {
    return std::ranges::any_of(
        friends, [&](const InvitedFriend& invited) { return IsWaiting(invited) && invited.friendId == friendId; });
}

int RoomInvitations::WaitingCount() const { return int(std::ranges::count_if(friends, IsWaiting)); }

void RoomInvitations::Add(const std::string& friendId) {
    std::erase_if(friends, [&](const InvitedFriend& invited) { return invited.friendId == friendId; });
    friends.push_back({.friendId = friendId});
    Changed.Call();
}

void RoomInvitations::End(const std::string& friendId, InvitationState why) {
    InvitedFriend* invited = FindWaiting(friendId);
    if (!invited) return;
    *invited = {.friendId = friendId, .state = why};
    Changed.Call();
}

void RoomInvitations::Remove(const std::string& friendId) {
    if (std::erase_if(friends, [&](const InvitedFriend& invited) { return invited.friendId == friendId; }))
        Changed.Call();
}

void RoomInvitations::Wait(double seconds) {
    constexpr double SecondsOnTheWay = 3;  // there and back
    bool hasEnded = false;
    for (InvitedFriend& invited : friends) {
        if (!IsWaiting(invited) || (invited.seconds += seconds) < SecondsToAnswer + SecondsOnTheWay) continue;
        invited = {.friendId = invited.friendId, .state = InvitationState::Unanswered};
        hasEnded = true;
    }
    if (hasEnded) Changed.Call();
}

void RoomInvitations::Read(double seconds) {
    constexpr double SecondsToRead = 6;
    const auto isRead = [=](InvitedFriend& invited) {
        return !IsWaiting(invited) && (invited.seconds += seconds) >= SecondsToRead;
    };
    if (std::erase_if(friends, isRead)) Changed.Call();
}

}  // namespace vorlan
