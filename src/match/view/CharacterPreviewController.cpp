/*
 * Puts fighters on a menu's platform, dresses them and turns the platform slowly. Requests go
 * through UpdateCharacter, which stops the one before, waits for the delay, loads the fighter's
 * assets and then spawns him with his companions. With several fighters to show, the routine keeps
 * changing between them until it is stopped. currentConfig names the fighter of the last completed
 * update, while spawnedCharacters holds the models that stand there now.
 */
#include "match/view/CharacterPreviewController.h"

#include "app/AssetBundleManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/GearController.h"
#include "player/inventory/InventoryManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterPreviewController, Component,
    (debug, characterWrapper, shadow, rotationSpeed, delayRotationInSeconds, resetRotation, resetOnDisable,
        keepCurrentConfig, applyScaling, useSelectedCharacter, previewLight, syncCharacterLayerWithPreview, audioEvent,
        dropsIn, greeting, showMultipleCharacters, linkedPlatformParticles, useStaticCharacterPreview,
        staticCharacterPreview),
    (UpdateUsingSelectedCharacter, ResetPreview))

void CharacterPreviewController::OnCreate() {
    // The colour of the first system stands for all of them when ResetPreview restores it.
    if (!linkedPlatformParticles.empty() && linkedPlatformParticles[0])
        defaultColor = linkedPlatformParticles[0]->startColour;
    // The wrapper's parent is the platform that turns, so the wrapper must have one. Face measures
    // from this rotation.
    if (characterWrapper) startRotation = characterWrapper->Parent()->transform.LocalRotation();
}

void CharacterPreviewController::OnStart() {
    // The 0 is an int and so chooses the overload that counts frames; 0.0f would choose seconds.
    if (useStaticCharacterPreview && !staticCharacterPreview.characters.empty())
        UpdateCharacter(staticCharacterPreview, 0);
}

void CharacterPreviewController::OnEnable() {
    if (useSelectedCharacter) UpdateUsingSelectedCharacter();
}

void CharacterPreviewController::OnDisable() {
    // Once it is forgotten, Shows answers no, and the same fighter may drop in again at the next
    // request.
    if (!keepCurrentConfig) currentConfig = nullptr;
    if (resetOnDisable) ResetPreview();
}

void CharacterPreviewController::OnFrame() {
    // The platform rests while all of them are busy with a greeting or a flourish; one idle
    // fighter is enough to turn it.
    auto isIdle = [](const Ref<CharacterPreview>& shown) { return shown && shown->IsIdle(); };
    if (currentRotateDelay >= delayRotationInSeconds && std::ranges::any_of(spawnedCharacters, isIdle)) {
        Transform& platform = characterWrapper->Parent()->transform;
        // Scaled by the frame's time: 30 degrees a second make 0.6 degrees in a frame of 0.02
        // seconds.
        const float angle = glm::radians(rotationSpeed * Time().delta);
        platform.SetLocalRotation(platform.LocalRotation() * glm::angleAxis(angle, glm::vec3(0, 1, 0)));
    }
    currentRotateDelay += Time().delta;
}

const CharacterConfig* CharacterPreviewController::CurrentConfig() const { return currentConfig.Get(); }

bool CharacterPreviewController::Shows(const CharacterConfig& character) const {
    // The configuration alone isn't enough, since ResetPreview removes the models but keeps it.
    return currentConfig == &character && !spawnedCharacters.empty();
}

// The wait before turning plus one full turn: a delay of 2 seconds at 45 degrees a second gives 2
// + 8 = 10. A platform that doesn't turn gets 10 seconds instead of a division by zero.
float CharacterPreviewController::FullRotationInTime() const {
    return delayRotationInSeconds + (rotationSpeed != 0 ? 360 / rotationSpeed : 10);
}

void CharacterPreviewController::UpdateCharacter(CharacterPreviewUpdate update, int delayInFrames) {
    // Only the newest request may go on. An older one that is still loading would otherwise put
    // its fighter on the platform later.
    StopRoutine(newestRequest);
    newestRequest = StartRoutine(CRUpdate(std::move(update), WaitForFrames(delayInFrames)));
}

void CharacterPreviewController::UpdateCharacter(CharacterPreviewUpdate update, float delayInSeconds) {
    StopRoutine(newestRequest);
    newestRequest = StartRoutine(CRUpdate(std::move(update), Seconds(delayInSeconds)));
}

