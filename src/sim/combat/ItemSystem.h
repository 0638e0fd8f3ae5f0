#pragma once

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Lets items appear, fall, be picked up and fire.
class ItemSystem : public SimSystemBase {
public:
    void OnInit(Frame& frame) override;
    void Update(Frame& frame) override;

    void OnTriggerDynamicCharacterItem(Frame& frame, Character& character, Item& item, SimDynamicCollisionInfo info);
    void OnItemPickup(Frame& frame, EntityRefItem itemRef, EntityRefCharacter characterRef);
    void OnItemDestroy(Frame& frame, Item& item);
};

}  // namespace vorlan::sim
