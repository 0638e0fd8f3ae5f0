/*
 * Turns the state of mouse, touches and keys into presses, clicks, drags and a selection, once at
 * the start of each frame. Pointers go from Press through Move to Release and remember what they
 * touched, pressed and drag. Keys move the one selection or click it, and KeepSelection replaces
 * it when it is lost. Handlers may change the selection or remove objects at any moment, so what
 * is held in a Ref is looked at again after they have been called.
 */
#include "engine/controls/EventSystem.h"

#include "engine/devices/InputMap.h"
#include "engine/objects/Engine.h"

#include <algorithm>

namespace vorlan {

// Initialised for its effect alone: it adds the part that Current() asks the engine for.
[[maybe_unused]] static const bool takesPart = Engine::AddPart<EventSystem>();

EventSystem::EventSystem(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Start).Add([this] { Update(); })) {}

EventSystem& EventSystem::Current() { return Engine::Current().Part<EventSystem>(); }

// The nearest object above, or the same, with an enabled component that hears such events.
template <class Receiver>
static Receiver* FindReceiver(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            auto* receiver = component->As<Receiver>();
            // A disabled receiver is passed over, and the climb goes on above it.
            if (receiver && component->IsActiveAndEnabled()) return receiver;
        }
    }
    return nullptr;
}

// Of all that the player sees.
template <class Receiver>
static Receiver* Uppermost() {
    Receiver* uppermost = nullptr;
    for (Canvas* canvas : Canvas::AllInOrder()) {
        for (Component* component : canvas->Object().GetComponentsInChildren<Component>()) {
            auto* receiver = component->As<Receiver>();
            // The last one found wins, so this relies on canvases and components coming from the
            // lowest to the highest.
            if (receiver && component->IsActiveAndEnabled()) uppermost = receiver;
        }
    }
    return uppermost;
}

void EventSystem::SelectForNow(Selectable* control) {
    Select(control);
    // After Select, which clears it for a new control. Choose clears it too, as the player has
    // then agreed to the selection.
    isForNow = true;
}

void EventSystem::Select(Selectable* control) {
    if (selected == control) return;
    isForNow = false;
    Ref<Selectable> last = std::exchange(selected, Ref<Selectable>(control));
    if (last) {
        last->OnDeselect();
        if (auto* receiver = FindReceiver<SelectReceiver>(last->Object().Parent()))
            receiver->OnDeselect(last->Object());
    }
    // A handler above may have selected something else. That call has already told its own
    // control, and this one must not be told any more.
    if (selected != control || !control) return;
    control->OnSelect();
    if (auto* receiver = FindReceiver<SelectReceiver>(control->Object().Parent()))
        receiver->OnSelect(control->Object());
}

// Mouse and touch need no selection to be seen. Before anything was used, a connected controller
// is reason enough to show it.
bool EventSystem::ShowsSelection() const {
    const Devices& devices = Devices::Current();
    const DeviceKind device = devices.LastUsed();
    const bool mayBeginWithController = device == DeviceKind::None && !devices.Controllers().empty();
    return mayBeginWithController || device == DeviceKind::Keyboard || device == DeviceKind::Controller;
}

void EventSystem::Update() {
    if (!enabled) return;
    FollowMouse();
    FollowWheel();
    FollowTouches();
    FollowKeys();
    KeepSelection();
    // Stays as it was once the selection is gone, and SelectAny looks for the nearest control from
    // there.
    if (selected) lastPlace = MiddleOf(*selected);
    // Kept for the next frame: the key that confirms already makes its device the last one used,
    // but Submit has to know what the player saw before.
    hasShownSelection = ShowsSelection();
}

void EventSystem::FollowMouse() {
    const Devices& devices = Devices::Current();
    // A touch leaves no pointer hovering when it ends.
    Selectable* control = devices.LastUsed() == DeviceKind::Touch ? nullptr : ControlAt(devices.MousePosition());
    if (hovered == control) return;
    Ref<Selectable> last = std::exchange(hovered, Ref<Selectable>(control));
    if (last) {
        last->isHovered = false;
        last->OnPointerExit();
    }
    if (!hovered) return;
    hovered->isHovered = true;
    hovered->OnPointerEnter();
}

