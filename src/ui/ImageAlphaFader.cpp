/*
 * Sets the image's opacity from a curve that starts over at its end, until StopAnimation puts
 * defaultAlpha back.
 */
#include "ui/ImageAlphaFader.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

namespace vorlan {

VORLAN_COMPONENT(ImageAlphaFader, Component, (image, animation, defaultAlpha), (StartAnimation, StopAnimation))

void ImageAlphaFader::StartAnimation() {
    // Starting it again while it runs changes nothing, so repeated calls don't make the pulse
    // jump.
    if (!std::exchange(animationRunning, true)) time = 0;
}

void ImageAlphaFader::StopAnimation() {
    animationRunning = false;
    if (image) image->colour.a = defaultAlpha;
}

void ImageAlphaFader::OnFrame() {
    if (!animationRunning || !image) return;
    if (time > animation.Length()) time = 0;
    image->colour.a = animation.Evaluate(time);
    time += Time().delta;
}

}  // namespace vorlan
