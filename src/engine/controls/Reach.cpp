// What lies where on the screen, and what players could reach of it.

#include "engine/controls/EventSystem.h"

#include "engine/controls/ScrollView.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

// The last one that is painted there lies on top.
static void FindHit(SceneObject& object, glm::vec2 place, SceneObject*& hit) {
    const Rectangle* rectangle = object.GetRectangle();
    if (!object.IsActive() || (rectangle && rectangle->isOutOfSight)) return;
    auto* group = object.GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->catchesPointer) return;
    const auto* graphic = object.GetComponent<Graphic>();
    if (graphic && graphic->IsEnabled() && graphic->catchesPointer && rectangle && rectangle->Contains(place))
        hit = &object;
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
    for (Canvas* canvas : canvases)
        if (canvas->mode == CanvasMode::World && canvas->catchesPointer && camera)
            FindHit(canvas->Object(), PlaceInWorld(*camera, *canvas, place), hit);
    for (Canvas* canvas : canvases)
        if (canvas->mode == CanvasMode::Screen && canvas->catchesPointer) FindHit(canvas->Object(), place, hit);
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
        const float ahead = glm::dot(distance, way), aside = glm::dot(distance, {way.y, -way.x});
        const float score = ahead > 0 ? ahead / (ahead * ahead + 2 * aside * aside) : 0;
        if (score <= bestScore || other == &control || !CanSelect(*other)) continue;
        best = other;
        bestScore = score;
    }
    return best;
}

}  // namespace vorlan
