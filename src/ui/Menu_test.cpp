/*
 * Checks the menu's screens, history, popups and selection on a scene built from a JSON text, with
 * input events in place of a player. MenuTest builds the scene anew for each test; Show, Key and
 * TapUpperLeft act on it and then let frames pass, so that routines and animations can go on.
 * Shown, Trail and History turn the outcome into strings that are compared as a whole. A test that
 * needs a moment in the middle of a change uses SetActive or a short Wait instead. DuePopup serves
 * the last tests, about popups that open by themselves on Home.
 */
#include "app/ServiceWatch.h"
#include "app/TutorialProgress.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/Devices.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "ui/AnimatedView.h"
#include "ui/Deck.h"
#include "ui/HomePopups.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

namespace vorlan {
namespace {

// A menu of five screens and two popups.
class MenuTest : public testing::Test {
protected:
    // Home is the one screen not marked inactive, so it becomes the current one and the history
    // starts empty. Fighter names Fighters as its overview, Store requires the network, and Arenas
    // has a selector and a popup of its own, whereas Question and Second lie beside the screens.
    MenuTest() {
        engine.assets.Open(VORLAN_CONTENT);
        engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [
            {"name": "Menu", "components": [{"type": "Rectangle"}, {"type": "Canvas"},
                {"type": "MenuManager", "sharedScreenManager": "Frame", "mainMenu": "Home"}],
             "children": [
                {"name": "Home", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}, {"type": "MenuScreen",
                    "screenConfig": {"canvasGroup": "Home", "history": {"addToHistory": true, "archiveFullHistory": true,
                        "onAfterBreadCrumpTag": "home"}}}],
                 "children": [{"template": "ui/Button", "name": "Play",
                    "components": [{"type": "VorlanButton", "toShow": "Fighters"}]}]},
                {"name": "Fighters", "active": false, "components": [{"type": "Rectangle"}, {"type": "MenuScreen",
                    "screenConfig": {"showHeaderBar": true, "history": {"addToHistory": true,
                        "onVisibleBreadCrumpTag": "fighters", "onAfterBreadCrumpTag": "fighters"}}}]},
                {"name": "Fighter", "active": false, "components": [{"type": "Rectangle"}, {"type": "MenuScreen",
                    "overview": "Fighters", "screenConfig": {"showHeaderBar": true, "history": {"addToHistory": true,
                        "onVisibleBreadCrumpTag": "thor", "onAfterBreadCrumpTag": "thor"}}}]},
                {"name": "Arenas", "active": false, "components": [
                    {"type": "Rectangle", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}, {"type": "MenuScreen",
                    "screenConfig": {"canvasGroup": "Page", "showHeaderBar": true, "history": {"addToHistory": true,
                        "onVisibleBreadCrumpTag": "arenas", "onAfterBreadCrumpTag": "arenas"}}},
                    {"type": "EventSelector", "firstSelected": "Page/First"}],
                 "children": [
                    {"name": "Page", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}], "children": [
                        {"template": "ui/Button", "name": "First"},
                        {"template": "ui/Button", "name": "Second",
                            "components": [{"type": "Rectangle", "anchoredPosition": [300, 0, 0]}]}]},
                    {"template": "ui/Popup"}]},
                {"name": "Store", "active": false, "components": [{"type": "Rectangle"}, {"type": "MenuScreen",
                    "screenConfig": {"internetRequired": true, "showHeaderBar": true, "history": {"addToHistory": true}}}]},
                {"template": "ui/Frame"},
                {"template": "ui/Popup", "name": "Question"},
                {"template": "ui/Popup", "name": "Second"},
                {"template": "ui/Busy"}
             ]}]})")));
        Wait();
    }

    SceneObject& Find(const char* path) { return *engine.ActiveScene().Find("Menu")->Find(path); }
    MenuScreen& Screen(const char* name) { return *Find(name).GetComponent<MenuScreen>(); }
    SharedScreenManager& Frame() { return *SharedScreenManager::Instance(); }
    void Wait(int frames = 30) {
        // Each step is one frame. The usual 30 outlast short waits such as the ten frames in
        // MenuScreen::CRSelectLastElement.
        for (int i = 0; i < frames; ++i) engine.Step();
    }
    void Show(const char* name) {
        Find(name).SetActive(true);
        Wait();
    }
    void Key(SDL_Scancode key) {
        // Press and release each get a frame of their own, so that no frame has to take in both.
        for (uint32_t type : {SDL_KEYDOWN, SDL_KEYUP}) {
            SDL_Event event{.type = type};
            event.key.keysym.scancode = key;
            Devices::Current().Handle(event);
            engine.Step();
        }
        Wait();
    }
    void TapUpperLeft() {
        for (uint32_t type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            SDL_Event event{.type = type};
            event.tfinger.x = 0.06f, event.tfinger.y = 0.07f;  // the way back
            Devices::Current().Handle(event);
            engine.Step();
        }
        Wait();
    }
    // Looks at each object's own switch in this fixed order, so two names appear during a slide.
    // Fighter isn't among them; a test that opens it has to look at the trail.
    std::string Shown() {
        std::string shown;
        for (const char* name : {"Home", "Fighters", "Arenas", "Store"})
            if (Find(name).IsActive()) shown += name;
        return shown;
    }
    // A space follows each name, the last one too, here as in History. Thus the two can be
    // compared with the same text.
    std::string Trail() {
        std::string texts;
        for (const SceneObject* crumb : Find("Frame/Header/Trail").Children())
            if (const auto* label = crumb->GetComponent<Label>(); label && crumb->IsActive())
                texts += label->text + " ";
        return texts;
    }
    std::string History() {
        std::string names;
        for (const Ref<MenuScreen>& screen : MenuManager::Instance()->history) names += screen->Object().name + " ";
        return names;
    }

    Engine engine;
};

