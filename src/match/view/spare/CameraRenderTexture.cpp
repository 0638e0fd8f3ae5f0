/*
 * Keeps a texture of the screen's size that a camera draws into and an image shows, and replaces
 * it whenever the ScreenResolutionManager reports a new size.
 */
#include "match/view/spare/CameraRenderTexture.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "match/view/spare/ScreenResolutionManager.h"

namespace vorlan {

VORLAN_COMPONENT(CameraRenderTexture, Component, (sourceCamera, targetImage, targetColor), ())

void CameraRenderTexture::OnStart() {
    if (auto* manager = ScreenResolutionManager::Instance())
        resized = manager->OnScreenSizeChangeEvent.Add(
            [this](int width, int height) { CreateRenderTextureAndAssign(width, height); });
    const Screen& screen = Engine::Current().screen;
    // The event tells only of changes, so the first texture is made here.
    CreateRenderTextureAndAssign(screen.width, screen.height);
}

void CameraRenderTexture::CreateRenderTextureAndAssign(int width, int height) {
    // This destroys the previous texture, so camera and image must both be given the new one.
    texture = std::make_unique<RenderTexture>(width, height);
    if (sourceCamera) sourceCamera->target = *texture;
    if (!targetImage) return;
    targetImage->Object().SetActive(true);
    targetImage->texture = *texture;
    targetImage->colour = targetColor;
}

}  // namespace vorlan
