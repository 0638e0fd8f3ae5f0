/*
 * Switches what a camera clears its picture with, the sky or a colour.
 */
#include "match/view/spare/skyboxSwitch.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(skyboxSwitch, Component, (mainCam), (skyboxOrSolid))

void skyboxSwitch::skyboxOrSolid(bool isSky) {
    if (mainCam) mainCam->clear = isSky ? CameraClear::Sky : CameraClear::Colour;
}

}  // namespace vorlan
