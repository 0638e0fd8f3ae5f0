#include "engine/controls/EventSystem.h"

#include "engine/controls/ScrollView.h"
#include "engine/devices/InputMap.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

[[maybe_unused]] static const bool takesPart = Engine::AddPart<EventSystem>();

EventSystem::EventSystem(Engine& engine)
    : engine(engine), eachFrame(engine.At(FrameStage::Start).Add([this] { Update(); })) {}

EventSystem& EventSystem::Current() { return Engine::Current().Part<EventSystem>(); }

// The last one that is painted there lies on top.
static void FindHit(SceneObject& object, glm::vec2 place, SceneObject*& hit) {
    const Rectangle* rectangle = object.GetRectangle();
    if (!object.IsActive() || (rectangle && rectangle->isOutOfSight)) return;
    auto* group = object.GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->catchesPointer) return;
    const auto* graphic = object.GetComponent<Graphic>();
    if (graphic && graphic->IsEnabled() && graphic->catchesPointer && rectangle && rectangle->Contains(place)) {
        hit = &object;
    }
    const auto* mask = object.GetComponent<Mask>();
    if (mask && mask->IsEnabled() && !mask->Contains(place)) return;
    for (int i = 0; i < object.ChildCount(); ++i) FindHit(object.Child(i), place, hit);
}

// Where a pixel of the screen lies on a canvas that stands upright in the world.
static glm::vec2 PlaceInWorld(const Camera& camera, const Canvas& canvas, glm::vec2 pixel) {
    const glm::vec2 clip = pixel / camera.PixelSize() * 2.0f - 1.0f;
    auto unproject = [toWorld = glm::inverse(camera.ToClip()), clip](float depth) {
        const glm::vec4 point = toWorld * glm::vec4(clip, depth, 1);
        return glm::vec3(point) / point.w;
    };
    const glm::vec3 near = unproject(-1), far = unproject(1);
    const float depth = canvas.Object().transform.Position().z;
    return glm::mix(near, far, (depth - near.z) / (far.z - near.z));
}

// Canvases in the world lie behind those on the screen.
SceneObject* EventSystem::ObjectAt(glm::vec2 place) {
    SceneObject* hit = nullptr;
    const std::vector<Canvas*> canvases = Canvas::AllInOrder();
    const Camera* camera = Camera::Main();
    for (Canvas* canvas : canvases) {
        if (canvas->mode == CanvasMode::World && canvas->catchesPointer && camera)
            FindHit(canvas->Object(), PlaceInWorld(*camera, *canvas, place), hit);
    }
    for (Canvas* canvas : canvases) {
        if (canvas->mode == CanvasMode::Screen && canvas->catchesPointer) FindHit(canvas->Object(), place, hit);
    }
    return hit;
}

static Selectable* ControlOf(const SceneObject* object) {
    auto* control = object ? object->GetComponentInParents<Selectable>() : nullptr;
    return control && control->IsInteractable() ? control : nullptr;
}

Selectable* EventSystem::ControlAt(glm::vec2 place) { return ControlOf(ObjectAt(place)); }

// Fingers are thick, and some controls are smaller than 44 points. Beside one of those it still counts, as far as nothing
// else lies there than the ground that it stands on.
static bool IsNear(const Selectable& control, glm::vec2 place, const SceneObject* hit) {
    constexpr float LeastTarget = 82;  // units
    const Rectangle* rectangle = control.Object().GetRectangle();
    const Canvas* canvas = Canvas::Of(control.Object());
    if (!rectangle || !canvas) return false;
    const auto corners = rectangle->WorldCorners();
    const glm::vec2 low = corners[0], high = corners[2];
    const glm::vec2 more = glm::max((LeastTarget * canvas->Scale() - (high - low)) / 2.0f, glm::vec2(0));
    if (glm::any(glm::lessThan(place, low - more)) || glm::any(glm::greaterThan(place, high + more))) return false;
    for (const SceneObject* above = control.Object().Parent(); above; above = above->Parent()) {
        const auto* mask = above->GetComponent<Mask>();
        if (mask && mask->IsEnabled() && !mask->Contains(place)) return false;
    }
    const SceneObject* ground = hit ? hit->Parent() : nullptr;
    return (!ground || control.Object().IsInside(*ground)) && EventSystem::CanReach(control);
}

