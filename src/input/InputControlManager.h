#pragma once

#include "base/Describe.h"
#include "engine/devices/TouchStick.h"
#include "engine/objects/Component.h"
#include "input/ActionButtonController.h"
#include "match/flow/SimCallbacks.h"
#include "sim/records/Input.h"

#include <optional>
#include <vector>

namespace vorlan {

enum class InputControlType { None, Touch, Keyboard, Controller };
VORLAN_DESCRIBE_ENUM(InputControlType, None, Touch, Keyboard, Controller)

// Turns what the player does with fingers, keys or a controller into the input of a match.
class InputControlManager : public SimCallbacks {
public:
    static InputControlManager* Instance() { return instance.Get(); }
    static bool KnowsControls();  // after some matches nobody has to read which key or button does what

    Ref<TouchStick> touchJoystick;
    std::vector<Ref<Canvas>> rayCastersToDisableWhenConfiguring;
    Ref<SceneObject> touchControlsSceneObject;  // all that thumbs play with
    Ref<Image> normalAttackButton;
    Ref<Sprite> normalAttackSprite;
    Ref<Sprite> itemUseSprite;  // in its place while the fighter has or could have an item
    Ref<Image> grabButton;
    Ref<Sprite> grabSprite;
    Ref<Sprite> dropItemSprite;
    float deadZone = 0.3f;  // of both sticks, on each axis by itself
    std::vector<Ref<ActionButtonController>> touchButtons;

    bool allLocalPlayersDead = false;         // in this match
    bool isConfiguringTouchControls = false;  // the player chooses how large they are

    static InputControlType GetInputType();
    sim::Input DeliverInput() const;  // for the tick at hand
    glm::vec2 NullifyWhenInDeadzone(glm::vec2 stick) const;

    void ToggleAllRayCasters(bool enabled);
    // Lights the button of an action that a lesson speaks of, and no other.
    void HighlightForTutorial(std::optional<sim::InputActions> action);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnGameStart(sim::SimGame&) override { allLocalPlayersDead = false; }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { allLocalPlayersDead = false; }
    bool ShowsTouchControls() const;
    void ShowItemActions();
    void ShowNames();
    void ChangeButtonBackgroundOpacity();
    sim::Input TouchInput() const;
    sim::Input HandInput() const;

    static inline Ref<InputControlManager> instance;

    InputControlType inputType = InputControlType::None;  // as of the last frame
    float namedFor = 0;                                   // seconds for which the buttons have had their names
    bool canTakeItem = false;                             // right now
    bool tutorialButtonOpacity = false;                   // the buttons are pale, since there are lessons
    Subscription itemFound, fighterLost;
};

}  // namespace vorlan
