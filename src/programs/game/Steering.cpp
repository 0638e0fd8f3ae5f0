#include "programs/game/Steering.h"

#include "engine/controls/EventSystem.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Window.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "match/flow/GameManager.h"
#include "sim/frame/PlayerInput.h"

#include <poll.h>
#include <unistd.h>

#include <cstdio>
#include <iomanip>
#include <sstream>

namespace vorlan {

VORLAN_COMPONENT(Steering, Component, (), ())

namespace {

// Waits until something holds on the finished screen, or until patience is at its end.
template <class Condition>
class Soon : public Wait {
public:
    Soon(float patience, Condition condition)
        : condition(std::move(condition)), end(std::chrono::steady_clock::now() +
                                               std::chrono::milliseconds(int64_t(patience * 1000))) {}
    bool IsOver() override { return condition() || std::chrono::steady_clock::now() > end; }
    WaitEnds Ends() const override { return WaitEnds::AfterDrawing; }

private:
    Condition condition;
    std::chrono::steady_clock::time_point end;
};

glm::vec2 MiddleOf(const Selectable& control) {
    const auto corners = control.Object().GetRectangle()->WorldCorners();
    return (corners[0] + corners[2]) / 2.0f;
}

bool CanPress(const Selectable* control) {
    return control && control->Object().GetRectangle() && EventSystem::ControlAt(MiddleOf(*control)) == control;
}

// Holds once it has been told the same for a while.
class Stillness {
public:
    explicit Stillness(int frames) : frames(frames) {}
    bool IsStill(const std::vector<glm::vec2>& now) {
        count = now == last ? count + 1 : 0;
        last = now;
        return count >= frames;
    }

private:
    int frames;
    int count = 0;
    std::vector<glm::vec2> last;
};

}  // namespace

void Steering::Begin(Engine& engine, Window& window, Renderer& renderer, bool isBlind) {
    SceneObject& object = NewObject("Steering");
    KeepAcrossScenes(object);
    auto& steering = object.AddComponent<Steering>();
    steering.window = &window;
    steering.renderer = &renderer;
    renderer.isResting = isBlind;
    steering.eachFrame = engine.At(FrameStage::Layout).Add([&steering] { steering.Notice(); });
    steering.StartRoutine(steering.CRFollow());
}

std::optional<std::string> Steering::NextLine() {
    pollfd standardInput{.fd = STDIN_FILENO, .events = POLLIN};
    while (!hasInputEnded && input.find('\n') == std::string::npos && poll(&standardInput, 1, 0) > 0) {
        char buffer[512];
        const ssize_t size = read(STDIN_FILENO, buffer, sizeof buffer);
        if (size <= 0) hasInputEnded = true;
        else input.append(buffer, size_t(size));
    }
    const size_t end = input.find('\n');
    if (end == std::string::npos) return std::nullopt;
    std::string line = input.substr(0, end);
    input.erase(0, end + 1);
    return line;
}

// press "PLAY" for 2 within 60
Steering::Step Steering::ReadStep(const std::string& line) {
    std::istringstream words(line);
    Step step;
    words >> step.verb >> std::ws;
    step.isText = words.peek() == '"';
    if (step.isText) words >> std::quoted(step.target);
    else words >> step.target;
    for (std::string word; words >> word;) {
        float& number = word == "for" ? step.seconds : step.patience;
        if ((word != "for" && word != "within") || !(words >> number)) throw std::invalid_argument(word);
    }
    return step;
}

void Steering::Notice() {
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
        if (!line && hasInputEnded) Engine::Current().Quit();
        if (!line) continue;
        failure.clear();
        const RoutineHandle doing = StartRoutine(CRDo(*line));
        co_await doing;
        if (doing.HasFailed()) Fail("nobody understands " + *line);
        std::printf("%s\n", failure.empty() ? "ok" : failure.c_str());
        std::fflush(stdout);
    }
}

Routine Steering::CRDo(std::string line) {
    static const std::map<std::string, Routine (Steering::*)(Step)> verbs = {{"see", &Steering::CRSee},
        {"gone", &Steering::CRGone}, {"press", &Steering::CRPress}, {"screen", &Steering::CRScreen},
        {"key", &Steering::CRKey}, {"fight", &Steering::CRFight}, {"picture", &Steering::CRPicture}};
    const Step step = ReadStep(line);
    co_await (this->*verbs.at(step.verb))(step);
}

void Steering::Fail(const std::string& reason) {
    failure = "failed: " + reason + "; there is to see:";
    for (const Sight::VisibleText& visible : Sight::VisibleTexts()) failure += " [" + visible.text + "]";
}

Selectable* Steering::FindTarget(const Step& step) const {
    if (step.isText) return Sight::FindControl(step.target);
    SceneObject* object = Sight::FindObject(step.target);
    return object ? object->GetComponentInChildren<Selectable>() : nullptr;
}

