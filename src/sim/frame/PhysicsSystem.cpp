#include "sim/frame/PhysicsSystem.h"

#include "sim/frame/Frame.h"
#include "sim/kernel/SimPhysics2D.h"

namespace vorlan::sim {

// An earlier handler may have ended or switched off either of the two.
static bool CanTouch(const Entity& entity) { return entity.IsLive() && entity.DynamicBody.IsActive(); }

template <class T>
static T& As(Entity& entity) {
    return static_cast<T&>(entity);
}

static constexpr int PairOf(EntityTypes first, EntityTypes second) { return int(first) * 8 + int(second); }

static void SignalContact(const FrameSignals& signals, Entity& source, Entity& other, bool isTrigger) {
    SimDynamicCollisionInfo info{&source, &other};
    if (isTrigger) signals.OnTriggerDynamic(info);
    else signals.OnCollisionDynamic(info);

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
        default:
            break;
    }
}

static void SignalContact(
    const FrameSignals& signals, Entity& entity, const SimStaticCollider& collider, bool isTrigger) {
    SimStaticCollisionInfo info{&entity, &collider};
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
    static_assert(Entities::SlotCount <= SimPhysics2D::MaxBodies);
    EntityList<Entity*> entities = frame.GetAllEntities();
    EntityList<SimPhysics2D::BodyEntry> bodies;
    for (Entity* entity : entities) bodies.push_back({&entity->Transform2D, &entity->DynamicBody});
    const SimMapAsset* map = frame.Map();
    std::span<const SimStaticCollider> colliders;
    if (map) colliders = map->StaticColliders;

    SimPhysics2D::Contacts contacts;
    SimPhysics2D::Step(bodies, colliders, frame.DeltaTime(), contacts);

    for (SimPhysics2D::ContactPair pair : contacts.Dynamic()) {
        Entity &source = *entities[pair.First], &other = *entities[pair.Second];
        if (CanTouch(source) && CanTouch(other))
            SignalContact(frame.Signals, source, other, source.DynamicBody.IsTrigger || other.DynamicBody.IsTrigger);
    }
    for (SimPhysics2D::ContactPair pair : contacts.Static()) {
        Entity& entity = *entities[pair.First];
        const SimStaticCollider& collider = colliders[pair.Second];
        if (CanTouch(entity))
            SignalContact(frame.Signals, entity, collider, entity.DynamicBody.IsTrigger || collider.IsTrigger);
    }
}

}  // namespace vorlan::sim
