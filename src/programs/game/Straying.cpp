/*
 * Plays the game by presses drawn by chance or tried pair by pair, and leaves what it finds wrong
 * in `fault`. The walks are coroutines that go on over many frames and share `hands`, `fighting`
 * and `fault`, so one has to end before the next begins. Straying and brawling take step after
 * step until their time is over or no way leads home. The walk over pairs remembers places by path
 * and number instead of by pointer, presses two, waits for rest, judges the screen and then finds
 * its way back to the page where it started.
 */
#include "programs/game/Straying.h"

#include "base/Log.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/FrameTime.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/store/StoreManager.h"
#include "programs/game/Sight.h"
#include "programs/game/Soon.h"
#include "ui/AnimatedView.h"
#include "ui/MenuManager.h"
#include "ui/SharedScreenManager.h"

#include <map>
#include <random>

namespace vorlan {

// Gives a number from 0 to `below` - 1. `below` must not be 0, so whoever draws from a list checks
// first that it holds something.
static uint32_t Draw(uint32_t below) {
    static std::minstd_rand random(std::random_device{}());
    return uint32_t(random()) % below;
}

// CRRest dereferences the places of these controls without asking, so a control without a place
// must not get through this filter.
static std::vector<Selectable*> ControlsInReach() {
    std::vector<Selectable*> controls = FindAll<Selectable>();
    std::erase_if(controls, [](const Selectable* control) { return !Sight::IsHeard(Sight::PlaceToPress(control)); });
    return controls;
}

// --- What can go wrong ---

// On a page of the menu with nothing behind it. Rooms are left by a way of their own.
static bool IsLost() {
    const MenuManager* menu = MenuManager::Instance();
    if (!menu || !menu->currentScreen || menu->currentScreen == menu->mainMenu) return false;
    if (menu->sharedScreenManager->onWayBackTo || PhotonExtensionMethods::Realtime().InRoom()) return false;
    // A page counts as lost when the main menu is missing from the history, however many other
    // pages still stand there.
    return std::ranges::count(menu->history, menu->mainMenu) == 0;
}

template <class Screen>
static std::string NamesOf(const std::vector<Screen*>& screens) {
    // Each name brings its own space in front, so the result can be put right behind a page's name
    // or a message.
    std::string names;
    for (const Screen* screen : screens) names += " " + screen->Object().name;
    return names;
}

// The page with all that lies over it; nothing during a match.
static std::string Where() {
    // With a popup over it a page has another name: "MainMenu" becomes "MainMenu" and the popup's
    // name. CRReturnTo compares the whole text, so a page counts as reached only with the same
    // popups in the same order.
    const MenuManager* menu = MenuManager::Instance();
    if (!menu || !menu->currentScreen) return "";
    return menu->currentScreen->Object().name + NamesOf(FindAll<PopupScreen>());
}

static const std::string Home = "MainMenu";

// Two presses open two popups at most one after the other.
static std::string WhatIsWrong(size_t popupsBefore) {
    // Tells the first fault it meets, or "" for none. A match has no page and is not judged. No
    // screen at all is as wrong as two. With one popup before the presses, two are still right and
    // three are not.
    const std::vector<MenuScreen*> screens = FindAll<MenuScreen>();
    const std::vector<PopupScreen*> popups = FindAll<PopupScreen>();
    if (Where().empty()) return "";
    if (screens.size() != 1) return "there are the screens" + NamesOf(screens);
    if (popups.size() > popupsBefore + 1) return "over each other lie" + NamesOf(popups);
    if (ControlsInReach().empty()) return "nothing can be pressed";
    return IsLost() ? "no way leads home" : "";
}

// --- What hands do ---

Routine Straying::CRPress(Ref<Selectable> control) {
    // The place is taken once, so the finger goes up where it went down even if the control moves
    // meanwhile. Down and up fall into different frames.
    const std::optional<glm::vec2> place = Sight::PlaceToPress(control.Get());
    if (!place) co_return;
    hands.PointDown(*place);
    co_await EndOfFrame();
    hands.PointUp(*place);
    co_await EndOfFrame();
}

// The key to go back lies nowhere on the screen.
void Straying::Turn(int64_t thumb, std::optional<glm::vec2> place, bool isDown) {
    // An empty place stands for the key to go back, and `thumb` plays no part then.
    if (place) hands.HoldThumb(thumb, isDown ? place : std::nullopt);
    else if (isDown) hands.Hold("Cancel");
    else hands.LetGo("Cancel");
}

// Each press lasts one frame. With 0 between, both go down in frame 0 and up in frame 1. With 1,
// the second goes down in the same frame as the first goes up, just before it. With 3, the first
// is down in frame 0 and up in 1, the second down in 3 and up in 4.
Routine Straying::CRPressBoth(std::optional<glm::vec2> one, std::optional<glm::vec2> other, int framesBetween) {
    for (int frame = 0; frame <= framesBetween + 1; ++frame) {
        if (frame == 0) Turn(0, one, true);
        if (frame == framesBetween) Turn(1, other, true);
        if (frame == 1) Turn(0, one, false);
        if (frame == framesBetween + 1) Turn(1, other, false);
        co_await EndOfFrame();
    }
}

Routine Straying::CRPressSomething() {
    const std::vector<Selectable*> controls = ControlsInReach();
    if (controls.empty()) co_return;
    const Ref<Selectable> one = controls[Draw(uint32_t(controls.size()))];
    const Ref<Selectable> other = controls[Draw(uint32_t(controls.size()))];
    LogInfo("Strays to {0}", one->Object().Path());
    // Two thumbs need a phone, two different controls and a lucky draw. With four controls in
    // reach that is 3/4 of 1/2, three presses in eight.
    if (!Platform::Current().isMobile || one == other || Draw(2) == 0) {
        co_await CRPress(one);
    } else {
        LogInfo("and to {0}", other->Object().Path());
        co_await CRPressBoth(Sight::PlaceToPress(one.Get()), Sight::PlaceToPress(other.Get()), int(Draw(4)));
    }
}

Routine Straying::CRGoBack() {
    LogInfo("Strays back");
    hands.Hold("Cancel");
    co_await WaitForFrames(3);
    hands.LetGo("Cancel");
    co_await WaitForFrames(3);
}

Routine Straying::CRStrayOn() {
    // Going back is also the way out of a page where nothing can be pressed; otherwise it is one
    // step in sixteen.
    if (ControlsInReach().empty() || Draw(16) == 0) co_await CRGoBack();
    else co_await CRPressSomething();
    co_await RealSeconds(float(Draw(4)) * 0.1f);
}

Routine Straying::CRStray(float seconds) {
    fault.clear();
    // Unscaled time, so the walk ends on time even when the game slows or stops its own clock. The
    // end is looked at between steps, and the last one may run over it.
    const double end = Time().unscaledElapsed + seconds;
    while (Time().unscaledElapsed < end && !IsLost()) co_await CRStrayOn();
    if (IsLost()) fault = "no way leads home from " + Where();
}

Routine Straying::CRBrawl(float seconds) {
    fault.clear();
    const double end = Time().unscaledElapsed + seconds;
    while (Time().unscaledElapsed < end && !IsLost()) {
        const bool isInMenu = !Where().empty();
        // Seven of eight steps in the menu look for a match; the eighth strays, so other pages get
        // their visits too.
        if (isInMenu && Draw(8) != 0) co_await CRSeekMatch();
        else if (GameManager::GetLocalPlayer() && Draw(2) == 0) co_await CRFight();
        else co_await CRStrayOn();
    }
    if (IsLost()) fault = "no way leads home from " + Where();
}

Routine Straying::CRSeekMatch() {
    // Collects those of the known ways into a match that can be pressed now and draws one. Where
    // none is in reach, going back may bring one.
    std::vector<Selectable*> ways;
    for (const char* path :
        {"MainMenu/Reconnect", "MainMenu/Quick", "MainMenu/Ranked", "MainMenu/Versus", "Room/Ready", "Question/Yes"})
        if (Selectable* control = Sight::FindControlAt(path); Sight::IsHeard(Sight::PlaceToPress(control)))
            ways.push_back(control);
    if (ways.empty()) co_await CRGoBack();
    else co_await CRPress(ways[Draw(uint32_t(ways.size()))]);
}

// Half the time he only wants the match to end.
Routine Straying::CRFight() {
    // Drawn once for the whole bout, which lasts 1 to 4 seconds or until the local player is gone.
    const bool isTired = Draw(2) == 0;
    const double end = Time().unscaledElapsed + 1 + Draw(4);
    while (Time().unscaledElapsed < end && GameManager::GetLocalPlayer()) {
        if (isTired) fighting.RunIntoRuin();
        else fighting.Control();
        co_await EndOfFrame();
    }
    // Needed however the bout ended, or what was held in its last frame would reach into the next
    // step.
    fighting.LetGo();
}

void Straying::Note(const std::string& what) {
    LogInfo("Found at {0}: {1}", Where(), what);
    // Adds to what is there, so one walk over pairs can bring home several faults.
    fault += " [" + what + "]";
}

// --- Two at once ---

static constexpr const char* BackKey = "Cancel";

std::vector<Straying::Place> Straying::PlacesInReach() {
    constexpr size_t Enough = 2;  // of the tiles in a list
    std::vector<Place> places;
    std::map<std::string, size_t> counts;
    for (const Selectable* control : ControlsInReach()) {
        const std::string path = control->Object().Path();
        // The first control with a path gets 0, the next 1. Of five tiles with one path, two are
        // kept, or the pairs would grow with the square of the list.
        const size_t number = counts[path]++;
        if (number < Enough) places.push_back({path, number});
    }
    places.push_back({BackKey, 0});
    return places;
}

// Looks the place up anew, as the control may have been made again since. The number is counted up
// only at a matching path: for number 1 the first match is passed over and the second returned.
// Null means that it is out of reach now.
Selectable* Straying::ControlAt(const Place& place) {
    size_t number = 0;
    for (Selectable* control : ControlsInReach())
        if (control->Object().Path() == place.path && number++ == place.number) return control;
    return nullptr;
}

bool Straying::IsThere(const Place& place) { return place.path == BackKey || ControlAt(place); }

// Until nothing moves any more and something can be pressed, if that will ever be.
Routine Straying::CRRest() {
    constexpr float Patience = 10;
    constexpr int UntilItMoves = 20;
    Stillness still;
    // What a press sets off may begin some frames later; asking at once could take the quiet
    // before it for rest.
    co_await WaitForFrames(UntilItMoves);
    co_await Soon(Patience, [&] {
        const SharedScreenManager* frame = SharedScreenManager::Instance();
        const std::vector<MenuScreen*> screens = FindAll<MenuScreen>();
        std::vector<glm::vec2> places;
        for (const Selectable* control : ControlsInReach()) places.push_back(*Sight::PlaceToPress(control));
        // IsStill stands first so that it gets the places at each asking; behind another condition
        // it would be skipped now and then.
        return still.IsStill(places) && !places.empty() && screens.size() < 2 && !(frame && frame->onWayBackTo) &&
               std::ranges::none_of(Engine::Current().Running<AnimatedView>(), &AnimatedView::IsHiding);
    });
}

// By whatever the game offers: a match is left by its menu, and questions want an answer.
Routine Straying::CRReturnTo(std::string page, std::vector<std::string> way) {
    // Tells nobody whether it got there: after a hundred steps it gives up, and the caller has to
    // compare Where() itself.
    constexpr int Patience = 100;
    for (int step = 0; step < Patience && Where() != page; ++step) {
        const std::vector<Selectable*> controls = ControlsInReach();
        const auto leave = std::ranges::find(controls, "Leave", [](Selectable* each) { return each->Object().name; });
        const bool isInMatch = Where().empty();
        if (Where() == Home) {
            // `way` starts at Home, so it is pressed only from there, with a rest after each press
            // for the next page to come.
            for (const std::string& path : way) {
                co_await CRPress(Sight::FindControlAt(path));
                co_await CRRest();
            }
        } else if (isInMatch && leave != controls.end()) {
            co_await CRPress(*leave);
        } else if (!isInMatch && Draw(2) == 0) {
            co_await CRGoBack();
        } else {
            co_await CRPressSomething();
        }
        co_await CRRest();
    }
}

Routine Straying::CRTry(Place one, Place other, int framesBetween) {
    if (!IsThere(one) || !IsThere(other)) co_return;
    const std::string pair = one.path + " and " + other.path + " after " + std::to_string(framesBetween);
    LogInfo("Presses {0}", pair);
    const size_t popups = FindAll<PopupScreen>().size();
    std::map<std::string, int> bought;
    // Declared after `bought`, which its lambda writes to, and so destroyed before it. Two
    // different items bought once each are no fault; the same one twice is.
    const Subscription purchases =
        StoreManager::OnPurchased.Add([&](const StorePurchaseItem& item, const accounts::PurchaseItemResult&) {
            ++bought[item.storeItem.StoreItem.ItemId];
        });
    // For the key to go back ControlAt finds nothing, and the empty place makes Turn use the key.
    co_await CRPressBoth(Sight::PlaceToPress(ControlAt(one)), Sight::PlaceToPress(ControlAt(other)), framesBetween);
    co_await CRRest();
    std::string wrong = WhatIsWrong(popups);
    for (const auto& [item, times] : bought)
        if (times > 1) wrong += " " + item + " was bought twice";
    if (!wrong.empty()) Note(pair + ": " + wrong);
}

Routine Straying::CRPressPairs(std::string path, std::vector<std::string> way) {
    fault.clear();
    co_await CRRest();
    const std::string page = Where();
    const std::vector<Place> places = PlacesInReach();
    const SceneObject* object = path.empty() ? nullptr : Sight::FindObject(path);
    // Places carry full paths, so the given one is turned into the full path of its object.
    // Without an object it stays as it is, which lets "Cancel" choose the key.
    const std::string chosen = object ? object->Path() : path;
    int number = 0;
    for (const Place& one : places) {
        for (const Place& other : places) {
            // Both orders of a pair are tried, as the first goes down first. Three places make six
            // pairs, or four if one of them is chosen.
            if (one == other || (one.path != chosen && other.path != chosen && !path.empty())) continue;
            if (!IsThere(one) || !IsThere(other)) {  // he has turned to another tab
                co_await CRReturnTo(Home, {});
                co_await CRReturnTo(page, way);
            }
            // The gap goes round through 0, 1, 2 and 3 frames from pair to pair; a pair is not
            // tried with each of them.
            co_await CRTry(one, other, number++ % 4);
            co_await CRReturnTo(page, way);
            if (Where() == page) continue;
            // From a wrong page the remaining pairs would tell nothing, so the walk ends here.
            Note("no way leads back to " + page);
            co_return;
        }
    }
    if (number == 0) fault = "there is nothing to press together";
}

}  // namespace vorlan
