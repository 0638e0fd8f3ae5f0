/*
 * Chooses between the buttons for a friend and those for a stranger, and hides both sets on the
 * player's own profile. The profile shown last is kept as a copy, from which the button handlers
 * take the id and name. Once adding or removing somebody is answered, the friends list is fetched
 * anew and the choice is made again from it.
 */
#include "menu/account/PlayerProfileFriendWrapperManager.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chat/ChatGuiController.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "ui/MenuManager.h"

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
    isFriendWrapper->SetActive(!isOwn && isFriend);
    isNotAFriendWrapper->SetActive(!isOwn && !isFriend);
    // On the own profile this picks the stranger's wrapper, but no button is looked for there.
    const Ref<SceneObject>& shownWrapper = isFriend ? isFriendWrapper : isNotAFriendWrapper;
    auto* button = isOwn ? nullptr : shownWrapper->GetComponentInChildren<Selectable>();
    // A button that can't be reached now, such as one under a popup, must not take the selection.
    if (button && EventSystem::CanReach(*button)) button->Select();
}

void PlayerProfileFriendWrapperManager::RefreshComponent() {
    // Another profile may be open by the time the list comes. The id from the time of asking is
    // compared, so that a late answer changes nothing.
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

void PlayerProfileFriendWrapperManager::OnChatWithFriend() {
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    // The status is looked up at the click, since the friend may have left after his profile was
    // drawn.
    if (chat.IsChattableStatus(chat.StatusOf(player.PlayerId).playerStatus))
        MenuManager::Get<ChatGuiController>()->OnShowPopup(player.PlayerId, true);
    else VorlanManager::Instance()->ShowToast(notChattableMls, true, {}, ToastLocation::Bottom);
}

}  // namespace vorlan
