#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"

namespace vorlan {

// An arrow at the edge of the screen that points to the object as long as it is out of view, and tells who it is. It slides
// below what the HUD has there.
class TargetIndicator : public Component {
public:
    float edgeBuffer = 46;        // to the edge of the screen, in units of the canvas
    float lowerEdgeBuffer = 150;  // to the lower one, where the cards are
    float iconSize = 54;          // units of the canvas
    float iconBaseRotation = 0;
    bool PointTarget = true;  // turns the arrow
    Ref<Sprite> TargetIconOffScreen;
    glm::vec4 playerColor{1};
    Ref<Mask> face;  // around his portrait
    Ref<Sprite> portrait;

    void Hide() { hide = true; }
    void Show() { hide = false; }
    const SceneObject* Icon() const { return icon.Get(); }
    bool IsShown() const { return icon && icon->IsActive(); }

private:
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;
    void CreateIcon();
    void ShowFace();

    Ref<SceneObject> icon;
    Ref<Mask> spawnedFace;
    float lowered = 0;  // by so many pixels
    bool hide = false;
};

// Gives the object's indicator its look.
class EntityTargetIndicator : public Component {
public:
    bool initialiseOnStart = false;
    glm::vec4 targetIndicatorColor{1};
    Ref<Sprite> targetIndicatorSprite;

    void InitialiseTargetIndicator(glm::vec4 colour, Sprite* sprite);

protected:
    void OnCreate() override;
    void OnStart() override;

    Ref<TargetIndicator> targetIndicator;
};

}  // namespace vorlan
