/*
 * Turns a wish, given as a sim::Input, into held keys or two thumbs on the screen, so that the
 * fighter is played through the input devices. Control takes the wish from the pilot or, in the
 * tutorial, from the pupil; RunIntoRuin makes up its own. Both hand it to Press, which goes by the
 * current input type. A wish is complete: what it leaves out is let go, so it has to be given anew
 * as the match moves on.
 */
#include "programs/game/Fighting.h"

#include "engine/objects/Engine.h"
#include "engine/objects/SceneObject.h"
#include "hud/TutorialHud.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "sim/content/Pupil.h"
#include "sim/frame/PlayerInput.h"

namespace vorlan {

static glm::vec2 WayOf(const sim::Input& wish) {
    // No direction has no bearing, so it is answered before one is asked for.
    if (wish.Directional == sim::FixedVector2::Zero()) return {0, 0};
    const sim::FixedVector2 way = sim::GetPizzaSliceInput(sim::BearingOf(wish.Directional));
    return {way.X.ToFloat(), way.Y.ToFloat()};
}

static std::vector<sim::InputActions> ActionsOf(const sim::Input& wish) {
    using sim::InputActions;
    // The order is a ranking for touch, where only the first action is pressed: Jump goes before
    // Grab.
    const std::pair<InputActions, const sim::SimButton&> buttons[] = {{InputActions::Jump, wish.Jump},
        {InputActions::NormalAttack, wish.NormalAttack}, {InputActions::SpecialAttack, wish.SpecialAttack},
        {InputActions::HeavyAttack, wish.HeavyAttack}, {InputActions::Defend, wish.Defend},
        {InputActions::Grab, wish.Grab}};
    std::vector<InputActions> actions;
    for (const auto& [action, button] : buttons)
        if (button.IsDown()) actions.push_back(action);
    return actions;
}

sim::Input Fighting::WishOf(const sim::Character& mine) {
    // Relies on there being a current frame whenever there is a local player.
    const sim::Frame& frame = *GameManager::CurrentFrame();
    if (!frame.RuntimeConfig().GameConfig.TutorialEnabled()) return pilot.Decide(frame, mine);
    sim::Input answer = sim::Pupil(frame).Answer();
    const auto lesson = frame.Global().TutorialInfo.CurrentStepInfo.StepType;
    // Down for ten frames of every sixty, such as 60 to 69, then up until 120, so that each press
    // is a new one.
    if (lesson == sim::TutorialStepTypes::ReadMessage) answer.Jump = frame.Number % 60 < 10;  // goes on
    return answer;
}

void Fighting::Control() {
    const sim::Character* mine = GameManager::GetLocalPlayer();
    Press(mine ? WishOf(*mine) : sim::Input{});
}

// After some seconds to the other side, since somebody may stand in the way.
void Fighting::RunIntoRuin() {
    constexpr int LongestRun = 360;  // ticks
    sim::Input away{};
    // Frames 0 to 359 run to the left, 360 to 719 to the right.
    if (GameManager::GetLocalPlayer())
        away.Directional.X = GameManager::CurrentFrame()->Number / LongestRun % 2 == 0 ? -1 : 1;
    Press(away);
}

void Fighting::Press(const sim::Input& wish) {
    if (InputControlManager::GetInputType() == InputControlType::Touch) UseThumbsFor(wish);
    else PressKeysFor(wish);
}

void Fighting::PressKeysFor(const sim::Input& wish) {
    std::set<std::string> held;
    const glm::vec2 way = WayOf(wish);
    if (way.x != 0) held.insert(way.x < 0 ? "Horizontal-" : "Horizontal+");
    if (way.y != 0) held.insert(way.y < 0 ? "Vertical-" : "Vertical+");
    for (const sim::InputActions action : ActionsOf(wish)) held.emplace(EnumName(action));
    hands.HoldOnly(held);
}

// One on the stick, the other on one button at a time.
void Fighting::UseThumbsFor(const sim::Input& wish) {
    // Finger 0 is left to the pointer of Hands. LetGo must name the same two.
    constexpr int64_t Left = 1, Right = 2;
    const InputControlManager& controls = *InputControlManager::Instance();
    const glm::vec2 way = WayOf(wish);
    std::optional<glm::vec2> stick, button;
    if (way != glm::vec2(0) && controls.touchJoystick) {
        const Transform& place = controls.touchJoystick->Object().transform;
        stick = place.ToWorld(glm::vec3(way * controls.touchJoystick->range, 0));
    }
    const std::vector<sim::InputActions> actions = ActionsOf(wish);
    for (const Ref<ActionButtonController>& each : controls.touchButtons)
        if (!actions.empty() && each && each->linkedAction == actions.front())
            button = each->Object().transform.Position();
    const TutorialHud* lessons = FindFirst<TutorialHud>();
    const SceneObject* message = lessons ? lessons->TutorialReadMessage.Get() : nullptr;
    // The message covers for the button only while an action is wished, so the pulsing Jump of
    // WishOf becomes repeated taps on it.
    if (button && message && message->IsActiveInHierarchy()) button = message->transform.Position();
    hands.HoldThumb(Left, stick);
    hands.HoldThumb(Right, button);
}

void Fighting::LetGo() {
    hands.HoldOnly({});
    for (const int64_t thumb : {1, 2}) hands.HoldThumb(thumb, {});
}

}  // namespace vorlan
