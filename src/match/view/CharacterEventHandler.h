#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "match/view/CharacterEffectsController.h"

#include <string>
#include <vector>

namespace vorlan {

// Turns what the simulation tells about a fighter into what players see of him. Every view hears of all fighters and
// minds its own.
class CharacterEventHandler : public DebuggableComponent {
public:
    Ref<SceneObject> characterSizer;  // grows and shrinks with him
    std::vector<Ref<SceneObject>> onDeathHideObjects;
    Ref<SceneObject> itemHoldingHand;
    std::vector<Ref<SceneObject>> weapons;
    std::string weaponJoint;  // of a weapon that is part of his model

    const sim::Character* Character() const;  // none when he is gone
    bool IsThisEntity(sim::EntityRefCharacter character) const;
    bool IsLocalPlayer() const;
    bool CharacterDebugEnabled() const;

    // The item's view tells him; it is moved into his hand.
    virtual void OnItemPickup(const sim::EventItemPickup& event, Component& itemView);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override { effectsAddedThisFrame.clear(); }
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

    Ref<EntityTemplateRoot> entityTemplateRoot;
    Ref<CharacterEffectsController> effectsController;
    bool gameEndedDone = false;

private:
    template <class Event, class Handler>
    void Hear(void (Handler::*handler)(const Event&));
    Routine CRSpawnCharacter(sim::EventCharacterSpawn event);
    void ShowParts(bool areShown);
    void ShowWeapons(bool areShown);
    void FollowWithCamera(bool isFollowed);

    std::vector<Subscription> subscriptions;
    std::vector<std::string> effectsAddedThisFrame;  // they outlive whatever ends effects in the same frame
    std::vector<std::string> activeEffects;          // in the order in which they began, by GUID
};

// A fighter somebody or a bot plays for himself.
class PlayerEventHandler : public CharacterEventHandler {
public:
    std::string username;

protected:
    void OnStart() override;
    void OnDestroy() override;
    void OnPercentageChange(const sim::EventCharacterPercentageChange& event) override;
    void OnCharacterDeath(const sim::EventCharacterDeath& event) override;

private:
    void ShowHealth(float percentage) const;
};

}  // namespace vorlan
