/*
 * Shows a screen and leads back from it. ShowScreen stores how many steps back the screen is
 * worth, and OnBackClicked later hands that number to the shared screen manager.
 */
#include "ui/ScreenAbstract.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ScreenAbstract, Component, (screenConfig, onBackClickedAmount), (OnBackClicked, ShowScreen))

std::string ScreenAbstract::HistoryName() const {
    const std::string& name = screenConfig.history.historyName;
    return name.empty() ? Object().name : name;
}

bool ScreenAbstract::NoInternetWhileRequired() const {
    return screenConfig.internetRequired && !VorlanManager::HasInternet();
}

// One that is still on its way out turns round.
void ScreenAbstract::ShowScreen(int backClickedAmount) {
    onBackClickedAmount = backClickedAmount;
    MenuManager* menu = MenuManager::Instance();
    if (menu && menu->IsSlidingOut(Object())) menu->SlideTo(Object());
    else Object().SetActive(true);
}

void ScreenAbstract::OnBackClicked() {
    MenuManager* menu = MenuManager::Instance();
    // With nobody to go back through, the screen just closes itself.
    if (!menu || !menu->sharedScreenManager) return Object().SetActive(false);
    // An amount of 0 or less would lead nowhere, so at least one step is taken; the raised value
    // stays until the next ShowScreen.
    onBackClickedAmount = std::max(onBackClickedAmount, 1);
    menu->sharedScreenManager->GoBack(onBackClickedAmount, screenConfig.skipTween);
}

}  // namespace vorlan