TEST_F(MenuTest, BackLeadsThroughTheScreensThatWerePassed) {
    EXPECT_FALSE(Find("Frame/Header").IsActive());
    Show("Fighters");
    Show("Arenas");
    EXPECT_EQ(Shown(), "Arenas");
    // Home was current when Fighters came on, and Fighters when Arenas did, so each was appended
    // as it was left.
    EXPECT_EQ(History(), "Home Fighters ");
    EXPECT_TRUE(Find("Frame/Header").IsActive());
    EXPECT_EQ(Find("Frame/Header/Title").GetComponent<Label>()->text, "ARENAS");

    Frame().OnBackClicked();
    Wait();
    EXPECT_EQ(Shown(), "Fighters");
    EXPECT_EQ(History(), "Home ");
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(Shown(), "Home");
    // The history is empty now and Home has neither a way out nor a selector, so the key finds
    // nothing to do.
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(Shown(), "Home");

    // The other way round: Home, then Arenas, then Fighters. One step back leads to Arenas, before
    // which only Home is left.
    Show("Arenas");
    Show("Fighters");
    Frame().OnBackClicked();
    Wait();
    EXPECT_EQ(Trail(), "Home ");
}

TEST_F(MenuTest, BackLeadsToWhatTheTrailShowsLastHoweverOneWandersAbout) {
    const auto expectWay = [&](const char* way) {
        EXPECT_EQ(Trail(), way);
        EXPECT_EQ(History(), way);
    };
    for (const char* name : {"Fighters", "Arenas"}) Show(name);
    expectWay("Home Fighters ");
    // Arenas is appended and the older entry of Fighters goes, so Home, Fighters becomes Home,
    // Arenas instead of growing to three.
    Show("Fighters");
    expectWay("Home Arenas ");
    // The same with the roles exchanged: Fighters is appended and Arenas goes.
    Show("Arenas");
    expectWay("Home Fighters ");
    Frame().OnBackClicked();
    Wait();
    EXPECT_EQ(Shown(), "Fighters");
    expectWay("Home ");
}

