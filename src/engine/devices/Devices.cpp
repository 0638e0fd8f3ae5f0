/*
 * Turns SDL events into a picture of the input devices that holds still for a frame. Once a frame
 * Update settles what the last one left over, queues the polled events behind those passed to
 * Handle, and applies them in order. Keys, buttons and triggers end up in Press, and a held left
 * mouse button also goes through the touch methods as one more finger. Beside this, key strokes
 * and finished text queue up for whoever types. Positions are turned from SDL's downward y to an
 * upward one.
 */
#include "engine/devices/Devices.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace vorlan {

[[maybe_unused]] static const bool takesPart = Engine::AddPart<Devices>();

Devices::Devices(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Notices).Add([this] { Update(); })) {}

Devices::~Devices() {
    for (auto [id, handle] : handles) SDL_GameControllerClose(handle);
}

Devices& Devices::Current() { return Engine::Current().Part<Devices>(); }

// What was let go in the frame in which it went down goes up now.
static void Settle(ButtonState& button) {
    button.wentDown = false;
    if (std::exchange(button.isLetGo, false)) button.isHeld = false;
}

void Devices::Update() {
    // Leftovers are settled before new events are applied; done afterwards, this would wipe
    // wentDown and isNew before anybody could read them.
    std::ranges::for_each(keys, Settle);
    std::ranges::for_each(mouse, Settle);
    for (auto& [id, controller] : controllers) {
        std::ranges::for_each(controller.buttons, Settle);
        std::ranges::for_each(controller.triggers, Settle);
    }
    std::erase_if(touches, [](const TouchPoint& touch) { return touch.isLetGo; });
    for (TouchPoint& touch : touches) touch.isNew = false;
    if (!isTyping) keyStrokes.clear();
    wheel = {0, 0};
    // IsTyping stays true for the rest of the frame in which typing ends, so the key that ended it
    // doesn't also work as an action.
    wasTyping = isTyping;

    SDL_Event event;
    while (SDL_WasInit(SDL_INIT_EVENTS) && SDL_PollEvent(&event)) Handle(event);
    // The list is taken out whole first, so an event passed to Handle meanwhile lands in a fresh
    // list for the next frame and doesn't disturb this loop.
    for (const SDL_Event& each : std::exchange(events, {})) Apply(each);
}

void Devices::Apply(const SDL_Event& event) {
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return ApplyKey(event.key);
        case SDL_TEXTINPUT:
            return ApplyText(event.text.text);
        case SDL_TEXTEDITING:
            return ApplyUnfinishedText(event.edit.text);
        // SDL allocates this text and leaves freeing it to whoever receives the event.
        // ApplyUnfinishedText has made its copy by then.
        case SDL_TEXTEDITING_EXT:
            ApplyUnfinishedText(event.editExt.text);
            return SDL_free(event.editExt.text);
        case SDL_MOUSEMOTION:
            return MoveMouse(event.motion.x, event.motion.y);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return ApplyMouseButton(event.button);
        case SDL_MOUSEWHEEL:
            wheel += glm::vec2(event.wheel.preciseX, event.wheel.preciseY);
            return;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return ApplyFinger(event.tfinger);
        case SDL_CONTROLLERDEVICEADDED:
            return OpenController(event.cdevice.which);
        case SDL_CONTROLLERDEVICEREMOVED:
            return CloseController(event.cdevice.which);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            return ApplyControllerButton(event.cbutton);
        case SDL_CONTROLLERAXISMOTION:
            return ApplyControllerAxis(event.caxis);
        default:
            return ApplyToGame(event);
    }
}

// A release in the frame of the press is put off: isHeld stays true, and isLetGo makes Settle end
// it in the next Update. Down, up, down within one frame therefore counts as one press. Key
// repeats arrive as further downs and change neither wentDown nor the press number.
void Devices::Press(ButtonState& button, bool isDown, DeviceKind kind) {
    if (isDown) lastUsed = kind;  // resting triggers report noise
    button.isLetGo = !isDown && button.wentDown;
    if (button.isLetGo) return;
    if (isDown && !button.isHeld) {
        button.wentDown = true;
        button.press = ++presses;
        lastPress = engine.time.unscaledElapsed;
    }
    button.isHeld = isDown;
}

void Devices::ApplyKey(const SDL_KeyboardEvent& event) {
    const SDL_Keysym& key = event.keysym;
    const bool isDown = event.type == SDL_KEYDOWN;
    const bool isAltEnter = key.scancode == SDL_SCANCODE_RETURN && (key.mod & KMOD_ALT);
    if (isDown && (key.scancode == SDL_SCANCODE_F11 || isAltEnter)) {
        if (!event.repeat) ChangeWindow();
        return;
    }
    // Letters, digits and arrows have scancodes up to SDL_SCANCODE_UP, volume and back keys lie
    // above. Typing doesn't count, as a screen keyboard can send keys too.
    hasPressedKey |= isDown && !isTyping && key.scancode <= SDL_SCANCODE_UP;  // phones have a few keys of their own
    const bool onlyWrites = isTyping && lastUsed != DeviceKind::Controller;   // and points with something else
    // Passing lastUsed itself leaves the last device as it was.
    Press(keys[key.scancode], isDown, HasKeyboard() && !onlyWrites ? DeviceKind::Keyboard : lastUsed);
    if (!isDown) return;
    keyStrokes.push_back({key.scancode, (key.mod & KMOD_SHIFT) != 0, (key.mod & (KMOD_CTRL | KMOD_GUI)) != 0});
    endedText = unfinishedText;
    takenText.clear();
}