// Of the screen, wherever the object's canvas is.
static glm::vec2 PlaceOn(const SceneObject& object, glm::vec2 part) {
    const Rectangle* rectangle = object.GetRectangle();
    glm::vec3 place = object.transform.Position();
    if (rectangle) {
        const auto corners = rectangle->WorldCorners();
        place = glm::mix(glm::mix(corners[0], corners[3], part.x), glm::mix(corners[1], corners[2], part.x), part.y);
    }
    const Canvas* canvas = Canvas::Of(object);
    const Camera* camera = canvas && canvas->mode == CanvasMode::World ? Camera::Main() : nullptr;
    return camera ? camera->WorldToScreen(place) : place;
}

static glm::vec2 MiddleOf(const Selectable& control) { return PlaceOn(control.Object(), {0.5f, 0.5f}); }

// Some things lie on their control, like the deck on a chest: a few places tell.
template <class Condition>
static bool HoldsSomewhere(const SceneObject& object, Condition&& condition) {
    constexpr glm::vec2 Places[] = {{0.5f, 0.5f}, {0.2f, 0.5f}, {0.8f, 0.5f}, {0.5f, 0.15f}, {0.5f, 0.85f}};
    const Screen& screen = Engine::Current().screen;
    return std::ranges::any_of(Places, [&](glm::vec2 part) {
        const glm::vec2 place = PlaceOn(object, part);
        const bool isOnScreen =
            place.x >= 0 && place.y >= 0 && place.x < float(screen.width) && place.y < float(screen.height);
        return isOnScreen && condition(place);
    });
}

bool EventSystem::CanReach(const Selectable& control) {
    return control.IsInteractable() &&
           HoldsSomewhere(control.Object(), [&](glm::vec2 place) { return ControlAt(place) == &control; });
}

Selectable* EventSystem::ControlNear(glm::vec2 place) {
    const SceneObject* hit = ObjectAt(place);
    if (Selectable* exact = ControlOf(hit)) return exact;
    Selectable* nearest = nullptr;
    for (Selectable* control : Engine::Current().Running<Selectable>()) {
        auto distance = [&](const Selectable* each) { return glm::distance(MiddleOf(*each), place); };
        if ((!nearest || distance(control) < distance(nearest)) && IsNear(*control, place, hit)) nearest = control;
    }
    return nearest;
}

bool EventSystem::CanSelect(const Selectable& control) {
    if (!control.IsInteractable() || !control.takesKeys) return false;
    if (CanReach(control)) return true;
    const auto* view = control.Object().GetComponentInParents<ScrollView>();
    return view && HoldsSomewhere(view->Viewport().Object(), [&](glm::vec2 place) {
        const SceneObject* hit = ObjectAt(place);
        return hit && hit->IsInside(view->Object());
    });
}

// The nearest object above, or the same, with an enabled component that hears such events.
template <class Receiver>
static Receiver* FindReceiver(const SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (const auto& component : object->Components()) {
            auto* receiver = component->As<Receiver>();
            if (receiver && component->IsActiveAndEnabled()) return receiver;
        }
    }
    return nullptr;
}

void EventSystem::Select(Selectable* control) {
    if (selected == control) return;
    Ref<Selectable> last = std::exchange(selected, Ref<Selectable>(control));
    if (last) {
        last->OnDeselect();
        if (auto* receiver = FindReceiver<SelectReceiver>(last->Object().Parent()))
            receiver->OnDeselect(last->Object());
    }
    if (selected != control || !control) return;
    control->OnSelect();
    if (auto* receiver = FindReceiver<SelectReceiver>(control->Object().Parent()))
        receiver->OnSelect(control->Object());
}

