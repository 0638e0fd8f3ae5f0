#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "match/view/CharacterEffectsController.h"
#include "match/view/EntityTemplateRoot.h"

#include <string>
#include <vector>

namespace vorlan {

// What somebody may hold in his hand.
enum class ItemList { None, SuperHog };
VORLAN_DESCRIBE_ENUM(ItemList, None, SuperHog)

struct ItemHolding {
    ItemList item = ItemList::None;
    glm::vec3 position{0};  // in the hand
    glm::vec3 rotation{0};  // in degrees
};
VORLAN_DESCRIBE(ItemHolding, (), (item, position, rotation))

// Turns what the simulation tells about a fighter into what players see of him. Every view hears of all fighters and
// minds its own.
class CharacterEventHandler : public DebuggableComponent {
public:
    Ref<SceneObject> characterSizer;  // grows and shrinks with him
    std::vector<Ref<SceneObject>> onDeathHideObjects;
    Ref<SceneObject> itemHoldingHand;
    std::vector<ItemHolding> itemHoldInformation;
    std::vector<Ref<SceneObject>> weapons;
    std::string weaponJoint;     // of a weapon that is part of his model
    float heightAfterMatch = 0;  // below 0 for winners who fly and would leave the picture

    const sim::Character* Character() const;  // none when he is gone
    bool IsThisEntity(sim::EntityRefCharacter character) const;
    bool IsLocalPlayer() const;
    bool CharacterDebugEnabled() const;

    // After the match the winner stands at a place where everybody sees him, and the others are gone.
    void ShowAt(Ref<SceneObject> place);
    void HideBody();

    void ThrowWeapon(SceneObject& flying);  // his hand is empty until that has ended

    // His player sees that a power of his works.
    virtual void ShowEmpowerment(const EffectConfigHUD&) {}

    // The item's view tells him; it is moved into his hand.
    virtual void OnItemPickup(const sim::EventItemPickup& event, Component& itemView);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroy() override;

    virtual void OnCharacterStateChange(const sim::EventCharacterStateChange& event);
    virtual void ResetAllActiveEffects();
    virtual void OnCharacterDeath(const sim::EventCharacterDeath& event);
    virtual void SpawnCharacter(const sim::EventCharacterSpawn& event);
    virtual void OnCharacterGameOver(const sim::EventCharacterGameOver& event);
    virtual void OnCharacterGameEnded(const sim::EventCharacterGameEnded& event);
    virtual void OnCharacterEffect(const sim::EventCharacterEffect& event);
    virtual void OnCharacterEffectExit(const sim::EventCharacterEffectExit& event);
    virtual void OnPercentageChange(const sim::EventCharacterPercentageChange& event);
    virtual void OnBlocked(const sim::EventCharacterBlocked& event);
    virtual void OnShieldBreak(const sim::EventCharacterShieldBreak& event);
    virtual void OnCharacterSizeModified(const sim::EventCharacterSizeModified& event);
    virtual void OnChangeWeaponVisibility(const sim::EventCharacterWeaponVisibility& event);

    Ref<SceneObject> avatar;  // his body
    Ref<EntityTemplateRoot> entityTemplateRoot;
    Ref<CharacterEffectsController> effectsController;
    bool gameEndedDone = false;  // he stands as the end of the match shows him, and death can't change that

    // Calls the handler for events of this character, as long as the view stands.
    template <class Event, class Handler>
    void Hear(void (Handler::*handler)(const Event&)) {
        subscriptions.push_back(Event::OnRaised.Add([this, handler](const Event& event) {
            if (IsThisEntity(event.Character)) (static_cast<Handler*>(this)->*handler)(event);
        }));
    }

    std::vector<Subscription> subscriptions;

private:
    Routine CRSpawnCharacter(sim::EventCharacterSpawn event);
    void ShowParts(bool areShown);
    void ShowWeapons();
    void FollowWithCamera(bool isFollowed);
    void PoseAfterMatch();
    bool IsAboutToReturn() const;
    void Celebrate();

    Ref<SceneObject> placeAfterMatch;
    Ref<SceneObject> thrownWeapon;
    bool isItemInTheirPlace = false;  // of his weapons
    bool areWeaponsShown = true;
    bool isOnHisWay = false;  // into the arena

    std::vector<sim::AssetRefEffectConfig> activeEffects;  // in the order in which they began
    // Whatever ends effects in the same frame spares them.
    std::vector<sim::AssetRefEffectConfig> effectsAddedThisFrame;
};

}  // namespace vorlan
