#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"

namespace vorlan {

// Shows and sounds effects that belong to the match, not to a fighter.
class GlobalEffects : public Component {
private:
    void OnStart() override;

    Subscription effectBegan;
};

}  // namespace vorlan
