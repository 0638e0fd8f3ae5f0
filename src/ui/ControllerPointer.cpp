/*
 * Moves its object with a player's stick and chooses between cursors and a selection. Each frame
 * it first gives up if there is no such player or no cursor to move. Then a held mouse button or a
 * missing joystick turns the cursors off, the object moves, and player 0 may turn them on again.
 * The choice itself is kept through CursorInputModule, and here only the elements that go with it
 * are switched.
 */
#include "ui/ControllerPointer.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/CursorInputModule.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ControllerPointer, Component, (defaultUiElements, playerID, rosterPointer), (ShowCursor))

void ControllerPointer::OnStart() {
    if (!rosterPointer) instance = this;
}

void ControllerPointer::ShowCursor() {
    CursorInputModule::SetIsEnabled(true);
    for (const Ref<SceneObject>& element : defaultUiElements) SetShown(element, true);
}

void ControllerPointer::HideCursor(bool updateEnabled) {
    if (updateEnabled) CursorInputModule::SetIsEnabled(false);
    for (const Ref<SceneObject>& element : defaultUiElements) SetShown(element, false);
}

static glm::vec2 StickOf(const InputPlayer& player) { return {player.Axis("UIHorizontal"), player.Axis("UIVertical")}; }

static bool HoldsAnyButton() {
    return std::ranges::any_of(Devices::Current().Controllers(),
        [](const auto& controller) { return std::ranges::any_of(controller.second.buttons, &ButtonState::isHeld); });
}

void ControllerPointer::OnFrame() {
    InputMap& inputs = InputMap::Current();
    const CursorInputModule* module = CursorInputModule::Instance();
    // With a PlayerCount of 5 the players 0 to 3 can have a pointer.
    const bool isPlayed = playerID < inputs.PlayerCount() - 1;  // the last one is everybody
    if (!inputs.IsReady() || !isPlayed || !module || !module->isVisible || !VorlanManager::ControllerConnected())
        return HideCursor(false);
    const InputPlayer& player = inputs.Player(playerID);
    if (!std::exchange(initialized, true) && !rosterPointer) ShowCursor();
    // The module's own presses arrive as the mouse's button. Without the second check a cursor
    // would hide itself by pressing.
    const bool usesMouse = Devices::Current().MouseButton(0).isHeld && !module->IsPressing();
    if (usesMouse || player.JoystickCount() == 0) HideCursor(true);
    Move(player, module->cursorSpeed);
    // Comes after the hiding, so that a controller in use wins over the mouse in the same frame.
    if (playerID == 0 && (HoldsAnyButton() || StickOf(player) != glm::vec2(0))) ShowCursor();
}

void ControllerPointer::Move(const InputPlayer& player, float speed) {
    const Canvas* canvas = Canvas::Of(Object());
    const Screen& screen = Engine::Current().screen;
    // Scale turns units into pixels: 500 units a second at scale 2 and 0.02 seconds make 20
    // pixels. Unscaled time keeps the pointer moving when the game's time stands still.
    const glm::vec2 way = StickOf(player) * speed * (canvas ? canvas->Scale() : 1) * Time().unscaledDelta;
    const glm::vec2 place = glm::vec2(Object().transform.Position()) + way;
    const glm::vec2 end(screen.width - 1, screen.height - 1);
    Object().transform.SetPosition(glm::vec3(glm::clamp(place, glm::vec2(0), end), 0));
}

}  // namespace vorlan
