#include "ui/PopupScreen.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/AnimatedView.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(
    PopupScreen, ScreenAbstract, (disableSharedMenuCanvasGroup, closeButton, inPlaceOf, ground), (OnPressBeside))

CanvasGroup* PopupScreen::SharedScreenCanvasGroup() const {
    const MenuManager* menu = MenuManager::Instance();
    if (!disableSharedMenuCanvasGroup || !menu || !menu->sharedScreenManager) return nullptr;
    return menu->sharedScreenManager->screenConfig.canvasGroup.Get();
}

// A press there is one beside the popup.
void PopupScreen::BlockFrame() const {
    if (CanvasGroup* frame = SharedScreenCanvasGroup()) frame->interactable = frame->catchesPointer = false;
}

void PopupScreen::FreeFrame() const {
    CanvasGroup* frame = SharedScreenCanvasGroup();
    if (!frame) return;
    frame->catchesPointer = true;
    MenuManager::Instance()->sharedScreenManager->screenConfig.EnableCanvasGroup();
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
    BlockFrame();  // at once: another thumb may be on its way there
    StartRoutine(CRBlockWhatIsBelow());
}

// The other one takes no presses from now on, and would cover this one's buttons.
void PopupScreen::LieBefore(const SceneObject& other) {
    const bool isCovered = other.Parent() == Object().Parent() && other.SiblingIndex() > Object().SiblingIndex();
    if (isCovered) Object().SetSiblingIndex(other.SiblingIndex());
}

// One that belongs to a page comes up below those that lie over all pages, and waits until they have closed.
Routine PopupScreen::CRBlockWhatIsBelow() {
    co_await NextFrame();
    co_await Until([] { return MenuManager::Instance() != nullptr; });
    MenuManager& menu = *MenuManager::Instance();
    BlockFrame();  // of a menu that has come since
    PopupScreen* other = menu.IsPopupOpen() && menu.currentPopup != this ? menu.currentPopup.Get() : nullptr;
    if (other) LieBefore(other->Object());
    const bool isBelow = other && Canvas::LiesBelow(Object(), other->Object());
    PopupScreen& uppermost = isBelow ? *other : *this;
    screenConfig.EnableCanvasGroup();
    uppermost.CheckAndDisableCanvasGroupCurrentScreen(menu.currentScreen.Get());
    uppermost.CheckAndDisableCanvasGroupCurrentScreen(isBelow ? this : other);
    menu.ShowPopup(uppermost);
}

PopupScreen* PopupScreen::Uppermost() {
    const std::vector<PopupScreen*> open = Engine::Current().Running<PopupScreen>();
    const auto uppermost = std::ranges::max_element(
        open, [](const PopupScreen* a, const PopupScreen* b) { return Canvas::LiesBelow(a->Object(), b->Object()); });
    return uppermost == open.end() ? nullptr : *uppermost;
}

// Another popup may be open still, or by now. It goes on blocking what lies below.
void PopupScreen::OnDisable() {
    if (inPlaceOf) inPlaceOf->alpha = 1;
    PopupScreen* next = Uppermost();
    for (const Ref<ScreenAbstract>& screen : std::exchange(canvasGroupDisabled, {}))
        if (next && screen != next) next->canvasGroupDisabled.push_back(screen);
        else if (screen) screen->screenConfig.EnableCanvasGroup();
    if (MenuManager* menu = MenuManager::Instance(); menu && next) menu->ShowPopup(*next);
    if (!next || !next->disableSharedMenuCanvasGroup) FreeFrame();
}

}  // namespace vorlan
