/*
 * A toggle for one region, which hands that region to the lobby browser when the player switches
 * it on. Initialise must come first, since it sets the region that OnToggled passes on.
 */
#include "menu/lobby/ServerSelectButton.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyBrowserManager.h"

namespace vorlan {

VORLAN_COMPONENT(ServerSelectButton, Component, (toggle, serverNameText), (OnToggled))

void ServerSelectButton::Initialise(CloudRegionCode itsRegion, ToggleGroup& group, const std::string& keyPrefix) {
    region = itsRegion;
    toggle->group = group;
    const std::string code(EnumName(region));
    serverNameText->text = ToUpper(LocalizationManager::GetLocalizedValueWithPrefix(keyPrefix, code, code));
}

void ServerSelectButton::Mark() { toggle->SetIsOn(true, false); }

void ServerSelectButton::OnToggled() {
    LobbyBrowserManager* browser = LobbyBrowserManager::Instance();
    // Being switched off is no choice of a region, so only the button that is now on asks for one.
    if (toggle->isOn && browser) browser->OnSwitchRegion(region);
}

}  // namespace vorlan
