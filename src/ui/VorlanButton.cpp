#include "ui/VorlanButton.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(VorlanButton, Button, (toShow, toHide, transitionVisiblity), ())

void SelectableTransitionVisibility::OnFocusChange(bool focus) {
    if (OnFocus) OnFocus->SetActive(focus);
    if (OnFocusLeft) OnFocusLeft->SetActive(!focus);
}

void VorlanButton::OnClick() {
    Button::OnClick();
    if (toHide) toHide->SetActive(false);
    if (toShow) toShow->SetActive(true);
    VorlanManager::PlayAudio("event:/menu/click");
}

void VorlanButton::OnPointerEnter() {
    if (transitionVisiblity.OnHover && IsInteractable()) transitionVisiblity.OnFocusChange(true);
}

void VorlanButton::OnPointerExit() {
    if (transitionVisiblity.OnHover && EventSystem::Current().Selected() != this)
        transitionVisiblity.OnFocusChange(false);
}

void VorlanButton::OnDisable() {
    Button::OnDisable();
    transitionVisiblity.OnFocusChange(false);
}

}  // namespace vorlan
