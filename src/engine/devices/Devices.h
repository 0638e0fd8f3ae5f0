#pragma once

#include "base/Listeners.h"

#include <SDL_events.h>
#include <SDL_gamecontroller.h>
#include <SDL_rect.h>
#include <glm/glm.hpp>

#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class Engine;

// A key or button during one frame.
struct ButtonState {
    bool isHeld = false;
    bool wentDown = false;
    bool isLetGo = false;  // in the very frame in which it went down: it counts as held until the next one
    uint64_t press = 0;    // the number of the last one, counted over all buttons
};

struct TouchPoint {
    int64_t finger;
    glm::vec2 position;    // in pixels from the lower left corner of the screen
    bool isNew = true;     // it began in this frame
    bool isLetGo = false;  // as for buttons
};

struct GameController {
    std::string name;
    SDL_GameControllerType type = SDL_CONTROLLER_TYPE_UNKNOWN;  // what its buttons are called
    std::array<float, SDL_CONTROLLER_AXIS_MAX> axes{};          // -1..1, up is positive; triggers 0..1
    std::array<ButtonState, SDL_CONTROLLER_BUTTON_MAX> buttons{};
    std::array<ButtonState, 2> triggers{};  // left and right: held from their middle on
};

// A key as it goes down, and again and again while it stays there, or what was written with it.
struct KeyStroke {
    SDL_Scancode key = SDL_SCANCODE_UNKNOWN;
    bool shift = false, control = false;  // "control" is the command key on a Mac
    std::string text = "";
};

enum class DeviceKind { None, Keyboard, Mouse, Touch, Controller };

// Keyboard, mouse, fingers and game controllers. What SDL reports, or a test hands to Handle, takes effect at the start
// of the next frame and stays the same throughout it.
class Devices {
public:
    explicit Devices(Engine& engine);
    ~Devices();
    static Devices& Current();

    static constexpr int64_t Mouse = -1;  // its number among the fingers

    void Handle(const SDL_Event& event) { events.push_back(event); }

    const ButtonState& Key(SDL_Scancode key) const { return keys[size_t(key)]; }
    const ButtonState& MouseButton(int button) const { return mouse[size_t(button)]; }  // 0 left, 1 right, 2 middle
    glm::vec2 MousePosition() const { return mousePosition; }
    const std::vector<TouchPoint>& Touches() const { return touches; }  // in the order they began, a pressed mouse too
    glm::vec2 Wheel() const { return wheel; }                           // lines turned in this frame, up is positive
    const std::vector<KeyStroke>& KeyStrokes() const { return keyStrokes; }  // in this frame
    const std::map<SDL_JoystickID, GameController>& Controllers() const { return controllers; }
    const GameController* LastController() const;  // that somebody has used, or the first; none without one
    DeviceKind LastUsed() const { return lastUsed; }
    double LastPress() const { return lastPress; }  // the time when anything went down, or a stick was leant
    bool HasFocus() const { return hasFocus; }      // the window. Without it everything rests
    bool HasKeyboard() const;
    static bool HasScreenKeyboard();  // the system shows one to whoever types
    static bool PrefersWindow();      // to the whole screen, since he has last changed that

    // While somebody types, the keys are letters and nothing else: they do no actions until the frame after the last.
    void SetTyping(bool value);
    bool IsTyping() const { return isTyping || wasTyping; }
    std::optional<KeyStroke> TakeKeyStroke();  // the next one. They wait for whoever types
    // What an input method is still putting together. Who takes it needn't wait until it is handed over.
    const std::string& UnfinishedText() const { return unfinishedText; }
    std::string TakeUnfinishedText();
    void ShowTypingAt(glm::vec2 place, float height);  // of the caret's foot, where input methods offer words

    Listeners<> LowMemory;

private:
    void Update();
    void Apply(const SDL_Event& event);
    void ApplyKey(const SDL_KeyboardEvent& event);
    void ChangeWindow();  // from the whole screen into one, or back
    void ApplyUnfinishedText(const std::string& text);
    void ApplyText(const std::string& text);
    void ApplyMouseButton(const SDL_MouseButtonEvent& event);
    void ApplyFinger(const SDL_TouchFingerEvent& event);
    void ApplyControllerButton(const SDL_ControllerButtonEvent& event);
    void ApplyControllerAxis(const SDL_ControllerAxisEvent& event);
    void ApplyToGame(const SDL_Event& event);  // what happens to its window, or to all of it

    void Press(ButtonState& button, bool isDown, DeviceKind kind);
    void MoveMouse(int x, int y);
    void BeginTouch(int64_t finger, glm::vec2 position);
    void MoveTouch(int64_t finger, glm::vec2 position);
    void EndTouch(int64_t finger);
    void OpenController(int device);
    void CloseController(SDL_JoystickID id);
    void FollowFocus(bool isHere);

    Engine& engine;
    Subscription eachFrame;
    std::vector<SDL_Event> events;
    std::array<ButtonState, SDL_NUM_SCANCODES> keys{};
    std::array<ButtonState, 3> mouse{};
    glm::vec2 mousePosition{0};
    std::vector<TouchPoint> touches;
    glm::vec2 wheel{0};
    std::vector<KeyStroke> keyStrokes;
    std::string unfinishedText;
    std::string takenText;       // before it was handed over, which is still to come
    std::string endedText;       // that was unfinished when the last key went down
    SDL_Rect caret{};            // on the screen, from its upper left corner
    bool hasPressedKey = false;  // one that only keyboards have
    bool hasFocus = true;
    bool isTyping = false;
    bool wasTyping = false;  // when the frame began
    std::map<SDL_JoystickID, GameController> controllers;
    std::map<SDL_JoystickID, SDL_GameController*> handles;
    SDL_JoystickID lastController = -1;
    DeviceKind lastUsed = DeviceKind::None;
    double lastPress = -INFINITY;
    uint64_t presses = 0;
};

}  // namespace vorlan
