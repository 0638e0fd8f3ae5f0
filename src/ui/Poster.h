#pragma once

#include "ui/Deck.h"

#include <span>

namespace vorlan {

// A ground in one strong colour: light behind whoever stands before it, rays around him and dots towards the floor.
class Poster : public Graphic {
public:
    std::string look = "random";  // in the DeckPalette; another one fades in
    Ref<SceneObject> light;       // the rays come from behind it, else from below the middle
    float radius = 0;
    float slant = 0;
    bool hasDots = true;

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;

private:
    void OnEnable() override;
    void OnFrame() override;
    glm::vec2 Centre() const;

    std::string target;
    float fading = 0;  // for so many seconds more
    DeckColours shown;
};

// White rays around `centre`, on colours that run from there to the farthest corner. Inside a convex outline that goes
// against the clock.
void PaintRays(CanvasPainter& painter, std::span<const glm::vec2> outline, glm::vec2 centre,
    const std::array<glm::vec4, 3>& colours);

// A pattern of dark dots, with one opacity at the lower end of an area and another at the upper one.
void PaintDots(CanvasPainter& painter, glm::vec4 corners, float below, float above);

}  // namespace vorlan
