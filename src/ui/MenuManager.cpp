/*
 * Keeps track of the menu's current screen and the way back from it, and slides screens in and
 * out. A screen changes when its object is switched on: that runs MenuScreen::OnEnable, which
 * reports to OnEnableScreen, and there the old screen is switched off, the history is written and
 * the frame is told. TweenObjects places and moves objects and leaves this bookkeeping to the same
 * path. The list slidingOut links the two: OnEnableScreen leaves a screen active that stands in
 * it, until CRSlideOut has ended.
 */
#include "ui/MenuManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Tween.h"
#include "engine/platform/Platform.h"
#include "ui/EventSelector.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(MenuManager, Component,
    (managers, sharedScreenManager, mainMenu, settingsPopup, rankedDisabledPopup, exitButton, gameVersionText),
    (OnExitGame, ShowToast, ResetHistory))

void MenuManager::OnCreate() {
    // Set here and not in OnStart, as screens look for it in their OnEnable; one that finds none
    // waits in CRReportWhenMenuExists.
    instance = this;
    rectTransform = Object().GetRectangle();
    SetShown(sharedScreenManager, true);
    SetShown(exitButton, !Platform::Current().isMobile);
    if (gameVersionText) gameVersionText->text = VorlanManager::GameVersion();
}

void MenuManager::OnStart() {
    if (auto* texts = LocalizationManager::Instance())
        languageChanged = texts->OnLanguageChanged.Add([this](const std::string&) { FollowLanguage(); });
    StartRoutine([]() -> Routine {
        co_await Until([] { return InputMap::Current().IsReady(); });
        VorlanManager::UpdateGamepadInputSettings(false);
    });
}

// What code has written on a screen it writes anew when that is shown. The selection stays, there and in the popup in which
// the language was chosen.
void MenuManager::FollowLanguage() {
    if (!currentScreen) return;
    const Ref<Selectable> selected = EventSystem::Current().Selected();
    SceneObject& screen = currentScreen->Object();
    // Off and on again runs OnEnable on the screen. The current screen passes there without being
    // asked whether it is open to the player, and OnEnableScreen finds no last screen, so the
    // history stays as it is.
    screen.SetActive(false);
    if (auto* selector = screen.GetComponent<EventSelector>()) selector->BeginWhereLeft();
    screen.SetActive(true);
    if (selected) selected->Select();
}

void MenuManager::OnEnableScreen(MenuScreen& newScreen) {
    // Null for the first screen and for one that is shown again; then nothing is switched off and
    // the history isn't touched.
    MenuScreen* lastScreen = currentScreen == &newScreen ? nullptr : currentScreen.Get();
    ScreenConfiguration& config = newScreen.screenConfig;
    if (config.overrideHistory) {
        // Kept only the first time: on a second showing the history already holds the override,
        // and the original would be lost.
        if (!config.originalHistory) config.originalHistory = config.history;
        config.history = *config.overrideHistory;
    }
    if (lastScreen) {
        if (!IsSlidingOut(lastScreen->Object())) lastScreen->Object().SetActive(false);
        // Has to come before currentScreen and onWayBackTo change further down, since it reads
        // from them where the player comes from.
        AddScreenToHistory(newScreen);
    }
    if (sharedScreenManager) sharedScreenManager->OnEnableScreen(lastScreen, newScreen);
    if (lastScreen) {
        ScreenConfiguration& left = lastScreen->screenConfig;
        if (left.overrideHistory && !left.overrideHistory->keepOnClose) {
            left.history = left.originalHistory.value_or(left.history);
            left.originalHistory.reset();
            left.overrideHistory.reset();
        }
    }
    if (!IsPopupOpen()) config.EnableCanvasGroup();
    lastScreenTweened = false;
    currentScreen = newScreen;
    if (sharedScreenManager) sharedScreenManager->onWayBackTo = nullptr;
    ScreenConfiguration::Shown().Call(config);
}

