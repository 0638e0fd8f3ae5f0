/*
 * Opens a popup when VorlanManager calls for an update, and gives its button the address of the
 * store for this platform.
 */
#include "menu/notices/UpdatePopup.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(UpdatePopup, Component, (debug, popup, gotoStoreButton), ())

void UpdatePopup::OnCreate() {
    asked = VorlanManager::Instance()->updatePopup.Add([this] { ShowUpdatePopup(); });
}

void UpdatePopup::ShowUpdatePopup() {
    popup->SetActive(true);
    gotoStoreButton->url = GetGotoStoreUrl();
    // An empty address means a platform without a store here, so the button is hidden and the
    // message stands alone.
    gotoStoreButton->Object().SetActive(!gotoStoreButton->url.empty());
}

std::string UpdatePopup::GetGotoStoreUrl() {
    const std::string platform = VorlanManager::PlatformName();
    if (platform == "Android") return "market://details?id=games.vorlan";
    if (platform == "IOS") return "itms-apps://itunes.apple.com/app/id" + VorlanManager::Instance()->iosAppId;
    return "";
}

}  // namespace vorlan
