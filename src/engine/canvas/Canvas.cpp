#include "engine/canvas/Canvas.h"

#include "engine/canvas/DeveloperGui.h"
#include "engine/canvas/SpriteRenderer.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Canvas, Component, (mode, order, referenceSize, catchesPointer), ())
VORLAN_COMPONENT(Graphic, Component, (colour, catchesPointer), ())
VORLAN_COMPONENT(CanvasGroup, Component, (alpha, interactable, catchesPointer), ())
VORLAN_COMPONENT(Mask, Component, (margin, slant), ())

float Canvas::Scale() const {
    if (mode == CanvasMode::World) return 1;
    const Screen& screen = Engine::Current().screen;
    return std::min(float(screen.width) / referenceSize.x, float(screen.height) / referenceSize.y);
}

void Canvas::FitScreen() {
    Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || mode != CanvasMode::Screen || Of(Object()) != this) return;
    const Screen& screen = Engine::Current().screen;
    glm::vec2 size(screen.width, screen.height);
    rectangle->anchorMin = rectangle->anchorMax = rectangle->pivot = {0.5f, 0.5f};
    rectangle->sizeDelta = size / Scale();
    Object().transform.SetPosition(glm::vec3(size / 2.0f, 0));
    Object().transform.SetLocalScale(glm::vec3(Scale()));
}

Canvas* Canvas::Of(const SceneObject& object) {
    Canvas* uppermost = nullptr;
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        if (auto* canvas = above->GetComponent<Canvas>()) uppermost = canvas;
    }
    return uppermost;
}

std::vector<Canvas*> Canvas::AllInOrder() {
    std::vector<Canvas*> all;
    for (Canvas* canvas : FindAll<Canvas>()) {
        if (!canvas->IsActiveAndEnabled() || Of(canvas->Object()) != canvas) continue;
        auto isLower = [](const Canvas* a, const Canvas* b) { return a->order < b->order; };
        all.insert(std::upper_bound(all.begin(), all.end(), canvas, isLower), canvas);
    }
    return all;
}

static void PaintTree(const SceneObject& object, CanvasPainter& painter) {
    if (!object.IsActive()) return;
    const glm::mat4 outerPlace = painter.toCanvas;
    const float outerOpacity = painter.opacity;
    const Mask* mask = nullptr;
    std::vector<const Graphic*> graphics;
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* graphic = component->As<Graphic>()) graphics.push_back(graphic);
        if (auto* group = component->As<CanvasGroup>()) painter.opacity *= group->alpha;
        if (auto* found = component->As<Mask>()) mask = found;
    }
    for (const Graphic* graphic : graphics) {
        painter.tint = graphic->tint;
        graphic->Paint(painter);
    }
    if (mask) painter.PushMask(mask->Outline());
    for (const Graphic* graphic : graphics) graphic->PrepareChildren(painter);
    const glm::mat4 ownPlace = painter.toCanvas;
    for (int i = 0; i < object.ChildCount(); ++i) {
        painter.toCanvas = ownPlace * object.Child(i).transform.LocalMatrix();
        PaintTree(object.Child(i), painter);
    }
    painter.toCanvas = outerPlace;
    if (mask) painter.PopMask();
    painter.opacity = outerOpacity;
}

void CanvasPictures::Paint() {
    screen.isInPixels = true;
    for (bool isSecondTry : {false, true}) {
        world.Clear();
        screen.Clear();
        for (const Canvas* canvas : Canvas::AllInOrder()) {
            CanvasPicture& picture = canvas->mode == CanvasMode::World ? world : screen;
            CanvasPainter painter(picture, glyphs, canvas->Object().transform.WorldMatrix(), canvas->Scale());
            PaintTree(canvas->Object(), painter);
        }
        for (const SpriteRenderer* sprite : FindAll<SpriteRenderer>()) {
            CanvasPainter painter(world, glyphs, sprite->Object().transform.WorldMatrix(), 1);
            if (sprite->IsActiveAndEnabled()) sprite->Paint(painter);
        }
        Engine::Current().Part<DeveloperGui>().Draw(screen, glyphs);
        if (!glyphs.IsFull() || isSecondTry) return;
        glyphs.Clear();
    }
}

void Graphic::CrossFade(glm::vec4 newTint, float seconds) {
    if (fading) fading->Kill();
    fading = nullptr;
    if (seconds <= 0) tint = newTint;
    if (tint == newTint) return;
    fading = TweenSequence::New();
    fading->ignoresTimeScale = true;
    fading->Insert(0, {seconds, Ease::Linear, [graphic = Ref<Graphic>(*this), from = tint, newTint](float part) {
                           graphic->tint = glm::mix(from, newTint, part);
                       }});
    fading->Play();
}

bool CanvasGroup::IsInteractable(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        auto* group = above->GetComponent<CanvasGroup>();
        if (group && group->IsEnabled() && !group->interactable) return false;
    }
    return true;
}

std::vector<glm::vec2> Mask::Outline() const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return {};
    glm::vec2 min = rectangle->Min(), max = min + rectangle->Size();
    float middle = (min.y + max.y) / 2;
    min -= glm::vec2(margin.x, margin.y);
    max += glm::vec2(margin.z, margin.w);
    float low = slant * (min.y - middle), high = slant * (max.y - middle);
    return {{min.x + low, min.y}, {max.x + low, min.y}, {max.x + high, max.y}, {min.x + high, max.y}};
}

bool Mask::Contains(glm::vec2 worldPoint) const {
    const glm::vec2 point = Object().transform.ToLocal(glm::vec3(worldPoint, Object().transform.Position().z));
    const std::vector<glm::vec2> outline = Outline();
    for (size_t i = 0; i < outline.size(); ++i) {
        const glm::vec2 side = outline[(i + 1) % outline.size()] - outline[i], way = point - outline[i];
        if (side.x * way.y - side.y * way.x < 0) return false;
    }
    return true;
}

}  // namespace vorlan
