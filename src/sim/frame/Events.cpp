#include "sim/frame/Events.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

// Takes the payload in the order of the event's fields, those of its base first.
template <class Event, class... Payload>
void FrameEvents::Raise(const Payload&... payload) const {
    Event* event = Event::Take();
    [&]<size_t... Index>(std::index_sequence<Index...>) {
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
void FrameEvents::CharacterUpdateHUD() const { Raise<EventCharacterUpdateHUD>(); }
void FrameEvents::GameStarted() const { Raise<EventGameStarted>(); }
void FrameEvents::GameEnded(const SimGameEndData& gameEndData) const { Raise<EventGameEnded>(gameEndData); }
void FrameEvents::GlobalEffect(AssetRefEffectConfig effect, FixedVector2 position) const {
    Raise<EventGlobalEffect>(effect, position);
}
void FrameEvents::ItemPickup(EntityRefItem item, EntityRefCharacter character) const {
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

}  // namespace vorlan::sim
