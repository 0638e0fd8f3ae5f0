/*
 * Shows a button under the thumb as pressed, highlighted, pale or hidden, and in the digital
 * variant turns touches into held virtual buttons. Touching and letting go set the sprite, deck,
 * halo and a size to aim for, and OnFrame eases the rectangle towards that size. The digital
 * variant looks for touches itself in each frame and calls the same two methods, adding a virtual
 * button named after its action.
 */
#include "input/ActionButtonController.h"

#include "app/OptionalParts.h"
#include "engine/devices/Devices.h"
#include "engine/devices/VirtualButtons.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"
#include "match/flow/GameManager.h"
#include "sim/frame/PlayerInput.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ActionButtonController, Component,
    (image, onTouchUpSprite, onTouchDownSprite, deck, halo, changeSize, touchSize, transitionSpeed, enableAction,
        actionObject, linkedAction, imageAlphaFader, name),
    (OnTouch, OffTouch))
VORLAN_COMPONENT(JoystickDigitalController, ActionButtonController, (), ())

void ActionButtonController::OnStart() {
    // The authored size is kept as the one to go back to after a touch.
    if (const Rectangle* rectangle = Object().GetRectangle()) defaultSize = currentSize = rectangle->sizeDelta;
}

void ActionButtonController::OnFrame() {
    if (Rectangle* rectangle = changeSize ? Object().GetRectangle() : nullptr) {
        // Covers a share of what is left, so the change slows down as it nears its end: speed 5 at
        // a step of 0.02 takes a tenth. The cap at 1 keeps a large step from overshooting.
        const float part = std::min(transitionSpeed * Time().fixedStep, 1.0f);
        rectangle->sizeDelta = glm::mix(rectangle->sizeDelta, currentSize, part);
    }
    if (!enableAction || !GameManager::SimRunning()) return;
    const bool isEnabled = sim::ActionIsEnabled(*GameManager::CurrentFrame(), linkedAction);
    SetShown(actionObject ? actionObject.Get() : image ? &image->Object() : nullptr, isEnabled);
    if (deck) deck->SetEnabled(isEnabled);  // nobody wonders what an empty button does
}

void ActionButtonController::ShowSprite(const Ref<Sprite>& sprite) {
    if (image && sprite) image->sprite = sprite;
}

void ActionButtonController::ShowPressed(bool isPressed) {
    if (deck) deck->state = isPressed ? SelectableState::Pressed : SelectableState::Normal;
    SetShown(halo, isPressed);
    // Merely sets the goal. The rectangle follows in OnFrame, and stays as it is without
    // changeSize.
    currentSize = isPressed ? glm::vec2(touchSize) : defaultSize;
}

void ActionButtonController::OnTouch() {
    ShowSprite(onTouchDownSprite);
    ShowPressed(true);
}

void ActionButtonController::OffTouch() {
    // A highlighted button keeps its pressed sprite when the thumb lifts; StopHighlightForTutorial
    // puts the other one back.
    if (!highlightedForTutorial) ShowSprite(onTouchUpSprite);
    ShowPressed(false);
}

void ActionButtonController::HighlightForTutorial() {
    // Asking again while it is lit must not start the fade anew.
    if (std::exchange(highlightedForTutorial, true)) return;
    ShowSprite(onTouchDownSprite);
    if (imageAlphaFader) imageAlphaFader->StartAnimation();
    ShowOpacity();
}

void ActionButtonController::StopHighlightForTutorial() {
    if (!std::exchange(highlightedForTutorial, false)) return;
    ShowSprite(onTouchUpSprite);
    if (imageAlphaFader) imageAlphaFader->StopAnimation();
    ShowOpacity();
}

void ActionButtonController::TurnPale() {
    isPale = true;
    ShowOpacity();
}

void ActionButtonController::ShowOpacity() {
    // The highlight outweighs paleness without clearing it, so the button turns pale again
    // afterwards.
    if (deck) deck->colour.a = isPale && !highlightedForTutorial ? 0.5f : 1;
}

void JoystickDigitalController::OnFrame() {
    ActionButtonController::OnFrame();
    const Rectangle* rectangle = Object().GetRectangle();
    const bool isTouched = rectangle && std::ranges::any_of(Devices::Current().Touches(), [&](const TouchPoint& touch) {
        return rectangle->Contains(touch.position);
    });
    // OnTouch repeats in each frame of a touch, while OffTouch comes once, in the first frame
    // without one.
    if (isTouched) OnTouch();
    else if (active) OffTouch();
    active = isTouched;
}

void JoystickDigitalController::OnTouch() {
    ActionButtonController::OnTouch();
    // InputControlManager asks for the button under this same name, such as "Jump", so the names
    // of the actions must match there.
    VirtualButtons::Current().SetDown(EnumName(linkedAction));
}

void JoystickDigitalController::OffTouch() {
    ActionButtonController::OffTouch();
    VirtualButtons::Current().SetUp(EnumName(linkedAction));
}

// Hidden under a thumb, it lets go.
void JoystickDigitalController::OnDisable() {
    // Clearing the flag first keeps a later OnFrame from letting go a second time.
    if (std::exchange(active, false)) OffTouch();
}

}  // namespace vorlan
