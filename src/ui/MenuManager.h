#pragma once

#include "engine/canvas/Label.h"
#include "ui/MenuScreen.h"
#include "ui/PopupScreen.h"

#include <vector>

namespace vorlan {

class SharedScreenManager;

// Knows which screen is shown and the way back from it, and lets screens slide. It lives with the menu scene.
class MenuManager : public Component {
public:
    static MenuManager* Instance() { return instance.Get(); }

    // One of the menu scene's other managers: MenuManager::Get<LobbyManager>(). None without a menu.
    template <class Manager>
    static Manager* Get() {
        if (!instance) return nullptr;
        for (const Ref<SceneObject>& object : instance->managers)
            if (Manager* found = object ? object->GetComponent<Manager>() : nullptr) return found;
        return nullptr;
    }
    std::vector<Ref<SceneObject>> managers;  // the objects that hold them

    Ref<SharedScreenManager> sharedScreenManager;
    Ref<MenuScreen> mainMenu;
    Ref<SceneObject> settingsPopup;
    Ref<SceneObject> rankedDisabledPopup;
    Ref<SceneObject> exitButton;  // phones have none
    Ref<Label> gameVersionText;

    std::vector<Ref<MenuScreen>> history;  // the last one is where the next step back goes
    Ref<MenuScreen> currentScreen;
    Ref<PopupScreen> currentPopup;  // the last one; it may have closed since
    Ref<Rectangle> rectTransform;   // all of the menu, as far as screens slide
    Ref<Rectangle> lastTweenScreen;
    bool lastScreenTweened = false;  // the last change was a slide

    void OnEnableScreen(MenuScreen& newScreen);
    void ResetHistory();  // back to the main menu alone
    void ShowPopup(PopupScreen& popup) { currentPopup = popup; }
    void HidePopup(PopupScreen& popup);
    bool IsPopupOpen() const;
    bool InMainMenu() const { return mainMenu && mainMenu->Object().IsActiveInHierarchy(); }

    // Before a press leads to another screen: the one that is shown may ask first.
    static void LeaveFor(const std::function<void()>& another);

    // Opens a screen: it slides in from the right while the current one leaves.
    void SlideTo(SceneObject& screen) { TweenObjects(&screen, nullptr, {.horizontal = true}, true, true); }

    bool IsSlidingOut(const SceneObject& object) const;
    void ShowAtOnce(Rectangle& screen);  // without a slide, be it on its way out

    // Lets one object slide in and another out, at once where there is no slide to be. Without one to hide the current
    // screen leaves, if wished. What is in sync moves along. Nothing moves for a screen that isn't open to the player.
    void TweenObjects(SceneObject* tweenIn, SceneObject* tweenOut, const TweenConfiguration& tween, bool forward,
        bool autoSetToHide, const std::vector<Ref<SceneObject>>& tweenInSync = {},
        const std::vector<Ref<SceneObject>>& tweenOutSync = {});

    static void HideSceneObject(SceneObject* object);
    static void ShowSceneObject(SceneObject* object);
    void ShowToast(std::string localizationTag);
    void OnExitGame();

private:
    void OnCreate() override;
    void OnStart() override;
    void FollowLanguage();
    void AddScreenToHistory(const MenuScreen& newScreen);
    void StopSlidingOut(const Rectangle& object);
    void SlideIn(Rectangle& object, glm::vec2 from, const TweenConfiguration& tween);
    Routine CRSlide(Ref<Rectangle> object, glm::vec2 to, TweenConfiguration tween);
    Routine CRSlideOut(Ref<Rectangle> object, glm::vec2 to, TweenConfiguration tween);
    Routine CRApplyFrame(Ref<Rectangle> screen, float seconds);

    static inline Ref<MenuManager> instance;
    struct Leaver {
        Ref<Rectangle> screen;
        RoutineHandle way;
    };
    std::vector<Leaver> slidingOut;
    Subscription languageChanged;
};

}  // namespace vorlan
