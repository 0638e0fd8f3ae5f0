/*
 * Defines the events of a match and the functions that raise them. An event class passes itself,
 * its base, its number and whether it is synced to SimEvent, which gives it subscribers and a pool
 * of its own. Its VORLAN_DESCRIBE list fixes the order in which FrameEvents fills the fields. An
 * event also reaches the subscribers of its base classes, so the choice of base decides who hears
 * it. A new event needs a free number, a description and a FrameEvents function, or an explicit
 * instantiation in Events.cpp while nothing raises it.
 */
#pragma once

#include "base/Listeners.h"
#include "sim/kernel/Described.h"
#include "sim/kernel/SimEventBase.h"
#include "sim/records/CharacterStateChange.h"
#include "sim/records/GameState.h"
#include "sim/records/References.h"

// News for the world outside the simulation. Subscribe for as long as the subscription lives:
//
//     jumped = EventCharacterJump::OnRaised.Add([this](const EventCharacterJump& event) { ... });
namespace vorlan::sim {

class Frame;

inline constexpr bool Synced = true;  // heard once, from the verified tick; others at once, from predicted ticks too

// What each class of events has of its own: its number, its subscribers and its pool. Subscribers of a base class
// hear every event derived from it, and before the others. Events.cpp alone defines the functions, since every source
// that knows the frame would compile them for all classes.
template <class Self, class Base, int32_t TypeId, bool IsSynced = false>
struct SimEvent : Base {
    // One list for each event class in the whole program, not for each match. Subscribers that
    // must tell matches apart use OnRaisedFromGame, which passes the game along.
    static inline Listeners<const Self&> OnRaised;
    static inline Listeners<const Self&, SimGame*> OnRaisedFromGame;
    // Gives events with the same fields different seeds: EventCharacterJump, number 5, has 64 and
    // EventCharacterNormalAttack, number 6, has 65.
    static constexpr int32_t HashSeed = 59 + TypeId;

