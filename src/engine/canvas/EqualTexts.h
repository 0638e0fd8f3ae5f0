#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Texts below it of one font and size stay alike: when the longest has to shrink, all of them do.
class EqualTexts : public Component {
public:
    void Apply();  // once they are laid out
};

}  // namespace vorlan
