#include "engine/canvas/SpriteRenderer.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(SpriteRenderer, Component, (sprite, colour), ())

void SpriteRenderer::Paint(CanvasPainter& painter) const {
    if (!sprite || !sprite->texture) return;
    const glm::vec2 half = sprite->Size() / 200.0f;
    const glm::vec4 area = sprite->Area(), size(sprite->texture->width, sprite->texture->height, 0, 0);
    const glm::vec4 uv(area.x / size.x, area.y / size.y, (area.x + area.z) / size.x, (area.y + area.w) / size.y);
    painter.Area(*sprite->texture, {-half.x, -half.y, half.x, half.y}, uv, colour);
}

}  // namespace vorlan
