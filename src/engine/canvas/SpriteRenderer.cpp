/*
 * Draws a sprite centred on the painter's origin, or nothing while the sprite or its texture is
 * missing.
 */
#include "engine/canvas/SpriteRenderer.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(SpriteRenderer, Component, (sprite, colour), ())

void SpriteRenderer::Paint(CanvasPainter& painter) const {
    if (!sprite || !sprite->texture) return;
    // Half the size in units: 300 by 100 pixels reach from (-1.5, -0.5) to (1.5, 0.5).
    const glm::vec2 half = sprite->Size() / 200.0f;
    painter.Area(*sprite->texture, glm::vec4(-half, half), sprite->Uv(), colour);
}

}  // namespace vorlan
