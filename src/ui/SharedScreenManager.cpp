/*
 * Fits the frame of the menu to the current screen and leads the player back through MenuManager's
 * history. OnEnableScreen sets header, buttons, balances and tabs from the new screen's
 * configuration; the trail is built from the same history that going back takes entries from. The
 * header's button and the crumbs pass through Leave, where a screen may ask first. GoBack or
 * OnBackClickedUntil then finds the target, and Switch shows it. While onWayBackTo is set, Leave
 * ignores further presses.
 */
#include "ui/SharedScreenManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/canvas/Layout.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/AnimatedView.h"
#include "ui/MenuManager.h"
#include "ui/PopupScreen.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(SharedScreenManager, Component,
    (header, headerBackground, backButton, socialButton, chatButton, screenConfig, breadCrumpWrapper, historyBreadCrump,
        breadCrumpSeparator, title, historyAfterColor, historyActiveColor, currencyInformation, homeTab, settingsTab,
        friendsTab, storeTab),
    (OnBackClicked, OnBack, OnHomeClick, OnSettingsClicked))

SharedScreenManager* SharedScreenManager::Instance() {
    const MenuManager* menu = MenuManager::Instance();
    return menu ? menu->sharedScreenManager.Get() : nullptr;
}

void SharedScreenManager::OnEnableScreen(MenuScreen* lastScreen, MenuScreen& newScreen) {
    UpdateHeader(lastScreen, newScreen);
    ShowSocialButton(newScreen.screenConfig);
    ShowCurrencyInformation(newScreen.screenConfig);
    SyncFooterBar(newScreen.screenConfig.footer);
}

void SharedScreenManager::ShowSocialButton(const ScreenConfiguration& config) {
    SetShown(socialButton, config.showSocialButton);
    SetShown(chatButton, config.showChatButton);
}

void SharedScreenManager::ShowCurrencyInformation(const ScreenConfiguration& config) {
    SetShown(currencyInformation, config.showCurrencyInformation);
}

void SharedScreenManager::SyncFooterBar(const FooterbarConfiguration& footer) {
    SetShown(homeTab, footer.showHomeTab);
    SetShown(settingsTab, footer.showSettingsTab);
    SetShown(friendsTab, footer.showFriendsTab);
    SetShown(storeTab, footer.showStoreTab);
}

// The first screen has no header: there is no way back from it.
void SharedScreenManager::UpdateHeader(MenuScreen* lastScreen, MenuScreen& newScreen) {
    const ScreenConfiguration& config = newScreen.screenConfig;
    // A step forward has a way back even while the history is empty. On arrival by a step back the
    // last screen doesn't count, only what remains in the history.
    const bool hasWayBack = (lastScreen && onWayBackTo != &newScreen) || !MenuManager::Instance()->history.empty();
    const bool showHeader = config.showHeaderBar && hasWayBack;
    SetShown(header, showHeader);
    SetShown(headerBackground, showHeader && !config.onlyShowBackButton);
    if (showHeader) UpdateBreadCrump(newScreen);
}

// The popups of a screen lie below the frame, which darkens with the rest of the screen.
void SharedScreenManager::OnLateFrame() {
    if (!screenConfig.canvasGroup) return;
    glm::vec3 shade(1);
    // Shades multiply: two popups of 0.5 each leave the frame at 0.25. With none below it the
    // frame returns to 1.
    for (const PopupScreen* popup : Engine::Current().Running<PopupScreen>())
        if (Canvas::LiesBelow(popup->Object(), Object())) shade *= popup->Shade();
    screenConfig.canvasGroup->shade = shade;
}

// One entry of the trail: what it reads, its colour, and the screen that a press on it leads to.
struct Crumb {
    std::string text;
    glm::vec4 colour;
    Ref<MenuScreen> screen;
};

// Neighbours with the same text read as one.
static void AddCrumb(std::vector<Crumb>& crumbs, Crumb crumb) {
    // The later one gives its colour, but the earlier one's screen stays the target of a press.
    if (!crumbs.empty() && crumbs.back().text == crumb.text) crumbs.back().colour = crumb.colour;
    else crumbs.push_back(std::move(crumb));
}

// The way back, as far as it leads through the menu. It begins at home.
static std::vector<Ref<MenuScreen>> WayTo(const MenuScreen& newScreen) {
    // A copy, because the trimming below must not shorten the real way back.
    std::vector<Ref<MenuScreen>> way = MenuManager::Instance()->history;
    way.emplace_back(const_cast<MenuScreen&>(newScreen));
    const auto home = std::ranges::find_if(way.rbegin(), way.rend(),
        [](const Ref<MenuScreen>& screen) { return screen && screen->screenConfig.history.archiveFullHistory; });
    // The base of a reverse iterator lies one behind its element, so one less is the home screen
    // itself, which stays. From A, Home, B this leaves Home, B. The search runs from the end, so
    // the latest home counts.
    if (home != way.rend()) way.erase(way.begin(), home.base() - 1);
    return way;
}

