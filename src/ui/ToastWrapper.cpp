/*
 * Shows short messages that leave by themselves or wait for an answer. ShowMessage makes room,
 * creates a toast and fills it; from then on the toast counts its own time and destroys itself,
 * which leaves an empty reference in toasts. OnFrame removes such references, then places the
 * wrapper, the pile and the corners, and at last gives the keys to the newest toast that can be
 * answered. That order matters: Align uses the pivot from KeepClear, and the choice of the newest
 * uses isCovered from Pile.
 */
#include "ui/ToastWrapper.h"

#include "app/ControlNames.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/AnimatedView.h"
#include "ui/PopupScreen.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>
#include <ranges>

namespace vorlan {

VORLAN_COMPONENT(ToastController, Component,
    (header, message, button, edge, guard, texts, answer, answerKey, answerIcon, talkIcon, answerWord, talkWord,
        refuseButton, refuseKey, flatHeight, seconds, secondsToAnswer),
    (DestroyToast))
VORLAN_COMPONENT(ToastPlace, Component, (), ())
VORLAN_COMPONENT(
    ToastWrapper, Component, (totalAmountOfToastPossible, toastMessage, margin, isPile, belowHeader, staysBelow), ())

void ToastController::MakeWayFor(Rectangle& control) {
    control.Object().SetActive(true);
    // A control 100 wide takes 100 from the width and moves the texts by 50, so with the pivot in
    // the middle their left edge stays.
    texts->sizeDelta.x -= control.sizeDelta.x;
    texts->anchoredPosition.x -= control.sizeDelta.x / 2;
}

// Usually there is room for two lines.
void ToastController::MakeRoomBelowHeader() {
    if (content.header.empty() || message->Wanted(0).preferred <= texts->Size().x) return;
    message->wraps = false;
    // Measured without wrapping, the message is as high as its unwrapped text, and the card grows
    // by that much.
    Object().GetRectangle()->sizeDelta.y += message->Wanted(1).preferred;
    message->wraps = true;
}

void ToastController::Fill(Toast toast) {
    content = std::move(toast);
    message->text = content.text;
    header->text = content.header;
    header->Object().SetActive(!content.header.empty());
    button->interactable = Asks();
    SetShown(edge, Asks());
    SetShown(guard, Asks());
    if (auto* group = Object().GetComponent<CanvasGroup>()) group->catchesPointer = Asks();
    const bool isShort = content.header.empty() && message->Wanted(0).preferred < texts->Size().x;
    if (!Asks() && isShort && flatHeight > 0) {
        Rectangle& card = *Object().GetRectangle();
        // The width of the texts is exchanged for that of the message: a card of 400 with texts of
        // 300 and a message of 120 becomes 221 wide.
        card.sizeDelta = {card.sizeDelta.x - texts->Size().x + message->Wanted(0).preferred + 1, flatHeight};
    }
    // The action may destroy this toast, so the reference is asked before Leave.
    const auto end = [self = Ref(*this)](const std::function<void()>& action) {
        action();
        if (self) self->Leave();
    };
    if (Asks()) clicked = button->onClick.Add([=, action = content.onClick] { end(action); });
    if (Asks() && answer) MakeWayFor(*answer);
    if (content.onRefuse && refuseButton) {
        refused = refuseButton->onClick.Add([=, action = content.onRefuse] { end(action); });
        MakeWayFor(*refuseButton->Object().GetRectangle());
    }
    // Comes last, since the buttons above have narrowed the texts and the message may no longer
    // fit into one line.
    MakeRoomBelowHeader();
}

// A condition that no longer holds ends the toast at once, however short it was seen. Otherwise
// its own seconds count if they are above 0, and if not, the usual ones for its kind.
bool ToastController::IsOver() const {
    if (content.isTrue && !content.isTrue()) return true;
    const float usual = button->interactable ? secondsToAnswer : seconds;
    return timeSeen >= (content.seconds > 0 ? content.seconds : usual);
}

void ToastController::OnStart() {
    StartRoutine([this]() -> Routine {
        co_await Until([this] {
            // Unscaled, so a toast also runs out while the game's time stands still.
            timeSeen += Time().unscaledDelta;
            return IsOver();
        });
        if (auto* view = Object().GetComponentInChildren<AnimatedView>()) {
            view->OnHide();
            // The toast has to live on until the animations are through, or nobody would see them.
            co_await RealSeconds(view->OnHideAnimations.TotalDuration());
        }
        Leave();
    });
}

// Whoever presses too late, or twice, shall not get into the store below it.
void ToastController::Leave() {
    constexpr float TimeToLetGo = 0.7f;
    if (!guard || !Asks()) return DestroyToast();
    // This also takes the toast out of the search in OnFrame, so no key can answer it again while
    // it lingers.
    button->interactable = false;
    button->Object().SetActive(false);
    StartRoutine([this]() -> Routine {
        co_await RealSeconds(TimeToLetGo);
        DestroyToast();
    });
}

static void ShowCap(const Ref<Label>& key, const std::string& action) {
    if (!key) return;
    // The parent is switched, so what surrounds the label goes with it.
    key->Object().Parent()->SetActive(!action.empty());
    key->text = action.empty() ? "" : ControlName(InputMap::Current().Bound(action, ControlKind::Button));
}

void ToastController::ShowKeys(const std::string& toAnswer, const std::string& toRefuse) {
    const bool hasKey = !toAnswer.empty();
    // Exactly one of these four shows: an icon without a key and a word with one, each for a toast
    // that can be refused or for one that can't.
    SetShown(answerIcon, !hasKey && content.onRefuse);
    SetShown(talkIcon, !hasKey && !content.onRefuse);
    SetShown(answerWord, hasKey && content.onRefuse);
    SetShown(talkWord, hasKey && !content.onRefuse);
    // Shows with both keys or with neither. With a key to answer but none to refuse, as in a
    // fight, the button goes away.
    SetShown(refuseButton, content.onRefuse && hasKey == !toRefuse.empty());
    ShowCap(answerKey, toAnswer);
    ShowCap(refuseKey, toRefuse);
}

void ToastController::TakeKeys(bool areTaken) {
    button->takesKeys = areTaken;
    if (refuseButton) refuseButton->takesKeys = areTaken;
}

static void Drop(ToastController& toast) {
    toast.Object().SetActive(false);  // makes room at once
    toast.DestroyToast();
}

void ToastWrapper::Clear() {
    std::erase_if(toasts, [](const auto& toast) {
        // An empty reference doesn't stay either, so it is erased without being touched.
        const bool stays = toast && toast->AwaitsAnswer();
        if (toast && !stays) Drop(*toast);
        return !stays;
    });
}

void ToastWrapper::ShowMessage(Toast toast) {
    // Empty references would count towards the limit, and the loop below uses the first one
    // without asking.
    std::erase_if(toasts, [](const auto& shown) { return !shown; });
    // The oldest stands in front, as new ones are appended. A limit of 0 or less lets any number
    // in.
    while (totalAmountOfToastPossible > 0 && int(toasts.size()) >= totalAmountOfToastPossible) {
        Drop(*toasts.front());
        toasts.erase(toasts.begin());
    }
    ToastController& next = Instantiate(*toastMessage, &Object());
    next.Object().SetActive(true);
    next.Fill(std::move(toast));
    toasts.emplace_back(next);
}

// One that darkens the whole screen, and not just a few buttons above a seat.
static bool IsPopupOverAll() {
    return std::ranges::any_of(
        Engine::Current().Running<PopupScreen>(), [](const PopupScreen* popup) { return bool(popup->ground); });
}

// In menus balances are only covered by those who ask for an answer. The others stand below them, one under the other.
void ToastWrapper::Pile() {
    constexpr float Step = 8, Gap = 6;
    const VorlanManager* root = VorlanManager::Instance();
    const bool areBalancesInUse = root && root->InMenuScene() && !IsPopupOverAll();
    const auto isBelow = [=](const auto& toast) { return areBalancesInUse && !toast->Asks(); };
    int above = 0;
    float below = belowHeader;
    for (const auto& toast : toasts) {
        if (!isBelow(toast)) continue;
        Rectangle& card = *toast->Object().GetRectangle();
        // With belowHeader 100 and cards 60 high the first stands at -100 and the second at -(100
        // + 60 + 6) = -166.
        card.anchoredPosition.y = -std::exchange(below, below + card.sizeDelta.y + Gap);
    }
    // From the newest back to the oldest: the newest stands at 0, the next ones at 8 and 16, and
    // all but the newest count as covered.
    for (const auto& toast : toasts | std::views::reverse) {
        if (isBelow(toast)) continue;
        toast->isCovered = above > 0;
        toast->Object().GetRectangle()->anchoredPosition.y = Step * float(above++);
    }
}

static const Rectangle* Balances() {
    const SharedScreenManager* frame = SharedScreenManager::Instance();
    const bool areShown = frame && frame->currencyInformation && frame->currencyInformation->IsActiveInHierarchy();
    return areShown ? frame->currencyInformation->GetRectangle() : nullptr;
}

// The newest one of those that nothing covers.
static const ToastPlace* FrontPlace() {
    const std::vector<ToastPlace*> places = Engine::Current().Running<ToastPlace>();
    const auto orderOf = [](const ToastPlace* place) { return Canvas::Of(place->Object())->order; };
    // max_element returns the first of equals, so going backwards gives the last in the list among
    // places of the same order.
    const auto front = std::ranges::max_element(places.rbegin(), places.rend(), {}, orderOf);
    return front == places.rend() ? nullptr : *front;
}

// Popups leave the lower left corner free, and have their crosses on the right.
void ToastWrapper::KeepClear() {
    Rectangle& place = *Object().GetRectangle();
    // The first case that applies wins: a place given by a screen, then the lower left corner
    // under a popup, then the upper right one.
    if (const ToastPlace* given = FrontPlace()) {
        const Rectangle& there = *given->Object().GetRectangle();
        place.anchorMin = there.anchorMin;
        place.anchorMax = there.anchorMax;
        place.pivot = there.pivot;
        place.anchoredPosition = there.anchoredPosition;
        return;
    }
    if (IsPopupOverAll()) {
        place.anchorMin = place.anchorMax = place.pivot = {0, 0};
        place.anchoredPosition = glm::vec3(margin.y, margin.y, 0);
        return;
    }
    place.anchorMin = place.anchorMax = place.pivot = {1, 1};
    place.anchoredPosition = glm::vec3(-margin, 0);
    if (const Rectangle* balances = Balances()) {
        constexpr float Slant = 8;  // of the button at their end
        const float border = Object().Parent()->GetRectangle()->WorldCorners()[2].x;
        // Divided by the scale, since corners are in world units and the position is in those of
        // the canvas. With the balances ending at 1700, the border at 1900 and a scale of 2 it is
        // -200 / 2 + 8 = -92.
        place.anchoredPosition.x = (balances->WorldCorners()[2].x - border) / Canvas::Of(Object())->Scale() + Slant;
    }
}

// Short ones keep to the corner in which all are.
void ToastWrapper::Align() {
    for (const auto& toast : toasts) {
        Rectangle& card = *toast->Object().GetRectangle();
        card.anchorMin = card.anchorMax = card.pivot = Object().GetRectangle()->pivot;
    }
}

// One button answers the newest, wherever the selection is, and one refuses it. In a fight thumbs press them by mistake; there
// the pause comes first.
void ToastWrapper::HearAnswer(ToastController& newest) {
    const bool areMenusOpen = !VorlanManager::AreControlsFighting();
    newest.TakeKeys(areMenusOpen && !Devices::Current().IsTyping());
    // In a fight the toast names the key for the pause, and the empty name hides the button to
    // refuse.
    if (IsControllerInHand()) newest.ShowKeys(areMenusOpen ? "Answer" : "Pause", areMenusOpen ? "Refuse" : "");
    if (!areMenusOpen || !VorlanManager::ControllerConnected()) return;
    InputMap& inputs = InputMap::Current();
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    // If both go down in the same frame, the answer counts.
    if (everybody.WentDown("Answer")) newest.button->Click();
    else if (everybody.WentDown("Refuse") && newest.MayBeRefused()) newest.refuseButton->Click();
}

void ToastWrapper::OnFrame() {
    // Everything below uses the references without asking whether they are empty.
    std::erase_if(toasts, [](const auto& toast) { return !toast; });
    if (toasts.empty()) return;
    if (!staysBelow) KeepClear();
    if (isPile) Pile();
    Align();
    ToastController* newest = nullptr;
    for (const auto& toast : toasts) {
        // Every toast loses its keys first, so one that was the newest before doesn't keep them;
        // HearAnswer gives them back to a single one.
        toast->ShowKeys("", "");
        toast->TakeKeys(false);
        // The loop runs from old to new, so the last match is the newest.
        if (toast->button->interactable && !toast->isCovered) newest = toast.Get();
    }
    if (newest) HearAnswer(*newest);
}

}  // namespace vorlan