Routine Steering::CRPress(Step step) {
    Ref<Selectable> control;
    Stillness still(1);
    auto isReady = [&] {
        control = FindTarget(step);
        return CanPress(control.Get()) && still.IsStill({MiddleOf(*control)});
    };
    co_await Soon(step.patience, isReady);
    if (!CanPress(control.Get())) {
        Fail(control ? step.target + " can't be pressed" : "there is no " + step.target + " to press");
        co_return;
    }
    const glm::vec2 place = MiddleOf(*control);
    hands.PointDown(place);
    co_await EndOfFrame();
    if (step.seconds > 0) co_await RealSeconds(step.seconds);
    hands.PointUp(place);
    co_await EndOfFrame();
    since = Time().frame;
}

Routine Steering::CRSee(Step step) {
    const Sighting* sighting = nullptr;
    co_await Soon(step.patience, [&] {
        for (const auto& [text, found] : seen) {
            if (found.last >= since && Sight::Says(text, step.target)) sighting = &found;
        }
        return sighting != nullptr;
    });
    if (sighting) since = std::max(since, sighting->first);
    else Fail("there is no " + step.target);
}

Routine Steering::CRGone(Step step) {
    bool isVisible = true;
    co_await Soon(step.patience, [&] {
        isVisible = false;
        for (const auto& visible : Sight::VisibleTexts()) isVisible |= Sight::Says(visible.text, step.target);
        return !isVisible;
    });
    if (isVisible) Fail(step.target + " is still there");
}

Routine Steering::CRScreen(Step step) {
    Stillness still(6);
    bool isShown = false;
    co_await Soon(step.patience, [&] {
        std::vector<glm::vec2> places;
        const SceneObject* screen = Sight::FindObject(step.target);
        if (!screen) return false;
        for (const auto* control : screen->GetComponentsInChildren<Selectable>()) places.push_back(MiddleOf(*control));
        return isShown = still.IsStill(places);
    });
    if (!isShown) Fail("there is no screen " + step.target);
}

Routine Steering::CRKey(Step step) {
    const SDL_Scancode key = Hands::KeyOf(step.target);
    if (key == SDL_SCANCODE_UNKNOWN) throw std::invalid_argument(step.target);
    hands.KeyDown(key);
    co_await EndOfFrame();
    if (step.seconds > 0) co_await RealSeconds(step.seconds);
    hands.KeyUp(key);
    co_await EndOfFrame();
    since = Time().frame;
}

void Steering::ControlFighter() {
    std::set<SDL_Scancode> keys;
    if (const sim::Character* mine = GameManager::GetLocalPlayer()) {
        const sim::Input wish = pilot.Decide(*GameManager::CurrentFrame(), *mine);
        const sim::FixedVector2 way = wish.Directional == sim::FixedVector2::Zero()
                                          ? wish.Directional
                                          : sim::GetPizzaSliceInput(sim::BearingOf(wish.Directional));
        if (way.X != 0) keys.insert(Hands::KeyOf("Horizontal", way.X < 0 ? -1 : 1));
        if (way.Y != 0) keys.insert(Hands::KeyOf("Vertical", way.Y < 0 ? -1 : 1));
        const std::pair<const char*, const sim::SimButton&> buttons[] = {{"Jump", wish.Jump},
            {"NormalAttack", wish.NormalAttack}, {"SpecialAttack", wish.SpecialAttack},
            {"HeavyAttack", wish.HeavyAttack}, {"Defend", wish.Defend}, {"Grab", wish.Grab}};
        for (const auto& [name, button] : buttons) {
            if (button.IsDown()) keys.insert(Hands::KeyOf(name));
        }
    }
    hands.HoldOnly(keys);
}

Routine Steering::CRFight(Step step) {
    const float seconds = step.target.empty() ? 0 : std::stof(step.target);
    co_await Soon(step.patience, [] { return GameManager::GetLocalPlayer() != nullptr; });
    if (!GameManager::GetLocalPlayer()) {
        Fail("no match has begun");
        co_return;
    }
    constexpr float LongestMatch = 600;
    bool hasEnded = false;
    co_await Soon(seconds > 0 ? seconds : LongestMatch, [&] {
        hasEnded = !GameManager::SimRunning() ||
                   GameManager::CurrentFrame()->Global().GameState.Phase == sim::GamePhase::GameOver;
        if (!hasEnded) ControlFighter();
        return hasEnded;
    });
    hands.HoldOnly({});
    if (!hasEnded && seconds == 0) Fail("the match doesn't end");
    since = Time().frame;
}

Routine Steering::CRPicture(Step step) {
    const bool wasResting = std::exchange(renderer->isResting, false);
    co_await EndOfFrame();
    if (!window->SavePicture(step.target)) Fail("the picture can't be written");
    renderer->isResting = wasResting;
}

}  // namespace vorlan
