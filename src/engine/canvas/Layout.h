#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <vector>

// Arranges rectangles by what is in them. All canvases are laid out once a frame before they are drawn; whoever needs a
// result earlier calls RebuildLayout. Axis 0 is the width, axis 1 the height.
namespace vorlan {

class Rectangle;

// How long something wants to be. Below zero says nothing.
struct LayoutSize {
    float min = -1;
    float preferred = -1;
    float flexible = -1;  // its share of what is left over
};

// A component that knows how much space its object needs.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    virtual LayoutSize Wanted(int axis) const = 0;
};

LayoutSize WantedSize(const SceneObject& object, int axis);  // of all its components
void RebuildLayout(SceneObject& object);                     // with everything below it
void LayOutCanvases();

// Overrules what the other components of its object want.
class LayoutElement : public Component {
public:
    bool ignoresLayout = false;  // the group above leaves it alone
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float flexibleWidth = -1, flexibleHeight = -1;

    LayoutSize Wanted(int axis) const;
};

enum class FitMode { Unconstrained, MinSize, PreferredSize };
VORLAN_DESCRIBE_ENUM(FitMode, Unconstrained, MinSize, PreferredSize)

// Makes its own rectangle as large as its content wants.
class ContentSizeFitter : public Component {
public:
    FitMode horizontalFit = FitMode::Unconstrained;
    FitMode verticalFit = FitMode::Unconstrained;

    FitMode Fit(int axis) const { return axis == 0 ? horizontalFit : verticalFit; }
    void Apply(int axis);
};

enum class ChildAlignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
VORLAN_DESCRIBE_ENUM(ChildAlignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight)

// Puts its active children in a row or a column.
class LayoutGroup : public Component, public LayoutSource {
public:
    glm::vec4 padding{0};  // left, bottom, right, top
    float spacing = 0;
    ChildAlignment childAlignment = ChildAlignment::UpperLeft;
    bool controlsWidth = true;  // sets the children's width, else they keep theirs
    bool controlsHeight = true;
    bool expandsWidth = false;  // spreads the children over all of its width
    bool expandsHeight = false;

    LayoutSize Wanted(int axis) const override;
    void Arrange(int axis);

protected:
    explicit LayoutGroup(int along) : along(along) {}

private:
    struct Element {
        Rectangle* rectangle;
        LayoutSize size;
    };
    std::vector<Element> Measure(int axis) const;
    LayoutSize SumOf(const std::vector<Element>& elements, int axis) const;
    LayoutSize ElementSize(const SceneObject& element, int axis) const;

    const int along;  // the axis the children follow each other on
};

class HorizontalLayoutGroup : public LayoutGroup {
public:
    HorizontalLayoutGroup() : LayoutGroup(0) {}
};

class VerticalLayoutGroup : public LayoutGroup {
public:
    VerticalLayoutGroup() : LayoutGroup(1) {}
};

}  // namespace vorlan