// Empty text means the composition is over, so endedText is kept for an ApplyText that may follow.
// Otherwise the last key didn't end it, and no older text is awaited.
void Devices::ApplyUnfinishedText(const std::string& text) {
    unfinishedText = text;
    if (text.empty()) return;
    endedText.clear();
    takenText.clear();
}

// An input method ends its work when Return, an arrow or a blank is pressed, but hands it over behind that key and what
// the key writes.
void Devices::ApplyText(const std::string& text) {
    unfinishedText.clear();
    // TakeUnfinishedText has already given this out, so it mustn't be written twice. It may come
    // in pieces: with "abc" taken, "ab" is dropped here and "c" stays awaited.
    if (takenText.starts_with(text)) return void(takenText.erase(0, text.size()));
    takenText.clear();
    auto place = keyStrokes.end();
    // The text belongs before the key that ended it. With the strokes Space and " " queued and
    // "ab" ended, the loop steps back over " ", the line after it over Space, and the order
    // becomes "ab", Space, " ". A second piece steps over the same two and lands behind the first.
    if (endedText.starts_with(text)) {
        endedText.erase(0, text.size());
        while (place != keyStrokes.begin() && !std::prev(place)->text.empty()) --place;
        if (place != keyStrokes.begin()) --place;
    }
    keyStrokes.insert(place, {.text = text});
}

static constexpr const char* InWindowKey = "InWindow";

bool Devices::PrefersWindow() { return Preferences::Current().GetInt(InWindowKey) != 0; }

void Devices::ChangeWindow() {
    engine.screen.isFullScreen = !engine.screen.isFullScreen;
    Preferences::Current().SetInt(InWindowKey, !engine.screen.isFullScreen);
}

// Phones don't tell whether somebody has joined one to them.
bool Devices::HasKeyboard() const { return hasPressedKey || !Platform::Current().isMobile; }

bool Devices::HasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }

// The mouse has a touch just while its left button is down; otherwise MoveTouch finds none and
// does nothing. With a height of 1080, y 100 becomes 980.
void Devices::MoveMouse(int x, int y) {
    mousePosition = {x, engine.screen.height - y};
    MoveTouch(Mouse, mousePosition);
}

void Devices::ApplyMouseButton(const SDL_MouseButtonEvent& event) {
    if (event.which == SDL_TOUCH_MOUSEID) return;  // a finger, told a second time
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN, isLeft = event.button == SDL_BUTTON_LEFT;
    MoveMouse(event.x, event.y);
    // Buttons other than left and right share slot 2, so side buttons count as the middle one.
    Press(mouse[isLeft ? 0 : event.button == SDL_BUTTON_RIGHT ? 1 : 2], isDown, DeviceKind::Mouse);
    if (isLeft && isDown) BeginTouch(Mouse, mousePosition);
    if (isLeft && !isDown) EndTouch(Mouse);
}

void Devices::ApplyFinger(const SDL_TouchFingerEvent& event) {
    // SDL gives fingers as fractions from the upper left corner: on 1000 by 800 pixels, (0.5,
    // 0.25) becomes (500, 600).
    const glm::vec2 place = glm::vec2(event.x, 1 - event.y) * glm::vec2(engine.screen.width, engine.screen.height);
    if (event.type == SDL_FINGERUP) return EndTouch(event.fingerId);
    if (event.type == SDL_FINGERMOTION) return MoveTouch(event.fingerId, place);
    BeginTouch(event.fingerId, place);
    lastUsed = DeviceKind::Touch;
}

void Devices::BeginTouch(int64_t finger, glm::vec2 position) {
    std::erase_if(touches, [&](const TouchPoint& touch) { return touch.finger == finger; });
    touches.push_back({finger, position});
    hasFocus = true;  // though without a window manager nobody says so
    lastPress = engine.time.unscaledElapsed;
}

void Devices::MoveTouch(int64_t finger, glm::vec2 position) {
    const auto touch = std::ranges::find(touches, finger, &TouchPoint::finger);
    if (touch != touches.end()) touch->position = position;
}

void Devices::EndTouch(int64_t finger) {
    const auto touch = std::ranges::find(touches, finger, &TouchPoint::finger);
    if (touch == touches.end()) return;
    // A tap shorter than a frame stays in the list until the next Update, or nobody would see it.
    if (touch->isNew) touch->isLetGo = true;
    else touches.erase(touch);
}

void Devices::ApplyControllerButton(const SDL_ControllerButtonEvent& event) {
    const auto controller = controllers.find(event.which);
    if (controller == controllers.end() || event.button >= SDL_CONTROLLER_BUTTON_MAX || !hasFocus) return;
    const bool isDown = event.type == SDL_CONTROLLERBUTTONDOWN;
    lastController = event.which;
    Press(controller->second.buttons[event.button], isDown, DeviceKind::Controller);
}

