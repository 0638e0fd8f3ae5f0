#pragma once

#include "base/Describe.h"
#include "engine/devices/InputMap.h"
#include "engine/devices/TouchStick.h"
#include "engine/objects/Component.h"
#include "sim/records/Input.h"

namespace vorlan {

enum class InputControlType { None, Touch, Keyboard, Controller };
VORLAN_DESCRIBE_ENUM(InputControlType, None, Touch, Keyboard, Controller)

// Turns what the player does with fingers, keys or a controller into the input of a match.
class InputControlManager : public Component {
public:
    static InputControlManager* Instance() { return instance.Get(); }

    Ref<TouchStick> touchJoystick;
    float deadZone = 0.3f;  // of both sticks, on each axis by itself

    static InputControlType GetInputType();
    bool ShouldDeliverTouchInput() const { return inputType == InputControlType::Touch; }
    bool ShouldDeliverControllerInput() const { return inputType == InputControlType::Controller; }
    sim::Input DeliverInput() const;  // for the tick at hand
    glm::vec2 NullifyWhenInDeadzone(glm::vec2 stick) const;

private:
    void OnCreate() override { instance = this; }
    void OnFrame() override { inputType = GetInputType(); }
    sim::Input TouchInput() const;
    sim::Input ControllerInput() const;
    sim::Input KeyboardInput() const;

    static inline Ref<InputControlManager> instance;

    InputControlType inputType = InputControlType::None;  // as of the last frame
};

}  // namespace vorlan
