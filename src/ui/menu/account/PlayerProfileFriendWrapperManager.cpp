/*
 * Switches between two wrappers on a player's profile: one for a friend, one for somebody who
 * isn't. UpdateUsingProfile has to run first, because it stores the profile from which the button
 * handlers take their id and name. Adding or removing goes to the cloud script; its answer calls
 * RefreshComponent, which fetches the friends list and then runs UpdateUsingProfile again on the
 * stored profile.
 */
#include "ui/menu/account/PlayerProfileFriendWrapperManager.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(PlayerProfileFriendWrapperManager, Component,
    (debug, isFriendWrapper, isNotAFriendWrapper, notChattableMls), (OnAddFriend, OnChatWithFriend, OnRemoveFriend))

void PlayerProfileFriendWrapperManager::HideAll() {
    isFriendWrapper->SetActive(false);
    isNotAFriendWrapper->SetActive(false);
}

void PlayerProfileFriendWrapperManager::UpdateUsingProfile(const accounts::PlayerProfileModel& shown) {
    player = shown;
    const bool isOwn = player.PlayerId == PlayFabAccount::Instance().PlayFabId;
    const bool isFriend = PlayFabManager::Instance()->IsFriend(player.PlayerId);
    // On the player's own profile both conditions fail, so neither wrapper is shown.
    isFriendWrapper->SetActive(!isOwn && isFriend);
    isNotAFriendWrapper->SetActive(!isOwn && !isFriend);
}

void PlayerProfileFriendWrapperManager::RefreshComponent() {
    // The id is the one shown when the list was asked for. If another profile has been opened
    // before the answer comes, the ids differ and this answer changes nothing.
    auto show = [self = Ref(this), id = player.PlayerId](const PlayFabManager::Friends&) {
        if (self && self->player.PlayerId == id) self->UpdateUsingProfile(self->player);
    };
    PlayFabManager::Instance()->GetFriendsList(true, show, {});
}

void PlayerProfileFriendWrapperManager::OnAddFriend() {
    PlayFabCloudScriptManager::Instance()->SendFriendRequest(
        {.FriendPlayFabId = player.PlayerId}, [self = Ref(this)](const accounts::FriendRequestResult&) {
            if (self) self->RefreshComponent();
        });
}

void PlayerProfileFriendWrapperManager::OnRemoveFriend() {
    PlayFabCloudScriptManager::Instance()->RemoveFriend({.FriendPlayFabId = player.PlayerId}, player.DisplayName,
        [self = Ref(this)](const accounts::RemoveFriendRequestResult&) {
            if (self) self->RefreshComponent();
        });
}

// There is no chat yet that could say whether he is there.
void PlayerProfileFriendWrapperManager::OnChatWithFriend() {
    VorlanManager::Instance()->ShowToast(
        LocalizationManager::GetLocalizedValue(notChattableMls), "", {}, ToastLocation::Bottom);
}

}  // namespace vorlan