void EventSystem::FollowWheel() {
    const Devices& devices = Devices::Current();
    if (devices.Wheel() == glm::vec2(0)) return;
    if (auto* receiver = FindReceiver<ScrollReceiver>(ObjectAt(devices.MousePosition())))
        receiver->OnScroll(devices.Wheel());
}

void EventSystem::FollowTouches() {
    const std::vector<TouchPoint>& touches = Devices::Current().Touches();
    auto isSame = [](const auto& a) { return [&](const auto& b) { return a.finger == b.finger; }; };
    // Over a copy, as pointers are erased on the way. Each is gone from the list before Release
    // calls any handlers.
    for (const Pointer& pointer : std::vector(pointers)) {
        const auto known = std::ranges::find_if(touches, isSame(pointer));
        if (known != touches.end() && !known->isNew) continue;  // else another finger has its number by now
        std::erase_if(pointers, isSame(pointer));
        Release(pointer);
    }
    for (const TouchPoint& touch : touches) {
        auto known = std::ranges::find_if(pointers, isSame(touch));
        if (known == pointers.end()) Press(touch.finger, touch.position);
        else Move(*known, touch.position);
    }
}

// The mouse comes among the touches with a number of its own. It has to hit exactly, a finger only
// nearly.
static Selectable* ControlUnder(int64_t finger, glm::vec2 place) {
    return finger == Devices::Mouse ? EventSystem::ControlAt(place) : EventSystem::ControlNear(place);
}

// The control that an object belongs to, when it shows that it can't be used.
static Selectable* DisabledControlOf(const SceneObject* object) {
    auto* control = object ? object->GetComponentInParents<Selectable>() : nullptr;
    const bool isDisabled = control && control->State() == SelectableState::Disabled;
    // Behind a group that is switched off nothing counts as refused, since the control itself
    // isn't what says no.
    return isDisabled && CanvasGroup::IsInteractable(control->Object()) ? control : nullptr;
}

// Null withdraws an earlier refusal.
void EventSystem::Refuse(Selectable* control) {
    refused = control;
    refusedFrame = engine.time.frame;
}

Selectable* EventSystem::Refused() const { return refusedFrame == engine.time.frame ? refused.Get() : nullptr; }

// Whoever aims at something means that, and whoever presses twice means the same thing twice, not what has taken its place
// meanwhile.
bool EventSystem::IsTooSoon(glm::vec2 place) const {
    constexpr double Reaction = 0.4;
    constexpr double Twice = 0.6;  // until a new screen stands still and has been seen
    const Selectable* control = ControlAt(place);
    if (control && engine.time.unscaledElapsed - control->appearedAt < Reaction) return true;
    // 60 pixels on a screen 720 high, 120 on one of 1440.
    const float reach = 60 * float(engine.screen.height) / 720;
    // A negative time means that nothing has been clicked yet. Quick clicks on a control that can
    // still be reached go through; only what has taken its place has to wait.
    return clickedSince >= 0 && engine.time.unscaledElapsed - clickedSince < Twice &&
           glm::distance(clickedAt, place) < reach && !(clicked && CanReach(*clicked));
}

void EventSystem::Press(int64_t finger, glm::vec2 place) {
    const bool isTooSoon = IsTooSoon(place);
    SceneObject* touched = isTooSoon ? nullptr : ObjectAt(place);
    Selectable* control = isTooSoon ? nullptr : ControlUnder(finger, place);
    // Kept even if it came too soon, with nothing touched or pressed. Otherwise the next frame
    // would take the same finger for a new one and press after all.
    pointers.push_back({finger, place, place, control, touched, nullptr});
    if (!control) return Refuse(DisabledControlOf(touched));
    control->isPressed = true;
    control->OnPress(place);
}