    // Overridden at each level, so the most derived class answers: an EventCharacterJump gives 5,
    // though its base would give 0.
    int32_t Id() const override { return TypeId; }
    // Does not follow the base: EventGlobalEffect is synced and EventGlobalEffectBase isn't.
    // Subscribers of a base class may get both kinds and can ask here.
    bool Synced() const override { return IsSynced; }
    int32_t GetHashCode() const override;
    void Raise(SimGame* game) override;
    // Virtual, so that whoever holds only a SimEventBase pointer still returns the event to the
    // pool of its own class.
    void Release() override;
    // Hides the Take of the base class, so Event::Take gives an object of the derived type.
    static Self* Take();
};

struct EventCharacterEvent : SimEvent<EventCharacterEvent, SimEventBase, 0> {
    // Comes first in the payload of derived events, because the fields of the base are filled
    // first.
    EntityRefCharacter Character;
};
VORLAN_DESCRIBE(EventCharacterEvent, (SimEventBase), (Character))

struct EventCharacterPercentageChange : SimEvent<EventCharacterPercentageChange, EventCharacterEvent, 1, sim::Synced> {
    Fixed Value;
    FixedVector2 Position;
    int32_t ZEuler;
    bool IsHeal;
    bool HasFX;
};
// The order here must match the arguments in Events.cpp. Exchanging IsHeal and HasFX would still
// compile, as both are bool, and would swap their values.
VORLAN_DESCRIBE(EventCharacterPercentageChange, (EventCharacterEvent), (Value, Position, ZEuler, IsHeal, HasFX))

struct EventCharacterBlocked : SimEvent<EventCharacterBlocked, EventCharacterEvent, 2> {
    int32_t faceDir;
};
VORLAN_DESCRIBE(EventCharacterBlocked, (EventCharacterEvent), (faceDir))

struct EventCharacterStateChange : SimEvent<EventCharacterStateChange, EventCharacterEvent, 8> {
    CharacterStateChange StateChange;
};
VORLAN_DESCRIBE(EventCharacterStateChange, (EventCharacterEvent), (StateChange))

// Events of a character that say nothing but their name.
#define VORLAN_CHARACTER_EVENT(Type, Id, IsSynced)                      \
    struct Type : SimEvent<Type, EventCharacterEvent, Id, IsSynced> {}; \
    VORLAN_DESCRIBE(Type, (EventCharacterEvent), ())

VORLAN_CHARACTER_EVENT(EventCharacterShieldBreak, 3, false)
VORLAN_CHARACTER_EVENT(EventCharacterTurn, 4, false)  // can be heard, but nobody raises it yet
VORLAN_CHARACTER_EVENT(EventCharacterJump, 5, false)
VORLAN_CHARACTER_EVENT(EventCharacterNormalAttack, 6, false)
VORLAN_CHARACTER_EVENT(EventCharacterSpecialAttack, 7, false)
VORLAN_CHARACTER_EVENT(EventCharacterGameOver, 9, true)
VORLAN_CHARACTER_EVENT(EventCharacterGameEnded, 10, true)
VORLAN_CHARACTER_EVENT(EventCharacterDeath, 11, true)
VORLAN_CHARACTER_EVENT(EventCharacterKill, 12, true)  // `Character` is the killer
VORLAN_CHARACTER_EVENT(EventCharacterSpawn, 13, true)
#undef VORLAN_CHARACTER_EVENT

struct EventCharacterEffect : SimEvent<EventCharacterEffect, EventCharacterEvent, 14, sim::Synced> {
    AssetRefEffectConfig EffectConfig;
};
VORLAN_DESCRIBE(EventCharacterEffect, (EventCharacterEvent), (EffectConfig))

struct EventCharacterEffectExit : SimEvent<EventCharacterEffectExit, EventCharacterEvent, 15, sim::Synced> {
    // The same field as in EventCharacterEffect, but the two share no closer base than
    // EventCharacterEvent, so a single subscription to both has to go through that.
    AssetRefEffectConfig EffectConfig;
};
VORLAN_DESCRIBE(EventCharacterEffectExit, (EventCharacterEvent), (EffectConfig))

struct EventCharacterWeaponVisibility : SimEvent<EventCharacterWeaponVisibility, EventCharacterEvent, 16, sim::Synced> {
    bool IsVisible;
};
VORLAN_DESCRIBE(EventCharacterWeaponVisibility, (EventCharacterEvent), (IsVisible))

// On every tick on which a character could pick the item up.
struct EventCharacterCanPickupItem : SimEvent<EventCharacterCanPickupItem, EventCharacterEvent, 17> {
    // A field of its own on top of Character. Subscribers of EventItemEvent don't hear this event.
    EntityRefItem Item;
};
VORLAN_DESCRIBE(EventCharacterCanPickupItem, (EventCharacterEvent), (Item))

struct EventCharacterSpecialAbilityChange : SimEvent<EventCharacterSpecialAbilityChange, EventCharacterEvent, 18> {
    Fixed value;
    Fixed maxValue;
};
VORLAN_DESCRIBE(EventCharacterSpecialAbilityChange, (EventCharacterEvent), (value, maxValue))

struct EventGameStarted : SimEvent<EventGameStarted, SimEventBase, 19, sim::Synced> {};
// Needed even without fields: the empty list is what makes a payload of zero arguments match.
VORLAN_DESCRIBE(EventGameStarted, (SimEventBase), ())

struct EventGameEnded : SimEvent<EventGameEnded, SimEventBase, 20, sim::Synced> {
    SimGameEndData GameEndData;
};
VORLAN_DESCRIBE(EventGameEnded, (SimEventBase), (GameEndData))

struct EventGlobalEffectBase : SimEvent<EventGlobalEffectBase, SimEventBase, 21> {
    // Both fields sit in the base, so events 23 and 24 carry them without adding any.
    AssetRefEffectConfig EffectConfig;
    FixedVector2 Position;
};
VORLAN_DESCRIBE(EventGlobalEffectBase, (SimEventBase), (EffectConfig, Position))

struct EventCharacterUpdateHUD : SimEvent<EventCharacterUpdateHUD, SimEventBase, 22> {};
// Derives from SimEventBase directly and names no character, so subscribers of EventCharacterEvent
// aren't told.
VORLAN_DESCRIBE(EventCharacterUpdateHUD, (SimEventBase), ())

struct EventGlobalEffect : SimEvent<EventGlobalEffect, EventGlobalEffectBase, 23, sim::Synced> {};
VORLAN_DESCRIBE(EventGlobalEffect, (EventGlobalEffectBase), ())

// Nobody raises it yet: global effects end by themselves.
struct EventGlobalEffectExit : SimEvent<EventGlobalEffectExit, EventGlobalEffectBase, 24, sim::Synced> {};
VORLAN_DESCRIBE(EventGlobalEffectExit, (EventGlobalEffectBase), ())

struct EventItemEvent : SimEvent<EventItemEvent, SimEventBase, 25> {
    EntityRefItem Item;
};
VORLAN_DESCRIBE(EventItemEvent, (SimEventBase), (Item))

struct EventItemPickup : SimEvent<EventItemPickup, EventItemEvent, 26, sim::Synced> {
    // The second field of the payload, after Item. Having it doesn't make this an
    // EventCharacterEvent.
    EntityRefCharacter Character;
};
VORLAN_DESCRIBE(EventItemPickup, (EventItemEvent), (Character))

struct EventItemVisibilityChanged : SimEvent<EventItemVisibilityChanged, EventItemEvent, 27, sim::Synced> {
    bool IsVisible;
};
VORLAN_DESCRIBE(EventItemVisibilityChanged, (EventItemEvent), (IsVisible))

struct EventCharacterModifiedBase : SimEvent<EventCharacterModifiedBase, EventCharacterEvent, 29> {};
// The numbers have gaps, such as 28 and 31 to 33, so they don't form a dense index.
VORLAN_DESCRIBE(EventCharacterModifiedBase, (EventCharacterEvent), ())

struct EventCharacterSizeModified : SimEvent<EventCharacterSizeModified, EventCharacterModifiedBase, 30> {
    Fixed newSize;
};
VORLAN_DESCRIBE(EventCharacterSizeModified, (EventCharacterModifiedBase), (newSize))

struct EventCameraChange : SimEvent<EventCameraChange, SimEventBase, 34, sim::Synced> {
    FixedVector3 Position;
    Fixed SmoothTime;
};
VORLAN_DESCRIBE(EventCameraChange, (SimEventBase), (Position, SmoothTime))

struct EventFueFunnelTutorial : SimEvent<EventFueFunnelTutorial, SimEventBase, 35, sim::Synced> {
    // Both fields are int32_t, so only the order of the arguments keeps chapter and step apart.
    int32_t Chapter;
    int32_t Step;
};
VORLAN_DESCRIBE(EventFueFunnelTutorial, (SimEventBase), (Chapter, Step))

struct EventTutorialCompleted : SimEvent<EventTutorialCompleted, SimEventBase, 36, sim::Synced> {};
VORLAN_DESCRIBE(EventTutorialCompleted, (SimEventBase), ())

// What `frame.Events` is: raises the event of the function's name.
class FrameEvents {
public:
    // Keeps a reference, so the object must not be used after the frame is gone, and a copy still
    // raises into the same frame.
    explicit FrameEvents(Frame& frame) : frame(frame) {}

