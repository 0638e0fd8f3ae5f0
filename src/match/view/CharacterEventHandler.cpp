/*
 * Listens to the simulation's events about one fighter and changes what is seen of him: his
 * effects, parts, weapons, size and whether the camera follows him. Handlers are hooked up in
 * OnStart, and events of other fighters are dropped by comparing entity references. Some handlers
 * act at once, while others only set a flag that OnLateFrame turns into a visible change. Effects
 * are kept in two lists, so that one which began in this frame survives whatever ends effects in
 * the same frame. Once gameEndedDone is set, death and game over no longer touch him, and ShowAt
 * hands his body over to a CharacterPreview.
 */
#include "match/view/CharacterEventHandler.h"

#include "app/DebugConfiguration.h"
#include "app/OptionalParts.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "match/flow/GameManager.h"
#include "match/view/ArenaManager.h"
#include "match/view/CameraController.h"
#include "match/view/CharacterPreview.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/GameData.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(CharacterEventHandler, DebuggableComponent,
    (characterSizer, onDeathHideObjects, itemHoldingHand, itemHoldInformation, weapons, weaponJoint, heightAfterMatch),
    ())

void CharacterEventHandler::OnCreate() {
    entityTemplateRoot = Object().GetComponent<EntityTemplateRoot>();
    effectsController = Object().GetComponent<CharacterEffectsController>();
    // Found by its name below the sizer. Without it the pose after the match and the cheering are
    // skipped.
    if (characterSizer) avatar = characterSizer->Find("Avatar");
}

// They stand at their places from the first tick, but come down to them a little later.
static bool HaveFightersArrived(const sim::Frame& frame) {
    // The frame that equals the delay already counts: with a delay of 60, frame 59 is too early
    // and 60 is not.
    return frame.Number >= frame.RuntimeConfig().GameData->GeneralGameData.InitialSpawnDelayInFrames;
}

// The subscriptions report only what happens from now on, so the second half reads the present
// state once to catch up on a death or a pending arrival.
void CharacterEventHandler::OnStart() {
    Hear(&CharacterEventHandler::OnCharacterStateChange);
    Hear(&CharacterEventHandler::OnCharacterEffect);
    Hear(&CharacterEventHandler::OnCharacterEffectExit);
    Hear(&CharacterEventHandler::OnCharacterDeath);
    // Subscribed by hand because the answer is a routine that has to be started, which Hear can't
    // do.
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
    const sim::Character* character = Character();
    const bool isDead = character && character->CharacterInfo.GeneralInfo.IsDead;  // for those who join late
    // The current frame is dereferenced only after a character has been found.
    isOnHisWay = character && !HaveFightersArrived(*GameManager::CurrentFrame());
    if (isDead || isOnHisWay) ShowParts(false);
    // A fighter still on his way is followed already, though his parts are hidden; only a dead one
    // is left out.
    FollowWithCamera(!isDead);
}

// Runs after the frame's events have been handled, so clearing the list here ends the protection
// of effects that began in this frame.
void CharacterEventHandler::OnLateFrame() {
    effectsAddedThisFrame.clear();
    ShowWeapons();
    // The flag goes down with the first showing. If it stayed up, the parts would be shown again
    // in every frame, even after a death had hidden them.
    if (isOnHisWay && GameManager::SimRunning() && HaveFightersArrived(*GameManager::CurrentFrame())) {
        isOnHisWay = false;
        ShowParts(true);
    }
    if (placeAfterMatch && avatar) PoseAfterMatch();
    if (IsAboutToReturn()) FollowWithCamera(true);
}

// He stands at his place half a second before he is back.
bool CharacterEventHandler::IsAboutToReturn() const {
    const sim::Character* character = Character();
    return !gameEndedDone && character && character->CharacterInfo.RespawnInfo.IsOnSpawnPosition;
}

// Breathes while he holds his pose, with both feet on the ground.
void CharacterEventHandler::PoseAfterMatch() {
    // The scale swings between 0.986 and 1.014 in height, and the other way between 1.007 and
    // 0.993 in width, once in about 2.4 seconds.
    constexpr float Depth = 0.014f, Pace = 2.6f, HeightOfMiddle = 0.9f;
    const float breath = Depth * float(std::sin(Time().elapsed * Pace));
    avatar->transform.SetLocalScale({1 - breath / 2, 1 + breath, 1 - breath / 2});
    // Scaling works from a middle 0.9 above the soles, so a stretch of 0.014 would push the feet
    // 0.0126 into the ground. Lifting him by the same amount keeps them in place, and the object's
    // own scale has to be included because it enlarges both.
    const float rise = HeightOfMiddle * breath * Object().transform.Scale().y;
    // Set anew from the place in each frame, so the rise can't add up.
    avatar->transform.SetPosition(placeAfterMatch->transform.Position() + glm::vec3(0, heightAfterMatch + rise, 0));
}

// The callbacks hold a bare pointer to this view, so they must not outlive it.
void CharacterEventHandler::OnDestroy() {
    subscriptions.clear();
    FollowWithCamera(false);
}