static std::vector<Crumb> CrumbsTo(const MenuScreen& newScreen, const SharedScreenManager& frame) {
    std::vector<Ref<MenuScreen>> entries = WayTo(newScreen);
    // The current screen and those already left have separate conditions for being in the trail.
    // Screens that are gone drop out here, so the loop below can use each entry unchecked.
    std::erase_if(entries, [&](const Ref<MenuScreen>& screen) {
        return !screen || !(screen == &newScreen ? screen->ShowInBreadCrump() : screen->ShowAfterInBreadCrump());
    });
    std::vector<Crumb> crumbs;
    for (const Ref<MenuScreen>& screen : entries) {
        const MenuScreenHistory& history = screen->screenConfig.history;
        const std::string& key = screen == &newScreen ? history.onVisibleBreadCrumpTag : history.onAfterBreadCrumpTag;
        // Compares places in the list, not screens: one that occurs twice gets the active colour
        // only at the end.
        AddCrumb(crumbs, {LocalizationManager::GetLocalizedValue(key, screen->HistoryName()),
                             &screen == &entries.back() ? frame.historyActiveColor : frame.historyAfterColor, screen});
    }
    return crumbs;
}

// Where the whole way doesn't fit, it leaps from its beginning to the last crumbs. Between two crumbs lies what divides them.
static void ShortenTrail(const SceneObject& trail, const std::vector<SceneObject*>& parts) {
    const float space = trail.GetRectangle()->Size().x;
    // Hides a separator and the crumb after it, then measures again. Of crumb, separator, crumb,
    // separator, crumb the first pass leaves the first crumb, a separator and the last one; the
    // bound keeps both ends even if they are still too wide.
    for (size_t i = 1; i + 2 < parts.size() && WantedSize(trail, 0).preferred > space; i += 2) {
        parts[i]->SetActive(false);
        parts[i + 1]->SetActive(false);
    }
}

void SharedScreenManager::UpdateBreadCrump(const MenuScreen& newScreen) {
    if (!breadCrumpWrapper || !historyBreadCrump) return;
    std::vector<Crumb> crumbs = CrumbsTo(newScreen, *this);
    if (title) {
        const bool hasOwnTitle = newScreen.screenConfig.onlyShowBackButton;
        const bool isInTrail = newScreen.ShowInBreadCrump() && !crumbs.empty();
        title->text = isInTrail && !hasOwnTitle ? ToUpper(crumbs.back().text) : "";
        // The current screen's crumb goes even when the title stays empty because the screen has
        // its own.
        if (isInTrail) crumbs.pop_back();
    }
    for (SceneObject* child : breadCrumpWrapper->Children()) {
        // Switched off before it is destroyed, so that the old crumbs neither show nor take up
        // room beside the new ones.
        child->SetActive(false);
        Destroy(child);
    }
    std::vector<SceneObject*> shown;
    crumbClicks.clear();
    for (const Crumb& crumb : crumbs) {
        Label& label = Instantiate(*historyBreadCrump, breadCrumpWrapper.Get());
        label.text = crumb.text;
        label.colour = crumb.colour;
        shown.push_back(&label.Object());
        if (auto* button = label.Object().GetComponent<Button>())
            crumbClicks.push_back(button->onClick.Add([this, screen = crumb.screen] { OnCrumbClicked(screen); }));
        // Nothing follows the last crumb, so it gets no separator.
        if (!breadCrumpSeparator || &crumb == &crumbs.back()) continue;
        Image& separator = Instantiate(*breadCrumpSeparator, breadCrumpWrapper.Get());
        separator.colour = historyAfterColor;
        shown.push_back(&separator.Object());
    }
    // Has to come before ShortenTrail, whose hidden parts would otherwise be switched on again.
    for (SceneObject* part : shown) part->SetActive(true);
    ShortenTrail(*breadCrumpWrapper, shown);
    RebuildLayout(*breadCrumpWrapper);
}

// Takes the last screen off the way back. A screen never goes back to itself.
Ref<MenuScreen> SharedScreenManager::LeaveForLast(const MenuScreen* from) {
    MenuManager& menu = *MenuManager::Instance();
    while (!menu.history.empty()) {
        Ref<MenuScreen> last = menu.history.back();
        menu.history.pop_back();
        // Entries that are gone or equal to the start are dropped for good. From B with the
        // history A, B, B this returns A and leaves the history empty.
        if (!last || last == from) continue;
        return last;
    }
    return nullptr;
}