TEST_F(MenuTest, TheTrailLeadsPastAScreenOnlyOnceItsQuestionIsAnswered) {
    std::function<void()> answer;
    Screen("Fighters").AsksFirst = [&](std::function<void()> goOn) {
        // Returning true holds the step back, and goOn is kept to let it continue later. Show
        // switches objects on directly, so opening Store from here doesn't ask.
        answer = std::move(goOn);
        return true;
    };
    Show("Arenas");
    Show("Fighters");
    Show("Store");
    // The first crumb is Home, three steps back from Store by way of Fighters and Arenas. The way
    // stops at Fighters, which asks, and only answer() leads on to Home.
    Find("Frame/Header/Trail").GetComponentInChildren<Button>()->Click();
    Wait();
    EXPECT_EQ(Shown(), "Fighters");
    ASSERT_TRUE(answer);
    answer();
    Wait();
    EXPECT_EQ(Shown(), "Home");
}

TEST_F(MenuTest, APageStandsBehindTheOverviewOfItsKindAndNeverBeforeIt) {
    Show("Fighter");
    // Fighter is appended as it is left, but goes at once because its overview is the screen that
    // opens. Only Home remains.
    Show("Fighters");
    EXPECT_EQ(Trail(), "Home ");
    Show("Fighter");
    EXPECT_EQ(Trail(), "Home Fighters ");
    // In this order both may stay: Fighters was left for Fighter, and Fighter for Arenas. Two
    // steps back therefore pass Fighter and end at Fighters.
    Show("Arenas");
    EXPECT_EQ(Trail(), "Home Fighters Fighter ");
    for (int steps = 0; steps < 2; ++steps) {
        Frame().OnBackClicked();
        Wait();
    }
    EXPECT_EQ(Shown(), "Fighters");
    EXPECT_EQ(Trail(), "Home ");
}

TEST_F(MenuTest, TheTrailShowsWhereBackLeadsOnceARoomIsLeft) {
    Show("Fighters");
    Show("Arenas");
    // Arenas stays open while Home, Fighters shrinks to Home. The trail has to follow without a
    // change of screen, and the next step back has to skip Fighters.
    MenuManager::Instance()->ResetHistory();
    Wait();
    EXPECT_EQ(Trail(), "Home ");
    Frame().OnBackClicked();
    Wait();
    EXPECT_EQ(Shown(), "Home");
}

TEST_F(MenuTest, TheFrameDarkensWithTheScreenBelowAPopup) {
    Show("Arenas");
    const CanvasGroup& frame = *Find("Frame").GetComponent<CanvasGroup>();
    EXPECT_EQ(frame.shade.r, 1);
    // This popup belongs to the page and lies below the frame in the tree, so the frame has to
    // darken along with the page.
    Show("Arenas/Popup");
    EXPECT_LT(frame.shade.r, 0.5f);
    Find("Arenas/Popup").SetActive(false);
    Wait();
    Show("Question");  // covers the frame itself
    EXPECT_EQ(frame.shade.r, 1);
}

TEST_F(MenuTest, BackLeadsBackWhileTheNewScreenStillSlidesIn) {
    TweenConfiguration slide = Frame().backButton->onClickTween;
    ASSERT_TRUE(slide.Enabled());
    // Changes the copy made above; the button keeps its own tween. The first slide now lasts
    // longer than one with the usual duration.
    slide.duration *= 2;  // whoever goes back is faster
    Screen("Fighters").screenConfig.showChatButton = true;
    MenuManager::Instance()->TweenObjects(&Find("Fighters"), &Find("Home"), slide, true, true);
    // The delay has just passed, so both screens are still moving when the step back comes.
    Wait(slide.delayInFrames + 2);
    Frame().OnBackClicked();
    Wait(120);
    EXPECT_EQ(Shown(), "Home");
    EXPECT_FALSE(Find("Frame/Header").IsActive());
    // A slide applies parts of the frame at its end through CRApplyFrame. The slide to Fighters
    // has been overtaken by then and must not bring up its chat button over Home.
    EXPECT_FALSE(Find("Frame/Corner/Chat").IsActive());
    EXPECT_EQ(Find("Home").GetRectangle()->anchoredPosition.x, 0);
    Show("Fighters");
    EXPECT_EQ(Shown(), "Fighters");
}

