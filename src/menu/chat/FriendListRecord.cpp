/*
 * Fills the rows of a friend list and works out what a press on each one does. ShowFriends matches
 * the rows to the friends and has Initialise fill them; UpdateFriendStatus then stores a status
 * and shows it together with the first of WaysToMeet. Initialise has to come first, because the
 * ways are looked up by the recordId that it sets. Arrange puts finished rows in order.
 */
#include "menu/chat/FriendListRecord.h"

#include "app/Alphabet.h"
#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(FriendListRecord, Component,
    (button, background, portrait, portraitGround, noPortrait, playerName, friendStatus, rating, action, actionIcon,
        actionIcons, friendStatusBackgrounds),
    ())

void FriendListRecord::Initialise(const accounts::FriendInfo& info, std::function<void()> onClick) {
    recordId = info.FriendPlayFabId;
    button->unread.unreadMessageIds = {recordId};
    playerName->text = ToUpper(info.TitleDisplayName);
    // Taken from the name in capitals, so "ann" and "Ann" get the same place.
    placeInAlphabet = PlaceInAlphabet(playerName->text);
    SetText(rating, InThousands(LeaderboardData::RatingOf(info.Profile)));
    clicked = button->onClick.Add(std::move(onClick));
    ShowPortrait(info.Profile.AvatarUrl, *portrait, *noPortrait);
}

// Who is still at his lessons may have no fighter to be known by.
void ShowPortrait(const std::string& avatar, Image& portrait, SceneObject& noPortrait) {
    auto* sprite = AssetLibrary::Current().Load<Sprite>(avatar);
    // Without a sprite the portrait keeps its former one, but the next line hides it.
    if (sprite) portrait.sprite = sprite;
    portrait.Object().SetActive(sprite);
    noPortrait.SetActive(!sprite);
}

bool IsInSameRoom(const std::string& friendId) {
    return std::ranges::any_of(PhotonExtensionMethods::Realtime().OtherPlayers(),
        [&](const RoomMember* other) { return PhotonExtensionMethods::GetUserId(*other) == friendId; });
}

// front() needs at least one entry, and WaysToMeet returns one on every path.
std::string FriendListRecord::Action() const { return WaysToMeet(recordId, status).front(); }

// Who is in a room with others asks friends in; who isn't follows them. A friend may have come the moment before.
std::vector<std::string> WaysToMeet(const std::string& friendId, const ChatFriendStatus& status) {
    if (IsInSameRoom(friendId)) return {"here"};
    const RoomInvitations& invitations = PhotonChatManager::Instance()->Invitations;
    if (invitations.IsOnHisWay(friendId)) return {"coming"};
    std::vector<std::string> ways;
    const std::string& wayToHim = status.message.Message;
    // He has just left this room, and nobody has told of it yet.
    const bool wasHere = !wayToHim.empty() && wayToHim == MatchManager::GetJoinRoomMessage(RoomTypes::CustomRoom);
    if (invitations.IsWaitingFor(friendId)) ways.emplace_back("invited");
    else if (wasHere || status.Invitable()) ways.emplace_back("invite");
    // His status still points to this room, so following it would lead back here. The list already
    // holds "invited" or "invite".
    if (wasHere) return ways;
    if (ChatFriendStatus::CanFollowFriends()) {
        const bool mayReturn = MatchManager::Instance()->MayReturnBy(status.message.Message);
        if (mayReturn) ways.emplace_back("back");
        // A friend in a room that shows its way gets both "join" and "watch"; one who is playing
        // gets only "watch". "begins" needs a room without a way, so it never stands beside these
        // two.
        if (!mayReturn && status.Joinable()) ways.emplace_back("join");
        if (!mayReturn && status.Spectatable()) ways.emplace_back("watch");
        if (status.IsAboutToFight()) ways.emplace_back("begins");
    }
    if (ways.empty()) ways.emplace_back("profile");
    return ways;
}

void FriendListRecord::UpdateFriendStatus(const ChatFriendStatus& newStatus) {
    // The true status is kept for Action, while the text and colours below show an invisible
    // friend as offline. Set isSelected before this call, since the look is chosen here.
    status = newStatus;
    const bool isHidden = status.playerStatus == ChatPlayerStatus::Invisible;
    const ChatPlayerStatus shown = isHidden ? ChatPlayerStatus::Offline : status.playerStatus;
    friendStatus->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.status", EnumName(shown));
    const char* look = shown == ChatPlayerStatus::Offline ? "night" : "violet";
    if (background) background->look = isSelected ? "teal" : look;
    // at() throws for a missing name, so the map needs an entry for each status that can be shown.
    // An action without an icon merely leaves the old one in place.
    portraitGround->colour = portraitGround->bottomColour = friendStatusBackgrounds.at(std::string(EnumName(shown)));
    const std::string what = Action();
    if (action) action->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.actions", what);
    const auto icon = actionIcons.find(what);
    if (actionIcon && icon != actionIcons.end()) actionIcon->sprite = icon->second;
}

void Arrange(const std::vector<FriendListRecord*>& rows, int first) {
    std::vector<int> before;
    // All places are read before the first move, because moving one row shifts others. Rows from
    // places 5, 3, 4 with first = 3 go to 3, 4, 5, and all three count as just appeared; rows
    // already in place don't.
    for (const FriendListRecord* row : rows) before.push_back(row->Object().SiblingIndex());
    for (int i = 0; i < int(rows.size()); ++i) rows[size_t(i)]->Object().SetSiblingIndex(first + i);
    for (int i = 0; i < int(rows.size()); ++i)
        if (before[size_t(i)] != first + i) HaveJustAppeared(rows[size_t(i)]->Object());
}

void ShowFriends(const std::map<std::string, accounts::FriendInfo>& friends, FriendRows& rows,
    const FriendListRecord& original, SceneObject& list, const std::function<void(const std::string& id)>& onClick) {
    // With rows for A and B and friends B and C, A's row is destroyed, B's stays and C gets a copy
    // below. An entry whose row is gone is dropped too, and made anew if he is still a friend.
    std::erase_if(rows, [&](const auto& known) {
        const auto& [id, row] = known;
        if (friends.contains(id)) return !row;
        if (row) Destroy(&row->Object());
        return true;
    });
    for (const auto& [id, info] : friends) {
        Ref<FriendListRecord>& row = rows[id];
        if (!row) row = Instantiate(original, &list);
        // The id and onClick are captured by copy, since the press comes long after this loop and
        // its arguments are gone.
        row->Initialise(info, [=] { onClick(id); });
        row->Object().SetActive(true);
    }
}

}  // namespace vorlan
