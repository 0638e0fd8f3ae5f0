// What lies where on the screen, and what players could reach of it.

#include "engine/controls/EventSystem.h"

#include "engine/controls/ScrollView.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>

namespace vorlan {

// The last one that is painted there lies on top, so it is looked for from the end.
static SceneObject* FindHit(SceneObject& object, glm::vec2 place) {
    const Rectangle* rectangle = object.GetRectangle();
    if (!object.IsActive() || (rectangle && rectangle->isOutOfSight)) return nullptr;
    auto* group = object.GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->catchesPointer) return nullptr;
    const auto* mask = object.GetComponent<Mask>();
    const bool showsChildren = !mask || !mask->IsEnabled() || mask->Contains(place);
    for (int i = showsChildren ? object.ChildCount() : 0; i-- > 0;)
        if (SceneObject* hit = FindHit(object.Child(i), place)) return hit;
    const auto* graphic = object.GetComponent<Graphic>();
    const bool isHit =
        graphic && graphic->IsEnabled() && graphic->catchesPointer && rectangle && rectangle->Contains(place);
    return isHit ? &object : nullptr;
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
    const std::vector<Canvas*> canvases = Canvas::AllInOrder();
    for (Canvas* canvas : canvases | std::views::reverse)
        if (canvas->mode == CanvasMode::Screen && canvas->catchesPointer)
            if (SceneObject* hit = FindHit(canvas->Object(), place)) return hit;
    const Camera* camera = Camera::Main();
    for (Canvas* canvas : canvases | std::views::reverse)
        if (canvas->mode == CanvasMode::World && canvas->catchesPointer && camera)
            if (SceneObject* hit = FindHit(canvas->Object(), PlaceInWorld(*camera, *canvas, place))) return hit;
    return nullptr;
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

glm::vec2 EventSystem::MiddleOf(const Selectable& control) { return PlaceOn(control.Object(), {0.5f, 0.5f}); }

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

bool EventSystem::IsCovered(const Selectable& control, glm::vec2 place) {
    const SceneObject* hit = ObjectAt(place);
    const Canvas *upper = hit ? Canvas::Of(*hit) : nullptr, *own = Canvas::Of(control.Object());
    return upper && own && upper->order > own->order;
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

namespace {

struct Box {
    glm::vec2 low, high;
    glm::vec2 Middle() const { return (low + high) / 2.0f; }
    bool Holds(glm::vec2 place) const {
        return glm::all(glm::lessThan(low, place)) && glm::all(glm::greaterThan(high, place));
    }
};

// Where one thing lies for whoever looks from another into a direction.
struct Bearing {
    float gap;        // between their borders, below 0 where they overlap
    float beyond;     // its middle is so far past the other's border
    float aside;      // how far it is out of the way
    float offMiddle;  // how far the middle of the other one is out of its way
};

}  // namespace

static Box BoxOf(const SceneObject& object) {
    const glm::vec2 one = PlaceOn(object, {0, 0}), other = PlaceOn(object, {1, 1});
    return {glm::min(one, other), glm::max(one, other)};
}

static Bearing BearingOf(const Box& to, const Box& from, glm::vec2 way) {
    const int along = way.x != 0 ? 0 : 1, across = 1 - along;
    const bool isForward = way[along] > 0;
    const float border = isForward ? from.high[along] : -from.low[along], start = from.Middle()[across];
    return {.gap = (isForward ? to.low[along] : -to.high[along]) - border,
        .beyond = (isForward ? to.Middle()[along] : -to.Middle()[along]) - border,
        .aside = std::max({to.low[across] - from.high[across], from.low[across] - to.high[across], 0.0f}),
        .offMiddle = std::abs(start - std::clamp(start, to.low[across], to.high[across]))};
}

bool EventSystem::AreInLine(const Selectable& control, const Selectable& other, glm::vec2 way) {
    return BearingOf(BoxOf(other.Object()), BoxOf(control.Object()), way).aside == 0;
}

// The largest thing that the one stands on and the other doesn't.
static Box PartWithout(const SceneObject& object, const SceneObject& other) {
    const Box own = BoxOf(object);
    const SceneObject* part = &object;
    while (part->Parent() && !other.IsInside(*part->Parent())) part = part->Parent();
    const Box around = part->GetRectangle() ? BoxOf(*part) : own;
    return around.Holds(own.Middle()) ? around : own;
}

// The less, the sooner keys go there. None when it doesn't lie that way. A room's seats stand beside each other, and so do
// all controls on them, at whatever height: none of them lies above or below one on another seat.
static std::optional<float> WayTo(const SceneObject& to, const SceneObject& from, glm::vec2 way) {
    Box start = BoxOf(from);
    const Box end = BoxOf(to);
    const bool standsOnIt = start.Holds(end.Middle());
    if (standsOnIt) start.low = start.high = start.Middle();
    const Bearing bearing = BearingOf(end, start, way);
    if (bearing.beyond <= 0) return std::nullopt;
    const Bearing parts = BearingOf(PartWithout(to, from), PartWithout(from, to), way);
    const bool areInLine = parts.gap >= 0 && parts.aside == 0;
    if (!areInLine && bearing.aside > 2 * bearing.beyond) return std::nullopt;
    const bool areElsewhere = parts.aside > 0 && parts.beyond <= 0;
    const float offTheRow = way.x != 0 ? 0.9f : 0.1f;  // rows are read as such, columns less so
    // What stands on the next part lies that way at whatever height, and before what stands on the one after it.
    const float weightOfAside = areInLine ? 0.05f : 1;
    const float gapBetween = areInLine ? glm::mix(parts.gap, bearing.gap, 0.2f) : bearing.gap;
    const float gap = standsOnIt ? -1 : std::max(gapBetween, 0.0f);  // that comes first
    const float detours = (areElsewhere ? 0.35f : 0) + (bearing.aside > 0 ? offTheRow * weightOfAside : 0);
    return gap + 4.3f * weightOfAside * bearing.aside + 0.3f * (bearing.offMiddle - bearing.aside) +
           detours * float(Engine::Current().screen.height);
}

// What stands beside it that way, rather than something nearer off to the side.
Selectable* EventSystem::Neighbour(const Selectable& control, glm::vec2 way) {
    const Neighbours& neighbours = control.neighbours;
    const Ref<Selectable>& authored = way.x < 0   ? neighbours.left
                                      : way.x > 0 ? neighbours.right
                                      : way.y > 0 ? neighbours.up
                                                  : neighbours.down;
    if (authored && CanSelect(*authored)) return authored.Get();
    Selectable* best = nullptr;
    float shortest = INFINITY;
    for (Selectable* other : Engine::Current().Running<Selectable>()) {
        if (other == &control || !other->IsInteractable()) continue;
        const std::optional<float> distance = WayTo(other->Object(), control.Object(), way);
        if (!distance || *distance >= shortest || !CanSelect(*other)) continue;
        best = other;
        shortest = *distance;
    }
    return best;
}

}  // namespace vorlan
