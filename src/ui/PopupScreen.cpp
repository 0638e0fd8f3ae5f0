#include "ui/PopupScreen.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "ui/AnimatedView.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(
    PopupScreen, ScreenAbstract, (disableSharedMenuCanvasGroup, closeButton, inPlaceOf, ground), (OnPressBeside))

CanvasGroup* PopupScreen::SharedScreenCanvasGroup() const {
    const MenuManager* menu = MenuManager::Instance();
    if (!disableSharedMenuCanvasGroup || !menu || !menu->sharedScreenManager) return nullptr;
    return menu->sharedScreenManager->screenConfig.canvasGroup.Get();
}

// What a popup below has blocked stays so until that one closes.
void PopupScreen::CheckAndDisableCanvasGroupCurrentScreen(ScreenAbstract* screen) {
    if (!screen || screen == this || !screen->screenConfig.canvasGroup) return;
    if (!screen->screenConfig.canvasGroup->interactable) return;
    screen->screenConfig.canvasGroup->interactable = false;
    canvasGroupDisabled.emplace_back(*screen);
}

void PopupScreen::OnCancel() {
    if (closeButton && closeButton->IsActiveAndEnabled()) return closeButton->Click();  // which may do more
    VorlanManager::PlayAudio("event:/menu/back");
    AnimatedView::Switch(&Object(), nullptr);
}

void PopupScreen::OnPressBeside() {
    if (closeButton && closeButton->IsActiveAndEnabled()) closeButton->Click();
}

glm::vec3 PopupScreen::Shade() const {
    if (!ground) return glm::vec3(1);
    const auto* group = Object().GetComponent<CanvasGroup>();
    return glm::mix(glm::vec3(1), glm::vec3(ground->colour), ground->colour.a * (group ? group->alpha : 1));
}

void PopupScreen::OnEnable() {
    if (ground) HaveJustAppeared(ground->Object());
    if (inPlaceOf) inPlaceOf->alpha = 0;
    StartRoutine(CRBlockWhatIsBelow());
}

// The other one takes no presses from now on, and would cover this one's buttons.
void PopupScreen::LieBefore(const SceneObject& other) {
    const bool isCovered = other.Parent() == Object().Parent() && other.SiblingIndex() > Object().SiblingIndex();
    if (isCovered) Object().SetSiblingIndex(other.SiblingIndex());
}

Routine PopupScreen::CRBlockWhatIsBelow() {
    co_await NextFrame();
    co_await Until([] { return MenuManager::Instance() != nullptr; });
    MenuManager& menu = *MenuManager::Instance();
    CheckAndDisableCanvasGroupCurrentScreen(menu.currentScreen.Get());
    CheckAndDisableCanvasGroupCurrentScreen(menu.currentPopup.Get());
    if (menu.IsPopupOpen()) LieBefore(menu.currentPopup->Object());
    screenConfig.EnableCanvasGroup();
    CanvasGroup* frame = SharedScreenCanvasGroup();
    hasBlockedFrame = frame && std::exchange(frame->interactable, false);
    if (hasBlockedFrame) frame->catchesPointer = false;  // a press there is one beside the popup
    menu.ShowPopup(*this);
}

// Another popup may have opened while this one still faded away. It goes on blocking what lies below.
void PopupScreen::OnDisable() {
    if (inPlaceOf) inPlaceOf->alpha = 1;
    const MenuManager* menu = MenuManager::Instance();
    PopupScreen* next = menu && menu->IsPopupOpen() && menu->currentPopup != this ? menu->currentPopup.Get() : nullptr;
    for (const Ref<ScreenAbstract>& screen : std::exchange(canvasGroupDisabled, {}))
        if (next) next->canvasGroupDisabled.push_back(screen);
        else if (screen) screen->screenConfig.EnableCanvasGroup();
    if (next) next->hasBlockedFrame |= std::exchange(hasBlockedFrame, false);
    CanvasGroup* frame = SharedScreenCanvasGroup();
    if (!std::exchange(hasBlockedFrame, false) || !frame) return;
    frame->catchesPointer = true;
    MenuManager::Instance()->sharedScreenManager->screenConfig.EnableCanvasGroup();
}

}  // namespace vorlan
