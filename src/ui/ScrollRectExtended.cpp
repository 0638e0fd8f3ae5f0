/*
 * Scrolls a view to given positions and, from OnEnable on, checks every five frames which end
 * still hides content.
 */
#include "ui/ScrollRectExtended.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(ScrollRectExtended, Component,
    (resetScrollRectPosOnEnable, resetPosition, alwaysShowOverlays, topOverlay, bottomOverlay), (ScrollToY))

void ScrollRectExtended::ScrollToY(float normalizedPositionY) {
    if (scrollRect) scrollRect->SetNormalizedPosition({scrollRect->NormalizedPosition().x, normalizedPositionY});
}

void ScrollRectExtended::OnEnable() {
    // The routine starts only with a scroll view, which is why CheckForOverlays uses it unchecked.
    if (!scrollRect) return;
    if (resetScrollRectPosOnEnable) scrollRect->SetNormalizedPosition(resetPosition);
    if (alwaysShowOverlays) return;
    StartRoutine([this]() -> Routine {
        while (true) {
            CheckForOverlays();
            co_await WaitForFrames(5);
        }
    });
}

void ScrollRectExtended::CheckForOverlays() {
    if (!scrollRect->content || !(scrollRect->horizontal || scrollRect->vertical)) return;
    // A view that scrolls both ways is judged by its width alone.
    const int axis = scrollRect->horizontal ? 0 : 1;
    const bool hasMore = scrollRect->content->Size()[axis] > scrollRect->Viewport().Size()[axis];
    const float position = scrollRect->NormalizedPosition()[axis];
    // Absorbs rounding at the ends: position 1 shows only the bottom overlay, 0 only the top one,
    // 0.5 both.
    constexpr float Nearly = 1e-5f;
    SetShown(topOverlay, hasMore && position <= 1 - Nearly);
    SetShown(bottomOverlay, hasMore && position >= Nearly);
}

}  // namespace vorlan