void Devices::ApplyControllerAxis(const SDL_ControllerAxisEvent& event) {
    const auto controller = controllers.find(event.which);
    if (controller == controllers.end() || event.axis >= SDL_CONTROLLER_AXIS_MAX || !hasFocus) return;
    const bool pointsDown = event.axis == SDL_CONTROLLER_AXIS_LEFTY || event.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    // -32768 / 32767 is slightly below -1, hence the limit.
    const float value = std::max(float(event.value) / 32767, -1.0f);
    controller->second.axes[event.axis] = pointsDown ? -value : value;
    const bool isPulled = std::abs(value) > 0.5f;
    if (event.axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
        const size_t side = event.axis - SDL_CONTROLLER_AXIS_TRIGGERLEFT;
        Press(controller->second.triggers[side], isPulled, DeviceKind::Controller);
    } else if (isPulled) {
        lastUsed = DeviceKind::Controller;
        lastPress = engine.time.unscaledElapsed;
    }
}

// The last one used may have been unplugged; then the one with the lowest id stands in. The
// pointer holds until that controller is closed, as map entries stay where they are.
const GameController* Devices::LastController() const {
    const auto last = controllers.find(lastController);
    if (last != controllers.end()) return &last->second;
    return controllers.empty() ? nullptr : &controllers.begin()->second;
}

// SDL lets go of the keys by itself. All else may come to rest meanwhile without a word.
void Devices::FollowFocus(bool isHere) {
    hasFocus = isHere;
    if (hasFocus) return;
    // Name and type are read just once, in OpenController, so they are carried over while axes,
    // buttons and triggers are reset.
    for (auto& [id, controller] : controllers) controller = {.name = controller.name, .type = controller.type};
    mouse = {};
    touches.clear();
}

void Devices::ApplyToGame(const SDL_Event& event) {
    switch (event.type) {
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) return FollowFocus(false);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) return FollowFocus(true);
            if (event.window.event != SDL_WINDOWEVENT_SIZE_CHANGED) return;
            engine.screen.width = event.window.data1;
            engine.screen.height = event.window.data2;
            return;
        case SDL_APP_WILLENTERBACKGROUND:
            FollowFocus(false);
            return engine.Pause(true);
        case SDL_APP_DIDENTERFOREGROUND:
            FollowFocus(true);
            return engine.Pause(false);
        case SDL_APP_LOWMEMORY:
            return LowMemory.Call();
        case SDL_QUIT:
            return engine.Quit();
        default:
            return;
    }
}

void Devices::SetTyping(bool value) {
    if (std::exchange(isTyping, value) == value) return;
    // If typing ended and began again within one frame, say on a move to the next field, wasTyping
    // is true and waiting strokes are kept.
    if (!wasTyping) keyStrokes.clear();  // they have led here
    unfinishedText.clear();
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else long unfinished texts come in pieces
    if (value) SDL_StartTextInput();
    else SDL_StopTextInput();
}

std::optional<KeyStroke> Devices::TakeKeyStroke() {
    if (keyStrokes.empty()) return {};
    const KeyStroke next = keyStrokes.front();
    keyStrokes.erase(keyStrokes.begin());
    return next;
}

// The input method may still hand the text over after this, so takenText keeps it for ApplyText to
// drop. The next key stroke or composition forgets it.
std::string Devices::TakeUnfinishedText() {
    if (unfinishedText.empty()) return {};
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_ClearComposition();
    takenText = unfinishedText;
    return std::exchange(unfinishedText, {});
}

void Devices::ShowTypingAt(glm::vec2 place, float height) {
    // SDL wants the upper edge, counted from the top: at a screen height of 1080, a foot at 100
    // and a height of 20 give 960.
    const SDL_Rect now{int(place.x), int(float(engine.screen.height) - place.y - height), 1, int(height)};
    if (SDL_RectEquals(&now, &caret) || !SDL_WasInit(SDL_INIT_VIDEO)) return;
    caret = now;
    SDL_SetTextInputRect(&caret);
}

// SDL names a controller by its device index when it is added but by its instance id in later
// events, so the maps are keyed by the id asked for here.
void Devices::OpenController(int device) {
    SDL_GameController* handle = SDL_GameControllerOpen(device);
    if (!handle) return LogWarning("A game controller can't be used: {0}", SDL_GetError());
    SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(handle));
    const char* name = SDL_GameControllerName(handle);
    // SDL counts how often a controller is opened, so this takes back just the second opening and
    // the stored handle stays good.
    if (!handles.emplace(id, handle).second) return SDL_GameControllerClose(handle);  // it was open already
    controllers[id].name = name ? name : "controller";
    controllers[id].type = SDL_GameControllerGetType(handle);
}

void Devices::CloseController(SDL_JoystickID id) {
    if (const auto handle = handles.find(id); handle != handles.end()) {
        SDL_GameControllerClose(handle->second);
        handles.erase(handle);
    }
    controllers.erase(id);
}

}  // namespace vorlan