void SharedScreenManager::GoBack(int steps, bool skipTween) {
    MenuManager* menu = MenuManager::Instance();
    if (!menu) return;
    const Ref<MenuScreen> from = menu->currentScreen;
    Ref<MenuScreen> to = from;
    // Too many steps end at the earliest screen: from C with the history A, B, five steps show A,
    // and B never appears. With no step to take, nothing is switched.
    for (int i = 0; i < steps; ++i) {
        Ref<MenuScreen> last = LeaveForLast(to.Get());
        if (!last) break;
        to = last;
    }
    if (to && to != from) Switch(from.Get(), *to, skipTween);
}

void SharedScreenManager::Leave(std::function<void()> goOn) const {
    if (onWayBackTo) return;
    const MenuScreen* screen = MenuScreen::Current();
    // A screen that answers true has taken over goOn and decides whether it runs; otherwise it
    // runs here at once.
    if (!screen || !screen->AsksFirst || !screen->AsksFirst(goOn)) goOn();
}

void SharedScreenManager::OnBackClicked() {
    Leave([this] { OnBack(); });
}

void SharedScreenManager::OnCrumbClicked(Ref<MenuScreen> screen) {
    Leave([=, this] { StartRoutine(CRGoBackTo(screen)); });
}

// A screen on the way that may ask first is shown, and left like any other.
Routine SharedScreenManager::CRGoBackTo(Ref<MenuScreen> screen) {
    const std::vector<Ref<MenuScreen>>& wayBack = MenuManager::Instance()->history;
    // Searches from the most recent entry, so the nearest screen that may ask comes before the
    // wanted one. From D with the history A, B, C, where B may ask, a press on A leads to B first.
    const auto next = std::ranges::find_if(wayBack.rbegin(), wayBack.rend(),
        [&](const Ref<MenuScreen>& each) { return each && (each == screen || each->AsksFirst); });
    if (next == wayBack.rend()) co_return;
    // Copied now, since the next call takes entries off the history and the iterator would no
    // longer be valid.
    const Ref<MenuScreen> reached = *next;
    OnBackClickedUntil(*reached);
    if (reached == screen) co_return;
    // Leave does nothing while a step back is under way, so going on earlier would lose the press.
    co_await Until([=, this] { return !onWayBackTo; });
    // Goes through Leave again, which lets the reached screen ask. If the player is somewhere else
    // by now, the rest of the way is given up.
    if (MenuScreen::Current() == reached.Get()) OnCrumbClicked(screen);
}

void SharedScreenManager::OnBackClickedUntil(const MenuScreen& menuScreen) {
    MenuManager* menu = MenuManager::Instance();
    if (!menu) return;
    const Ref<MenuScreen> from = menu->currentScreen;
    // Checked before anything is taken off: a search for a screen that isn't there would empty the
    // history.
    const bool isOnTheWay = std::ranges::any_of(menu->history, [&](const auto& each) { return each == &menuScreen; });
    if (!isOnTheWay || from == &menuScreen) return;
    Ref<MenuScreen> to = from;
    while (to && to != &menuScreen) to = LeaveForLast(to.Get());
    if (to) Switch(from.Get(), *to, false);
}

void SharedScreenManager::Switch(MenuScreen* from, MenuScreen& to, bool skipTween) {
    MenuManager& menu = *MenuManager::Instance();
    // Set before anything is shown, so that UpdateHeader can tell this from a step forward and
    // Leave holds back further presses.
    onWayBackTo = to;
    const TweenConfiguration slide = backButton ? backButton->onClickTween : TweenConfiguration();
    AnimatedView* view = from ? from->Object().GetComponent<AnimatedView>() : nullptr;
    // A slide comes first, if the back button has one and neither the last screen nor the caller
    // rules it out. Next comes the screen's own way of hiding, and failing both the screens change
    // at once.
    if (slide.Enabled() && menu.lastScreenTweened && !skipTween) {
        menu.TweenObjects(&to.Object(), from ? &from->Object() : nullptr, slide, false, true);
    } else if (view && view->CanHide()) {
        view->HideAnimatedView(&to.Object());
    } else {
        if (from) from->Object().SetActive(false);
        menu.ShowAtOnce(*to.Object().GetRectangle());
    }
    // Invoked once the change has been started, which needn't mean that a slide has ended.
    if (from) from->onBackClick.Invoke();
}

// Keys come back to it as to what stands on the screen itself.
void SharedScreenManager::OnSelect(SceneObject& selected) {
    if (MenuScreen* screen = MenuScreen::Current()) screen->OnSelect(selected);
}

void SharedScreenManager::OnSettingsClicked() {
    const MenuManager* menu = MenuManager::Instance();
    if (menu) MenuManager::ShowSceneObject(menu->settingsPopup.Get());
}

}  // namespace vorlan
