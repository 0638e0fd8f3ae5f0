#include "ui/CursorInputModule.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(CursorInputModule, Component, (isVisible, cursor, cursorSpeed), ())

void CursorInputModule::OnFrame() {
    const bool isUsed = isVisible && cursor && VorlanManager::ControllerConnected();
    SetShown(cursor, isUsed);
    EventSystem::Current().followsKeys = !isUsed;
    if (!isUsed) return SetPressed(false);

    const InputPlayer& player = InputMap::Current().Player(0);
    const Screen& screen = Engine::Current().screen;
    const glm::vec2 size(screen.width, screen.height);
    const glm::vec2 way(player.Axis("UIHorizontal"), player.Axis("UIVertical"));
    const Canvas* canvas = Canvas::Of(Object());
    if (place.x < 0) place = size / 2.0f;
    place += way * cursorSpeed * (canvas ? canvas->Scale() : 1) * Time().unscaledDelta;
    place = glm::clamp(place, glm::vec2(0), size - 1.0f);
    cursor->Object().transform.SetPosition(glm::vec3(place, 0));

    SDL_Event moved{.type = SDL_MOUSEMOTION};
    moved.motion.x = int(place.x);
    moved.motion.y = int(size.y - place.y);
    Devices::Current().Handle(moved);
    SetPressed(player.Held("Submit"));
}

void CursorInputModule::SetPressed(bool value) {
    if (std::exchange(isPressed, value) == value) return;
    SDL_Event event{.type = value ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = int(place.x);
    event.button.y = int(float(Engine::Current().screen.height) - place.y);
    Devices::Current().Handle(event);
}

}  // namespace vorlan
