/*
 * Adds to the plain button what a click sets off: opening and closing objects, a sound, a link and
 * analytics. OnCreate subscribes OnClicked to the button's own onClick, so clicks by a player and
 * those from InvokeOnClick take the same path. Apart from clicks, OnFrame keeps the unread badge
 * and the looks of a disabled button up to date.
 */
#include "ui/VorlanButton.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Platform.h"
#include "ui/AnimatedView.h"
#include "ui/MenuManager.h"
#include "ui/PlayClick.h"

namespace vorlan {

VORLAN_COMPONENT(VorlanButton, Button,
    (toShowIsOnlyForChecking, toShow, toHideIsOnlyForChecking, toHide, playUIClickAudio, onClickAudio, onClickTween,
        toShowHistoryOverrideEnabled, toShowHistoryOverride, url, recursiveTransition, transitionVisiblity,
        toShowWhenInactive, imagesToDisable, onDisabledTextElements, unread, analytics),
    ())

void VorlanButton::OnCreate() {
    clicked = onClick.Add([this] { OnClicked(); });
}

void VorlanButton::OnEnable() {
    Button::OnEnable();
    ShowWhetherInteractable();
}

void VorlanButton::OnFrame() {
    Button::OnFrame();
    unread.Update(Time().elapsed);
    // Looks at the flag in every frame, so code that changes interactable needs to tell nobody.
    ShowWhetherInteractable();
}

void VorlanButton::OnDisable() {
    Button::OnDisable();
    // A button that is disabled while focused would otherwise keep its focused look.
    transitionVisiblity.OnFocusChange(false);
}

void VorlanButton::ShowWhetherInteractable() {
    if (!toShowWhenInactive && onDisabledTextElements.empty()) return;
    SetShown(toShowWhenInactive, !interactable);
    for (auto& element : onDisabledTextElements) element.SetSelected(!interactable);
    for (const Ref<Image>& image : imagesToDisable)
        if (image) image->isGrey = !interactable;
}

void VorlanButton::OverrideHistory(SceneObject* shown) const {
    auto* screen = shown && toShowHistoryOverrideEnabled ? shown->GetComponent<MenuScreen>() : nullptr;
    if (screen) screen->screenConfig.overrideHistory = toShowHistoryOverride;
}

void VorlanButton::OnClicked() {
    // Comes before the switch, so the screen already has its history setting when it is shown. It
    // is written even if toShow is only for checking.
    OverrideHistory(toShow.Get());
    SwitchObjects();
    if (!silent) PlayClick(playUIClickAudio, onClickAudio);
    if (!url.empty()) OpenUrl(url);
    analytics.CheckAndSendAnalyticsEvent();
}

void VorlanButton::SwitchObjects() {
    // An object that is only for checking counts as none here, so this button neither shows nor
    // hides it.
    SceneObject* shown = toShowIsOnlyForChecking ? nullptr : toShow.Get();
    SceneObject* hidden = toHideIsOnlyForChecking ? nullptr : toHide.Get();
    MenuManager* menu = MenuManager::Instance();
    // Sliding needs something to show, an enabled tween and a menu. In all other cases, also when
    // there is only something to hide, AnimatedView makes the switch.
    if (shown && onClickTween.Enabled() && menu) menu->TweenObjects(shown, hidden, onClickTween, true, false);
    else AnimatedView::Switch(hidden, shown);
}

void VorlanButton::InvokeOnClick() { StartRoutine(CRClick()); }

Routine VorlanButton::CRClick() {
    co_await WaitForFrames(2);
    // Set after the wait and just around the click, so a player's own click during those two
    // frames still sounds.
    silent = programmaticallyClicked = true;
    Click();
    silent = programmaticallyClicked = false;
}

void VorlanButton::DoStateTransition(SelectableState state, bool instant) {
    // Colouring everything below makes sense for tints alone; other transitions are left to the
    // base class.
    if (!recursiveTransition || transition != SelectableTransition::ColorTint)
        return Button::DoStateTransition(state, instant);
    // A selected button gets plain white, which leaves its graphics untinted, instead of the
    // selected colour from its settings.
    const glm::vec4 colour = state == SelectableState::Selected ? glm::vec4(1) : colors.Of(state);
    for (Graphic* graphic : Object().GetComponentsInChildren<Graphic>(true))
        graphic->CrossFade(colour, instant ? 0 : colors.fadeDuration);
}

}  // namespace vorlan
