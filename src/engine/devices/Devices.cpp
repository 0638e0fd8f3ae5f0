#include "engine/devices/Devices.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"

#include <SDL.h>

#include <algorithm>

namespace vorlan {

[[maybe_unused]] static const bool takesPart = Engine::AddPart<Devices>();

Devices::Devices(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Notices).Add([this] { Update(); })) {}

Devices::~Devices() {
    for (auto [id, handle] : handles) SDL_GameControllerClose(handle);
}

Devices& Devices::Current() { return Engine::Current().Part<Devices>(); }

void Devices::Update() {
    auto settle = [](auto& buttons) {
        for (ButtonState& button : buttons) button.wentDown = button.wentUp = false;
    };
    settle(keys);
    settle(mouse);
    for (auto& [id, controller] : controllers) {
        settle(controller.buttons);
        settle(controller.triggers);
    }
    newTouches.clear();
    typedText.clear();
    keyStrokes.clear();
    wheel = {0, 0};
    wasTyping = isTyping;

    SDL_Event event;
    while (SDL_WasInit(SDL_INIT_EVENTS) && SDL_PollEvent(&event)) Handle(event);
    std::deque<SDL_Event> waiting;
    for (const SDL_Event& each : std::exchange(events, {})) {
        if (!Apply(each)) waiting.push_back(each);
    }
    events.insert(events.begin(), waiting.begin(), waiting.end());
}

bool Devices::Press(ButtonState& button, bool isDown, DeviceKind kind) {
    if (!isDown && button.wentDown) return false;
    if (isDown && !button.isHeld) button.wentDown = true;
    if (!isDown && button.isHeld) button.wentUp = true;
    button.isHeld = isDown;
    lastUsed = kind;
    return true;
}

void Devices::MoveTouch(int64_t finger, glm::vec2 position) {
    auto known =
        std::find_if(touches.begin(), touches.end(), [&](const auto& touch) { return touch.finger == finger; });
    if (known != touches.end()) known->position = position;
}

void Devices::EndTouch(int64_t finger) {
    std::erase_if(touches, [&](const TouchPoint& touch) { return touch.finger == finger; });
}

bool Devices::Apply(const SDL_Event& event) {
    const glm::vec2 size(engine.screen.width, engine.screen.height);
    auto fingerPlace = [&] { return glm::vec2(event.tfinger.x, 1 - event.tfinger.y) * size; };
    switch (event.type) {
        case SDL_KEYDOWN:
            keyStrokes.push_back({event.key.keysym.scancode, (event.key.keysym.mod & KMOD_SHIFT) != 0,
                (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0});
            return Press(keys[event.key.keysym.scancode], true, DeviceKind::Keyboard);
        case SDL_KEYUP:
            return Press(keys[event.key.keysym.scancode], false, DeviceKind::Keyboard);
        case SDL_TEXTINPUT:
            typedText += event.text.text;
            unfinishedText.clear();
            break;
        case SDL_TEXTEDITING:
            unfinishedText = event.edit.text;
            break;
        case SDL_MOUSEWHEEL:
            wheel += glm::vec2(event.wheel.preciseX, event.wheel.preciseY);
            break;
        case SDL_MOUSEMOTION:
            mousePosition = {float(event.motion.x), size.y - float(event.motion.y)};
            MoveTouch(Mouse, mousePosition);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID) break;  // a finger, told a second time
            const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
            int button = event.button.button == SDL_BUTTON_LEFT ? 0 : event.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
            mousePosition = {float(event.button.x), size.y - float(event.button.y)};
            if (!Press(mouse[size_t(button)], isDown, DeviceKind::Mouse)) return false;
            if (button == 0) EndTouch(Mouse);
            if (button == 0 && isDown) touches.push_back({Mouse, mousePosition});
            break;
        }
        case SDL_FINGERDOWN:
            EndTouch(event.tfinger.fingerId);
            touches.push_back({event.tfinger.fingerId, fingerPlace()});
            newTouches.push_back(event.tfinger.fingerId);
            lastUsed = DeviceKind::Touch;
            break;
        case SDL_FINGERMOTION:
            MoveTouch(event.tfinger.fingerId, fingerPlace());
            break;
        case SDL_FINGERUP:
            if (std::count(newTouches.begin(), newTouches.end(), event.tfinger.fingerId)) return false;
            EndTouch(event.tfinger.fingerId);
            break;
        case SDL_CONTROLLERDEVICEADDED:
            OpenController(event.cdevice.which);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            if (auto handle = handles.find(event.cdevice.which); handle != handles.end()) {
                SDL_GameControllerClose(handle->second);
                handles.erase(handle);
            }
            controllers.erase(event.cdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            auto controller = controllers.find(event.cbutton.which);
            if (controller == controllers.end() || event.cbutton.button >= SDL_CONTROLLER_BUTTON_MAX) break;
            const bool isDown = event.type == SDL_CONTROLLERBUTTONDOWN;
            return Press(controller->second.buttons[event.cbutton.button], isDown, DeviceKind::Controller);
        }
        case SDL_CONTROLLERAXISMOTION: {
            auto controller = controllers.find(event.caxis.which);
            if (controller == controllers.end() || event.caxis.axis >= SDL_CONTROLLER_AXIS_MAX) break;
            const bool pointsDown =
                event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
            float value = std::max(float(event.caxis.value) / 32767, -1.0f);
            controller->second.axes[event.caxis.axis] = pointsDown ? -value : value;
            if (event.caxis.axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
                size_t side = event.caxis.axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT;
                return Press(controller->second.triggers[side], value > 0.5f, DeviceKind::Controller);
            }
            if (std::abs(value) > 0.5f) lastUsed = DeviceKind::Controller;
            break;
        }
        case SDL_WINDOWEVENT:
            if (event.window.event != SDL_WINDOWEVENT_SIZE_CHANGED) break;
            engine.screen.width = event.window.data1;
            engine.screen.height = event.window.data2;
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            engine.Pause(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            engine.Pause(false);
            break;
        case SDL_APP_LOWMEMORY:
            LowMemory.Call();
            break;
        case SDL_QUIT:
            engine.Quit();
            break;
        default:
            break;
    }
    return true;
}

void Devices::SetTyping(bool value) {
    if (std::exchange(isTyping, value) == value) return;
    unfinishedText.clear();
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (value) SDL_StartTextInput();
    else SDL_StopTextInput();
}

void Devices::OpenController(int device) {
    SDL_GameController* handle = SDL_GameControllerOpen(device);
    if (!handle) return LogWarning("A game controller can't be used: {0}", SDL_GetError());
    SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(handle));
    const char* name = SDL_GameControllerName(handle);
    if (!handles.emplace(id, handle).second) return SDL_GameControllerClose(handle);  // it was open already
    controllers[id].name = name ? name : "controller";
}

}  // namespace vorlan