// As when a room is gone a moment after it was entered.
TEST_F(MenuTest, AScreenThatStillSlidesOutCanBeShownAgain) {
    MenuManager::Instance()->SlideTo(Find("Fighters"));
    Wait(3);
    // Both are active in the middle of the slide. Without this check the test could pass although
    // nothing was sliding any more.
    ASSERT_EQ(Shown(), "HomeFighters");
    Screen("Home").ShowScreen(1);
    Wait(120);
    EXPECT_EQ(Shown(), "Home");
    EXPECT_EQ(MenuScreen::Current(), &Screen("Home"));
    EXPECT_EQ(Find("Home").GetRectangle()->anchoredPosition.x, 0);
    // CRSlideOut closes the group at its start. When it is stopped halfway, StopSlidingOut has to
    // open the group again, or Home would be shown but take no presses.
    EXPECT_TRUE(Find("Home").GetComponent<CanvasGroup>()->interactable);
}

// As when a room is lost and the next one found, each within a moment.
TEST_F(MenuTest, AScreenThatSlidesOutAgainIsStillThereForTheWayBack) {
    MenuManager::Instance()->SlideTo(Find("Fighters"));
    Wait(3);
    Screen("Home").ShowScreen(1);
    Wait(3);
    // Home leaves for the second time within a few frames. Were the first routine still running,
    // it would switch Home off and put it back to the middle during the second slide.
    MenuManager::Instance()->SlideTo(Find("Fighters"));
    Wait(120);
    ASSERT_EQ(Shown(), "Fighters");
    Screen("Home").ShowScreen(1);
    Wait(120);
    EXPECT_EQ(Shown(), "Home");
    EXPECT_EQ(Find("Home").GetRectangle()->anchoredPosition.x, 0);
}

// As when a room goes online as soon as it stands there.
TEST_F(MenuTest, AScreenThatStillSlidesOutIsThereForWhoeverGoesBackFromOneThatWasShownAgain) {
    MenuManager::Instance()->SlideTo(Find("Fighters"));
    Wait(3);
    // Fighters is current already, so it would be both the screen to show and the one to hide.
    // TweenObjects shows it at once then, while Home is still on its way out from the first call.
    MenuManager::Instance()->SlideTo(Find("Fighters"));
    Frame().OnBackClicked();
    Wait(120);
    EXPECT_EQ(Shown(), "Home");
    EXPECT_EQ(MenuScreen::Current(), &Screen("Home"));
    EXPECT_EQ(Find("Home").GetRectangle()->anchoredPosition.x, 0);
}

TEST_F(MenuTest, WhoeverOpensAScreenBeforeAStepBackHasEndedComesFromWhereThatLeads) {
    Show("Fighters");
    VorlanUIAnimation& leaving = Find("Fighters").AddComponent<AnimatedView>().OnHideAnimations;
    leaving.FadeEnabled = true;
    // The delay keeps Fighters on the screen after the step back was pressed, which leaves time to
    // open another screen before it has ended.
    leaving.StartDelay = 0.2f;
    Frame().OnBackClicked();
    Wait(2);
    EXPECT_EQ(Shown(), "Fighters");
    Show("Arenas");
    EXPECT_EQ(Shown(), "Arenas");
    // The step back was leading to Home, so Home counts as the screen that was left. Fighters must
    // not appear here, though it was still visible.
    EXPECT_EQ(History(), "Home ");
    EXPECT_TRUE(Find("Frame/Header").IsActive());
    Frame().OnBackClicked();
    Wait(120);
    EXPECT_EQ(Shown(), "Home");
    EXPECT_EQ(History(), "");
}