// However often the player goes to and fro, each screen stands there once, and no page stands before the overview of its kind.
// Whoever opens one before a step back has ended comes from where that leads.
void MenuManager::AddScreenToHistory(const MenuScreen& newScreen) {
    // With Home and Fighters in the history and Arenas shown, opening Fighters appends Arenas and
    // then takes Fighters out, which leaves Home and Arenas. While a step back is under way, the
    // screen it leads to counts as the one that was left. If that is the new screen itself, the
    // step has arrived and the list stays untouched.
    const bool goesBack = sharedScreenManager && sharedScreenManager->onWayBackTo;
    const Ref<MenuScreen> left = goesBack ? sharedScreenManager->onWayBackTo : currentScreen;
    if (left == &newScreen) return;
    if (left->screenConfig.history.addToHistory) history.push_back(left);
    std::erase_if(history, [&](const Ref<MenuScreen>& screen) {
        return !screen || screen == &newScreen || screen->overview == &newScreen;
    });
}

void MenuManager::ResetHistory() {
    // Keeps the main menu's entry if there is one, but adds none. The shown screen stays, so the
    // trail has to be brought up to date here.
    std::erase_if(history, [this](const Ref<MenuScreen>& screen) { return !mainMenu || screen != mainMenu; });
    if (sharedScreenManager && currentScreen) sharedScreenManager->UpdateBreadCrump(*currentScreen);
}

void MenuManager::HidePopup(PopupScreen& popup) {
    // A popup may close after the next one has opened; then currentPopup names that next one and
    // has to stay.
    if (currentPopup == &popup) currentPopup = nullptr;
}

bool MenuManager::IsPopupOpen() const { return currentPopup && currentPopup->Object().IsActiveInHierarchy(); }

void MenuManager::LeaveFor(const std::function<void()>& another) {
    const MenuScreen* screen = MenuScreen::Current();
    // AsksFirst may be unset, and calling it then would throw. If it returns true it has taken
    // over the call and goes on later; with false the way is free at once.
    const bool mayAsk = screen && screen->asksOnEveryWay && screen->AsksFirst;
    if (!mayAsk || !screen->AsksFirst(another)) another();
}

static void PlaceAt(Rectangle& rectangle, glm::vec2 place) {
    rectangle.Object().transform.SetLocalPosition(glm::vec3(place, 0));
}

// A screen that comes back while it is still on its way out has to be told, too.
static void ShowAnew(SceneObject& screen) {
    screen.SetActive(false);
    screen.SetActive(true);
}

void MenuManager::ShowAtOnce(Rectangle& screen) {
    // An earlier way out has to end first, or its routine would switch the screen off later. A
    // move that is still running would carry it away from the middle.
    StopSlidingOut(screen);
    StopTweens(screen.Object(), TweenKind::Move, false);
    PlaceAt(screen, {0, 0});
    ShowAnew(screen.Object());
}

bool MenuManager::IsSlidingOut(const SceneObject& object) const {
    return std::ranges::any_of(
        slidingOut, [&](const Leaver& each) { return each.screen && &each.screen->Object() == &object; });
}

// It comes back, or leaves anew.
void MenuManager::StopSlidingOut(const Rectangle& object) {
    const auto leaver = std::ranges::find_if(slidingOut, [&](const Leaver& each) { return each.screen == &object; });
    if (leaver == slidingOut.end()) return;
    // The stopped routine no longer reaches its last lines, so the group that it closed is opened
    // here. Place and activity of the object are left to the caller.
    StopRoutine(leaver->way);
    slidingOut.erase(leaver);
    if (auto* group = object.Object().GetComponent<CanvasGroup>()) group->interactable = true;
}

