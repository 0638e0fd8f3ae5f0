/*
 * Lets whoever writes to standard input play the game, one line at a time. CRFollow takes a line
 * at the end of a frame, CRDo turns it into a Step and runs the routine of its verb, and "ok" or
 * the failure goes back to standard output. The routines look through Sight, act through Hands and
 * wait with Soon until what they need is there or patience ends. They share the last field, the
 * way pressed since the main menu, and the frame since which texts count.
 */
#include "programs/game/Steering.h"

#include "app/ServiceWatch.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Slider.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "programs/game/Services.h"
#include "programs/game/Soon.h"
#include "ui/AnimatedView.h"
#include "ui/LetterPad.h"
#include "ui/MenuManager.h"
#include "ui/ScreenAbstract.h"

#include <poll.h>
#include <unistd.h>

#include <cctype>
#include <cstdio>
#include <iomanip>
#include <sstream>

namespace vorlan {

VORLAN_COMPONENT(Steering, Component, (), ())

namespace {

// The control has to have a rectangle. Corners 0 and 2 lie opposite each other, so that this holds
// for a turned one too.
glm::vec2 MiddleOf(const Selectable& control) {
    const auto corners = control.Object().GetRectangle()->WorldCorners();
    return (corners[0] + corners[2]) / 2.0f;
}

}  // namespace

// The object is kept across scenes, because these change while steps run. Window and renderer are
// held by pointer and have to outlive it; the renderer may still be empty here, and CRPicture
// fills it when needed.
void Steering::Begin(Engine& engine, Window& window, std::optional<Renderer>& renderer) {
    SceneObject& object = NewObject("Steering");
    KeepAcrossScenes(object);
    auto& steering = object.AddComponent<Steering>();
    steering.straying = object.AddComponent<Straying>();
    steering.window = &window;
    steering.renderer = &renderer;
    // Runs beside the routines, so that a text that comes and goes while a step is busy is noted
    // all the same.
    steering.eachFrame = engine.At(FrameStage::Layout).Add([&steering] { steering.Notice(); });
    steering.StartRoutine(steering.CRFollow());
}

// Never waits: poll with a timeout of 0 only asks whether there is something to read, so that the
// game goes on drawing. What was read beyond the line stays for the next call, and half a line
// gives nothing until the rest has come.
std::optional<std::string> Steering::NextLine() {
    pollfd standardInput{.fd = STDIN_FILENO, .events = POLLIN};
    while (!hasInputEnded && input.find('\n') == std::string::npos && poll(&standardInput, 1, 0) > 0) {
        char buffer[512];
        const ssize_t size = read(STDIN_FILENO, buffer, sizeof buffer);
        // read returns 0 at the end and -1 on an error, and both end the input. Whole lines that
        // came before are still handed out.
        if (size <= 0) hasInputEnded = true;
        else input.append(buffer, size_t(size));
    }
    const size_t end = input.find('\n');
    if (end == std::string::npos) return std::nullopt;
    std::string line = input.substr(0, end);
    input.erase(0, end + 1);
    return line;
}

// press "PLAY" for 2 within 30
Steering::Step Steering::ReadStep(const std::string& line) {
    std::istringstream words(line);
    Step step;
    words >> step.verb >> std::ws;
    // Quotes mark a text on the screen, which may hold spaces. Without them the target is a single
    // word, such as a path or a key.
    step.isText = words.peek() == '"';
    if (step.isText) words >> std::quoted(step.target);
    else words >> step.target;
    if (step.verb == "set") words >> step.value;
    for (std::string word; words >> word;) {
        float& number = word == "for" ? step.seconds : step.patience;
        // An unknown word or a missing number throws, which ends CRDo and makes CRFollow answer
        // that nobody understands. In the example above seconds becomes 2 and patience 30.
        if ((word != "for" && word != "within") || !(words >> number)) throw std::invalid_argument(word);
    }
    return step;
}

// Keeps the first and last frame of each text's latest unbroken appearance. A text last seen in
// frame 50 keeps its first frame if it is there in 51, but begins anew if it is only back in 52.
// CRSee relies on this for texts that are gone by the time it looks.
void Steering::Notice() {
    Hands::LetSticksTremble();
    const int64_t frame = Time().frame;
    for (const Sight::VisibleText& visible : Sight::VisibleTexts()) {
        auto [sighting, isNew] = seen.try_emplace(visible.text, Sighting{frame, frame});
        if (!isNew && sighting->second.last < frame - 1) sighting->second.first = frame;
        sighting->second.last = frame;
    }
}

Routine Steering::CRFollow() {
    for (;;) {
        co_await EndOfFrame();
        const std::optional<std::string> line = NextLine();
        // Reached only when the lines read so far are done, as each is awaited below.
        if (!line && hasInputEnded) Engine::Current().Quit();
        if (!line) continue;
        failure.clear();
        // A routine of its own, so that an exception in it shows as HasFailed and doesn't end this
        // loop.
        const RoutineHandle doing = StartRoutine(CRDo(*line));
        co_await doing;
        if (doing.HasFailed()) Fail("nobody understands " + *line);
        std::printf("%s\n", failure.empty() ? "ok" : failure.c_str());
        // Output into a pipe is buffered, and whoever waits for the answer before writing the next
        // line would wait for ever.
        std::fflush(stdout);
    }
}

// The line is taken by value, because a coroutine may outlive its caller's argument. Some verbs
// share a method, which then looks at the verb again: "lose" is a fight, "brawl" a way of
// straying. An unknown verb makes at() throw and is answered like a line that can't be read.
Routine Steering::CRDo(std::string line) {
    static const std::map<std::string, Routine (Steering::*)(Step)> verbs = {{"see", &Steering::CRSee},
        {"gone", &Steering::CRGone}, {"press", &Steering::CRPress}, {"screen", &Steering::CRScreen},
        {"selected", &Steering::CRSelected}, {"connected", &Steering::CRConnected},
        {"disconnected", &Steering::CRDisconnected}, {"type", &Steering::CRType}, {"set", &Steering::CRSet},
        {"key", &Steering::CRKey}, {"walk", &Steering::CRWalk}, {"fight", &Steering::CRFight},
        {"lose", &Steering::CRFight}, {"stray", &Steering::CRStray}, {"brawl", &Steering::CRStray},
        {"pairs", &Steering::CRPairs}, {"picture", &Steering::CRPicture}, {"film", &Steering::CRFilm},
        {"later", &Steering::CRLater}};
    const Step step = ReadStep(line);
    co_await (this->*verbs.at(step.verb))(step);
}

// Only notes the reason and doesn't stop the routine, so that callers return by themselves where
// they can't go on. A later failure replaces an earlier one.
void Steering::Fail(const std::string& reason) {
    failure = "failed: " + reason + "; there is to see:";
    for (const Sight::VisibleText& visible : Sight::VisibleTexts()) failure += " [" + visible.text + "]";
}

// What a list hides is tried last, so that nothing is scrolled while a visible control fits the
// words. Null when there is none.
Selectable* Steering::FindTarget(const Step& step) const {
    if (step.isText) {
        Selectable* control = Sight::FindControl(step.target);
        return control ? control : Sight::FindControlInList(step.target);
    }
    return Sight::FindControlAt(step.target);
}

// What lies further down in a list is brought into view, a line of the wheel at a time.
void Steering::ScrollTo(const Selectable& control) {
    const auto* view = control.Object().GetComponentInParents<ScrollView>();
    if (!view) return;
    // Only the direction is worked out, not the distance, since CRPress calls this again while the
    // control can't be pressed. A control above the middle of the view turns the wheel up, one
    // below it down.
    const auto corners = view->Viewport().WorldCorners();
    const glm::vec2 middle = (corners[0] + corners[2]) / 2.0f, way = MiddleOf(control) - middle;
    hands.Scroll(middle, view->vertical ? glm::vec2(0, way.y > 0 ? 1 : -1) : glm::vec2(way.x > 0 ? 1 : -1, 0));
}

Routine Steering::CRPress(Step step) {
    if (Hands::HoldController()) {
        co_await CRChoose(step);
        co_return;
    }
    Ref<Selectable> control;
    std::optional<glm::vec2> place;
    Stillness still;
    // Target and place are looked up anew each time, since lists scroll and screens slide in
    // meanwhile. IsHeard comes before IsStill because it is false without a place, which must not
    // be dereferenced then.
    co_await Soon(step.patience, [&] {
        control = FindTarget(step);
        place = Sight::PlaceToPress(control.Get());
        if (control && !place) ScrollTo(*control);
        return Sight::IsHeard(place) && still.IsStill({*place});
    });
    if (!place) {
        Fail(control ? step.target + " can't be pressed" : "there is no " + step.target + " to press");
        co_return;
    }
    // Remembered for CRType, whose line doesn't name a field.
    if (auto* field = dynamic_cast<InputField*>(control.Get())) lastField = field;
    const MenuManager* menu = MenuManager::Instance();
    // The way starts again at the main menu when no popup is open. Clearing comes before adding,
    // so that the press on the main menu is its first entry. CRPairs hands this way on.
    if (menu && menu->currentScreen && menu->currentScreen == menu->mainMenu && !menu->IsPopupOpen()) way.clear();
    way.push_back(control->Object().Path());
    hands.PointDown(*place);
    // Down and up each get a frame of their own, as the game hears of the hands once a frame.
    co_await EndOfFrame();
    if (step.seconds > 0) co_await RealSeconds(step.seconds);
    hands.PointUp(*place);
    co_await EndOfFrame();
    // From here on CRSee passes over texts that were last seen before the press ended.
    since = Time().frame;
}

// A controller moves the selection there, control by control, and presses what it is on.
Routine Steering::CRChoose(Step step) {
    const EventSystem& events = EventSystem::Current();
    Ref<Selectable> control;
    bool isSelected = false;
    co_await Soon(step.patience, [&] { return (control = FindTarget(step)) != nullptr; });
    // Patience counts anew here: first for the target to appear, then by the clock for the way to
    // it.
    const double end = Time().unscaledElapsed + step.patience;
    while (control && !isSelected && Time().unscaledElapsed < end) {
        const Selectable* selected = events.Selected();
        isSelected = selected == control.Get() && EventSystem::CanReach(*control);
        // The way is worked out again after each step, since the neighbours may have changed. With
        // nothing selected there is no way to follow, so it tries "UIVertical-". A control that
        // keys don't lead to gets an empty key from the map, and then it waits a frame and looks
        // again.
        const std::string key = selected ? Sight::KeyWays(*selected)[control.Get()] : "UIVertical-";
        if (!isSelected && !key.empty()) co_await CRTurn(key, 0);
        else co_await EndOfFrame();
        control = FindTarget(step);
    }
    if (isSelected) co_await CRTurn("Submit", step.seconds);
    else Fail(control ? "keys don't lead to " + step.target : "there is no " + step.target + " to press");
}

// The field that a player would mean without naming it.
static InputField* OnlyField() {
    std::vector<InputField*> fields = FindAll<InputField>();
    // Fields that can't be reached don't count. If none or several are left, the answer is null
    // rather than a guess.
    std::erase_if(fields, [](const InputField* field) { return !EventSystem::CanReach(*field); });
    return fields.size() == 1 ? fields.front() : nullptr;
}

static InputField* FieldInUse() {
    const std::vector<InputField*> fields = FindAll<InputField>();
    const auto used = std::ranges::find_if(fields, &InputField::IsTyping);
    return used == fields.end() ? nullptr : *used;
}

// Letter by letter with a controller, and then it is done.
Routine Steering::CRSpell(Step step) {
    // A field that is being typed into is used as it is. Otherwise the only one in reach is chosen
    // first, just as a player would go there.
    lastField = FieldInUse();
    if (!lastField) {
        co_await Soon(step.patience, [&] { return OnlyField() != nullptr; });
        lastField = OnlyField();
        if (!lastField) {
            Fail("there is nothing to type into, or more than one field");
            co_return;
        }
        co_await CRChoose({.target = lastField->Object().Path()});
    }
    // Taken out of the target itself, because that is compared with the field below: "12 34" is
    // awaited as "1234".
    if (lastField->isNumber) std::erase(step.target, ' ');
    for (const char letter : step.target) {
        // The cast keeps bytes above 127 from turning negative, which isupper and its like don't
        // allow.
        const bool isUpper = std::isupper(uint8_t(letter));
        const std::string key = letter == ' ' ? "Space" : std::string(1, char(std::tolower(uint8_t(letter))));
        const auto* pad = FindFirst<LetterPad>();
        // The pad's keys are named by small letters, and its case decides what they write. For
        // "Ab" on a pad in small letters Shift comes before "a", and again before "b" if the pad
        // is still in capitals. Digits and signs leave the case alone.
        if (std::isalpha(uint8_t(letter)) && pad && pad->IsUpper() != isUpper)
            co_await CRChoose({.target = "LetterPad/Shift"});
        co_await CRChoose({.target = "LetterPad/" + key});
    }
    co_await Soon(step.patience, [&] { return lastField && lastField->text == step.target; });
    if (!lastField || lastField->text != step.target) Fail("the field doesn't take that");
    co_await CRChoose({.target = "LetterPad/Done"});
}

Routine Steering::CRType(Step step) {
    if (Hands::HoldController()) {
        co_await CRSpell(step);
        co_return;
    }
    std::optional<glm::vec2> place;
    Stillness still;
    co_await Soon(step.patience, [&] {
        // The last field is kept while it can be reached, even if there are others; only then does
        // the search for a single one begin.
        if (!lastField || !EventSystem::CanReach(*lastField)) lastField = OnlyField();
        place = Sight::PlaceToPress(lastField.Get());
        return Sight::IsHeard(place) && still.IsStill({*place});
    });
    if (!place) {
        Fail("there is nothing to type into, or more than one field");
        co_return;
    }
    // A field that already listens isn't pressed again. Otherwise the text has to wait until it
    // does, as Type goes to the field that listens.
    if (!lastField->IsTyping()) {
        hands.PointDown(*place);
        co_await EndOfFrame();
        hands.PointUp(*place);
        co_await Soon(step.patience, [&] { return lastField && lastField->IsTyping(); });
    }
    hands.Type(step.target);
    co_await Soon(step.patience, [&] { return lastField && lastField->text == step.target; });
    // The field has the last word: if it shortens or changes the text, the step fails.
    if (!lastField || lastField->text != step.target) Fail("the field doesn't take that");
    since = Time().frame;
}

// Drags the knob until the slider says so.
Routine Steering::CRSet(Step step) {
    Ref<Slider> slider;
    std::optional<glm::vec2> place;
    co_await Soon(step.patience, [&] {
        // A target that is no slider becomes null here and ends as a failure below.
        slider = dynamic_cast<Slider*>(FindTarget(step));
        place = Sight::PlaceToPress(slider.Get());
        return Sight::IsHeard(place);
    });
    if (!place) {
        Fail("there is no slider " + step.target);
        co_return;
    }
    const auto corners = slider->Object().GetRectangle()->WorldCorners();
    hands.PointDown(*place);
    // Each round moves the pointer by 0.7 of what is missing and measures again: on a slider 200
    // pixels wide that lacks 0.5 it goes 70 pixels. The value is a share of the slider's length,
    // and within 0.01 of it the drag is over. If the slider vanishes, nothing is missing and the
    // drag ends too.
    co_await Soon(step.patience, [&] {
        const float missing = slider ? step.value - slider->NormalizedValue() : 0;
        place->x = std::clamp(place->x + missing * (corners[2].x - corners[0].x) * 0.7f, 1.0f, corners[2].x * 1.5f);
        hands.PointMove(*place);
        return std::abs(missing) < 0.01f;
    });
    hands.PointUp(*place);
    co_await EndOfFrame();
    since = Time().frame;
}

Routine Steering::CRSee(Step step) {
    if (!step.isText) {
        // An object has to be there now, unlike a text, which may have been seen in between.
        co_await Soon(step.patience, [&] { return Sight::FindObject(step.target) != nullptr; });
        if (!Sight::FindObject(step.target)) Fail("there is no " + step.target);
        co_return;
    }
    const Sighting* sighting = nullptr;
    // A text counts if it was seen at or after since, even if it is gone again.
    co_await Soon(step.patience, [&] {
        for (const auto& [text, found] : seen)
            if (found.last >= since && Sight::Says(text, step.target)) sighting = &found;
        return sighting != nullptr;
    });
    // Moves on to the frame in which this text came up, so that texts are found in their order:
    // after one from frame 120, one last seen in frame 110 no longer counts. One that shows at the
    // same time still does.
    if (sighting) since = std::max(since, sighting->first);
    else Fail("there is no " + step.target);
}

Routine Steering::CRGone(Step step) {
    bool isVisible = true;
    // Looks at the screen of this moment and not at what Notice has kept, which includes texts
    // long gone. What was never there counts as gone at once.
    co_await Soon(step.patience, [&] {
        isVisible = false;
        if (!step.isText) return !(isVisible = Sight::FindObject(step.target) != nullptr);
        for (const auto& visible : Sight::VisibleTexts()) isVisible |= Sight::Says(visible.text, step.target);
        return !isVisible;
    });
    if (isVisible) Fail(step.target + " is still there");
}

// A screen or popup by its name; one that journeys call otherwise; or else anything that is called so.
static const SceneObject* FindScreen(const std::string& name) {
    static const std::map<std::string, std::string> otherwise = {
        {"Lobby", "Rooms"}, {"Inventory", "Characters"}, {"Character", "Fighter"}, {"Chest", "ChestOpening"}};
    // "Lobby" looks for a screen called "Rooms", and a name that isn't listed stands for itself.
    // If no screen fits, the name is sought as it was given, not as translated.
    const auto known = otherwise.find(name);
    for (const auto* screen : FindAll<ScreenAbstract>())
        if (screen->Object().name == (known == otherwise.end() ? name : known->second)) return &screen->Object();
    return Sight::FindObject(name);
}

Routine Steering::CRScreen(Step step) {
    Stillness still;
    bool isShown = false;
    // A screen is shown once the middles of its controls have stood still for some frames, so that
    // the next step doesn't meet it while it slides in. One without controls has an empty list,
    // which counts as still after four checks.
    co_await Soon(step.patience, [&] {
        std::vector<glm::vec2> places;
        const SceneObject* screen = FindScreen(step.target);
        if (!screen) return false;
        for (const auto* control : screen->GetComponentsInChildren<Selectable>()) places.push_back(MiddleOf(*control));
        return isShown = still.IsStill(places);
    });
    if (!isShown) Fail("there is no screen " + step.target);
}

Routine Steering::CRSelected(Step step) {
    bool isSelected = false;
    co_await Soon(step.patience, [&] {
        const Selectable* selected = EventSystem::Current().Selected();
        // A selected control that can't be reached counts only while it is awaited. The target is
        // looked up each time, since it may appear later than the selection.
        return isSelected = selected && (selected->isAwaited || EventSystem::CanReach(*selected)) &&
                            selected == FindTarget(step);
    });
    const Selectable* selected = EventSystem::Current().Selected();
    if (!isSelected) Fail((selected ? selected->Object().Path() : "nothing") + " is selected");
}

// Only then do friends hear of each other at once, and strangers meet.
Routine Steering::CRConnected(Step step) {
    // The managers may not exist yet, which counts as not connected.
    auto isConnected = [] {
        const PlayFabManager* account = PlayFabManager::Instance();
        const PhotonChatManager* talk = PhotonChatManager::Instance();
        const ServiceWatch& watch = ServiceWatch::Current();
        const bool knowsAccount = account && account->FullyLoggedIn() && account->Account.InventoryRetrieved &&
                                  account->Account.ReadOnlyTitleData.General && account->KnowsFriends();
        return watch.HasWay() && watch.IsSure() && knowsAccount && talk && talk->IsConnected();
    };
    co_await Soon(step.patience, isConnected);
    // Asked again, because Soon doesn't tell whether the condition held or patience ended.
    if (!isConnected()) Fail("the server is out of reach");
}

Routine Steering::CRDisconnected(Step step) {
    auto isDisconnected = [] {
        // Both are needed: the watch may know of the loss while the realtime connection still
        // stands, or the other way round.
        return ServiceWatch::Current().IsCutOff() && !PhotonExtensionMethods::Realtime().Connected();
    };
    co_await Soon(step.patience, isDisconnected);
    if (!isDisconnected()) Fail("the server is still there");
}

Routine Steering::CRKey(Step step) {
    // Throws instead of failing, so that an unknown key is answered like a line that nobody
    // understands.
    if (!Hands::Knows(step.target)) throw std::invalid_argument(step.target);
    // What a closed popup does with keys while it fades is anybody's guess.
    co_await Soon(step.patience,
        [] { return std::ranges::none_of(Engine::Current().Running<AnimatedView>(), &AnimatedView::IsHiding); });
    co_await CRTurn(step.target, step.seconds);
}

// Holds the key for three frames at least, and seconds on top of that. The three frames after
// letting go keep two turns of the same key apart, so that they are heard as two presses.
Routine Steering::CRTurn(std::string key, float seconds) {
    hands.Hold(key);
    co_await WaitForFrames(3);  // the game asks controllers once a frame, and finds new ones a frame later
    if (seconds > 0) co_await RealSeconds(seconds);
    hands.LetGo(key);
    co_await WaitForFrames(3);
    since = Time().frame;
}

// Pointers press these besides, and keys do the same without going there.
static bool IsForPointersAlone(const Selectable& control) {
    constexpr std::string_view Names[] = {
        "Ground",        // beside a popup, which Cancel closes
        "Crumb(Clone)",  // some steps back at once
        "Account",       // belongs to the portrait beside it
        "PauseButton",   // has a key of its own
    };
    // The name alone isn't enough: a control that takes keys is expected to be reached like any
    // other.
    return !control.takesKeys && std::ranges::find(Names, control.Object().name) != std::end(Names);
}

// Whoever has only keys or a controller finds the way to everything that others can press, and no button presses two things.
Routine Steering::CRWalk(Step step) {
    std::vector<Selectable*> all;
    std::vector<Selectable*>::iterator start;
    co_await Soon(step.patience, [&] {
        all = FindAll<Selectable>();
        // What is left is all that can be pressed now. The first of it that takes keys serves as
        // the start.
        std::erase_if(all,
            [](const Selectable* control) { return IsForPointersAlone(*control) || !EventSystem::CanReach(*control); });
        start = std::ranges::find_if(all, &Selectable::takesKeys);
        return start != all.end();
    });
    if (start == all.end()) {
        Fail("keys have nothing to choose from");
        co_return;
    }
    // One start is enough, since KeyWays follows the neighbours of neighbours. It holds the start
    // as well, which is therefore never missed.
    const auto reached = Sight::KeyWays(**start);
    std::string missed;
    for (const Selectable* control : all)
        if (!reached.contains(control)) missed += " " + control->Object().Path();
    if (!missed.empty()) Fail("keys don't lead to" + missed);
    // The paths are in a set, so that more than one means different controls on the same button.
    // The first and the last by name are reported.
    for (const auto& [button, controls] : Sight::ShortcutsInReach())
        if (controls.size() > 1) Fail(button + " presses both " + *controls.begin() + " and " + *controls.rbegin());
}

Routine Steering::CRFight(Step step) {
    // "fight 20" stops after 20 seconds, which is no failure; "fight" alone has to see the end of
    // the match.
    const float seconds = step.target.empty() ? 0 : std::stof(step.target);
    co_await Soon(step.patience, [] { return GameManager::GetLocalPlayer() != nullptr; });
    if (!GameManager::GetLocalPlayer()) {
        Fail("no match has begun");
        co_return;
    }
    // Stands in for the step's own patience, which was for the match to begin.
    constexpr float LongestMatch = 600;
    const double start = Time().unscaledElapsed;  // no match waits for slow frames
    bool hasEnded = false;
    // The condition does the playing too: each time Soon asks, it steers the fighter once, until
    // the match is over, he is out or the seconds have passed. SimRunning is asked before the
    // current frame is touched.
    co_await Soon(LongestMatch, [&] {
        const sim::Character* fighter = GameManager::GetLocalPlayer();
        const bool isOut = fighter && fighter->CharacterInfo.GeneralInfo.IsGameOver;
        hasEnded = !GameManager::SimRunning() || isOut ||
                   GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::GameOver;
        if (!hasEnded && step.verb == "lose") fighting.RunIntoRuin();
        else if (!hasEnded) fighting.Control();
        return hasEnded || (seconds > 0 && Time().unscaledElapsed >= start + seconds);
    });
    fighting.LetGo();
    if (!hasEnded && seconds == 0) Fail("the match doesn't end");
    since = Time().frame;
}

Routine Steering::CRStray(Step step) {
    // A target that is no number throws and is answered as not understood. Straying leaves its
    // complaint in fault, which is empty when there is none.
    const float seconds = std::stof(step.target);
    co_await (step.verb == "brawl" ? straying->CRBrawl(seconds) : straying->CRStray(seconds));
    if (!straying->fault.empty()) Fail(straying->fault);
    since = Time().frame;
}

Routine Steering::CRPairs(Step step) {
    // Depends on the presses before it, as way holds the paths from the main menu to here.
    co_await straying->CRPressPairs(step.target, way);
    if (!straying->fault.empty()) Fail(straying->fault);
    since = Time().frame;
}

// The device slept so many seconds.
Routine Steering::CRLater(Step step) {
    // Time passes while the game is in the background, as on a real device. A frame after each
    // event lets the game deal with it before the next. "later 3600" is an hour.
    Devices::Current().Handle({.type = SDL_APP_WILLENTERBACKGROUND});
    co_await EndOfFrame();
    LetTimePass(std::chrono::seconds(std::stoll(step.target)));
    Devices::Current().Handle({.type = SDL_APP_DIDENTERFOREGROUND});
    co_await EndOfFrame();
}

Routine Steering::CRPicture(Step step) {
    // Made by the first picture if there is none yet. It then works for a single frame and rests
    // again before the picture is saved.
    if (!*renderer) renderer->emplace(Engine::Current());
    (*renderer)->isResting = false;
    co_await EndOfFrame();
    (*renderer)->isResting = true;
    if (!window->SavePicture(step.target)) Fail("the picture can't be written");
}

Routine Steering::CRFilm(Step step) {
    // Ends a running film before the next begins, so that there is only one. CRFilmOn isn't
    // awaited, so that the answer comes at once and other steps go on while it films.
    StopRoutine(filming);
    if (step.target == "off") co_return;
    std::filesystem::create_directories(step.target);
    filming = StartRoutine(CRFilmOn(step.target));
    co_return;
}

// For whoever wants to see what happens between two steps.
Routine Steering::CRFilmOn(std::filesystem::path folder) {
    // Has no end of its own; CRFilm stops it. The leading zeros make the names sort in the order
    // of the pictures: 00009.png comes before 00010.png.
    for (int number = 0;; ++number) {
        co_await RealSeconds(0.1f);
        char name[32];
        std::snprintf(name, sizeof name, "%05d.png", number);
        co_await CRPicture({.verb = "picture", .target = folder / name});
    }
}

}  // namespace vorlan
