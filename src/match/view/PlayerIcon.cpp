/*
 * Fills whichever parts an icon has from the values of one player and remembers his id. An icon
 * for the player at this device fills itself after login. When his name changes, an icon that
 * shows his account is filled again. A reset sends empty values through the same path.
 */
#include "match/view/PlayerIcon.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(PlayerIcon, Component,
    (debug, usePlayerInformation, icon, border, playerName, playerId, editPlayerNameButton), (ResetIcon))

void PlayerIcon::OnStart() {
    if (usePlayerInformation && PlayFabManager::Instance())
        loggedIn = PlayFabManager::Instance()->AttachOnFullyLoggedIn([this] { ShowOwnAccount(); });
    nameChanged = VorlanManager::Instance()->OnPlayerNameChanged.Add([this] {
        if (IsPlayerAccount()) ShowOwnAccount();
    });
}

void PlayerIcon::ShowOwnAccount() {
    const PlayFabAccount& account = PlayFabAccount::Instance();
    UpdateUsingConfig(nullptr, account.TotalValueToDateInUSD(), VorlanManager::PlayerName(), account.PlayFabId);
}

bool PlayerIcon::IsPlayerAccount() const {
    // An empty id is nobody's: a reset icon must not match an account that has no id yet.
    return !accountId.empty() && accountId == PlayFabAccount::Instance().PlayFabId;
}

void PlayerIcon::UpdateUsingConfig(
    Sprite* iconSprite, uint32_t valueToDate, const std::string& name, const std::string& id) {
    const VorlanManager& root = *VorlanManager::Instance();
    // Set first, since IsPlayerAccount compares it below to decide about the edit button.
    accountId = id;
    if (icon) {
        icon->sprite = iconSprite ? Ref<Sprite>(iconSprite) : root.defaultIconSprite;
        icon->SetEnabled(bool(icon->sprite));
    }
    root.SetPlayerIconSprite(border.Get(), valueToDate);
    if (playerName) {
        playerName->hasMarkup = false;  // others choose their names
        playerName->text = ToUpper(name);
    }
    if (playerId) playerId->text = id;
    SetShown(editPlayerNameButton, IsPlayerAccount());
}

}  // namespace vorlan
