/*
 * Sizes and places rectangles once a frame, before drawing. Each canvas is fitted to the screen
 * and its tree walked twice, first for widths and then for heights, from parents to children. On
 * each object a ContentSizeFitter sets its own rectangle, then a LayoutGroup places the children.
 * The wanted sizes come the other way: WantedSize asks a group, which measures its children
 * through WantedSize again, down to sources such as labels.
 */
#include "engine/canvas/Layout.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EqualTexts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(LayoutElement, Component,
    (ignoresLayout, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight), ())
VORLAN_COMPONENT(ContentSizeFitter, Component, (horizontalFit, verticalFit), ())
VORLAN_COMPONENT(LayoutGroup, Component,
    (padding, spacing, childAlignment, controlsWidth, controlsHeight, expandsWidth, expandsHeight), ())
VORLAN_COMPONENT(HorizontalLayoutGroup, LayoutGroup, (), ())
VORLAN_COMPONENT(VerticalLayoutGroup, LayoutGroup, (), ())

namespace {

struct CanvasLayout {
    explicit CanvasLayout(Engine& engine) : eachFrame(engine.At(FrameStage::Layout).Add(LayOutCanvases)) {}
    Subscription eachFrame;
};
// Exists for the sake of its initialiser, which registers the part at program start.
[[maybe_unused]] const bool takesPart = Engine::AddPart<CanvasLayout>();

}  // namespace

LayoutSize LayoutElement::Wanted(int axis) const {
    return axis == 0 ? LayoutSize{minWidth, preferredWidth, flexibleWidth}
                     : LayoutSize{minHeight, preferredHeight, flexibleHeight};
}

// Takes the largest wish of the enabled sources for each number, then lets a LayoutElement replace
// the numbers it sets, upwards or downwards. A label that prefers 180 under an element with
// preferredWidth 100 and minWidth -1 gets preferred 100 and keeps its own minimum. Of several
// elements the last one counts.
LayoutSize WantedSize(const SceneObject& object, int axis) {
    LayoutSize size;
    LayoutSize overruled;
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* source = component->As<LayoutSource>()) {
            LayoutSize wanted = source->Wanted(axis);
            size = {std::max(size.min, wanted.min), std::max(size.preferred, wanted.preferred),
                std::max(size.flexible, wanted.flexible)};
        }
        if (auto* element = component->As<LayoutElement>()) overruled = element->Wanted(axis);
    }
    if (overruled.min >= 0) size.min = overruled.min;
    if (overruled.preferred >= 0) size.preferred = overruled.preferred;
    if (overruled.flexible >= 0) size.flexible = overruled.flexible;
    return size;
}

static void LayOut(SceneObject& object, int axis) {
    // Leaves out everything below as well.
    if (!object.IsActive() || (object.GetRectangle() && object.GetRectangle()->isOutOfSight)) return;
    // The order matters: the group divides the size its fitter has just set, and the children are
    // visited after the group has given them theirs.
    auto* fitter = object.GetComponent<ContentSizeFitter>();
    if (fitter && fitter->IsEnabled()) fitter->Apply(axis);
    auto* group = object.GetComponent<LayoutGroup>();
    if (group && group->IsEnabled()) group->Arrange(axis);
    for (int i = 0; i < object.ChildCount(); ++i) LayOut(object.Child(i), axis);
}

void RebuildLayout(SceneObject& object) {
    LayOut(object, 0);  // heights may depend on widths, never the other way round
    LayOut(object, 1);
}

void LayOutCanvases() {
    for (Canvas* canvas : Canvas::AllInOrder()) {
        canvas->FitScreen();
        RebuildLayout(canvas->Object());
    }
    // Comes last, when the rectangles of all canvases have their sizes for this frame.
    for (EqualTexts* texts : Engine::Current().Running<EqualTexts>()) texts->Apply();
}

// A wish of -1 says nothing and ends as 0.
static float FittedSize(const SceneObject& object, FitMode fit, int axis) {
    LayoutSize wanted = WantedSize(object, axis);
    return std::max({0.0f, wanted.min, fit == FitMode::PreferredSize ? wanted.preferred : 0});
}

void ContentSizeFitter::Apply(int axis) {
    Rectangle* rectangle = Object().GetRectangle();
    if (!rectangle || Fit(axis) == FitMode::Unconstrained) return;
    glm::vec2 size = rectangle->Size();
    size[axis] = FittedSize(Object(), Fit(axis), axis);
    rectangle->SetSize(size);
}

std::vector<LayoutGroup::Element> LayoutGroup::Measure(int axis) const {
    std::vector<Element> elements;
    for (int i = 0; i < Object().ChildCount(); ++i) {
        SceneObject& child = Object().Child(i);
        auto* element = child.GetComponent<LayoutElement>();
        // A child out of sight still keeps its place in the row, though LayOut doesn't go into it.
        if (child.IsActive() && child.GetRectangle() && !(element && element->ignoresLayout))
            elements.push_back({child.GetRectangle(), ElementSize(child, axis)});
    }
    return elements;
}

