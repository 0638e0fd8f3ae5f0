#include "match/view/CharacterEventHandler.h"

#include "app/DebugConfiguration.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/ArenaManager.h"
#include "match/view/CameraController.h"
#include "sim/character/CharacterStateData.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterEventHandler, DebuggableComponent,
    (debug, characterSizer, onDeathHideObjects, itemHoldingHand, weapons, weaponJoint), ())
VORLAN_COMPONENT(PlayerEventHandler, CharacterEventHandler, (), ())

template <class Event, class Handler>
void CharacterEventHandler::Hear(void (Handler::*handler)(const Event&)) {
    subscriptions.push_back(Event::OnRaised.Add([this, handler](const Event& event) {
        if (IsThisEntity(event.Character)) (this->*handler)(event);
    }));
}

void CharacterEventHandler::OnCreate() {
    entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>();
    effectsController = Object().GetComponent<CharacterEffectsController>();
}

void CharacterEventHandler::OnStart() {
    Hear(&CharacterEventHandler::OnCharacterStateChange);
    Hear(&CharacterEventHandler::OnCharacterEffect);
    Hear(&CharacterEventHandler::OnCharacterEffectExit);
    Hear(&CharacterEventHandler::OnCharacterDeath);
    subscriptions.push_back(sim::EventCharacterSpawn::OnRaised.Add([this](const sim::EventCharacterSpawn& event) {
        if (IsThisEntity(event.Character)) StartRoutine(CRSpawnCharacter(event));
    }));
    Hear(&CharacterEventHandler::OnCharacterGameOver);
    Hear(&CharacterEventHandler::OnCharacterGameEnded);
    Hear(&CharacterEventHandler::OnPercentageChange);
    Hear(&CharacterEventHandler::OnBlocked);
    Hear(&CharacterEventHandler::OnShieldBreak);
    Hear(&CharacterEventHandler::OnChangeWeaponVisibility);
    Hear(&CharacterEventHandler::OnCharacterSizeModified);
    FollowWithCamera(true);
}

void CharacterEventHandler::OnDestroy() {
    subscriptions.clear();
    FollowWithCamera(false);
}

const sim::Character* CharacterEventHandler::Character() const {
    if (!GameManager::SimRunning() || !entityTemplateRoot) return nullptr;
    return std::as_const(*GameManager::CurrentFrame()).GetCharacter(entityTemplateRoot->EntityRef);
}

bool CharacterEventHandler::IsThisEntity(sim::EntityRefCharacter character) const {
    return entityTemplateRoot && entityTemplateRoot->EntityRef == sim::EntityRef(character);
}

bool CharacterEventHandler::IsLocalPlayer() const { return GameManager::IsLocalPlayer(Character()); }

bool CharacterEventHandler::CharacterDebugEnabled() const {
    const sim::Character* character = Character();
    const GameManager* manager = GameManager::Instance();
    return character && DebugConfiguration::DebugAttackBoxes() && !character->CharacterInfo.GeneralInfo.IsDead &&
           !(manager && manager->gameEnded);
}

void CharacterEventHandler::ShowParts(bool areShown) {
    for (const auto& part : onDeathHideObjects) {
        if (part) part->SetActive(areShown);
    }
}

void CharacterEventHandler::ShowWeapons(bool areShown) {
    for (const auto& weapon : weapons) {
        if (weapon) weapon->SetActive(areShown);
    }
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) {
        renderer->hiddenJoint = areShown ? "" : weaponJoint;
    }
}

void CharacterEventHandler::FollowWithCamera(bool isFollowed) {
    auto* camera = CameraController::Instance();
    if (!camera) return;
    if (isFollowed) camera->AddTarget(Object());
    else camera->RemoveTarget(Object());
}

// ---- states and their effects ----

void CharacterEventHandler::OnCharacterStateChange(const sim::EventCharacterStateChange& event) {
    const sim::CharacterStateData* state = event.StateChange.ToState.StateData();
    if (effectsController && state) {
        effectsController->IsWalking(state->StateType);
        const sim::Character* character = Character();
        if (character && character->CharacterInfo.LastState != sim::CharacterStateType::Walk) {
            effectsController->OnFootStep();
        }
    }
    ResetAllActiveEffects();
}

void CharacterEventHandler::ResetAllActiveEffects() {
    std::vector<std::string> ended;
    for (const std::string& guid : activeEffects) {
        if (std::ranges::find(effectsAddedThisFrame, guid) == effectsAddedThisFrame.end()) ended.push_back(guid);
    }
    for (const std::string& guid : ended) {
        std::erase(activeEffects, guid);
        const auto* config = sim::SimAssetDB::Find<sim::EffectConfig>(guid);
        if (config && effectsController) effectsController->ResetEffect(*config);
    }
}

void CharacterEventHandler::OnCharacterEffect(const sim::EventCharacterEffect& event) {
    const sim::EffectConfig* config = event.EffectConfig.Asset();
    if (!config) return;
    activeEffects.push_back(config->Guid);
    if (effectsController) effectsController->PlayNewEffect(*config);
    effectsAddedThisFrame.push_back(config->Guid);
}

