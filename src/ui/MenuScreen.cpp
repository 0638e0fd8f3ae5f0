/*
 * Lets a page report itself when its object is switched on, and answers the key to go back.
 * OnEnable turns the page away if it isn't open to the player; otherwise
 * MenuManager::OnEnableScreen makes it the current one. WayBack finds the button that a step back
 * would press: OnCancel clicks it and CancelControl names it, so both agree on the control. What
 * OnSelect has noted is selected again once the canvas group is enabled.
 */
#include "ui/MenuScreen.h"

#include "app/OptionalParts.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "ui/EventSelector.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

namespace vorlan {

VORLAN_COMPONENT(MenuScreen, ScreenAbstract, (onBackClick, onEnableCallback, wayOut, overview), ())

MenuScreen* MenuScreen::Current() {
    const MenuManager* menu = MenuManager::Instance();
    return menu ? menu->currentScreen.Get() : nullptr;
}

bool MenuScreen::ShowInBreadCrump() const {
    return screenConfig.history.addToHistory && !screenConfig.history.onVisibleBreadCrumpTag.empty();
}

bool MenuScreen::ShowAfterInBreadCrump() const { return !screenConfig.history.onAfterBreadCrumpTag.empty(); }

Button* MenuScreen::WayBack() const {
    if (wayOut && EventSystem::CanReach(*wayOut)) return wayOut.Get();
    const MenuManager* menu = MenuManager::Instance();
    const SharedScreenManager* frame = menu ? menu->sharedScreenManager.Get() : nullptr;
    // Whether the frame's button can be reached isn't asked here. OnCancel needs the difference: a
    // button that is covered means wait, none at all means back to the main step.
    if (!frame || menu->history.empty() || !frame->backButton) return nullptr;
    return frame->backButton->Object().IsActiveInHierarchy() ? frame->backButton.Get() : nullptr;
}

void MenuScreen::OnCancel() {
    InputMap& inputs = InputMap::Current();
    const bool isForSettings = inputs.IsReady() && inputs.Player(inputs.PlayerCount() - 1).WentDown("Settings");
    if (isForSettings) return;  // that button closes what lies over a screen, but leaves none
    // While the player waits for an answer something may lie over it.
    if (Button* button = WayBack()) {
        if (EventSystem::CanReach(*button)) button->Click();
        return;
    }
    // Nothing lies behind it: back to its main step.
    if (auto* selector = Object().GetComponent<EventSelector>()) selector->BeginAnew();
}

const Selectable* MenuScreen::CancelControl() const {
    const Button* button = WayBack();
    return button && EventSystem::CanReach(*button) ? button : nullptr;
}

void MenuScreen::OnStart() {
    ScreenAbstract::OnStart();
    groupEnabled = screenConfig.onCanvasGroupEnableCallback.Add([this] { OnEnableCanvasGroup(); });
}

// Where he may not go the player stays where he is. Nobody is kept from going back.
void MenuScreen::OnEnable() {
    MenuManager* menu = MenuManager::Instance();
    const SharedScreenManager* frame = SharedScreenManager::Instance();
    // Read before OnEnableScreen is called, which clears onWayBackTo.
    const bool comesBack = frame && frame->onWayBackTo == this;
    const bool hasBeenHere = menu && (menu->currentScreen == this || comesBack);
    if (!hasBeenHere && !screenConfig.IsOpenToPlayer()) {
        // The current screen is switched on again, as it may have been hidden already; it passes
        // this check as one that has been here.
        Object().SetActive(false);
        if (menu) SetShown(menu->currentScreen, true);
        return;
    }
    auto* selector = Object().GetComponent<EventSelector>();
    if (selector && comesBack) selector->BeginWhereLeft();
    if (menu) menu->OnEnableScreen(*this);
    else StartRoutine(CRReportWhenMenuExists());
    onEnableCallback.Invoke();
}

// A screen can be enabled before the menu's OnCreate has set its instance.
Routine MenuScreen::CRReportWhenMenuExists() {
    co_await Until([] { return MenuManager::Instance() != nullptr; });
    MenuManager::Instance()->OnEnableScreen(*this);
}

void MenuScreen::OnEnableCanvasGroup() {
    if (Object().IsActiveInHierarchy()) StartRoutine(CRSelectLastElement());
}

// Back to where keys were before a popup opened.
Routine MenuScreen::CRSelectLastElement() {
    // Much can change within ten frames, so afterwards it is checked anew whether the element
    // still exists and is active.
    co_await WaitForFrames(10);
    if (!EventSelector::CanSelect() || !lastSelectedElement || !lastSelectedElement->IsActiveInHierarchy()) co_return;
    if (auto* control = lastSelectedElement->GetComponent<Selectable>()) control->Select();
}

}  // namespace vorlan