bool EventSystem::ShowsSelection() const {
    const DeviceKind device = Devices::Current().LastUsed();
    return device == DeviceKind::Keyboard || device == DeviceKind::Controller;
}

void EventSystem::Update() {
    if (!enabled) return;
    FollowMouse();
    FollowWheel();
    FollowTouches();
    FollowKeys();
    KeepSelection();
    if (selected) lastPlace = MiddleOf(*selected);
}

void EventSystem::FollowMouse() {
    const Devices& devices = Devices::Current();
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
    for (const Pointer& pointer : std::vector(pointers)) {
        if (std::ranges::any_of(touches, isSame(pointer))) continue;
        std::erase_if(pointers, isSame(pointer));
        Release(pointer);
    }
    for (const TouchPoint& touch : touches) {
        auto known = std::ranges::find_if(pointers, isSame(touch));
        if (known == pointers.end()) Press(touch.finger, touch.position);
        else Move(*known, touch.position);
    }
}

static Selectable* ControlUnder(int64_t finger, glm::vec2 place) {
    return finger == Devices::Mouse ? EventSystem::ControlAt(place) : EventSystem::ControlNear(place);
}

// The control that an object belongs to, when it shows that it can't be used.
static Selectable* DisabledControlOf(const SceneObject* object) {
    auto* control = object ? object->GetComponentInParents<Selectable>() : nullptr;
    const bool isDisabled = control && control->State() == SelectableState::Disabled;
    return isDisabled && CanvasGroup::IsInteractable(control->Object()) ? control : nullptr;
}

Selectable* EventSystem::Refused() const { return refusedFrame == engine.time.frame ? refused.Get() : nullptr; }

void EventSystem::Press(int64_t finger, glm::vec2 place) {
    SceneObject* touched = ObjectAt(place);
    Selectable* control = ControlUnder(finger, place);
    pointers.push_back({finger, place, place, control, touched, nullptr});
    if (!control) {
        refused = DisabledControlOf(touched);
        refusedFrame = engine.time.frame;
        return;
    }
    control->isPressed = true;
    Select(control);
    control->OnPress(place);
}

void EventSystem::Move(Pointer& pointer, glm::vec2 place) {
    const Drag drag{pointer.start, place, place - pointer.place};
    pointer.place = place;
    if (drag.step == glm::vec2(0)) return;
    if (!pointer.hasMoved) {
        const float reach = 12 * float(engine.screen.height) / 720;
        if (glm::distance(pointer.start, place) < reach) return;
        pointer.hasMoved = true;
        return BeginDrag(pointer, {pointer.start, place, place - pointer.start});
    }
    if (auto* receiver = pointer.dragged ? pointer.dragged->GetComponent<DragReceiver>() : nullptr)
        receiver->OnDrag(drag);
}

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
    // What moves away under the finger isn't pressed any more.
    if (pointer.dragged && pointer.pressed && pointer.dragged != &pointer.pressed->Object()) {
        pointer.pressed->isPressed = false;
        pointer.pressed = nullptr;
    }
}

// A control is chosen by letting go where it was pressed.
void EventSystem::Release(const Pointer& pointer) {
    if (pointer.dragged) {
        if (auto* receiver = pointer.dragged->GetComponent<DragReceiver>())
            receiver->OnEndDrag({pointer.start, pointer.place, {0, 0}});
        auto* receiver = FindReceiver<DropReceiver>(ObjectAt(pointer.place));
        if (receiver && pointer.dragged) receiver->OnDrop(*pointer.dragged);
    }
    if (!pointer.pressed) return;
    pointer.pressed->isPressed = false;
    if (ControlUnder(pointer.finger, pointer.place) == pointer.pressed.Get()) pointer.pressed->OnClick();
}