// With control the child's wishes count, made consistent: none below 0, and preferred not below
// min. Without it the child has one fixed length.
LayoutSize LayoutGroup::ElementSize(const SceneObject& element, int axis) const {
    const bool controls = axis == 0 ? controlsWidth : controlsHeight;
    const bool expands = axis == 0 ? expandsWidth : expandsHeight;
    LayoutSize size;
    if (controls) {
        LayoutSize wanted = WantedSize(element, axis);
        size.min = std::max(wanted.min, 0.0f);
        size.preferred = std::max(wanted.preferred, size.min);
        size.flexible = std::max(wanted.flexible, 0.0f);
    } else {
        auto* fitter = element.GetComponent<ContentSizeFitter>();
        bool isFitted = fitter && fitter->IsEnabled() && fitter->Fit(axis) != FitMode::Unconstrained;
        // A child's fitter runs after its parent's group, so its rectangle may still have an old
        // size here. The length it is about to set is worked out instead.
        float length = isFitted ? FittedSize(element, fitter->Fit(axis), axis) : element.GetRectangle()->Size()[axis];
        size = {length, length, 0};
    }
    // Gives a share of the spare space even to children that ask for none.
    if (expands) size.flexible = std::max(size.flexible, 1.0f);
    return size;
}

// Padding is left, bottom, right, top, so axis 0 adds 0 and 2, and axis 1 adds 1 and 3.
static float PaddingOf(const LayoutGroup& group, int axis) { return group.padding[axis] + group.padding[axis + 2]; }

LayoutSize LayoutGroup::Wanted(int axis) const { return SumOf(Measure(axis), axis); }

// Lengths add up along the group's axis, while across it the largest counts. Three children of 50
// with spacing 10 and padding 5 on both sides make 150 + 20 + 10 = 180. A group without children
// wants its padding.
LayoutSize LayoutGroup::SumOf(const std::vector<Element>& elements, int axis) const {
    LayoutSize sum{0, 0, 0};
    for (const auto& [rectangle, size] : elements) {
        if (axis == along) {
            sum = {sum.min + size.min, sum.preferred + size.preferred, sum.flexible + size.flexible};
        } else {
            sum = {std::max(sum.min, size.min), std::max(sum.preferred, size.preferred),
                std::max(sum.flexible, size.flexible)};
        }
    }
    float frame = PaddingOf(*this, axis);
    if (axis == along && elements.size() > 1) frame += spacing * float(elements.size() - 1);
    return {sum.min + frame, sum.preferred + frame, sum.flexible};
}

// `start` counts from the parent's left or upper side.
static void Place(Rectangle& rectangle, int axis, float start, float length) {
    // Anchors the child to the parent's left or upper side. Positions grow upwards, so a start of
    // 10 from the top with length 40 and pivot 0.5 becomes -10 - 20 = -30.
    float anchor = axis == 0 ? 0.0f : 1.0f;
    rectangle.anchorMin[axis] = rectangle.anchorMax[axis] = anchor;
    rectangle.sizeDelta[axis] = length;
    float pivot = rectangle.pivot[axis];
    rectangle.anchoredPosition[axis] = axis == 0 ? start + length * pivot : -start - length * (1 - pivot);
}

void LayoutGroup::Arrange(int axis) {
    const Rectangle* own = Object().GetRectangle();
    const std::vector<Element> elements = Measure(axis);
    if (!own || elements.empty()) return;
    const bool controls = axis == 0 ? controlsWidth : controlsHeight;
    // The enum's order makes a 3 by 3 grid: LowerCenter is 7, so 7 % 3 = 1 gives 0.5 across and 7
    // / 3 = 2 gives 1 down. Reordering the enum would break this.
    const float align = 0.5f * float(axis == 0 ? int(childAlignment) % 3 : int(childAlignment) / 3);
    const float space = own->Size()[axis] - PaddingOf(*this, axis);
    // Starts count from the top on axis 1, so the upper padding comes first there.
    const float begin = axis == 0 ? padding.x : padding.w;

    if (axis != along) {
        for (const auto& [rectangle, size] : elements) {
            // Across its axis each child has all the space to itself. A controlled one fills it if
            // flexible, and is otherwise cut to it but not below its minimum; the inner max keeps
            // the clamp's upper limit from falling under the lower one.
            float length = size.preferred;
            if (controls)
                length = std::clamp(size.flexible > 0 ? space : size.preferred, size.min, std::max(space, size.min));
            Place(*rectangle, axis, begin + (space - length) * align, length);
        }
        return;
    }

    const LayoutSize all = SumOf(elements, axis);
    // all.preferred already includes the padding, so the padding goes back onto the space before
    // comparing.
    float frame = PaddingOf(*this, axis), spare = space + frame - all.preferred;
    // Too little space takes from everybody between its preferred and its least size.
    float squeeze = spare < 0 ? std::min(1.0f, -spare / std::max(all.preferred - all.min, 1e-6f)) : 0;
    // Alignment moves the row as a whole when no child takes the spare space.
    float start = begin + (spare > 0 && all.flexible <= 0 ? spare * align : 0);
    for (const auto& [rectangle, size] : elements) {
        // Two children with preferred 100 and min 40 in a space of 140 lack 60 of the 120 they can
        // give, so squeeze is 0.5 and each gets 70. Squeeze stops at 1, so beyond the minimum
        // sizes the row runs over.
        float slot = glm::mix(size.preferred, size.min, squeeze);
        // A spare 90 between flexible 1 and 2 is split into 30 and 60.
        if (spare > 0 && all.flexible > 0) slot += spare * size.flexible / all.flexible;
        float length = controls ? slot : size.preferred;
        // A child that keeps its own length is aligned within its slot.
        Place(*rectangle, axis, start + (slot - length) * align, length);
        start += slot + spacing;
    }
}

}  // namespace vorlan