TEST_F(MenuTest, OfTwoWaysOutOfAPanelTheLastPressedCounts) {
    VorlanUIAnimation& leaving = Find("Question").AddComponent<AnimatedView>().OnHideAnimations;
    leaving.FadeEnabled = true;
    leaving.StartDelay = 0.2f;
    Show("Question");
    AnimatedView::Switch(&Find("Question"), &Find("Second"));
    Wait(2);
    // The panel is still leaving for Second when another goal is named. The later goal replaces
    // the earlier one, and the call without a goal below must not take it away again.
    AnimatedView::Switch(&Find("Question"), &Find("Arenas/Popup"));
    AnimatedView::Switch(&Find("Question"), nullptr);  // as when it closes by itself, too
    Wait(60);
    EXPECT_FALSE(Find("Question").IsActive());
    EXPECT_FALSE(Find("Second").IsActive());
    // True although Arenas itself is hidden: IsActive tells of the object's own switch, not of its
    // parents.
    EXPECT_TRUE(Find("Arenas/Popup").IsActive());
}

TEST_F(MenuTest, SeveralStepsBackShowOnlyTheLast) {
    Show("Fighters");
    Show("Arenas");
    std::string seen;
    Subscription shown = Screen("Fighters").onEnableCallback.Add([&] { seen += "Fighters"; });
    // Three steps, but only Fighters and Home lie behind Arenas. The way ends at Home, and
    // Fighters must not be enabled in passing, which the subscription above would notice.
    Screen("Arenas").onBackClickedAmount = 3;
    Screen("Arenas").OnBackClicked();
    Wait();
    EXPECT_EQ(Shown(), "Home");
    EXPECT_EQ(History(), "");
    EXPECT_EQ(seen, "");
}

TEST_F(MenuTest, WithoutNetworkThePlayerStaysWhereHeIs) {
    Show("Fighters");
    ServiceWatch::Current().Follow("http://127.0.0.1:1");  // nobody answers there
    // Store switches itself off in OnEnable and has the current screen shown again, before the
    // menu hears of it.
    Show("Store");
    EXPECT_EQ(Shown(), "Fighters");
    // The same refusal by way of a slide: TweenObjects returns before it moves anything. A
    // Fighters that had begun to leave would show in its position below.
    MenuManager::Instance()->TweenObjects(
        &Find("Store"), &Find("Fighters"), Frame().backButton->onClickTween, true, false);
    Wait(60);
    EXPECT_EQ(Shown(), "Fighters");
    EXPECT_EQ(Find("Fighters").GetRectangle()->anchoredPosition.x, 0);
    EXPECT_EQ(History(), "Home ");
    ServiceWatch::Current().Follow("");
    Show("Store");
    EXPECT_EQ(Shown(), "Store");
    EXPECT_EQ(History(), "Home Fighters ");
}

TEST_F(MenuTest, NothingBehindAPopupCanBeReached) {
    const Selectable& play = *Find("Home/Play").GetComponent<Selectable>();
    EXPECT_TRUE(EventSystem::CanReach(play));
    Show("Question");
    EXPECT_FALSE(EventSystem::CanReach(play));
    const Selectable& close = *Find("Question/Panel/Close").GetComponent<Selectable>();
    EXPECT_TRUE(EventSystem::CanReach(close));
    Show("Second");
    EXPECT_FALSE(EventSystem::CanReach(close));
    // Closes just the uppermost popup. Question is still open, so Home stays out of reach.
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(Find("Second").IsActive());
    EXPECT_FALSE(EventSystem::CanReach(play));
    // Play would open Fighters, so Shown would change if one of these keys got through to Home.
    // The last key presses the button of Question instead.
    for (SDL_Scancode key : {SDL_SCANCODE_DOWN, SDL_SCANCODE_LEFT, SDL_SCANCODE_UP, SDL_SCANCODE_RETURN}) {
        Key(key);
        EXPECT_TRUE(Shown() == "Home");
    }
    EXPECT_FALSE(Find("Question").IsActive());  // keys found the way to its button
    EXPECT_TRUE(EventSystem::CanReach(play));
}

