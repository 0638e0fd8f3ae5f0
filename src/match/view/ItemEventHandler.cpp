#include "match/view/ItemEventHandler.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "sim/combat/Items.h"

namespace vorlan {

VORLAN_COMPONENT(ItemEventHandler, Component, (mesh, holdPosition, holdRotation), ())

void ItemEventHandler::OnStart() {
    if (mesh) ownPlace = mesh->transform.LocalPosition();
    auto isMine = [this](sim::EntityRefItem item) { return entityTemplateRoot->EntityRef == sim::EntityRef(item); };
    pickup = sim::EventItemPickup::OnRaised.Add([this, isMine](const sim::EventItemPickup& event) {
        if (isMine(event.Item)) OnItemPickup(event);
    });
    visibility =
        sim::EventItemVisibilityChanged::OnRaised.Add([this, isMine](const sim::EventItemVisibilityChanged& event) {
            if (isMine(event.Item) && mesh) mesh->SetActive(event.IsVisible);
        });
}

void ItemEventHandler::OnDestroy() {
    pickup.Cancel();
    visibility.Cancel();
    if (mesh) Destroy(mesh.Get());  // it may hang in a hand
}

bool ItemEventHandler::IsCarried() const {
    if (!GameManager::SimRunning()) return false;
    const sim::Item* item = std::as_const(*GameManager::CurrentFrame()).GetItem(entityTemplateRoot->EntityRef);
    return item && sim::UpdateTransformUsingCharacter(*item);
}

void ItemEventHandler::OnItemPickup(const sim::EventItemPickup& event) {
    auto* manager = GameManager::Instance();
    auto holder = manager ? manager->Characters.find(event.Character) : decltype(manager->Characters.end())();
    if (!manager || holder == manager->Characters.end() || !holder->second || !mesh) return;
    holder->second->OnItemPickup(event, *this);
    StopRoutine(pickupPostionRoutine);  // of an earlier hand
    pickupPostionRoutine = StartRoutine(CRFollowHand(holder->second));
}

Routine ItemEventHandler::CRFollowHand(Ref<CharacterEventHandler> holder) {
    while (IsCarried() && holder && holder->itemHoldingHand && mesh) {
        mesh->SetParent(holder->itemHoldingHand.Get(), false);
        mesh->transform.SetLocalPosition(holdPosition);
        mesh->transform.SetLocalRotation(Transform::FromEuler(holdRotation));
        co_await NextFrame();
    }
    if (!mesh) co_return;
    mesh->SetParent(&Object(), false);
    mesh->transform.SetLocalPosition(ownPlace);
    mesh->transform.SetLocalRotation({1, 0, 0, 0});
}

}  // namespace vorlan
