#include "ui/ToastWrapper.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "ui/AnimatedView.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ToastController, Component, (header, message, button, edge, seconds, secondsToAnswer), (DestroyToast))
VORLAN_COMPONENT(ToastWrapper, Component, (totalAmountOfToastPossible, toastMessage), ())

void ToastController::OnStart() {
    StartRoutine([this]() -> Routine {
        co_await RealSeconds(button->interactable ? secondsToAnswer : seconds);
        if (auto* view = Object().GetComponentInChildren<AnimatedView>()) {
            view->OnHide();
            co_await RealSeconds(view->OnHideAnimations.TotalDuration());
        }
        DestroyToast();
    });
}

// In a match the same keys fight.
void ToastController::OnFrame() {
    const VorlanManager* root = VorlanManager::Instance();
    button->takesKeys = button->interactable && root && root->InMenuScene();
}

void ToastWrapper::ShowMessage(const std::string& text, const std::string& header, std::function<void()> onClick) {
    std::erase_if(toasts, [](const Shown& shown) { return !shown.toast; });
    while (totalAmountOfToastPossible > 0 && int(toasts.size()) >= totalAmountOfToastPossible) {
        toasts.front().toast->Object().SetActive(false);  // makes room at once
        toasts.front().toast->DestroyToast();
        toasts.erase(toasts.begin());
    }
    ToastController& toast = Instantiate(*toastMessage, &Object());
    toast.Object().SetActive(true);
    toast.message->text = text;
    toast.header->text = header;
    toast.header->Object().SetActive(!header.empty());
    toast.button->interactable = bool(onClick);
    SetShown(toast.edge, bool(onClick));
    const auto answer = [toast = Ref(toast), onClick] {
        onClick();
        if (toast) toast->DestroyToast();
    };
    toasts.push_back({toast, onClick ? toast.button->onClick.Add(answer) : Subscription()});
}

}  // namespace vorlan
