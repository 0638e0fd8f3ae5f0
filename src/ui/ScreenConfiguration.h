#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Canvas.h"
#include "engine/objects/SceneEvent.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// How screens or tabs slide.
struct TweenConfiguration {
    bool horizontal = false;
    bool vertical = false;
    int delayInFrames = 0;
    double duration = 0;  // in seconds; 0 stands for the menu's own

    bool Enabled() const { return horizontal || vertical; }
    float Duration() const;
    glm::vec2 GetDirection(bool forward) const;
};
VORLAN_DESCRIBE(TweenConfiguration, (), (horizontal, vertical, delayInFrames, duration))

// Which tabs stand at the foot of the screen.
struct FooterbarConfiguration {
    bool showHomeTab = false;
    bool showSettingsTab = false;
    bool showFriendsTab = false;
    bool showStoreTab = false;
};
VORLAN_DESCRIBE(FooterbarConfiguration, (), (showHomeTab, showSettingsTab, showFriendsTab, showStoreTab))

// How a screen is remembered, for the way back and for the trail above its title.
struct MenuScreenHistory {
    bool archiveFullHistory = false;  // the trail begins anew with it
    bool addToHistory = false;        // one can come back to it
    std::string historyName;          // where the next two have no text
    std::string onVisibleBreadCrumpTag;
    std::string onAfterBreadCrumpTag;  // once it has been left; empty for none
    bool keepOnClose = false;          // an override stays in force
};
VORLAN_DESCRIBE(MenuScreenHistory, (),
    (archiveFullHistory, addToHistory, historyName, onVisibleBreadCrumpTag, onAfterBreadCrumpTag, keepOnClose))

// What stands around a screen, and what it needs.
struct ScreenConfiguration {
    bool onlyShowBackButton = false;  // in the header: the screen has a title of its own
    bool showHeaderBar = false;
    bool showCurrencyInformation = false;
    Ref<CanvasGroup> canvasGroup;  // of the screen; popups above switch it off
    SceneEvent<> onCanvasGroupEnableCallback;
    bool showSocialButton = false;
    bool showChatButton = false;
    bool internetRequired = false;
    bool accountRequired = false;  // one that is logged in and not banned
    bool newestVersionRequired = false;
    bool skipTween = false;  // one leaves it without sliding
    MenuScreenHistory history;
    std::vector<std::string> tags;  // marks that the player's account gains here
    FooterbarConfiguration footer;
    std::optional<MenuScreenHistory> overrideHistory;  // in place of `history`, from whoever opens the screen
    std::optional<MenuScreenHistory> originalHistory;  // meanwhile

    void EnableCanvasGroup();
    bool IsOpenToPlayer() const;  // as he stands now; if not, he has been told why

    // Told whenever a screen or a tab is shown, for what others note about it.
    static Listeners<const ScreenConfiguration&>& Shown();
};
VORLAN_DESCRIBE(ScreenConfiguration, (),
    (onlyShowBackButton, showHeaderBar, showCurrencyInformation, canvasGroup, onCanvasGroupEnableCallback,
        showSocialButton, showChatButton, internetRequired, accountRequired, newestVersionRequired, skipTween, history,
        tags, footer))

}  // namespace vorlan
