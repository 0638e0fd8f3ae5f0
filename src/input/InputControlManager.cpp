#include "input/InputControlManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"

namespace vorlan {

VORLAN_COMPONENT(InputControlManager, Component, (touchJoystick, deadZone), ())

static sim::FixedVector2 ToFixed(glm::vec2 stick) {
    return {sim::Fixed::FromFloat(stick.x), sim::Fixed::FromFloat(stick.y)};
}

template <class Held>
static sim::Input MakeInput(glm::vec2 direction, Held held) {
    sim::Input input{};
    input.Directional = ToFixed(direction);
    input.Jump = held("Jump");
    input.SpecialAttack = held("SpecialAttack");
    input.NormalAttack = held("NormalAttack");
    input.Defend = held("Defend");
    input.Grab = held("Grab");
    input.HeavyAttack = held("HeavyAttack");
    return input;
}

InputControlType InputControlManager::GetInputType() {
    const bool isTutorial =
        GameManager::SimRunning() && GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    if (VorlanManager::ControllerConnected() && GameManager::SimRunning() && !isTutorial) {
        return InputControlType::Controller;
    }
    return Platform::Current().isMobile ? InputControlType::Touch : InputControlType::Keyboard;
}

glm::vec2 InputControlManager::NullifyWhenInDeadzone(glm::vec2 stick) const {
    auto nullify = [this](float axis) { return axis > -deadZone && axis < deadZone ? 0 : axis; };
    return {nullify(stick.x), nullify(stick.y)};
}

sim::Input InputControlManager::DeliverInput() const {
    switch (inputType) {
        case InputControlType::Touch:
            return TouchInput();
        case InputControlType::Controller:
            return ControllerInput();
        default:
            return KeyboardInput();
    }
}

sim::Input InputControlManager::TouchInput() const {
    VirtualButtons& buttons = VirtualButtons::Current();
    buttons.isTouchMode = true;
    const glm::vec2 stick = touchJoystick ? touchJoystick->Value() : glm::vec2(0);
    return MakeInput(NullifyWhenInDeadzone(stick), [&](const char* name) { return buttons.Held(name); });
}

sim::Input InputControlManager::ControllerInput() const {
    const InputPlayer& player = InputMap::Current().Player(0);
    const glm::vec2 move(player.Axis("Horizontal"), player.Axis("Vertical"));
    const glm::vec2 heavy(player.Axis("HeavyAttackX"), player.Axis("HeavyAttackY"));  // the second stick
    const bool isHeavy = glm::dot(heavy, heavy) >= 1e-10f;
    sim::Input input =
        MakeInput(NullifyWhenInDeadzone(isHeavy ? heavy : move), [&](const char* name) { return player.Held(name); });
    if (isHeavy) input.HeavyAttack = true;
    return input;
}

sim::Input InputControlManager::KeyboardInput() const {
    if (VorlanManager::IsPaused) return {};  // the keys work the menu
    const InputPlayer& player = InputMap::Current().Player(0);
    const glm::vec2 direction(player.RawAxis("Horizontal"), player.RawAxis("Vertical"));
    return MakeInput(direction, [&](const char* name) { return player.Held(name); });
}

}  // namespace vorlan
