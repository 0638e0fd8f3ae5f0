#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/pictures/Sprite.h"

namespace vorlan {

enum class FillDirection { Right, Up };
VORLAN_DESCRIBE_ENUM(FillDirection, Right, Up)

// A sprite stretched over its rectangle, or a plain area of one colour.
class Image : public Graphic, public LayoutSource {
public:
    Ref<Sprite> sprite;
    bool keepsAspect = false;
    float fillAmount = 1;  // how much of it shows, 0..1
    FillDirection fillDirection = FillDirection::Right;
    bool isGrey = false;  // for what can't be had now

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;
    LayoutSize Wanted(int axis) const override;

private:
    void PaintWhole(CanvasPainter& painter, const Texture& texture, glm::vec4 corners, glm::vec4 uv) const;
    void PaintNineParts(CanvasPainter& painter, glm::vec4 corners) const;
};

// A whole texture: a download, or what a camera sees.
class RawImage : public Graphic {
public:
    Ref<Texture> texture;
    glm::vec4 uv{0, 0, 1, 1};  // left, top, right, bottom

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;
};

// A rectangle with round corners whose sides lean to the right, by that part of their height. It stands on `middle`.
std::vector<glm::vec2> LeaningOutline(glm::vec4 corners, float radius, float slant, float middle);

// A panel with slanted sides, round corners, a colour that runs from `colour` at the top to `bottomColour`, and a border.
class Plate : public Graphic {
public:
    glm::vec4 bottomColour{1};
    float slant = 0.22f;  // leans the sides to the right, by this part of the height
    float radius = 6;
    float border = 0;
    glm::vec4 borderColour{0, 0, 0, 1};

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;
};

}  // namespace vorlan