void MenuManager::TweenObjects(SceneObject* tweenIn, SceneObject* tweenOut, const TweenConfiguration& tween,
    bool forward, bool autoSetToHide, const std::vector<Ref<SceneObject>>& tweenInSync,
    const std::vector<Ref<SceneObject>>& tweenOutSync) {
    const auto* screen = tweenIn && forward ? tweenIn->GetComponent<MenuScreen>() : nullptr;
    // Asked before anything moves. MenuScreen::OnEnable would turn the screen away as well, but by
    // then the old one would be on its way out.
    if (screen && !screen->screenConfig.IsOpenToPlayer()) return;
    Rectangle* in = tweenIn ? tweenIn->GetRectangle() : nullptr;
    if (!in) return ShowSceneObject(tweenIn);
    if (!tweenOut) {
        if (!currentScreen || currentScreen->screenConfig.skipTween) return ShowAtOnce(*in);
        if (autoSetToHide) tweenOut = &currentScreen->Object();
    }
    if (tweenOut == tweenIn || !tween.Enabled() || !rectTransform) {
        ShowAtOnce(*in);
        if (tweenOut != tweenIn) HideSceneObject(tweenOut);
        lastScreenTweened = false;
        return;
    }
    // Forward the new screen comes from the right, or from above, while the old one leaves the other way.
    const glm::vec2 way = -tween.GetDirection(forward) * rectTransform->Size();
    if (Rectangle* out = tweenOut ? tweenOut->GetRectangle() : nullptr) {
        StopSlidingOut(*out);
        // Entered before SlideIn switches the new screen on, because OnEnableScreen asks
        // IsSlidingOut at that moment and would otherwise hide the old screen at once.
        slidingOut.push_back({out, StartRoutine(CRSlideOut(out, way, tween))});
        for (const Ref<SceneObject>& object : tweenOutSync)
            if (object && object->GetRectangle()) StartRoutine(CRSlide(object->GetRectangle(), way, tween));
    }
    // CRApplyFrame compares with this when its time is up, so of several slides that overlap just
    // the latest one sets the frame.
    lastTweenScreen = in;
    SlideIn(*in, -way, tween);
    StartRoutine(CRApplyFrame(in, tween.Duration()));
    for (const Ref<SceneObject>& object : tweenInSync)
        if (object && object->GetRectangle()) SlideIn(*object->GetRectangle(), -way, tween);
}

void MenuManager::SlideIn(Rectangle& object, glm::vec2 from, const TweenConfiguration& tween) {
    StopSlidingOut(object);
    PlaceAt(object, from);
    ShowAnew(object.Object());
    // Set after ShowAnew, since switching on a screen leads through OnEnableScreen, which sets it
    // to false.
    lastScreenTweened = true;
    StartRoutine(CRSlide(object, {0, 0}, tween));
}

// Takes copies, as it goes on after its caller has returned. The object may be gone once the delay
// has passed.
Routine MenuManager::CRSlide(Ref<Rectangle> object, glm::vec2 to, TweenConfiguration tween) {
    if (tween.delayInFrames > 0) co_await WaitForFrames(tween.delayInFrames);
    if (!object) co_return;
    StopTweens(object->Object(), TweenKind::Move, false);  // it may just be on its way elsewhere
    TweenSequence::New()->Insert(0, MoveAnchored(object, to, tween.Duration(), Ease::OutCubic)).Play();
}

// On its way out it takes no presses.
Routine MenuManager::CRSlideOut(Ref<Rectangle> object, glm::vec2 to, TweenConfiguration tween) {
    Ref<CanvasGroup> group = object->Object().GetComponent<CanvasGroup>();
    if (group) group->interactable = false;
    StartRoutine(CRSlide(object, to, tween));
    // The same delay and duration as in CRSlide, which runs beside it, so both end together.
    if (tween.delayInFrames > 0) co_await WaitForFrames(tween.delayInFrames);
    co_await Seconds(tween.Duration());
    co_await NextFrame();  // the slide's own last step would leave it outside, for whoever shows it again without one
    std::erase_if(slidingOut, [&](const Leaver& each) { return each.screen == object; });
    if (group) group->interactable = true;
    if (!object) co_return;
    // Switched off before it returns to the middle, so that it doesn't stand there over the new
    // screen.
    object->Object().SetActive(false);
    PlaceAt(*object, {0, 0});
}

Routine MenuManager::CRApplyFrame(Ref<Rectangle> screen, float seconds) {
    co_await Seconds(seconds);
    auto* page = screen ? screen->Object().GetComponent<ScreenAbstract>() : nullptr;
    if (!page || !sharedScreenManager || screen != lastTweenScreen) co_return;
    sharedScreenManager->ShowSocialButton(page->screenConfig);
    sharedScreenManager->ShowCurrencyInformation(page->screenConfig);
}

void MenuManager::HideSceneObject(SceneObject* object) { SetShown(object, false); }

void MenuManager::ShowSceneObject(SceneObject* object) { SetShown(object, true); }

void MenuManager::ShowToast(std::string localizationTag) {
    if (const VorlanManager* game = VorlanManager::Instance())
        game->ShowToast(localizationTag, true, nullptr, ToastLocation::Top);
}

void MenuManager::OnExitGame() { Engine::Current().Quit(); }

}  // namespace vorlan
