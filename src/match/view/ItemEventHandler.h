#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"
#include "match/view/CharacterEventHandler.h"

namespace vorlan {

// Shows and hides an item, and puts it into the hand of whoever carries it.
class ItemEventHandler : public Component {
public:
    Ref<SceneObject> mesh;                 // below this view, or in a hand
    ItemList linkedItem = ItemList::None;  // tells how hands hold it

    static glm::vec3 ShownPlaceOf(const sim::Item& item);

private:
    void OnCreate() override { entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>(); }
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnItemPickup(const sim::EventItemPickup& event);
    bool PutInHand(const sim::EventItemPickup& event);
    void FindHand();
    Routine PickupItem(Ref<CharacterEventHandler> holder);
    void PutBack();
    bool IsCarried() const;
    float WayAside() const;

    Ref<EntityTemplateRoot> entityTemplateRoot;
    RoutineHandle pickupPostionRoutine;
    float aside = 0;  // shown so many units to the right of where it lies
    Subscription pickup, visibility;
};

}  // namespace vorlan