void EventSystem::Move(Pointer& pointer, glm::vec2 place) {
    const Drag drag{pointer.start, place, place - pointer.place};
    pointer.place = place;
    if (drag.step == glm::vec2(0)) return;
    if (!pointer.hasMoved) {
        const float reach = 12 * float(engine.screen.height) / 720;
        // A hand that trembles within 12 pixels, on a screen 720 high, still clicks.
        if (glm::distance(pointer.start, place) < reach) return;
        pointer.hasMoved = true;
        // The first step covers the whole way from the start. Going from 100 to 105 and then to
        // 113 gives 13, not 8, so what is dragged doesn't lag behind.
        return BeginDrag(pointer, {pointer.start, place, place - pointer.start});
    }
    if (auto* receiver = pointer.dragged ? pointer.dragged->GetComponent<DragReceiver>() : nullptr)
        receiver->OnDrag(drag);
}

// Offers the drag to the nearest receiver and climbs on from the parent of each that declines. If
// none takes it, the press stays and can still become a click.
void EventSystem::BeginDrag(Pointer& pointer, const Drag& drag) {
    const SceneObject* object = pointer.touched.Get();
    while (auto* receiver = FindReceiver<DragReceiver>(object)) {
        auto* component = dynamic_cast<Component*>(receiver);
        if (receiver->OnBeginDrag(drag)) {
            pointer.dragged = component->Object();
            receiver->OnDrag(drag);
            break;
        }
        object = component->Object().Parent();
    }
    if (!pointer.dragged || !pointer.pressed) return;
    // A control that is dragged itself stays pressed and is selected at once.
    if (pointer.dragged == &pointer.pressed->Object()) return Select(pointer.pressed.Get());
    // What moves away under the finger isn't pressed any more.
    pointer.pressed->isPressed = false;
    pointer.pressed = nullptr;
}

// A control is chosen by letting go where it was pressed. Whoever was called away meanwhile hasn't chosen.
void EventSystem::Release(const Pointer& pointer) {
    if (pointer.dragged) {
        if (auto* receiver = pointer.dragged->GetComponent<DragReceiver>())
            receiver->OnEndDrag({pointer.start, pointer.place, {0, 0}});
        auto* receiver = FindReceiver<DropReceiver>(ObjectAt(pointer.place));
        // Asked again, as the end of the drag may have removed what was dragged.
        if (receiver && pointer.dragged) receiver->OnDrop(*pointer.dragged);
    }
    if (!pointer.pressed) return;
    pointer.pressed->isPressed = false;
    const bool isChosen = ControlUnder(pointer.finger, pointer.place) == pointer.pressed.Get();
    if (!isChosen || !Devices::Current().HasFocus()) return;
    clicked = pointer.pressed;
    clickedAt = pointer.place;
    // Noted before the click, which may bring up another screen: IsTooSoon has to know of it by
    // then.
    clickedSince = engine.time.unscaledElapsed;
    Select(pointer.pressed.Get());
    // Selecting calls handlers, after which the control may be gone.
    if (pointer.pressed) pointer.pressed->OnClick();
}

void EventSystem::FollowKeys() {
    if (!followsKeys || !InputMap::Current().IsReady()) return;
    InputMap& inputs = InputMap::Current();
    // The last player stands for all the others together.
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    FollowStick({everybody.Axis("UIHorizontal"), everybody.Axis("UIVertical")});
    if (everybody.WentDown("Submit")) Submit();
    if (everybody.WentDown("Cancel")) Cancel();
}

// Whoever doesn't see the selection means the button that stands out.
void EventSystem::Submit() {
    auto* receiver = hasShownSelection ? nullptr : Uppermost<AnswerReceiver>();
    if (Selectable* answer = receiver ? receiver->Answer() : nullptr) Select(answer);
    else if (SelectAny()) return;
    Choose();
}

void EventSystem::Choose() {
    if (!selected->IsInteractable()) return Refuse(selected.Get());
    isForNow = false;
    selected->OnClick();
}

// One of four, or none. No hand is quite still: it changes only when the stick clearly leans elsewhere.
static glm::vec2 WayOf(glm::vec2 stick, glm::vec2 last) {
    if (glm::length(stick) < (last == glm::vec2(0) ? 0.5f : 0.35f)) return {0, 0};
    const glm::vec2 size = glm::abs(stick) * (1.0f + 0.5f * glm::abs(last));
    const bool isSideways = size.x > size.y || (size.x == size.y && last.x != 0);
    return isSideways ? glm::vec2(std::copysign(1.0f, stick.x), 0) : glm::vec2(0, std::copysign(1.0f, stick.y));
}