void CharacterEventHandler::OnCharacterEffectExit(const sim::EventCharacterEffectExit& event) {
    const sim::EffectConfig* config = event.EffectConfig.Asset();
    if (!config || std::ranges::find(effectsAddedThisFrame, config->Guid) != effectsAddedThisFrame.end()) return;
    auto active = std::ranges::find(activeEffects, config->Guid);
    if (active != activeEffects.end()) activeEffects.erase(active);
    if (effectsController) effectsController->ResetEffect(*config);
}

// ---- hits ----

void CharacterEventHandler::OnPercentageChange(const sim::EventCharacterPercentageChange& event) {
    const GameManager* manager = GameManager::Instance();
    if (!event.HasFX || !effectsController || (manager && manager->gameEnded)) return;
    effectsController->ShowEffect(event);
    if (!event.IsHeal) effectsController->ShakeCamera(event.Value.ToFloat());
}

void CharacterEventHandler::OnBlocked(const sim::EventCharacterBlocked& event) {
    if (!effectsController) return;
    effectsController->ShowParticle2(effectsController->shieldBlockParticle, float(event.faceDir), true);
}

void CharacterEventHandler::OnShieldBreak(const sim::EventCharacterShieldBreak&) {
    if (effectsController) effectsController->ShowParticle(effectsController->shieldBreakParticle, false);
}

// ---- death and return ----

void CharacterEventHandler::OnCharacterDeath(const sim::EventCharacterDeath&) {
    if (gameEndedDone) return;
    if (effectsController) effectsController->OnCharacterDied();
    ShowParts(false);
    FollowWithCamera(false);
}

Routine CharacterEventHandler::CRSpawnCharacter(sim::EventCharacterSpawn event) {
    co_await NextFrame();
    SpawnCharacter(event);
}

void CharacterEventHandler::SpawnCharacter(const sim::EventCharacterSpawn&) {
    ShowParts(true);
    FollowWithCamera(true);
}

void CharacterEventHandler::OnCharacterGameOver(const sim::EventCharacterGameOver&) {
    if (gameEndedDone) return;
    ShowParts(true);
    FollowWithCamera(false);
}

void CharacterEventHandler::OnCharacterGameEnded(const sim::EventCharacterGameEnded&) {
    FollowWithCamera(false);
    const ArenaManager* arena = ArenaManager::Instance();
    if (arena) Object().transform.SetLocalScale(arena->gameEndedCharacterScaling);
    if (auto* camera = CameraController::Instance(); camera && arena) {
        camera->Object().transform.SetLocalPosition(arena->onGameEndedCameraPosition);
    }
    gameEndedDone = true;
}

// ---- the rest ----

void CharacterEventHandler::OnCharacterSizeModified(const sim::EventCharacterSizeModified& event) {
    if (characterSizer) characterSizer->transform.SetLocalScale(glm::vec3(event.newSize.ToFloat()));
}

void CharacterEventHandler::OnChangeWeaponVisibility(const sim::EventCharacterWeaponVisibility& event) {
    ShowWeapons(event.IsVisible);
}

void CharacterEventHandler::OnItemPickup(const sim::EventItemPickup&, Component& itemView) {
    ShowWeapons(false);
    if (itemHoldingHand) itemView.Object().transform.SetPosition(itemHoldingHand->transform.Position());
}

// ---- players ----

void PlayerEventHandler::OnStart() {
    CharacterEventHandler::OnStart();
    const sim::Character* character = Character();
    if (!character) return;
    const sim::PlayerConfig& config = GameManager::CurrentFrame()->GetPlayerConfig(*character);
    username = config.UserName.empty() ? config.Character : config.UserName;
    if (character->CharacterInfo.CharacterBotInfo.IsBot && !config.BotConfig.HideBotInformation) username += " (Bot)";
    Object().name = username;
    if (auto* manager = GameManager::Instance()) manager->Characters[character->EntityRef()] = this;
}

void PlayerEventHandler::OnDestroy() {
    CharacterEventHandler::OnDestroy();
    if (auto* manager = GameManager::Instance()) {
        std::erase_if(manager->Characters, [this](const auto& entry) { return entry.second == this; });
    }
}

void PlayerEventHandler::ShowHealth(float percentage) const {
    if (IsLocalPlayer()) SoundBanks::Current().SetGlobalParameter("HealthPercentage", percentage);
}

void PlayerEventHandler::OnPercentageChange(const sim::EventCharacterPercentageChange& event) {
    CharacterEventHandler::OnPercentageChange(event);
    if (const sim::Character* character = Character()) {
        ShowHealth(character->CharacterInfo.GeneralInfo.TotalDamage.ToFloat());
    }
}

void PlayerEventHandler::OnCharacterDeath(const sim::EventCharacterDeath& event) {
    CharacterEventHandler::OnCharacterDeath(event);
    if (!gameEndedDone) ShowHealth(0);
}

}  // namespace vorlan
