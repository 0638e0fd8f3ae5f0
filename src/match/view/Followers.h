#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Rectangle.h"

// Objects that move with something else.
namespace vorlan {

class TransformSync : public Component {
public:
    Ref<SceneObject> other;
    bool syncPosition = false, syncRotation = false, syncScale = false;

private:
    void OnFrame() override;
};

class RectTransformSync : public Component {
public:
    Ref<Rectangle> other;
    bool syncPosition = false, syncRotation = false, syncScale = false, syncSize = false;

private:
    void OnFrame() override;
};

class LookTowardsCamera : public Component {
private:
    void OnFrame() override;
};

// Bobs up and down.
class SpriteBounce : public Component {
public:
    float floatSpan = 2;  // from the lowest to the highest point
    float speed = 1;      // radians a second

private:
    void OnStart() override;
    void OnFrame() override;

    float startY = 0;
};

}  // namespace vorlan