// Whoever still holds it from a fight hasn't meant what has come up since.
void EventSystem::FollowStick(glm::vec2 stick) {
    constexpr double FirstPause = 0.4, Pause = 0.12;
    const glm::vec2 before = std::exchange(stickWay, WayOf(stick, stickWay));
    const bool isHeld = stickWay != glm::vec2(0), isSame = stickWay == before;
    const double now = engine.time.unscaledElapsed, longestFrame = 1 / 30.0;
    // A frame of 0.25 seconds puts the next move off by about 0.22.
    nextMove += std::max(engine.time.unscaledDelta - longestFrame, 0.0);  // the game was slow, not the player
    if (!isHeld || (isSame && now < nextMove)) return;
    nextMove = now + (isSame ? Pause : FirstPause);
    // Finding a selection uses up the push. A held stick goes on only from the control it led to
    // itself.
    if (SelectAny() || (isSame && selected != stickLedTo)) return;
    MoveSelection(stickWay, isSame);
    stickLedTo = selected;
}

// Whoever plays by keys always sees where he is. A screen that slides in may choose for itself first.
void EventSystem::KeepSelection() {
    constexpr double Patience = 0.5;
    const double now = engine.time.unscaledElapsed;
    if (selected && selected->IsInteractable()) lastSelection = now;
    else if (ShowsSelection() && now - lastSelection > Patience) SelectAny();
}

bool EventSystem::HasSelection() const {
    return selected && (CanSelect(*selected) || (selected->isAwaited && selected->MayBeSelected()));
}

// What the screen begins with, else near to where the selection was, or at the upper left.
bool EventSystem::SelectAny() {
    if (HasSelection()) return false;
    if (first && CanReach(*first)) {
        Select(first.Get());
        return true;
    }
    // A negative place means that nothing has been selected yet. Heights count from the bottom, so
    // the upper left is at the full height.
    const glm::vec2 start = lastPlace.x >= 0 ? lastPlace : glm::vec2(0, engine.screen.height);
    Selectable* nearest = nullptr;
    for (Selectable* control : engine.Running<Selectable>()) {
        const bool isNearer =
            !nearest || glm::distance(MiddleOf(*control), start) < glm::distance(MiddleOf(*nearest), start);
        if (isNearer && control->takesKeys && CanReach(*control)) nearest = control;
    }
    SelectForNow(nearest);
    return true;
}

// Whoever holds the stick runs to the end of a row, and not on to something else.
void EventSystem::MoveSelection(glm::vec2 way, bool isHeldOn) {
    // The control may use the direction for itself, and then the selection stays.
    if (selected->OnMove(way, isHeldOn)) return;
    Selectable* next = Neighbour(*selected, way);
    if (next && (!isHeldOn || AreInLine(*selected, *next, way))) Select(next);
}

bool EventSystem::HasGoneBack() const { return cancelled == engine.time.frame; }

CancelReceiver* EventSystem::CancelHearer() const {
    // Going back starts from the selection only while that can be selected. Otherwise, or if
    // nobody above it listens, the uppermost receiver is asked.
    const bool hasSelection = selected && CanSelect(*selected);
    auto* receiver = hasSelection ? FindReceiver<CancelReceiver>(&selected->Object()) : nullptr;
    return receiver ? receiver : Uppermost<CancelReceiver>();
}

// The selected control comes first. If it had something of its own to leave, no receiver hears of
// it.
void EventSystem::Cancel() {
    const bool hasLeftControl = selected && selected->OnGoBack();
    CancelReceiver* receiver = hasLeftControl ? nullptr : CancelHearer();
    if (!receiver && !hasLeftControl) return;
    // Set before the handler runs, so that HasGoneBack is already true in there, and until the
    // frame ends.
    cancelled = engine.time.frame;
    if (receiver) receiver->OnCancel();
}

}  // namespace vorlan
