/*
 * Keeps the friends a room is waiting for and calls Changed when the list alters. An invited
 * friend starts as Waiting and leaves that state by an answer through End or by time through Wait;
 * Read then keeps the outcome for a while before dropping it. Friends on their way come from
 * Expect instead and vanish without an outcome. No clock runs in here: the owner has to pass in
 * the seconds.
 */
#include "menu/chat/RoomInvitations.h"

#include <algorithm>
#include <utility>

namespace vorlan {

static bool IsWaiting(const InvitedFriend& invited) { return invited.state == InvitationState::Waiting; }

static void Change(InvitedFriend& invited, InvitationState state) {
    invited.state = state;
    // One counter serves both waiting and reading. Left at 33, it would be past the 6 seconds of
    // Read at once.
    invited.seconds = 0;
}

bool RoomInvitations::Has(const std::string& friendId, InvitationState state) const {
    const auto found = std::ranges::find(friends, friendId, &InvitedFriend::friendId);
    return found != friends.end() && found->state == state;
}

const InvitedFriend* RoomInvitations::FirstAwaited() const {
    const auto found = std::ranges::find_if(friends, &InvitedFriend::MayCome);
    return found == friends.end() ? nullptr : &*found;
}

int RoomInvitations::AwaitedCount() const { return int(std::ranges::count_if(friends, &InvitedFriend::MayCome)); }

void RoomInvitations::Add(const std::string& friendId, const std::string& name) {
    // An id stands in the list once at most, which the lookups by id rely on. Asking again starts
    // the time anew.
    std::erase_if(friends, [&](const InvitedFriend& invited) { return invited.friendId == friendId; });
    friends.push_back({.friendId = friendId, .name = name});
    Changed.Call();
}

static bool Contains(const std::vector<ExpectedPlayer>& players, const std::string& userId) {
    return std::ranges::find(players, userId, &ExpectedPlayer::UserId) != players.end();
}

// For whom the player doesn't want to wait he needn't.
void RoomInvitations::Expect(const std::vector<ExpectedPlayer>& players) {
    const std::vector<ExpectedPlayer> before = std::exchange(expected, players);
    if (players == before) return;
    std::erase_if(friends, [&](const InvitedFriend& invited) {
        return invited.state == InvitationState::OnHisWay && !Contains(players, invited.friendId);
    });
    for (const ExpectedPlayer& player : players) {
        // Whoever was in the last list isn't added again, so a friend taken out by Remove stays
        // out until a list without him has come between.
        if (Contains(before, player.UserId)) continue;
        std::erase_if(friends, [&](const InvitedFriend& invited) { return invited.friendId == player.UserId; });
        friends.push_back({.friendId = player.UserId, .name = player.Name, .state = InvitationState::OnHisWay});
    }
    Changed.Call();
}

void RoomInvitations::End(const std::string& friendId, InvitationState why) {
    const auto invited = std::ranges::find(friends, friendId, &InvitedFriend::friendId);
    // An answer that comes after the time is up changes nothing.
    if (invited == friends.end() || !IsWaiting(*invited)) return;
    Change(*invited, why);
    Changed.Call();
}

void RoomInvitations::Remove(const std::string& friendId) {
    if (std::erase_if(friends, [&](const InvitedFriend& invited) { return invited.friendId == friendId; }))
        Changed.Call();
}

void RoomInvitations::Wait(double seconds) {
    constexpr double SecondsOnTheWay = 3;  // there and back
    constexpr double SecondsToFollow = 90;
    const auto hasStayedAway = [=](InvitedFriend& invited) {
        return invited.state == InvitationState::OnHisWay && (invited.seconds += seconds) >= SecondsToFollow;
    };
    bool hasEnded = std::erase_if(friends, hasStayedAway) > 0;
    for (InvitedFriend& invited : friends) {
        // With 30 seconds to answer and 3 on the way, an invitation ends at 33.
        if (!IsWaiting(invited) || (invited.seconds += seconds) < SecondsToAnswer + SecondsOnTheWay) continue;
        Change(invited, InvitationState::Unanswered);
        hasEnded = true;
    }
    if (hasEnded) Changed.Call();
}

void RoomInvitations::Read(double seconds) {
    constexpr double SecondsToRead = 6;
    const auto isRead = [=](InvitedFriend& invited) {
        return !invited.MayCome() && (invited.seconds += seconds) >= SecondsToRead;
    };
    if (std::erase_if(friends, isRead)) Changed.Call();
}

}  // namespace vorlan
