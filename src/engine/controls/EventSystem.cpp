#include "engine/controls/EventSystem.h"

#include "engine/devices/InputMap.h"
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
    if (!object.IsActive()) return;
    auto* group = object.GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->catchesPointer) return;
    const Rectangle* rectangle = object.GetRectangle();
    const auto* graphic = object.GetComponent<Graphic>();
    if (graphic && graphic->IsEnabled() && graphic->catchesPointer && rectangle && rectangle->Contains(place)) {
        hit = &object;
    }
    for (int i = 0; i < object.ChildCount(); ++i) FindHit(object.Child(i), place, hit);
}

Selectable* EventSystem::ControlAt(glm::vec2 place) {
    SceneObject* hit = nullptr;
    for (Canvas* canvas : Canvas::AllInOrder()) {
        if (canvas->mode == CanvasMode::Screen) FindHit(canvas->Object(), place, hit);
    }
    auto* control = hit ? hit->GetComponentInParents<Selectable>() : nullptr;
    return control && control->IsInteractable() ? control : nullptr;
}

void EventSystem::Select(Selectable* control) {
    if (selected == control) return;
    Ref<Selectable> last = std::exchange(selected, Ref<Selectable>(control));
    if (last) last->OnDeselect();
    if (selected == control && control) control->OnSelect();
}

void EventSystem::Update() {
    if (!enabled) return;
    FollowMouse();
    FollowTouches();
    FollowKeys();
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

// A control is chosen by letting go where it was pressed.
void EventSystem::FollowTouches() {
    const std::vector<TouchPoint>& touches = Devices::Current().Touches();
    auto isSame = [](const auto& a) { return [&](const auto& b) { return a.finger == b.finger; }; };
    for (const Pointer& pointer : std::vector(pointers)) {
        if (std::ranges::any_of(touches, isSame(pointer))) continue;
        std::erase_if(pointers, isSame(pointer));
        if (!pointer.pressed) continue;
        pointer.pressed->isPressed = false;
        if (ControlAt(pointer.place) == pointer.pressed.Get()) pointer.pressed->OnClick();
    }
    for (const TouchPoint& touch : touches) {
        auto known = std::ranges::find_if(pointers, isSame(touch));
        if (known != pointers.end()) {
            known->place = touch.position;
            continue;
        }
        Selectable* control = ControlAt(touch.position);
        pointers.push_back({touch.finger, control, touch.position});
        if (!control) continue;
        control->isPressed = true;
        Select(control);
    }
}

void EventSystem::FollowKeys() {
    if (!selected || !selected->IsInteractable() || !InputMap::Current().IsReady()) return;
    InputMap& inputs = InputMap::Current();
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    const glm::vec2 stick(everybody.Axis("UIHorizontal"), everybody.Axis("UIVertical"));
    const bool wasHeld = std::exchange(isStickHeld, glm::length(stick) > 0.5f);
    constexpr double firstPause = 0.4, pause = 0.12;
    const double now = engine.time.unscaledElapsed;
    if (isStickHeld && (!wasHeld || now >= nextMove)) {
        nextMove = now + (wasHeld ? pause : firstPause);
        MoveSelection(stick);
    }
    if (everybody.WentDown("Submit") && selected) selected->OnClick();
}

static glm::vec2 MiddleOf(const Selectable& control) {
    const Rectangle* rectangle = control.Object().GetRectangle();
    if (!rectangle) return control.Object().transform.Position();
    const auto corners = rectangle->WorldCorners();
    return (corners[0] + corners[2]) / 2.0f;
}

// To the nearest control that lies that way, rather than to one far off to the side.
void EventSystem::MoveSelection(glm::vec2 way) {
    way = std::abs(way.x) > std::abs(way.y) ? glm::vec2(way.x, 0) : glm::vec2(0, way.y);
    way = glm::normalize(way);
    Selectable* best = nullptr;
    float bestScore = 0;
    for (Selectable* control : FindAll<Selectable>()) {
        if (control == selected.Get() || !control->IsInteractable()) continue;
        const glm::vec2 distance = MiddleOf(*control) - MiddleOf(*selected);
        const float ahead = glm::dot(distance, way);
        const float score = ahead > 0 ? ahead / glm::dot(distance, distance) : 0;
        if (score <= bestScore) continue;
        best = control;
        bestScore = score;
    }
    if (best) Select(best);
}

}  // namespace vorlan
