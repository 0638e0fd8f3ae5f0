#include "menu/chat/FriendListRecord.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"
#include "player/account/StoredText.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(FriendListRecord, Component,
    (button, background, portrait, portraitGround, noPortrait, playerName, friendStatus, rating, action, actionIcon,
        actionIcons, friendStatusBackgrounds),
    ())

void FriendListRecord::Initialise(
    const std::string& id, const std::string& name, int itsRating, std::function<void()> onClick) {
    recordId = id;
    playerName->text = ToUpper(name);
    if (rating) rating->text = std::to_string(itsRating);
    clicked = button->onClick.Add(std::move(onClick));
    LoadPortrait();
}

// Who hasn't fought yet has no fighter to be known by.
void FriendListRecord::LoadPortrait() {
    constexpr const char* Key = PlayerTitleData::PLAYER_PROFILE_INFO;
    auto show = [self = Ref(*this)](const accounts::GetUserDataResult& result) {
        const auto profile = ReadText<PlayerTitleDataProfile>(result.Data, Key);
        const CharacterConfig* fighter = profile.PrimaryLegend.empty() ? nullptr : profile.PrimaryLegendConfig();
        if (!self || !fighter) return;
        self->portrait->sprite = fighter->previewImage;
        self->portrait->Object().SetActive(true);
        self->noPortrait->SetActive(false);
    };
    PlayFabManager::Client().Call(accounts::GetUserDataRequest{.PlayFabId = recordId, .Keys = {Key}}, show, {});
}

// Who is in a room himself asks others in; who isn't follows them.
std::string FriendListRecord::Action() const {
    if (status.Invitable()) return "invite";
    if (ChatFriendStatus::CanInviteFriends()) return "profile";
    if (status.Joinable()) return "join";
    return status.Spectatable() ? "watch" : "profile";
}

void FriendListRecord::UpdateFriendStatus(const ChatFriendStatus& newStatus) {
    status = newStatus;
    const bool isHidden = status.playerStatus == ChatPlayerStatus::Invisible;
    const ChatPlayerStatus shown = isHidden ? ChatPlayerStatus::Offline : status.playerStatus;
    friendStatus->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.status", EnumName(shown));
    const char* look = shown == ChatPlayerStatus::Offline ? "night" : "violet";
    if (background) background->look = isSelected ? "teal" : look;
    portraitGround->colour = portraitGround->bottomColour = friendStatusBackgrounds.at(std::string(EnumName(shown)));
    const std::string what = Action();
    if (action) action->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.actions", what);
    const auto icon = actionIcons.find(what);
    if (actionIcon && icon != actionIcons.end()) actionIcon->sprite = icon->second;
}

void ShowFriends(const std::map<std::string, accounts::FriendInfo>& friends, FriendRows& rows,
    const FriendListRecord& original, SceneObject& list, const std::function<void(const std::string& id)>& onClick) {
    std::erase_if(rows, [&](const auto& known) {
        const auto& [id, row] = known;
        if (friends.contains(id)) return !row;
        if (row) Destroy(&row->Object());
        return true;
    });
    for (const auto& [id, info] : friends) {
        Ref<FriendListRecord>& row = rows[id];
        if (!row) row = Instantiate(original, &list);
        row->Initialise(id, info.TitleDisplayName, LeaderboardData::RatingOf(info.Profile), [=] { onClick(id); });
        row->Object().SetActive(true);
    }
}

}  // namespace vorlan
