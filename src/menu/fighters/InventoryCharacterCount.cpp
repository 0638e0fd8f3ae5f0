/*
 * Writes the label anew at the start, when the login completes and when the player's characters
 * are retrieved, by counting both lists afresh; without a label nothing is subscribed to.
 */
#include "menu/fighters/InventoryCharacterCount.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryCharacterCount, Component, (characterAmountText), ())

void InventoryCharacterCount::OnStart() {
    if (!characterAmountText) return;
    if (PlayFabManager* backend = PlayFabManager::Instance()) {
        // Once the login is complete there is nothing to wait for, and the call below shows the
        // count.
        if (!backend->FullyLoggedIn()) loggedIn = backend->AttachOnFullyLoggedIn([this] { UpdateText(); });
        retrieved = backend->OnUserCharactersRetrieved.Add([this](auto&) { UpdateText(); });
    }
    UpdateText();
}

void InventoryCharacterCount::UpdateText() const {
    const size_t own = VorlanManager::UnlockedCharacters().size(), all = VorlanManager::EnabledCharacters().size();
    characterAmountText->text = Format("{0}/{1}", {std::to_string(own), std::to_string(all)});
}

}  // namespace vorlan
