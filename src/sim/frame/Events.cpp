/*
 * Carries events from the simulation towards their subscribers. A FrameEvents function takes an
 * object from the pool of its event class, fills in the payload and hands it to the frame. The
 * event's own Raise calls the subscribers, and Release returns the object to a pool. A pool
 * belongs to one class and one thread, so taking and releasing need no lock. The template members
 * are defined only here, which is why some classes are instantiated by hand at the end.
 */
#include "sim/frame/Events.h"

#include "sim/frame/Frame.h"
#include "sim/kernel/RecordHash.h"

namespace vorlan::sim {

// Events that were given back, for those to come.
struct SimEventPool {
    // Pooled events reuse the Tail pointer as their link, so an event must have left any other
    // list before it is released.
    SimEventBase* Newest = nullptr;  // linked by their tails

    // The exchange moves Newest on before the delete, as Tail can't be read from a deleted event.
    ~SimEventPool() {
        while (Newest) delete std::exchange(Newest, Newest->Tail);
    }
};

// Each thread may play a match of its own.
template <class Event>
static SimEventPool& PoolOf() {
    // The events of a class stay among themselves, which makes the static_cast in Take valid. An
    // event released on another thread joins the pool of that thread.
    static thread_local SimEventPool pool;
    return pool;
}

template <class Self, class Base, int32_t TypeId, bool IsSynced>
int32_t SimEvent<Self, Base, TypeId, IsSynced>::GetHashCode() const {
    // The cast gives the full type, so that the fields of the derived event count too.
    return RecordHash(static_cast<const Self&>(*this));
}

template <class Self, class Base, int32_t TypeId, bool IsSynced>
void SimEvent<Self, Base, TypeId, IsSynced>::Raise(SimGame* game) {
    // Goes up to the topmost event class first. For EventCharacterSizeModified the order is
    // EventCharacterEvent, EventCharacterModifiedBase, then its own subscribers. The qualified
    // call matters: a virtual one would come back to the most derived class without end.
    if constexpr (!std::is_same_v<Base, SimEventBase>) Base::Raise(game);
    OnRaised.Call(static_cast<const Self&>(*this));
    OnRaisedFromGame.Call(static_cast<const Self&>(*this), game);
}

template <class Self, class Base, int32_t TypeId, bool IsSynced>
Self* SimEvent<Self, Base, TypeId, IsSynced>::Take() {
    SimEventPool& pool = PoolOf<Self>();
    // A new event starts zeroed, but a pooled one still has the payload of its last use, which
    // FrameEvents::Raise overwrites.
    if (!pool.Newest) return new Self{};
    return static_cast<Self*>(std::exchange(pool.Newest, pool.Newest->Tail));
}

template <class Self, class Base, int32_t TypeId, bool IsSynced>
void SimEvent<Self, Base, TypeId, IsSynced>::Release() {
    // The old Newest becomes the Tail in the same step. Releasing an event twice in a row would
    // link it to itself.
    this->Tail = std::exchange(PoolOf<Self>().Newest, this);
}

// Takes the payload in the order of the event's fields, those of its base first.
template <class Event, class... Payload>
void FrameEvents::Raise(const Payload&... payload) const {
    Event* event = Event::Take();
    [&]<size_t... Index>(std::index_sequence<Index...>) {
        // Each described field must get a value. EventCharacterPercentageChange needs six:
        // Character from its base and five of its own. Only the number is checked, so two
        // arguments of one type can trade places unnoticed.
        static_assert(boost::mp11::mp_size<FieldsOf<Event>>::value == sizeof...(Payload));
        ((event->*boost::mp11::mp_at_c<FieldsOf<Event>, Index>::pointer = payload), ...);
    }(std::index_sequence_for<Payload...>());
    frame.AddEvent(event);
}

void FrameEvents::CharacterPercentageChange(
    EntityRefCharacter character, Fixed value, FixedVector2 position, int32_t zEuler, bool isHeal, bool hasFX) const {
    Raise<EventCharacterPercentageChange>(character, value, position, zEuler, isHeal, hasFX);
}
void FrameEvents::CharacterBlocked(EntityRefCharacter character, int32_t faceDir) const {
    Raise<EventCharacterBlocked>(character, faceDir);
}
void FrameEvents::CharacterShieldBreak(EntityRefCharacter character) const {
    Raise<EventCharacterShieldBreak>(character);
}
void FrameEvents::CharacterJump(EntityRefCharacter character) const { Raise<EventCharacterJump>(character); }
void FrameEvents::CharacterNormalAttack(EntityRefCharacter character) const {
    Raise<EventCharacterNormalAttack>(character);
}
void FrameEvents::CharacterSpecialAttack(EntityRefCharacter character) const {
    Raise<EventCharacterSpecialAttack>(character);
}
void FrameEvents::CharacterStateChange(
    EntityRefCharacter character, const sim::CharacterStateChange& stateChange) const {
    Raise<EventCharacterStateChange>(character, stateChange);
}
void FrameEvents::CharacterGameOver(EntityRefCharacter character) const { Raise<EventCharacterGameOver>(character); }
void FrameEvents::CharacterGameEnded(EntityRefCharacter character) const { Raise<EventCharacterGameEnded>(character); }
void FrameEvents::CharacterDeath(EntityRefCharacter character) const { Raise<EventCharacterDeath>(character); }
void FrameEvents::CharacterKill(EntityRefCharacter killer) const { Raise<EventCharacterKill>(killer); }
void FrameEvents::CharacterSpawn(EntityRefCharacter character) const { Raise<EventCharacterSpawn>(character); }
void FrameEvents::CharacterEffect(EntityRefCharacter character, AssetRefEffectConfig effect) const {
    Raise<EventCharacterEffect>(character, effect);
}
void FrameEvents::CharacterEffectExit(EntityRefCharacter character, AssetRefEffectConfig effect) const {
    Raise<EventCharacterEffectExit>(character, effect);
}
void FrameEvents::CharacterWeaponVisibility(EntityRefCharacter character, bool isVisible) const {
    Raise<EventCharacterWeaponVisibility>(character, isVisible);
}
void FrameEvents::CharacterCanPickupItem(EntityRefCharacter character, EntityRefItem item) const {
    Raise<EventCharacterCanPickupItem>(character, item);
}
void FrameEvents::CharacterSpecialAbilityChange(EntityRefCharacter character, Fixed value, Fixed maxValue) const {
    Raise<EventCharacterSpecialAbilityChange>(character, value, maxValue);
}
void FrameEvents::CharacterSizeModified(EntityRefCharacter character, Fixed newSize) const {
    Raise<EventCharacterSizeModified>(character, newSize);
}
// Without fields the payload is empty, and so is the fold that assigns it.
void FrameEvents::CharacterUpdateHUD() const { Raise<EventCharacterUpdateHUD>(); }
void FrameEvents::GameStarted() const { Raise<EventGameStarted>(); }
void FrameEvents::GameEnded(const SimGameEndData& gameEndData) const { Raise<EventGameEnded>(gameEndData); }
void FrameEvents::GlobalEffect(AssetRefEffectConfig effect, FixedVector2 position) const {
    Raise<EventGlobalEffect>(effect, position);
}
void FrameEvents::ItemPickup(EntityRefItem item, EntityRefCharacter character) const {
    // The item comes first because it is the field of the base class.
    Raise<EventItemPickup>(item, character);
}
void FrameEvents::ItemVisibilityChanged(EntityRefItem item, bool isVisible) const {
    Raise<EventItemVisibilityChanged>(item, isVisible);
}
void FrameEvents::CameraChange(FixedVector3 position, Fixed smoothTime) const {
    Raise<EventCameraChange>(position, smoothTime);
}
void FrameEvents::FueFunnelTutorial(int32_t chapter, int32_t step) const {
    Raise<EventFueFunnelTutorial>(chapter, step);
}
void FrameEvents::TutorialCompleted() const { Raise<EventTutorialCompleted>(); }

// Nobody raises these, but the events derived from them are made of them everywhere.
template struct SimEvent<EventCharacterEvent, SimEventBase, 0>;
template struct SimEvent<EventCharacterModifiedBase, EventCharacterEvent, 29>;
// The arguments must repeat those of the class's own declaration, since another number or flag
// would name a different template instance.
template struct SimEvent<EventCharacterTurn, EventCharacterEvent, 4>;
template struct SimEvent<EventGlobalEffectBase, SimEventBase, 21>;
template struct SimEvent<EventGlobalEffectExit, EventGlobalEffectBase, 24, Synced>;
template struct SimEvent<EventItemEvent, SimEventBase, 25>;

}  // namespace vorlan::sim
