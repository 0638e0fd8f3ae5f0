#include "ui/ToastWrapper.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "ui/AnimatedView.h"

#include <algorithm>
#include <ranges>

namespace vorlan {

VORLAN_COMPONENT(ToastController, Component,
    (header, message, button, edge, texts, answer, answerKey, answerIcon, seconds, secondsToAnswer), (DestroyToast))
VORLAN_COMPONENT(ToastWrapper, Component, (totalAmountOfToastPossible, toastMessage, isPile), ())

void ToastController::Fill(const std::string& text, const std::string& heading, bool asks) {
    message->text = text;
    header->text = heading;
    header->Object().SetActive(!heading.empty());
    message->wraps = heading.empty();  // there is room for two lines
    button->interactable = asks;
    SetShown(edge, asks);
    SetShown(answer, asks);
    if (!asks || !answer) return;
    texts->sizeDelta.x -= answer->sizeDelta.x;
    texts->anchoredPosition.x -= answer->sizeDelta.x / 2;
}

void ToastController::OnStart() {
    StartRoutine([this]() -> Routine {
        co_await Until([this] {
            if (!isCovered) timeSeen += Time().unscaledDelta;
            return timeSeen >= (button->interactable ? secondsToAnswer : seconds);
        });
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
    button->takesKeys = button->interactable && !isCovered && root && root->InMenuScene();
}

void ToastController::ShowKey(bool hasKey) {
    SetShown(answerIcon, !hasKey);
    if (answerKey) answerKey->text = hasKey ? ToUpper(InputMap::Current().Bound("Answer", ControlKind::Button)) : "";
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
    toast.Fill(text, header, bool(onClick));
    const auto answer = [toast = Ref(toast), onClick] {
        onClick();
        if (toast) toast->DestroyToast();
    };
    toasts.push_back({toast, onClick ? toast.button->onClick.Add(answer) : Subscription()});
}

void ToastWrapper::Pile() {
    constexpr float Step = 8;
    int above = 0;
    for (const auto& [toast, clicked] : toasts | std::views::reverse) {
        if (!toast) continue;
        toast->isCovered = above > 0;
        toast->Object().GetRectangle()->anchoredPosition.y = Step * float(above++);
    }
}

// One button answers the newest, wherever the selection is.
void ToastWrapper::OnFrame() {
    if (isPile) Pile();
    ToastController* newest = nullptr;
    for (const auto& [toast, clicked] : toasts) {
        if (!toast) continue;
        toast->ShowKey(false);
        if (toast->button->takesKeys) newest = toast.Get();
    }
    if (!newest || !VorlanManager::ControllerConnected()) return;
    newest->ShowKey(true);
    InputMap& inputs = InputMap::Current();
    if (inputs.Player(inputs.PlayerCount() - 1).WentDown("Answer")) newest->button->Click();
}

}  // namespace vorlan
