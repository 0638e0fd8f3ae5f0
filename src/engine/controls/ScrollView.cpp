/*
 * Scrolls a content rectangle under a viewport. The offset isn't stored: Offset reads it back from
 * where the content stands, and SetOffset moves the content by the difference, so whatever else
 * moves the content is taken into account. A drag moves it at once and measures a speed, while
 * Reveal and the wheel only set a goal. OnLateFrame does the rest once nobody drags: it nears the
 * goal, else returns from beyond an end, else coasts.
 */
#include "engine/controls/ScrollView.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(ScrollView, Component, (horizontal, vertical, content, viewport), ())

const Rectangle& ScrollView::Viewport() const { return viewport ? *viewport : *Object().GetRectangle(); }

glm::vec2 ScrollView::Hidden() const {
    return content ? glm::max(content->Size() - Viewport().Size(), glm::vec2(0)) : glm::vec2(0);
}

// In the viewport, whose child the content is.
static glm::vec2 UpperLeft(const Rectangle& content) {
    return glm::vec2(content.LocalPosition()) + content.Min() + glm::vec2(0, content.Size().y);
}

glm::vec2 ScrollView::Offset() const {
    if (!content) return {0, 0};
    const glm::vec2 corner = Viewport().Min() + glm::vec2(0, Viewport().Size().y);
    const glm::vec2 way = UpperLeft(*content) - corner;
    // The content moves left and up as one scrolls right and down, so only x changes its sign.
    return {-way.x, way.y};
}

void ScrollView::SetOffset(glm::vec2 offset) {
    if (!content) return;
    glm::vec2 step = offset - Offset();
    if (!horizontal) step.x = 0;
    if (!vertical) step.y = 0;
    content->anchoredPosition += glm::vec3(-step.x, step.y, 0);
}

glm::vec2 ScrollView::NormalizedPosition() const {
    const glm::vec2 hidden = Hidden(), offset = Offset();
    // With 400 hidden and 100 of it above the top, y is 1 - 100 / 400 = 0.75. Where nothing is
    // hidden it reports the upper left end, without dividing by zero.
    return {hidden.x > 0 ? std::clamp(offset.x / hidden.x, 0.0f, 1.0f) : 0,
        hidden.y > 0 ? std::clamp(1 - offset.y / hidden.y, 0.0f, 1.0f) : 1};
}

void ScrollView::SetNormalizedPosition(glm::vec2 position) {
    // Else OnLateFrame would carry the content on from here.
    speed = {0, 0};
    hasGoal = false;
    SetOffset(glm::vec2(position.x, 1 - position.y) * Hidden());
}

void ScrollView::Reveal(const Rectangle& target, float margin, float itsPull) {
    const Rectangle& view = Viewport();
    const auto corners = target.WorldCorners();
    const glm::vec2 low = view.Object().transform.ToLocal(corners[0]),
                    high = view.Object().transform.ToLocal(corners[2]);
    const glm::vec2 viewLow = view.Min(), viewHigh = viewLow + view.Size();
    glm::vec2 step(0);
    // What is larger than the view and sticks out on both sides shows its left and upper ends, as
    // those are tested first.
    if (low.x < viewLow.x) step.x = low.x - viewLow.x - margin;
    else if (high.x > viewHigh.x) step.x = high.x - viewHigh.x + margin;
    if (high.y > viewHigh.y) step.y = viewHigh.y - high.y - margin;
    else if (low.y < viewLow.y) step.y = viewLow.y - low.y + margin;
    if (step == glm::vec2(0)) return;
    goal = glm::clamp(Offset() + step, glm::vec2(0), Hidden());
    hasGoal = true;
    pull = itsPull;
    speed = {0, 0};
}

float ScrollView::Scale() const {
    const Canvas* canvas = Canvas::Of(Object());
    return canvas ? canvas->Scale() : 1;
}

bool ScrollView::OnBeginDrag(const Drag& drag) {
    const glm::vec2 way = glm::abs(drag.place - drag.start), hidden = Hidden();
    const bool isMine = way.x > way.y ? horizontal && hidden.x > 0 : vertical && hidden.y > 0;
    if (isMine) isDragged = true;
    return isMine;
}

void ScrollView::OnDrag(const Drag& drag) {
    const glm::vec2 step = glm::vec2(-drag.step.x, drag.step.y) / Scale();
    const glm::vec2 offset = Offset(), hidden = Hidden();
    glm::vec2 wanted = offset + step;
    for (int axis : {0, 1})  // beyond its ends it follows the finger half as far
        if (wanted[axis] < 0 || wanted[axis] > hidden[axis]) wanted[axis] = offset[axis] + step[axis] / 2;
    SetOffset(wanted);
    hasGoal = false;
    // A frame of no length would divide by zero.
    const float seconds = std::max(Time().unscaledDelta, 1e-3f);
    speed = glm::mix(speed, step / seconds, 0.5f);
}

void ScrollView::OnEndDrag(const Drag&) { isDragged = false; }

void ScrollView::OnScroll(glm::vec2 lines) {
    constexpr float Line = 80;
    // Quick turns add up, since a new one starts from the goal that the last has not reached yet.
    const glm::vec2 start = hasGoal ? goal : Offset();
    const bool isSideways = !vertical && lines.x == 0;
    const glm::vec2 step = isSideways ? glm::vec2(-lines.y, 0) : glm::vec2(lines.x, -lines.y);
    goal = glm::clamp(start + step * Line, glm::vec2(0), Hidden());
    hasGoal = true;
    pull = Pull;
    speed = {0, 0};
}

void ScrollView::OnLateFrame() {
    if (isDragged || !content) return;
    const float seconds = Time().unscaledDelta;
    const glm::vec2 offset = Offset(), hidden = Hidden();
    const glm::vec2 inside = glm::clamp(offset, glm::vec2(0), hidden);
    // The share of the remaining way that this frame covers, chosen so that the frame rate doesn't
    // matter: with a pull of 14 and 1/60 s it is 1 - exp(-0.233), about 0.21.
    const float step = 1 - std::exp(-(hasGoal ? pull : Pull) * seconds);
    glm::vec2 next = offset;
    if (hasGoal) {
        goal = glm::clamp(goal, glm::vec2(0), hidden);  // the content may have shrunk
        next = glm::mix(offset, goal, step);
        if (glm::length(next - goal) < 0.5f) {
            next = goal;
            hasGoal = false;
        }
    } else if (offset != inside) {
        next = glm::length(inside - offset) < 0.5f ? inside : glm::mix(offset, inside, step);
        speed = {0, 0};
    } else if (speed != glm::vec2(0)) {
        // It may run past an end here. The next frame then finds it outside, brings it back and
        // drops the speed.
        next = offset + speed * seconds;
        speed *= std::exp(-4 * seconds);
        if (glm::length(speed) < 10) speed = {0, 0};
    }
    if (next != offset) SetOffset(next);
}

}  // namespace vorlan