    // Const, like the other functions here, since raising changes the frame behind the reference
    // and nothing in this object.
    void CharacterPercentageChange(EntityRefCharacter character, Fixed value, FixedVector2 position, int32_t zEuler,
        bool isHeal, bool hasFX) const;
    void CharacterBlocked(EntityRefCharacter character, int32_t faceDir) const;
    void CharacterShieldBreak(EntityRefCharacter character) const;
    void CharacterJump(EntityRefCharacter character) const;
    void CharacterNormalAttack(EntityRefCharacter character) const;
    void CharacterSpecialAttack(EntityRefCharacter character) const;
    // Written with sim:: because the function's name hides the type within the class.
    void CharacterStateChange(EntityRefCharacter character, const sim::CharacterStateChange& stateChange) const;
    void CharacterGameOver(EntityRefCharacter character) const;
    void CharacterGameEnded(EntityRefCharacter character) const;
    void CharacterDeath(EntityRefCharacter character) const;
    void CharacterKill(EntityRefCharacter killer) const;
    void CharacterSpawn(EntityRefCharacter character) const;
    void CharacterEffect(EntityRefCharacter character, AssetRefEffectConfig effect) const;
    void CharacterEffectExit(EntityRefCharacter character, AssetRefEffectConfig effect) const;
    void CharacterWeaponVisibility(EntityRefCharacter character, bool isVisible) const;
    void CharacterCanPickupItem(EntityRefCharacter character, EntityRefItem item) const;
    void CharacterSpecialAbilityChange(EntityRefCharacter character, Fixed value, Fixed maxValue) const;
    void CharacterSizeModified(EntityRefCharacter character, Fixed newSize) const;
    void CharacterUpdateHUD() const;
    void GameStarted() const;
    void GameEnded(const SimGameEndData& gameEndData) const;
    void GlobalEffect(AssetRefEffectConfig effect, FixedVector2 position) const;
    void ItemPickup(EntityRefItem item, EntityRefCharacter character) const;
    void ItemVisibilityChanged(EntityRefItem item, bool isVisible) const;
    void CameraChange(FixedVector3 position, Fixed smoothTime) const;
    void FueFunnelTutorial(int32_t chapter, int32_t step) const;
    void TutorialCompleted() const;

private:
    // Defined in Events.cpp alone, so other sources raise events through the functions above.
    template <class Event, class... Payload>
    void Raise(const Payload&... payload) const;

    Frame& frame;
};

}  // namespace vorlan::sim