const sim::Character* CharacterEventHandler::Character() const {
    return entityTemplateRoot ? entityTemplateRoot->Character() : nullptr;
}

// Compares references only, so it works even when Character() finds nobody.
bool CharacterEventHandler::IsThisEntity(sim::EntityRefCharacter character) const {
    return entityTemplateRoot && entityTemplateRoot->EntityRef == sim::EntityRef(character);
}

bool CharacterEventHandler::IsLocalPlayer() const { return GameManager::IsLocalPlayer(Character()); }

bool CharacterEventHandler::CharacterDebugEnabled() const {
    const sim::Character* character = Character();
    const GameManager* manager = GameManager::Instance();
    // Without a manager the match counts as still running.
    if (!character || character->CharacterInfo.GeneralInfo.IsDead || (manager && manager->gameEnded)) return false;
    return DebugConfiguration::DebugAttackBoxes.Get() || character->CharacterInfo.GeneralInfo.Debug;
}

void CharacterEventHandler::ShowParts(bool areShown) {
    for (const auto& part : onDeathHideObjects) SetShown(part, areShown);
}

// Nobody has to report the end of the flight: ShowWeapons asks in each late frame whether the
// reference still holds.
void CharacterEventHandler::ThrowWeapon(SceneObject& flying) { thrownWeapon = flying; }

// Two reasons can hide the weapons, an item in their place or a thrown one, and both must be gone
// before they return.
void CharacterEventHandler::ShowWeapons() {
    const bool areShown = !isItemInTheirPlace && !thrownWeapon;
    // The exchange stores the new value and yields the old one, so the work below is done only on
    // a change. As the field starts out true, nothing is touched until the weapons first have to
    // go.
    if (areShown == std::exchange(areWeaponsShown, areShown)) return;
    for (const auto& weapon : weapons) SetShown(weapon, areShown);
    // The joint comes back only if there are no separate weapon objects. Where there are some, it
    // stays hidden even while they are shown, or he would carry both.
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true))
        if (areShown && weapons.empty()) renderer->hiddenJoints.erase(weaponJoint);
        else renderer->hiddenJoints.insert(weaponJoint);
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
    const sim::Character* character = Character();
    if (effectsController && state) {
        effectsController->IsWalking(state->StateType);
        // A step sounds on each change of state unless he was walking before. IsWalking has been
        // told the new state by then, so isWalking is up to date when OnFootStep runs.
        const bool wasWalking = character && character->CharacterInfo.LastState == sim::CharacterStateType::Walk;
        if (!wasWalking) effectsController->OnFootStep();
        if (effectsController->characterAudio) effectsController->characterAudio->ShoutWithBlow(*state);
    }
    // Stands outside the condition, so effects of the old state end even if the new one has no
    // data.
    ResetAllActiveEffects();
}

// Either lookup may come back empty, the settings or the asset that belongs to them; then there is
// nothing to reset.
static void ResetEffect(CharacterEffectsController* controller, sim::AssetRefEffectConfig effect) {
    const sim::EffectConfig* settings = effect.Asset();
    EffectConfigAsset* asset = settings ? EffectConfigAsset::Of(*settings) : nullptr;
    if (asset && controller) controller->ResetEffect(*asset);
}

// Ends whatever did not begin in this frame. With A and B active and B added just now, A is reset
// and only B stays in the list. The test goes by effect and not by entry, so an older A is spared
// too if another A has just begun.
void CharacterEventHandler::ResetAllActiveEffects() {
    auto isNew = [this](auto effect) { return std::ranges::count(effectsAddedThisFrame, effect) > 0; };
    std::vector<sim::AssetRefEffectConfig> ended;
    std::ranges::copy_if(activeEffects, std::back_inserter(ended), std::not_fn(isNew));
    for (sim::AssetRefEffectConfig effect : ended) ResetEffect(effectsController.Get(), effect);
    std::erase_if(activeEffects, std::not_fn(isNew));
}

void CharacterEventHandler::OnCharacterEffect(const sim::EventCharacterEffect& event) {
    const sim::EffectConfig* settings = event.EffectConfig.Asset();
    if (!settings) return;
    // The same effect may be listed more than once. It is noted even when no asset is found to
    // play.
    activeEffects.push_back(event.EffectConfig);
    EffectConfigAsset* asset = EffectConfigAsset::Of(*settings);
    if (asset && effectsController) effectsController->PlayNewEffect(*asset);
    effectsAddedThisFrame.push_back(event.EffectConfig);
}

void CharacterEventHandler::OnCharacterEffectExit(const sim::EventCharacterEffectExit& event) {
    // An effect that began in this frame ignores its exit. It stays listed, so a later change of
    // state can still end it.
    if (std::ranges::count(effectsAddedThisFrame, event.EffectConfig) > 0) return;
    // Takes out a single entry, the oldest, if the effect was begun several times.
    auto active = std::ranges::find(activeEffects, event.EffectConfig);
    if (active != activeEffects.end()) activeEffects.erase(active);
    ResetEffect(effectsController.Get(), event.EffectConfig);
}