// Else he would be called away from there by what he has waited for.
TEST_F(MenuTest, NobodyGoesBackWhileHeWaitsForAnAnswer) {
    Show("Fighters");
    Show("Busy");
    // WayBack still finds the frame's button, but Busy covers it. So there is no control to name,
    // and OnCancel returns without a click.
    EXPECT_FALSE(Screen("Fighters").CancelControl()) << "which controllers mark";
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(Shown(), "Fighters");
    Find("Busy").SetActive(false);
    EXPECT_TRUE(Screen("Fighters").CancelControl());
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(Shown(), "Home");
}

// As when a page comes back with a popup that was left open on it.
TEST_F(MenuTest, WhatAPopupCoversStaysBlockedWhenTheOneBeforeFadesAway) {
    const std::array<const CanvasGroup*, 2> covered{
        Find("Home").GetComponent<CanvasGroup>(), Find("Frame").GetComponent<CanvasGroup>()};
    const auto isReachable = [](const CanvasGroup* group) { return group->interactable; };
    Show("Question");
    AnimatedView::Switch(&Find("Question"), nullptr);
    // Second opens while Question may still be fading. When Question is gone it must not open the
    // groups that Second has closed meanwhile.
    Show("Second");
    ASSERT_FALSE(Find("Question").IsActive());
    EXPECT_TRUE(std::ranges::none_of(covered, isReachable));
    Find("Second").SetActive(false);
    // No frame passes in between: with the last popup closed, both groups are open at once.
    EXPECT_TRUE(std::ranges::all_of(covered, isReachable));
}

TEST_F(MenuTest, APopupLiesBeforeThoseThatWereThereAlready) {
    const Selectable& first = *Find("Second/Panel/Close").GetComponent<Selectable>();
    Show("Second");
    // Question stands before Second in the scene, so the order of the tree alone would leave
    // Second on top. What counts here is which one opened last.
    Show("Question");
    EXPECT_TRUE(EventSystem::CanReach(*Find("Question/Panel/Close").GetComponent<Selectable>()));
    EXPECT_FALSE(EventSystem::CanReach(first));
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(EventSystem::CanReach(first));
}

// As when a page asks for something that comes late, and the player has opened another thing meanwhile.
TEST_F(MenuTest, APopupOfAPageWaitsForWhatLiesOverAllPages) {
    const auto canReach = [&](const char* path) {
        return EventSystem::CanReach(*Find(path).GetComponent<Selectable>());
    };
    Show("Arenas");
    Show("Question");
    // Opened last, yet it doesn't come to the front: Question lies over all pages, while this
    // popup belongs to one.
    Show("Arenas/Popup");
    EXPECT_TRUE(canReach("Question/Panel/Close"));
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(Find("Question").IsActive());
    // Now it is the popup's turn. Page and frame stay closed until it is gone as well, which takes
    // the second key.
    EXPECT_TRUE(canReach("Arenas/Popup/Panel/Close"));
    EXPECT_FALSE(canReach("Arenas/Page/First"));
    EXPECT_FALSE(canReach("Frame/Header/Back"));
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(canReach("Arenas/Page/First"));
    EXPECT_TRUE(canReach("Frame/Header/Back"));
}

// The second thumb is as fast as the first.
TEST_F(MenuTest, TheFrameIsClosedFromTheMomentInWhichAPopupOpens) {
    Show("Arenas");
    const Selectable& back = *Find("Frame/Header/Back").GetComponent<Selectable>();
    // Switched on directly, as Show would let 30 frames pass and hide a gap at the beginning.
    Find("Arenas/Popup").SetActive(true);
    EXPECT_FALSE(EventSystem::CanReach(back));
    AnimatedView::Switch(&Find("Arenas/Popup"), &Find("Question"));  // one leads to the next
    // Looks at each frame of the change from one popup to the other. Checking only at the end
    // would miss a moment in which neither blocks the frame.
    for (int frame = 0; frame < 30; ++frame) {
        engine.Step();
        ASSERT_FALSE(EventSystem::CanReach(back)) << frame;
    }
    Find("Question").SetActive(false);
    EXPECT_TRUE(EventSystem::CanReach(back));
}

