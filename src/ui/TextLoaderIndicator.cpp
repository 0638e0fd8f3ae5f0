/*
 * Lets a run of appender grow behind the label's text, and moves the rectangle against the growth.
 * What was added and how far it moved are remembered, so changes made elsewhere survive.
 */
#include "ui/TextLoaderIndicator.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TextLoaderIndicator, Component, (appender, amountToAdd, timeBetweenAdds), ())

Routine TextLoaderIndicator::CRUpdateText() {
    Ref<Label> label = Object().GetComponent<Label>();
    // With amountToAdd 3 the count goes 1, 2, 3, 1. The max keeps the divisor from being 0.
    for (int count = 1; label; count = count % std::max(amountToAdd, 1) + 1) {
        // A text set anew without this ending is not cut.
        if (!added.empty() && label->text.ends_with(added)) label->text.resize(label->text.size() - added.size());
        added.clear();
        for (int i = 0; i < count; ++i) added += appender;
        const float before = label->Wanted(0).preferred;
        label->text += added;
        KeepStart(*label, label->Wanted(0).preferred - before);
        co_await Seconds(timeBetweenAdds);
    }
}

// A text in the middle would move to and fro with each dot.
void TextLoaderIndicator::KeepStart(const Label& label, float growth) {
    // A growth of 10 moves by 5 at alignment 1, and not at all at 0.
    const float wanted = growth * 0.5f * float(label.alignment);
    Object().GetRectangle()->anchoredPosition.x += wanted - moved;
    moved = wanted;
}

}  // namespace vorlan
