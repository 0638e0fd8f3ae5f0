#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/Component.h"

namespace vorlan {

// How many of the fighters the player has: "4/13".
class InventoryCharacterCount : public Component {
public:
    Ref<Label> characterAmountText;

    void OnStart() override;
    void UpdateText() const;

private:
    Subscription loggedIn, retrieved;
};

}  // namespace vorlan