void CharacterPreviewController::UpdateCharacterUsingPlayerConfig(const sim::PlayerConfig& player, int delayInFrames) {
    // Somebody who hasn't chosen yet leaves the platform as it is.
    if (player.Character.empty()) return;
    CharacterPreviewUpdate update{.characters = {player.CharactersAsEnum()},
        .showLockedPalettes = true,
        .colorPalette = player.ColorPaletteIndex,
        .particleColor = VorlanManager::TeamConfigurationOf(player.TeamId).color,
        .applyActiveGear = true};
    // Without a skin the index stays unset, and SpawnCharacter then colours him by the palette.
    if (player.SkinIndex.HasValue) update.skinIndex = player.SkinIndex.Value;
    update.activeGear.HeadGearItemId = player.GearConfig.HeadGearItemId;
    update.activeGear.WeaponItemId = player.GearConfig.WeaponGearItemId;
    update.activeGear.BackItemId = player.GearConfig.BackGearItemId;
    UpdateCharacter(std::move(update), delayInFrames);
}

void CharacterPreviewController::UpdateUsingSelectedCharacter() {
    StartRoutine([this]() -> Routine {
        // May be called before the inventory exists. The request is made only after the wait and
        // then replaces the one in progress, like any other.
        co_await Until([] { return InventoryManager::Instance() != nullptr; });
        UpdateCharacter(
            {.characters = {InventoryManager::Instance()->SelectedCharacter()}, .autoRetrieveInventoryGear = true}, 0);
    });
}

// One routine serves delays in frames and in seconds. Nothing is removed before the delay is over,
// so the previous fighter stays in view until then.
template <class Delay>
Routine CharacterPreviewController::CRUpdate(CharacterPreviewUpdate update, Delay delay) {
    co_await std::move(delay);
    co_await CRUpdateCharacterPreview(std::move(update));
}

Routine CharacterPreviewController::CRUpdateCharacterPreview(CharacterPreviewUpdate update) {
    if (update.characters.size() < 2 || !showMultipleCharacters) {
        // At least one fighter is required; at() throws on an empty list.
        co_await CRUpdateCharacter(update.characters.at(0), update, true);
        co_return;
    }
    // Draws from all but the last one shown: after B out of A, B and C, the next comes from A and
    // C, so nobody appears twice in a row. The loop has no end of its own and runs until its
    // request is stopped.
    for (std::vector<sim::Characters> others = update.characters;;) {
        const sim::Characters next = GetRandomElement(others);
        co_await CRUpdateCharacter(next, update, true);
        co_await Seconds(FullRotationInTime());
        others = update.characters;
        std::erase(others, next);
    }
}

void CharacterPreviewController::Face(bool away) {
    constexpr float HalfAway = -100;  // so that his face is still seen
    const glm::quat turn = glm::angleAxis(glm::radians(away ? HalfAway : 0), glm::vec3(0, 1, 0));
    // Starts from the first rotation and not from the present one, so repeated calls don't add up.
    characterWrapper->Parent()->transform.SetLocalRotation(startRotation * turn);
}

// A fighter may bring others, who stand beside him.
Routine CharacterPreviewController::CRUpdateCharacter(
    sim::Characters character, CharacterPreviewUpdate update, bool fullUpdate) {
    update.SetActiveColorPalette();
    // Each call works on its own copy of the update, so companions and the next fighter of a
    // series get the gear that the inventory holds for them. That gear also decides their palette
    // and skin.
    if (update.autoRetrieveInventoryGear) {
        update.activeGear = InventoryManager::Instance()->GetCharacterGear(character);
        update.colorPalette = update.activeGear.ColorPaletteIndex;
        update.skinIndex = SkinIndexOf(update.activeGear);
        update.applyActiveGear = true;
    }
    // Companions come with fullUpdate false, or they would remove the fighter whom they accompany.
    if (fullUpdate) {
        RemoveCharacters();
        // A platform that doesn't turn by itself is set straight each time, whatever resetRotation
        // says.
        if (resetRotation || rotationSpeed == 0) Face(update.showsBack);
    }
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    const CharacterSkinConfig* skin = config && update.skinIndex ? config->GetSkin(*update.skinIndex) : nullptr;
    // Has to finish before SpawnCharacter, which looks for the preview in the loaded bundles.
    co_await AssetBundleManager::Instance()->CRLoadCharacter(character, skin ? skin->name : "");
    if (!config || !SpawnCharacter(*config, update)) co_return;
    if (!audioEvent.empty()) VorlanManager::PlayAudio(audioEvent, this);
    // Companions stop here, so their own companions aren't brought along, and two who name each
    // other can't go on for ever.
    if (!fullUpdate) co_return;
    UpdateParticle(update.particleColor);
    for (const Ref<CharacterConfig>& companion : config->subCharacterConfig)
        if (companion) co_await CRUpdateCharacter(companion->characterName, update, false);
    currentRotateDelay = 0;
    // Set last, because SpawnCharacter compares with the previous fighter to decide whether this
    // one drops in.
    currentConfig = const_cast<CharacterConfig*>(config);
}

