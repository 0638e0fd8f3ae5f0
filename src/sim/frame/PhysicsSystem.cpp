/*
 * Advances the physics by one tick and turns the contacts it finds into signals. Update lists the
 * entities and their bodies in the same order, lets SimPhysics2D::Step move them, and uses the
 * indices in each contact pair to find the entities again. A pair must pass CanTouch and the
 * frame's optional filter before SignalContact raises the general signal and, for the types it
 * knows, a typed one. Handlers run inside these loops and may end entities, so a pair is judged
 * only when its turn comes.
 */
#include "sim/frame/PhysicsSystem.h"

#include "sim/frame/Frame.h"
#include "sim/kernel/SimManifold.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {

// Worked out anew at each call from the present positions, so a handler that moves either entity
// changes what later calls return.
SimManifold SimDynamicCollisionInfo::Manifold() const {
    return SimManifold::Of(
        Source->Transform2D.Position, Source->DynamicBody.Shape, Other->Transform2D.Position, Other->DynamicBody.Shape);
}

SimManifold SimStaticCollisionInfo::Manifold() const {
    return SimManifold::Of(Entity->Transform2D.Position, Entity->DynamicBody.Shape, *StaticData);
}

// An earlier handler may have ended or switched off either of the two.
static bool CanTouch(const Entity& entity) { return entity.IsLive() && entity.DynamicBody.IsActive(); }

// The cast is unchecked, so the caller must have looked at Type() first.
template <class T>
static T& As(Entity& entity) {
    return static_cast<T&>(entity);
}

// Folds two types into one case label and keeps their order: values 2 and 3 give 19, while 3 and 2
// give 26. Labels stay distinct as long as the second value is below 8.
static constexpr int PairOf(EntityTypes first, EntityTypes second) { return int(first) * 8 + int(second); }

static void SignalContact(const FrameSignals& signals, const SimDynamicCollisionInfo& info, bool isTrigger) {
    Entity &source = *info.Source, &other = *info.Other;
    if (isTrigger) signals.OnTriggerDynamic(info);
    else signals.OnCollisionDynamic(info);

    // The cases name the lower type first, so sorting the pair lets one case serve both orders.
    // `info` is not sorted with it: its Source may be `second`.
    bool isInOrder = source.Type() <= other.Type();
    Entity& first = isInOrder ? source : other;
    Entity& second = isInOrder ? other : source;
    switch (PairOf(first.Type(), second.Type())) {
        case PairOf(EntityTypes::Attack, EntityTypes::Attack):
            if (isTrigger) signals.OnTriggerDynamicAttackAttack(As<Attack>(first), As<Attack>(second), info);
            else signals.OnCollisionDynamicAttackAttack(As<Attack>(first), As<Attack>(second), info);
            break;
        case PairOf(EntityTypes::Attack, EntityTypes::Character):
            if (isTrigger) signals.OnTriggerDynamicAttackCharacter(As<Attack>(first), As<Character>(second), info);
            else signals.OnCollisionDynamicAttackCharacter(As<Attack>(first), As<Character>(second), info);
            break;
        case PairOf(EntityTypes::Character, EntityTypes::EdgeGrab):
            if (isTrigger) signals.OnTriggerDynamicCharacterEdgeGrab(As<Character>(first), As<EdgeGrab>(second), info);
            else signals.OnCollisionDynamicCharacterEdgeGrab(As<Character>(first), As<EdgeGrab>(second), info);
            break;
        case PairOf(EntityTypes::Character, EntityTypes::Item):
            if (isTrigger) signals.OnTriggerDynamicCharacterItem(As<Character>(first), As<Item>(second), info);
            else signals.OnCollisionDynamicCharacterItem(As<Character>(first), As<Item>(second), info);
            break;
        case PairOf(EntityTypes::Character, EntityTypes::TutorialWaypoint):
            if (isTrigger)
                signals.OnTriggerDynamicCharacterTutorialWaypoint(
                    As<Character>(first), As<TutorialWaypoint>(second), info);
            else
                signals.OnCollisionDynamicCharacterTutorialWaypoint(
                    As<Character>(first), As<TutorialWaypoint>(second), info);
            break;
        // Other pairs, such as two characters, get the general signal only.
        default:
            break;
    }
}

static void SignalContact(const FrameSignals& signals, const SimStaticCollisionInfo& info, bool isTrigger) {
    Entity& entity = *info.Entity;
    bool isCharacter = entity.Type() == EntityTypes::Character;
    if (isTrigger) {
        signals.OnTriggerStatic(info);
        if (isCharacter) signals.OnTriggerStaticCharacter(As<Character>(entity), info);
    } else {
        signals.OnCollisionStatic(info);
        if (isCharacter) signals.OnCollisionStaticCharacter(As<Character>(entity), info);
    }
}

void PhysicsSystem::Update(Frame& frame) {
    // Even a frame with every slot in use must fit into one step.
    static_assert(Entities::SlotCount <= SimPhysics2D::MaxBodies);
    EntityList<Entity*> entities = frame.GetAllEntities(true);
    EntityList<SimPhysics2D::BodyEntry> bodies;
    // An index must mean the same entity in both lists, because contacts come back as indices into
    // `bodies`.
    for (Entity* entity : entities) bodies.push_back({&entity->Transform2D, &entity->DynamicBody});
    const SimMapAsset* map = frame.Map();
    std::span<const SimStaticCollider> colliders;
    if (map) colliders = map->StaticColliders;

    SimPhysics2D::Contacts contacts;
    SimPhysics2D::Step(bodies, colliders, frame.DeltaTime(), contacts);

    const EntityManifoldFilter* filter = frame.EntityManifoldFilter();
    for (SimPhysics2D::ContactPair pair : contacts.Dynamic()) {
        Entity &source = *entities[pair.First], &other = *entities[pair.Second];
        const SimDynamicCollisionInfo info{&source, &other};
        // Checked pair by pair: an attack that its first hit has ended fails here on its next
        // pair. The filter is asked last, so it sees only live entities with active bodies;
        // without a filter they all pass.
        if (!CanTouch(source) || !CanTouch(other) || (filter && !filter->Accepts(frame, info))) continue;
        SignalContact(frame.Signals, info, source.DynamicBody.IsTrigger || other.DynamicBody.IsTrigger);
    }
    for (SimPhysics2D::ContactPair pair : contacts.Static()) {
        Entity& entity = *entities[pair.First];
        const SimStaticCollisionInfo info{&entity, &colliders[pair.Second]};
        if (!CanTouch(entity) || (filter && !filter->AcceptsArena(frame, info))) continue;
        // One trigger among the two is enough to make the contact a trigger.
        SignalContact(frame.Signals, info, entity.DynamicBody.IsTrigger || info.StaticData->IsTrigger);
    }
}

}  // namespace vorlan::sim
