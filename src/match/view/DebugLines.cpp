/*
 * Projects two places of the match, at depth 0, through the main camera and joins them on the
 * developer GUI.
 */
#include "match/view/DebugLines.h"

#include "engine/canvas/DeveloperGui.h"
#include "engine/drawing/Camera.h"

namespace vorlan {

void DrawLine(DeveloperGui& gui, glm::vec2 from, glm::vec2 to, glm::vec4 colour) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const glm::vec3 start = camera->WorldToScreen({from, 0}), end = camera->WorldToScreen({to, 0});
    // Drops the whole line if either end isn't in front of the camera.
    if (start.z > 0 && end.z > 0) gui.Line(gui.FromScreen(start), gui.FromScreen(end), colour);
}

}  // namespace vorlan
