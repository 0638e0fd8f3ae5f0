#pragma once

#include "base/Describe.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/objects/Component.h"
#include "engine/objects/Tween.h"

#include <glm/glm.hpp>

#include <map>
#include <vector>

namespace vorlan {

enum class CanvasMode {
    Screen,  // over everything else; one unit of the world is a pixel
    World,   // stands in the scene where its object does
};
VORLAN_DESCRIBE_ENUM(CanvasMode, Screen, World)

// The surface that the graphics below it are drawn on, in the order of the tree. On the screen it fills all that no notch
// covers, and its units grow with it: `referenceSize` always fits. A canvas inside another is only a part of that one.
class Canvas : public Component {
public:
    CanvasMode mode = CanvasMode::Screen;
    int order = 0;  // higher ones cover lower ones
    glm::vec2 referenceSize{1280, 720};
    bool catchesPointer = true;  // else nothing on it can be pressed

    float Scale() const;                           // pixels in one unit
    static Canvas* Of(const SceneObject& object);  // the uppermost one above, or on it
    static std::vector<Canvas*> AllInOrder();
    static bool LiesBelow(const SceneObject& object, const SceneObject& other);  // which is drawn later
    void FitScreen();                                                            // at the start of each frame's layout

private:
    void OnEnable() override { FitScreen(); }
};

// All canvases as the renderer draws them.
struct CanvasPictures {
    std::map<int, CanvasPicture> world;  // among the things of the scene, by the number of their layer
    CanvasPicture screen;                // over them
    GlyphAtlas glyphs;

    void Paint();                                     // anew only what has changed
    CanvasPicture& World(const SceneObject& object);  // that it is drawn with

private:
    void PaintScreen(const std::vector<Canvas*>& canvases);
    void PaintWorld(const std::vector<Canvas*>& canvases);

    CanvasPicture developerWindows;
};

// Something that shows itself on a canvas, inside the rectangle of its object.
class Graphic : public Component {
public:
    glm::vec4 colour{1};
    glm::vec4 tint{1};           // on top of that, by the control it belongs to
    bool catchesPointer = true;  // else pointers go through to what is behind it

    void CrossFade(glm::vec4 newTint, float seconds);  // whatever the time scale

    virtual void Paint(CanvasPainter& painter) const = 0;
    virtual void AddLook(Look& look) const = 0;            // all fields that Paint reads
    virtual void PrepareChildren(CanvasPainter&) const {}  // moves or fades all that stands on it

    const CanvasPicture& Painted(CanvasPainter& painter) const;  // as it was, unless something has changed

private:
    std::shared_ptr<TweenSequence> fading;
    mutable CanvasPicture painted;
};

// Sets how everything on its object and below looks and reacts.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    glm::vec3 shade{1};        // on top of all colours
    bool interactable = true;  // a control works only if all groups above it allow it
    bool catchesPointer = true;

    static bool IsInteractable(const SceneObject& object);
};

// Cuts off what its children show outside its rectangle.
class Mask : public Component {
public:
    glm::vec4 margin{0};  // left, bottom, right, top: how far they may stand out
    float slant = 0;      // leans the sides to the right, by this part of the height
    float radius = 0;     // of its corners

    std::vector<glm::vec2> Outline() const;  // against the clock, from the pivot
    bool Contains(glm::vec2 worldPoint) const;
};

}  // namespace vorlan
