/*
 * Keeps an item's mesh where it should be seen. While the item lies about, the mesh stays with its
 * own view and slides aside from its neighbours. A pickup hangs it into the carrier's hand, and a
 * routine holds it there frame by frame until the item has another carrier or none. When no pickup
 * event came, a look at the verified frame finds the hand instead.
 */
#include "match/view/ItemEventHandler.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Numbers.h"
#include "engine/sound/SoundEventEmitter.h"
#include "match/flow/GameManager.h"
#include "match/view/SimToView.h"
#include "sim/combat/Items.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(ItemEventHandler, Component, (mesh, linkedItem), ())

void ItemEventHandler::OnStart() {
    // The events are raised for all items, so each view has to pick out its own.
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
    const sim::Item* item = entityTemplateRoot->Item();
    return item && sim::UpdateTransformUsingCharacter(*item);
}

// Items that lie in one place are shown beside each other.
float ItemEventHandler::WayAside() const {
    constexpr float Width = 0.9f;  // units
    float way = 0;
    for (const ItemEventHandler* other : Engine::Current().Running<ItemEventHandler>()) {
        if (other == this || other->IsCarried()) continue;
        const glm::vec3 between = Object().transform.Position() - other->Object().transform.Position();
        if (std::abs(between.x) >= Width || std::abs(between.y) >= Width) continue;
        // At the same x the lower index goes left, so that two items never choose the same side.
        const bool isLeft = between.x < 0 || (between.x == 0 && entityTemplateRoot->EntityRef._index <
                                                                    other->entityTemplateRoot->EntityRef._index);
        // Each of a pair goes half of what is lacking: 0.3 apart, both move 0.3 and end 0.9 apart.
        // Three in one place get -0.9, 0 and 0.9, as the shares of the middle one cancel out.
        way += (Width - std::abs(between.x)) / (isLeft ? -2 : 2);
    }
    return way;
}

void ItemEventHandler::OnFrame() {
    constexpr float Speed = 4;  // units a second
    // Sliding hides the jump when a neighbour comes or goes; a carried item drops its shift at
    // once.
    aside = IsCarried() ? 0 : MoveTowards(aside, WayAside(), Speed * Time().delta);
    if (!mesh) return;
    if (IsCarried()) return FindHand();
    mesh->transform.SetPosition(mesh->Parent()->transform.Position() + glm::vec3(aside, 0, 0));
}

// Adds the shift of the item's view to its simulated place; without a view the simulated place
// stands.
glm::vec3 ItemEventHandler::ShownPlaceOf(const sim::Item& item) {
    glm::vec3 place = PositionOf(item.Transform2D);
    for (const ItemEventHandler* each : Engine::Current().Running<ItemEventHandler>())
        if (each->entityTemplateRoot->EntityRef == item.EntityRef()) place.x += each->aside;
    return place;
}

void ItemEventHandler::OnItemPickup(const sim::EventItemPickup& event) {
    auto* sound = Object().GetComponent<SoundEventEmitter>();
    if (PutInHand(event) && sound) sound->Play();
}

bool ItemEventHandler::PutInHand(const sim::EventItemPickup& event) {
    auto* manager = GameManager::Instance();
    auto holder = manager ? manager->Characters.find(event.Character) : decltype(manager->Characters.end())();
    if (!manager || holder == manager->Characters.end() || !holder->second || !mesh) return false;
    holder->second->OnItemPickup(event, *this);
    // The old routine has to stop before the new one starts, or it would pull the mesh back to its
    // own hand or take it out of the new one when it ends.
    StopRoutine(pickupPostionRoutine);  // of an earlier hand
    PutBack();
    pickupPostionRoutine = StartRoutine(PickupItem(holder->second));
    return true;
}

// No news of that comes to a game that has joined later, nor when he has become another.
void ItemEventHandler::FindHand() {
    // A mesh that hangs elsewhere is in a hand already.
    if (mesh->Parent() != &Object()) return;
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Verified());
    const sim::Item* item = frame.GetItem(entityTemplateRoot->EntityRef);
    if (!item || !sim::IsHeldByCharacter(frame, *item)) return;
    const sim::EntityRefCharacter holder = item->Fields.LinkedCharacter;
    const sim::CharacterStateData* state = frame.GetCharacter(holder)->CharacterState.CurrentState();
    // During a special attack the mesh waits, and the next frames try again.
    const bool hasFreeHand = state && !state->IsSpecialAttack();
    // The view's own item must name the same holder, since PickupItem would otherwise end at once.
    if (!hasFreeHand || entityTemplateRoot->Item()->Fields.LinkedCharacter != holder) return;
    sim::EventItemPickup event;
    event.Item = item->EntityRef();
    event.Character = holder;
    // The event that shows the mesh may have been missed too.
    if (PutInHand(event)) mesh->SetActive(true);
}

// Runs once a frame while the item, its holder, his hand and the mesh all last and belong
// together. Whatever ends that, the mesh goes home.
Routine ItemEventHandler::PickupItem(Ref<CharacterEventHandler> holder) {
    // Somebody else may carry it before that is told.
    while (IsCarried() && holder && holder->IsThisEntity(entityTemplateRoot->Item()->Fields.LinkedCharacter) &&
           holder->itemHoldingHand && mesh) {
        const auto& all = holder->itemHoldInformation;
        auto hold = std::ranges::find(all, linkedItem, &ItemHolding::item);
        // An item without an entry for this fighter is held at the default place.
        const ItemHolding place = hold == all.end() ? ItemHolding() : *hold;
        mesh->SetParent(holder->itemHoldingHand.Get(), false);
        mesh->transform.SetLocalPosition(place.position);
        mesh->transform.SetLocalEuler(place.rotation);
        co_await NextFrame();
    }
    PutBack();
}

// Does nothing if the mesh is gone or already home, so it can be called at any time.
void ItemEventHandler::PutBack() {
    if (!mesh || mesh->Parent() == &Object()) return;
    mesh->SetParent(&Object(), false);
    mesh->transform.SetLocalPosition({0, 0, 0});
    mesh->transform.SetLocalRotation({1, 0, 0, 0});
}

}  // namespace vorlan
