/*
 * Renders a camera into a texture as large as the image in pixels, and gives both the texture anew
 * in each late frame. Views may share a camera: one that closes switches it off, and another that
 * is still open switches it on again.
 */
#include "ui/CameraView.h"

#include "engine/canvas/Image.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(CameraView, Component, (camera, showsMoreWhenTall), ())

void CameraView::OnDisable() {
    if (camera) camera->SetEnabled(false);
}

void CameraView::OnLateFrame() {
    auto* image = Object().GetComponent<RawImage>();
    const Rectangle* rectangle = Object().GetRectangle();
    const Canvas* canvas = Canvas::Of(Object());
    if (!camera || !image || !rectangle || !canvas) return;
    const glm::ivec2 size = glm::max(glm::ivec2(rectangle->Size() * canvas->Scale()), glm::ivec2(1));
    if (!texture) texture = std::make_unique<RenderTexture>(size.x, size.y);
    if (texture->width != size.x || texture->height != size.y) texture->Resize(size.x, size.y);
    if (showsMoreWhenTall) {
        // Taken only once, because the next line overwrites the camera's value, and widening that
        // again would add up frame after frame.
        if (wideView == 0) wideView = camera->fieldOfView;
        camera->fieldOfView = ForTallScreen(wideView);
    }
    if (!camera->IsEnabled()) camera->SetEnabled(true);  // also when another screen's view of it has just closed
    camera->target = *texture;
    image->texture = *texture;
}

}  // namespace vorlan
