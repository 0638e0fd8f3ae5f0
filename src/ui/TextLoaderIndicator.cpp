#include "ui/TextLoaderIndicator.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TextLoaderIndicator, Component, (appender, amountToAdd, timeBetweenAdds), ())

Routine TextLoaderIndicator::CRUpdateText() {
    Ref<Label> label = Object().GetComponent<Label>();
    for (int count = 1; label; count = count % std::max(amountToAdd, 1) + 1) {
        if (!added.empty() && label->text.ends_with(added)) label->text.resize(label->text.size() - added.size());
        added.clear();
        for (int i = 0; i < count; ++i) added += appender;
        label->text += added;
        co_await Seconds(timeBetweenAdds);
    }
}

}  // namespace vorlan