static void SetLayer(SceneObject& object, Layer layer) {
    object.layer = layer;
    for (SceneObject* child : object.Children()) SetLayer(*child, layer);
}

static const Template* PreviewOf(const CharacterConfig& config, const CharacterSkinConfig* skin) {
    // A skin may have a preview of its own; if not, the fighter's usual one is used.
    const CharacterSkinAssetConfig* skinAssets = skin ? skin->GetSkinAssetConfig(config.characterName) : nullptr;
    if (const Template* preview = skinAssets ? skinAssets->preview.Get() : nullptr) return preview;
    const CharacterAssetConfig* assets = config.CharacterAssetConfig();
    return assets ? assets->characterPreview.Get() : nullptr;
}

CharacterPreview* CharacterPreviewController::SpawnCharacter(
    const CharacterConfig& config, const CharacterPreviewUpdate& update) {
    const CharacterSkinConfig* skin = update.skinIndex ? config.GetSkin(*update.skinIndex) : nullptr;
    const Template* preview = PreviewOf(config, skin);
    if (!preview) {
        ::vorlan::LogError(
            "Character: {0} could not be found with skin: {1}! Make sure to have it inside the loaded asset bundles!",
            EnumName(config.characterName), update.skinIndex ? std::to_string(*update.skinIndex) : "");
        // By now the old models have been removed, so the platform stays empty.
        return nullptr;
    }
    SceneObject& model = Instantiate(*preview->object, characterWrapper.Get());
    auto* shown = model.GetComponent<CharacterPreview>();
    // A template without the component gets one with its default values.
    if (!shown) shown = &model.AddComponent<CharacterPreview>();
    spawnedCharacters.emplace_back(shown);
    SetShown(shadow, true);
    shown->Stand(applyScaling);
    // A new request for the same fighter, for instance after a change of gear, doesn't let him
    // fall again.
    if (dropsIn && currentConfig != &config) shown->DropIn();
    // Comes after Stand, which starts the idle pose and would replace the greeting.
    if (!greeting.empty() && shown->animator) shown->animator->Play(greeting);
    // A skin keeps its own colours; the palette is only for fighters without one.
    if (!update.skinIndex) shown->UpdateColorPalette(config, update.colorPalette, update.showLockedPalettes);
    if (update.applyActiveGear) {
        const InventoryActiveCharacterGear& gear = update.activeGear;
        model.AddComponent<CharacterGearController>().Wear(
            config.characterName, gear.HeadGearItemId, gear.WeaponItemId, gear.BackItemId);
    }
    // Done after the gear has been put on, so that parts attached by then change their layer too.
    if (syncCharacterLayerWithPreview) SetLayer(model, Object().layer);
    const auto* colours = config.GetColorPalette(update.colorPalette, {}, update.showLockedPalettes);
    // The skin's colour goes before the palette's. With neither, the light keeps what the last
    // fighter gave it.
    if (previewLight && skin) previewLight->rimColour = skin->previewLightColor;
    else if (previewLight && colours) previewLight->rimColour = colours->previewLightColor;
    return shown;
}

void CharacterPreviewController::UpdateColorPalette(int colorPalette, bool showLocked) {
    // Has no effect before a full update has set the configuration.
    for (const Ref<CharacterPreview>& shown : spawnedCharacters)
        if (shown && currentConfig) shown->UpdateColorPalette(*currentConfig, colorPalette, showLocked);
}

void CharacterPreviewController::UpdateParticle(glm::vec4 particleColor) {
    for (const Ref<ParticleSystem>& particles : linkedPlatformParticles)
        if (particles) particles->startColour = particleColor;
}

void CharacterPreviewController::RemoveCharacters() {
    // A reference may be empty if its model has gone in the meantime.
    for (const Ref<CharacterPreview>& shown : spawnedCharacters)
        if (shown) Destroy(&shown->Object());
    spawnedCharacters.clear();
    SetShown(shadow, false);
}

void CharacterPreviewController::ResetPreview() {
    // Stopped first, or a request that is still loading would bring a fighter back after the
    // platform was cleared.
    StopRoutine(newestRequest);
    RemoveCharacters();
    UpdateParticle(defaultColor);
}

}  // namespace vorlan