TEST_F(MenuTest, APressBesideAPopupClosesItOnceItCouldBeRead) {
    Find("Question").SetActive(true);
    Wait(2);
    // Comes after two frames, too early to count, so the popup stays.
    TapUpperLeft();
    EXPECT_TRUE(Find("Question").IsActive());
    // By now the popup has been open for 34 frames: two before the first tap, two for its press
    // and release, and 30 of waiting after it.
    TapUpperLeft();
    EXPECT_FALSE(Find("Question").IsActive());
    // Without its button to close it a press beside the popup does nothing either, even after 60
    // frames.
    Find("Question/Panel/Close").SetActive(false);
    Find("Question").SetActive(true);
    Wait(60);
    TapUpperLeft();
    EXPECT_TRUE(Find("Question").IsActive());  // it wants an answer
}

TEST_F(MenuTest, APressOnTheFrameAroundAPagesPopupClosesItToo) {
    Show("Arenas");
    Show("Arenas/Popup");
    Wait(60);
    // The tap lands where the frame has its way back. It has to close the popup without also
    // leaving the page, hence the look at Arenas below.
    TapUpperLeft();
    EXPECT_FALSE(Find("Arenas/Popup").IsActive());
    EXPECT_EQ(Shown(), "Arenas");
}

TEST_F(MenuTest, WhoeverUsesTheMouseConfirmsAPopupsGoldenButtonAtOnce) {
    const auto pressWithMouse = [&] {
        // Makes the mouse the device used last. It is repeated before each popup, because the key
        // pressed in the round before has changed that.
        for (uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{.type = type};
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = 5, event.button.y = 700;
            Devices::Current().Handle(event);
            engine.Step();
        }
    };
    for (const char* look : {"violet", "gold"}) {
        Find("Question/Panel/Close").GetComponent<Deck>()->look = look;
        pressWithMouse();
        Show("Question");
        Key(SDL_SCANCODE_RETURN);
        // For violet the popup stays open, since the key has nothing selected to press; for gold
        // it closes.
        EXPECT_EQ(Find("Question").IsActive(), std::string(look) == "violet");
        Find("Question").SetActive(false);
        Wait();
    }
    // A golden button on a plain screen isn't enough: with nothing selected, the same key must not
    // press Play and lead to Fighters.
    Find("Home/Play").GetComponent<Deck>()->look = "gold";
    pressWithMouse();
    EventSystem::Current().Select(nullptr);
    Key(SDL_SCANCODE_RETURN);
    EXPECT_EQ(Shown(), "Home") << "nobody has asked anything";
}

TEST_F(MenuTest, KeysGoOnWhereTheyWereBeforeAPopup) {
    Key(SDL_SCANCODE_F1);  // whoever uses the mouse has nothing selected
    Find("Home").SetActive(false);
    Show("Arenas");
    Selectable* second = Find("Arenas/Page/Second").GetComponent<Selectable>();
    second->Select();
    Wait();
    Show("Arenas/Popup");
    Find("Arenas/Popup/Panel/Close").GetComponent<Selectable>()->Select();
    Wait();
    Key(SDL_SCANCODE_ESCAPE);
    // The selector of Arenas names First as its beginning. Getting Second back shows that the
    // earlier place was restored rather than the screen begun anew.
    EXPECT_EQ(EventSystem::Current().Selected(), second);
}

TEST_F(MenuTest, KeysGoBackFromOnePopupToTheOneBelow) {
    Key(SDL_SCANCODE_F1);
    Find("Home/Play").GetComponent<Selectable>()->Select();
    Wait();
    Show("Question");
    Selectable* close = Find("Question/Panel/Close").GetComponent<Selectable>();
    close->Select();
    Wait();
    Show("Second");
    Find("Second/Panel/Close").GetComponent<Selectable>()->Select();
    Wait();
    Key(SDL_SCANCODE_ESCAPE);
    // Both popups have a selected button of their own. Closing Second has to lead to the one in
    // Question, not to Play on Home below.
    EXPECT_EQ(EventSystem::Current().Selected(), close);
}

