#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/Component.h"

namespace vorlan {

// How many of the fighters the player has: "4/13". As long as some are missing a hint tells how to get them.
class InventoryCharacterCount : public Component {
public:
    Ref<Label> characterAmountText;
    Ref<SceneObject> hint;

    void OnStart() override;
    void UpdateText() const;

private:
    Subscription loggedIn, retrieved;
};

}  // namespace vorlan
