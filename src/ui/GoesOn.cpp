/*
 * Works out in each late frame what lies right of the visible part, so content of 1000 scrolled by
 * 300 in a viewport of 600 leaves 100, and shows the sign above 4.
 */
#include "ui/GoesOn.h"

#include "app/OptionalParts.h"
#include "engine/controls/ScrollView.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(GoesOn, Component, (sign), ())

void GoesOn::OnLateFrame() {
    constexpr float HardlyAny = 4;
    const ScrollView& view = *Object().GetComponent<ScrollView>();
    const float behind = view.content->Size().x - view.Offset().x - view.Viewport().Size().x;
    SetShown(sign, behind > HardlyAny);
}

}  // namespace vorlan