TEST_F(MenuTest, KeysGoOnWhereTheyLeftAScreen) {
    Key(SDL_SCANCODE_F1);
    Show("Arenas");
    Selectable* second = Find("Arenas/Page/Second").GetComponent<Selectable>();
    second->Select();
    Wait();
    Show("Fighters");
    Find("Arenas").SetActive(false);
    // On the way back MenuScreen::OnEnable calls BeginWhereLeft. Otherwise keys would start at
    // First, which the selector names.
    Frame().OnBackClicked();
    Wait();
    EXPECT_EQ(EventSystem::Current().Selected(), second);
}

TEST_F(MenuTest, BackLeadsToTheMainStepWhereNothingLiesBehind) {
    Key(SDL_SCANCODE_F1);
    Show("Arenas");
    // With an empty history WayBack finds no button, although the header is shown. OnCancel then
    // turns to the selector and calls BeginAnew.
    MenuManager::Instance()->history.clear();
    Find("Arenas/Page/Second").GetComponent<Selectable>()->Select();
    Wait();
    Key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(Shown(), "Arenas");
    EXPECT_EQ(EventSystem::Current().Selected(), Find("Arenas/Page/First").GetComponent<Selectable>());
}

// A popup whose state the tests set by hand. Opening it clears isDue, so it comes only once unless
// a test sets that again.
struct DuePopup : Component, HomePopup {
    bool isDue = true;
    bool isAsked = true;
    bool IsDue() const override { return isDue; }
    bool ComesUnasked() const override { return !isAsked; }
    void OpenOnHome() override {
        isDue = false;
        Object().SetActive(true);
    }
};

TEST_F(MenuTest, WhatOpensByItselfComesOneAtATimeAndOnHomeOnly) {
    for (const char* name : {"Question", "Second"}) Find(name).AddComponent<DuePopup>();
    // Holds back both popups although they are due. The flag is static and outlives the engine of
    // this test, so it has to be false again before the end.
    TutorialProgress::TutorialActive = true;
    HomePopups& popups = MenuManager::Instance()->Object().AddComponent<HomePopups>();
    popups.homeControl = Find("Home/Play").GetComponent<Selectable>();
    // The order in this list decides, not the one in the scene: Second comes first, and Question
    // waits for its turn.
    popups.popups = {&Find("Second"), &Find("Question")};
    Wait(60);
    EXPECT_FALSE(Find("Second").IsActive());

    TutorialProgress::TutorialActive = false;
    Wait(60);
    EXPECT_TRUE(Find("Second").IsActive());
    EXPECT_FALSE(Find("Question").IsActive());

    // No frame passes between closing Second and leaving Home, so Question gets no chance to open
    // on Home before Fighters is shown.
    Find("Second").SetActive(false);
    Show("Fighters");
    Wait(60);
    EXPECT_FALSE(Find("Question").IsActive());
    Frame().OnBackClicked();
    Wait(60);
    EXPECT_TRUE(Find("Question").IsActive());
}

TEST_F(MenuTest, QuestionsComeTogetherWithHomeOrNotAnyMoreOnceSomethingWasPressed) {
    auto& question = Find("Question").AddComponent<DuePopup>();
    // Not due yet, and of the kind that comes unasked, unlike the default.
    question.isAsked = question.isDue = false;
    HomePopups& popups = MenuManager::Instance()->Object().AddComponent<HomePopups>();
    popups.homeControl = Find("Home/Play").GetComponent<Selectable>();
    popups.popups = {&Find("Question")};
    Wait(60);
    Key(SDL_SCANCODE_F1);
    // Due only after Home has been shown and a key was pressed. Even 300 frames must not bring it
    // up now, as it would interrupt the player.
    question.isDue = true;
    Wait(300);
    EXPECT_FALSE(Find("Question").IsActive());
    // Leaving Home and coming back gives the question a new beginning to appear with, and it is
    // still due.
    Show("Fighters");
    Key(SDL_SCANCODE_ESCAPE);
    Wait(60);
    EXPECT_TRUE(Find("Question").IsActive());
}

}  // namespace
}  // namespace vorlan
