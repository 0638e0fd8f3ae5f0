/*
 * Paints the canvases of the running scenes into pictures, and answers where canvases, groups and
 * masks lie and what they let through. CanvasPictures::Paint takes the uppermost canvases from low
 * to high and walks the tree of each; on the way every visited graphic hands over its own picture,
 * painted anew only if its look has changed. Screen canvases are joined into one picture, world
 * canvases are added to one for each layer. The painter carries place, opacity, shade and masks
 * down the tree, so each step must put back what it changed.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/DeveloperGui.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Canvas, Component, (mode, order, referenceSize, catchesPointer), ())
VORLAN_COMPONENT(Graphic, Component, (colour, catchesPointer), ())
VORLAN_COMPONENT(CanvasGroup, Component, (alpha, interactable, catchesPointer), ())
VORLAN_COMPONENT(Mask, Component, (margin, slant, radius), ())

float Canvas::Scale() const {
    if (mode == CanvasMode::World) return 1;
    const glm::vec2 size = Engine::Current().screen.ClearSize();
    // The smaller ratio lets the whole reference size fit: 1000 x 500 on a clear area of 2000 x
    // 1500 gives min(2, 3) = 2.
    return std::min(size.x / referenceSize.x, size.y / referenceSize.y);
}

void Canvas::FitScreen() {
    Rectangle* rectangle = Object().GetRectangle();
    // Only an uppermost screen canvas is fitted; one inside another keeps its own place and size.
    if (!rectangle || mode != CanvasMode::Screen || Of(Object()) != this) return;
    const Screen& screen = Engine::Current().screen;
    const glm::vec2 low(screen.insets.left, screen.insets.bottom), size = screen.ClearSize();
    rectangle->anchorMin = rectangle->anchorMax = rectangle->pivot = {0.5f, 0.5f};
    // In units of the canvas the area is at least as large as the reference in both directions:
    // 2000 x 1500 at scale 2 becomes 1000 x 750. The scale set below makes it fill the clear area
    // again.
    rectangle->sizeDelta = size / Scale();
    Object().transform.SetPosition(glm::vec3(low + size / 2.0f, 0));
    Object().transform.SetLocalScale(glm::vec3(Scale()));
}

Canvas* Canvas::Of(const SceneObject& object) {
    Canvas* uppermost = nullptr;
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (auto* canvas = above->GetComponent<Canvas>()) uppermost = canvas;
    return uppermost;
}

// In the tree of objects.
static bool ComesFirst(const SceneObject& a, const SceneObject& b) {
    // The way from the scene down, as indices: {0, 1, 2} is the third child of the second child in
    // the first scene. Vectors compare step by step, and a shorter beginning is smaller, so a
    // parent comes before its children.
    auto way = [](const SceneObject* object) {
        std::vector<int> steps;
        for (; object->Owner(); object = object->Owner()) steps.insert(steps.begin(), object->SiblingIndex());
        const auto scenes = Engine::Current().Scenes();
        steps.insert(steps.begin(), int(std::ranges::find(scenes, object) - scenes.begin()));
        return steps;
    };
    return way(&a) < way(&b);
}

bool Canvas::LiesBelow(const SceneObject& object, const SceneObject& other) {
    const Canvas *canvas = Of(object), *otherCanvas = Of(other);
    // What has no canvas counts as order 0. Equal orders are decided by the tree.
    const int order = canvas ? canvas->order : 0, otherOrder = otherCanvas ? otherCanvas->order : 0;
    return order != otherOrder ? order < otherOrder : ComesFirst(object, other);
}

std::vector<Canvas*> Canvas::AllInOrder() {
    std::vector<Canvas*> all;
    for (Canvas* canvas : Engine::Current().Running<Canvas>()) {
        // A canvas inside another is reached through the tree of the outer one; listed here too,
        // it would be painted twice.
        if (Of(canvas->Object()) != canvas) continue;
        auto isLower = [](const Canvas* a, const Canvas* b) { return LiesBelow(a->Object(), b->Object()); };
        all.insert(std::upper_bound(all.begin(), all.end(), canvas, isLower), canvas);
    }
    return all;
}

// What is painted on a canvas, in its order.
struct PaintedParts {
    // These point to pictures that belong to others, which must live and stay in place until they
    // are joined or appended.
    std::vector<const CanvasPicture*> parts;
    Look look;

    void Add(const CanvasPicture& part) {
        parts.push_back(&part);
        // The address counts too, so another part or another order gives another look even if the
        // parts themselves are unchanged.
        look.Add(&part, part.look);
    }
    void Join(CanvasPicture& picture) const {
        // The same parts with the same looks are already in the picture, and the copying is saved.
        if (picture.look == look.Value()) return;
        picture.Clear();
        for (const CanvasPicture* part : parts) picture.Append(*part);
        picture.look = look.Value();
    }
};

const CanvasPicture& Graphic::Painted(CanvasPainter& painter) const {
    // The look must take in whatever Paint depends on. Something that a derived graphic reads but
    // leaves out of AddLook would change without being painted again.
    Look look = painter.Surroundings();
    if (const Rectangle* rectangle = Object().GetRectangle()) look.Add(rectangle->Size(), rectangle->pivot);
    look.Add(tint);
    AddLook(look);
    if (painted.look == look.Value()) return painted;
    painted.Clear();
    painter.PaintInto(painted);
    painter.tint = tint;
    Paint(painter);
    painted.look = look.Value();
    return painted;
}

// Lists can be long: below a mask, whatever is further outside than it is large has nothing inside that shows.
static bool IsOutOfSight(const SceneObject& object, const CanvasPainter& painter) {
    Rectangle* rectangle = object.GetRectangle();
    if (!rectangle) return false;
    // Reset before the question about the mask, so that an object that has left its mask doesn't
    // stay marked.
    rectangle->isOutOfSight = false;
    if (!painter.HasMask()) return false;
    const glm::vec2 low = rectangle->Min(), size = rectangle->Size();
    constexpr float AtLeast = 200;
    // The margin is the longer side, but at least 200: a row of 50 x 30 gets 200, a panel of 300 x
    // 600 gets 600. It is wide because a hit skips the children as well, and they may stick out of
    // the rectangle.
    rectangle->isOutOfSight = painter.IsHidden(glm::vec4(low, low + size), std::max({size.x, size.y, AtLeast}));
    return rectangle->isOutOfSight;
}

static void PaintTree(const SceneObject& object, CanvasPainter& painter, PaintedParts& parts) {
    if (!object.IsActive() || IsOutOfSight(object, painter)) return;
    const glm::mat4 outerPlace = painter.toCanvas;
    const float outerOpacity = painter.opacity;
    const glm::vec3 outerShade = painter.shade;
    const Mask* mask = nullptr;
    // Groups and the mask are gathered before anything is painted, so it doesn't matter where they
    // stand among the components. Opacities multiply: 0.5 within 0.5 leaves 0.25. Of several masks
    // the last one counts.
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* group = component->As<CanvasGroup>()) {
            painter.opacity *= group->alpha;
            painter.shade *= group->shade;
        }
        if (auto* found = component->As<Mask>()) mask = found;
    }
    // Children can only multiply the opacity further, so at zero the whole branch is left out.
    if (painter.opacity > 0) {
        auto forEachGraphic = [&](auto&& visit) {
            for (const auto& component : object.Components()) {
                auto* graphic = component->IsEnabled() ? component->As<Graphic>() : nullptr;
                if (graphic) visit(*graphic);
            }
        };
        forEachGraphic([&](const Graphic& graphic) { parts.Add(graphic.Painted(painter)); });
        // Pushed after the object's own graphics, which it therefore doesn't cut, and popped after
        // the last child.
        if (mask) painter.PushMask(mask->Outline());
        forEachGraphic([&](const Graphic& graphic) { graphic.PrepareChildren(painter); });
        // Read after PrepareChildren, so a change that a graphic makes to the place there reaches
        // the children. Each child starts from this copy, because toCanvas still holds the place
        // of the child before it.
        const glm::mat4 ownPlace = painter.toCanvas;
        for (int i = 0; i < object.ChildCount(); ++i) {
            painter.toCanvas = ownPlace * object.Child(i).transform.LocalMatrix();
            PaintTree(object.Child(i), painter, parts);
        }
        if (mask) painter.PopMask();
    }
    painter.toCanvas = outerPlace;
    painter.opacity = outerOpacity;
    painter.shade = outerShade;
}

static void PaintCanvas(const Canvas& canvas, GlyphAtlas& glyphs, PaintedParts& parts) {
    // Lives only during this call; the parts point to the graphics' own pictures and never to this
    // one.
    CanvasPicture inherited{.isInPixels = canvas.mode == CanvasMode::Screen};
    CanvasPainter painter(inherited, glyphs, canvas.Object().transform.WorldMatrix(), canvas.Scale());
    PaintTree(canvas.Object(), painter, parts);
}

void CanvasPictures::Paint() {
    const std::vector<Canvas*> canvases = Canvas::AllInOrder();
    // If the glyphs didn't fit, the atlas is emptied and everything is painted once more, with
    // only what shows now to fill it. The second try ends in any case, so a frame with too many
    // glyphs can't go round forever.
    for (bool isSecondTry : {false, true}) {
        PaintWorld(canvases);
        PaintScreen(canvases);
        if (!glyphs.IsFull() || isSecondTry) return;
        glyphs.Clear();
    }
}

void CanvasPictures::PaintScreen(const std::vector<Canvas*>& canvases) {
    PaintedParts parts;
    for (const Canvas* canvas : canvases)
        if (canvas->mode == CanvasMode::Screen) PaintCanvas(*canvas, glyphs, parts);
    developerWindows.Clear();
    developerWindows.isInPixels = screen.isInPixels = true;
    Engine& engine = Engine::Current();
    engine.Part<DeveloperGui>().Draw(developerWindows, glyphs);
    // Windows that show something take the frame number as their look, so that Join puts the
    // screen together anew. Without any, an unchanged screen can stay as it is.
    if (!developerWindows.vertices.empty()) developerWindows.look = uint64_t(engine.time.frame);
    // Added last, so that the windows lie above the canvases.
    parts.Add(developerWindows);
    parts.Join(screen);
}

// Others add to it, so that it is put together in every frame.
void CanvasPictures::PaintWorld(const std::vector<Canvas*>& canvases) {
    // Pictures are emptied but kept: a layer whose last canvas has gone shows nothing instead of
    // its old content.
    for (auto& [layer, picture] : world) {
        picture.Clear();
        picture.look = uint64_t(Engine::Current().time.frame);
    }
    for (const Canvas* canvas : canvases) {
        if (canvas->mode != CanvasMode::World) continue;
        PaintedParts parts;
        PaintCanvas(*canvas, glyphs, parts);
        // The layer of the canvas decides for its whole tree. Append and not Join, because several
        // canvases can share a layer and Join would clear what the others added.
        for (const CanvasPicture* part : parts.parts) World(canvas->Object()).Append(*part);
    }
}

CanvasPicture& CanvasPictures::World(const SceneObject& object) {
    auto [picture, isNew] = world.try_emplace(object.layer.Index());
    // PaintWorld gives the frame's look only to the pictures it already finds, so a new one gets
    // it here.
    if (isNew) picture->second.look = uint64_t(Engine::Current().time.frame);
    return picture->second;
}

void Graphic::CrossFade(glm::vec4 newTint, float seconds) {
    // A running fade is stopped first, or two would write the tint in turn. The new one starts
    // from wherever the tint is now.
    if (fading) fading->Kill();
    fading = nullptr;
    // Without a duration the tint changes at once, and the next line then leaves, as it does when
    // the tint is already right.
    if (seconds <= 0) tint = newTint;
    if (tint == newTint) return;
    fading = TweenSequence::New();
    fading->ignoresTimeScale = true;
    // The beginning is copied, so each step mixes between fixed ends: from 1 to 0, half the way is
    // 0.5. The tint is part of the look, so each change gets the graphic painted again.
    fading->Insert(0, {seconds, Ease::Linear, [graphic = Ref<Graphic>(*this), from = tint, newTint](float part) {
                           graphic->tint = glm::mix(from, newTint, part);
                       }});
    fading->Play();
}

bool CanvasGroup::IsInteractable(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        auto* group = above->GetComponent<CanvasGroup>();
        // One closed group above is enough, and an open one further in can't undo it. Disabled
        // groups don't count.
        if (group && group->IsEnabled() && !group->interactable) return false;
    }
    return true;
}

std::vector<glm::vec2> Mask::Outline() const {
    const Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle) return {};
    glm::vec2 min = rectangle->Min(), max = min + rectangle->Size();
    // Taken before the margins are added: a rectangle from 0 to 100 with 20 more on top still has
    // its middle at 50, not 60.
    const float middle = (min.y + max.y) / 2;
    // Margins go left, bottom, right, top, and positive ones enlarge the mask.
    min -= glm::vec2(margin.x, margin.y);
    max += glm::vec2(margin.z, margin.w);
    return LeaningOutline({min, max}, radius, slant, middle);
}

bool Mask::Contains(glm::vec2 worldPoint) const {
    const glm::vec2 point = Object().transform.ToLocal(glm::vec3(worldPoint, Object().transform.Position().z));
    const std::vector<glm::vec2> outline = Outline();
    for (size_t i = 0; i < outline.size(); ++i) {
        const glm::vec2 side = outline[(i + 1) % outline.size()] - outline[i], way = point - outline[i];
        // A negative cross product means that the point lies to the right of this side. For the
        // side from (0, 0) to (10, 0) and the point (5, -1) it is 10 * -1 - 0 * 5 = -10, so the
        // point is outside. This needs a convex outline that runs counterclockwise. A point on a
        // side counts as inside, and an empty outline contains every point.
        if (side.x * way.y - side.y * way.x < 0) return false;
    }
    return true;
}

}  // namespace vorlan