void EventSystem::FollowKeys() {
    if (!followsKeys || !InputMap::Current().IsReady()) return;
    InputMap& inputs = InputMap::Current();
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    FollowStick({everybody.Axis("UIHorizontal"), everybody.Axis("UIVertical")});
    if (everybody.WentDown("Submit") && !SelectAny()) selected->OnClick();
    if (everybody.WentDown("Cancel")) Cancel();
}

void EventSystem::FollowStick(glm::vec2 stick) {
    constexpr double FirstPause = 0.4, Pause = 0.12;
    const bool wasHeld = std::exchange(isStickHeld, glm::length(stick) > 0.5f);
    const double now = engine.time.unscaledElapsed;
    if (!isStickHeld || (wasHeld && now < nextMove)) return;
    nextMove = now + (wasHeld ? Pause : FirstPause);
    if (!SelectAny())
        MoveSelection(std::abs(stick.x) > std::abs(stick.y) ? glm::vec2(stick.x, 0) : glm::vec2(0, stick.y));
}

// Whoever plays by keys always sees where he is. A screen that slides in may choose for itself first.
void EventSystem::KeepSelection() {
    constexpr double Patience = 0.5;
    const double now = engine.time.unscaledElapsed;
    if (selected && selected->IsInteractable()) lastSelection = now;
    else if (ShowsSelection() && now - lastSelection > Patience) SelectAny();
}

// What the screen begins with, else near to where the selection was, or at the upper left.
bool EventSystem::SelectAny() {
    if (selected && CanSelect(*selected)) return false;
    if (first && CanReach(*first)) {
        Select(first.Get());
        return true;
    }
    const glm::vec2 start = lastPlace.x >= 0 ? lastPlace : glm::vec2(0, engine.screen.height);
    Selectable* nearest = nullptr;
    for (Selectable* control : engine.Running<Selectable>()) {
        const bool isNearer =
            !nearest || glm::distance(MiddleOf(*control), start) < glm::distance(MiddleOf(*nearest), start);
        if (isNearer && control->takesKeys && CanReach(*control)) nearest = control;
    }
    Select(nearest);
    return true;
}

void EventSystem::MoveSelection(glm::vec2 way) {
    if (selected->OnMove(way)) return;
    if (Selectable* next = Neighbour(*selected, way)) Select(next);
}

// The nearest control that lies that way, rather than one far off to the side.
Selectable* EventSystem::Neighbour(const Selectable& control, glm::vec2 way) {
    way = glm::normalize(way);
    const Neighbours& neighbours = control.neighbours;
    const Ref<Selectable>& authored = way.x < 0   ? neighbours.left
                                      : way.x > 0 ? neighbours.right
                                      : way.y > 0 ? neighbours.up
                                                  : neighbours.down;
    if (authored && CanSelect(*authored)) return authored.Get();
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* other : Engine::Current().Running<Selectable>()) {
        const glm::vec2 distance = MiddleOf(*other) - MiddleOf(control);
        const float ahead = glm::dot(distance, way);
        const float score = ahead > 0 ? ahead / glm::dot(distance, distance) : 0;
        if (score <= bestScore || other == &control || !CanSelect(*other)) continue;
        best = other;
        bestScore = score;
    }
    return best;
}

bool EventSystem::HasGoneBack() const { return cancelled == engine.time.frame; }

static CancelReceiver* UppermostCancelReceiver() {
    CancelReceiver* uppermost = nullptr;
    for (Canvas* canvas : Canvas::AllInOrder()) {
        for (Component* component : canvas->Object().GetComponentsInChildren<Component>()) {
            auto* receiver = component->As<CancelReceiver>();
            if (receiver && component->IsActiveAndEnabled()) uppermost = receiver;
        }
    }
    return uppermost;
}

void EventSystem::Cancel() {
    const bool hasSelection = selected && CanSelect(*selected);
    auto* receiver = hasSelection ? FindReceiver<CancelReceiver>(&selected->Object()) : nullptr;
    if (!receiver) receiver = UppermostCancelReceiver();
    if (!receiver) return;
    cancelled = engine.time.frame;
    receiver->OnCancel();
}

}  // namespace vorlan