// ---- hits ----

void CharacterEventHandler::OnPercentageChange(const sim::EventCharacterPercentageChange& event) {
    const GameManager* manager = GameManager::Instance();
    // Damage that still arrives after the end of the match must not disturb the final picture.
    if (!event.HasFX || !effectsController || (manager && manager->gameEnded)) return;
    effectsController->ShowEffect(event);
    // Healing shows its effect but doesn't shake the camera.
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
    // A winner who dies after the end must stay visible.
    if (gameEndedDone) return;
    if (effectsController) effectsController->OnCharacterDied();
    ShowParts(false);
    FollowWithCamera(false);
}

// Takes the event by value, since the routine goes on a frame later, when the one that was raised
// may be gone.
Routine CharacterEventHandler::CRSpawnCharacter(sim::EventCharacterSpawn event) {
    co_await NextFrame();
    SpawnCharacter(event);
}

void CharacterEventHandler::SpawnCharacter(const sim::EventCharacterSpawn&) {
    ShowParts(true);
    FollowWithCamera(true);
}

void CharacterEventHandler::OnCharacterGameOver(const sim::EventCharacterGameOver&) {
    if (!gameEndedDone) FollowWithCamera(false);
}

// In the colours that he wears.
static void ShowFromNear(ModelRenderer& renderer) {
    // For example, "models/fighters/x" becomes "models/portraits/x". Models from other folders,
    // such as a portrait that is already in use, are left alone.
    constexpr std::string_view FromFar = "models/fighters/";
    const std::string name = renderer.model ? renderer.model->name : "";
    if (!name.starts_with(FromFar)) return;
    auto* finer = AssetLibrary::Current().Load<Model>("models/portraits/" + name.substr(FromFar.size()));
    if (!finer) return;
    // A copy, taken before the model is exchanged, so that the swap can't change what is put back.
    const std::vector<std::shared_ptr<Material>> worn = renderer.Materials();
    renderer.model = finer;
    renderer.Materials() = worn;
}

static void LookAtWinner() {
    if (ArenaManager* arena = ArenaManager::Instance()) arena->ShowWinner();
}

void CharacterEventHandler::OnCharacterGameEnded(const sim::EventCharacterGameEnded&) {
    // The avatar is spared even if it is listed among the parts, because ShowAt and HideBody
    // decide about it later.
    for (const auto& part : onDeathHideObjects)
        if (part && part != avatar) part->SetActive(false);
    const ArenaManager* arena = ArenaManager::Instance();
    if (arena) Object().transform.SetLocalScale(arena->gameEndedCharacterScaling);
    FollowWithCamera(false);
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) ShowFromNear(*renderer);
    LookAtWinner();
    // From here on the handlers for death and game over do nothing, and a pending return no longer
    // brings the camera back to him.
    gameEndedDone = true;
}

// Online the match's last event may still be on its way.
void CharacterEventHandler::ShowAt(Ref<SceneObject> place) {
    // May be called repeatedly with the same place; the cheer and the shout come only once.
    if (placeAfterMatch == place) return;
    // From now on OnLateFrame poses him here in every frame.
    placeAfterMatch = place;
    // Forgets a weapon still in flight, so the next late frame gives it back to him unless an item
    // has taken its place.
    thrownWeapon = nullptr;
    LookAtWinner();
    SetShown(avatar, true);
    Celebrate();
    if (effectsController && effectsController->characterAudio) effectsController->characterAudio->Shout("victory");
}

// He moves as in menus from now on, whatever the simulation makes of him: his opponent may have left.
void CharacterEventHandler::Celebrate() {
    if (!avatar || !entityTemplateRoot) return;
    // Both the simulation's animator and the graph are taken away before the preview plays
    // anything, or they would go on moving the same body.
    entityTemplateRoot->CustomSimAnimator = nullptr;
    if (auto* animator = avatar->GetComponent<Animator>()) animator->graph = {};
    avatar->AddComponent<CharacterPreview>().Cheer();
}

void CharacterEventHandler::HideBody() { SetShown(avatar, false); }

// ---- the rest ----

void CharacterEventHandler::OnCharacterSizeModified(const sim::EventCharacterSizeModified& event) {
    // The size is absolute and not a factor on the last one: after 1.5, a 1 makes him normal
    // again.
    if (characterSizer) characterSizer->transform.SetLocalScale(glm::vec3(event.newSize.ToFloat()));
}

void CharacterEventHandler::OnChangeWeaponVisibility(const sim::EventCharacterWeaponVisibility& event) {
    // Only noted here; ShowWeapons acts on it in the late frame. A pickup sets the same flag, so
    // an event that makes weapons visible also undoes that.
    isItemInTheirPlace = !event.IsVisible;
}

void CharacterEventHandler::OnItemPickup(const sim::EventItemPickup&, Component& itemView) {
    isItemInTheirPlace = true;
    if (itemHoldingHand) itemView.Object().transform.SetPosition(itemHoldingHand->transform.Position());
}

}  // namespace vorlan
