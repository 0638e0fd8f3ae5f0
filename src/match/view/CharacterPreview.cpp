/*
 * Animates a fighter outside the simulation. Stand places him and starts the idle pose, and DropIn
 * lets him fall onto that place over the following frames. A countdown in OnFrame starts a random
 * move whenever it runs out while he is idle. Cheer marks him as a winner, which shortens the
 * waits and leaves cheering as his only move.
 */
#include "match/view/CharacterPreview.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/GearController.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace vorlan {

VORLAN_COMPONENT(CharacterPreview, Component, (debug, animator, forceApplyScaling, offset, rotation, scale), ())

// Several who stand side by side don't move as one.
float CharacterPreview::SomePatience() const { return RandomFloat(3, hasWon ? 5 : 10); }

void CharacterPreview::OnCreate() {
    if (!animator) animator = Object().GetComponentInChildren<Animator>();
    patience = SomePatience();
}

void CharacterPreview::Flourish() {
    // Renewed before the check, so a fighter who is busy is asked again only after another wait
    // and not in every frame.
    patience = SomePatience();
    if (!IsIdle()) return;
    std::vector<const char*> moves{"Cheer"};
    if (!hasWon) moves.insert(moves.end(), {"Jab2", "Jab3"});  // a winner's would reach into the results
    animator->CrossFade(GetRandomElement(moves), 0.12f);
}

void CharacterPreview::Cheer() {
    constexpr float Cheering = 2.5f;  // seconds
    hasWon = true;
    patience = Cheering;
    if (animator) animator->Play("Cheer");
}

void CharacterPreview::Stand(bool applyScaling) {
    Transform& place = Object().transform;
    place.SetLocalPosition({offset.x, 0, offset.z});
    place.SetLocalRotation(glm::quat(glm::radians(rotation)));
    // Remembered because Fall multiplies its squash onto it.
    size = applyScaling || forceApplyScaling ? scale : glm::vec3(1);
    place.SetLocalScale(size);
    if (animator) animator->Play("Idle");
}

static constexpr float FallSeconds = 0.2f, SquashSeconds = 0.2f;

void CharacterPreview::DropIn() { dropping = FallSeconds + SquashSeconds; }

void CharacterPreview::OnFrame() {
    if (dropping > 0) Fall();
    patience -= Time().delta;
    if (patience <= 0) Flourish();
}

void CharacterPreview::Fall() {
    const float before = std::exchange(dropping, std::max(dropping - Time().unscaledDelta, 0.0f));
    // True only in the frame that crosses from falling to squashing, so the landing sounds once.
    if (before > SquashSeconds && dropping <= SquashSeconds) VorlanManager::PlayAudio("event:/character/land");
    constexpr float Height = 1.2f, Flatter = 0.14f, Wider = 0.08f;
    // With 0.3 seconds left, half the fall is over and he is 1.2 * (1 - 0.25) = 0.9 high, as the
    // square makes him speed up.
    const float fallen = 1 - std::max(dropping - SquashSeconds, 0.0f) / FallSeconds;
    // Stays at zero while he falls, since the ratio is capped at 1. With 0.1 seconds left it
    // peaks, at 0.86 of his height and 1.08 of his width, and at 0 he has his normal size again.
    const float squash = std::sin(glm::pi<float>() * std::min(dropping / SquashSeconds, 1.0f));
    Transform& place = Object().transform;
    place.SetLocalPosition({offset.x, Height * (1 - fallen * fallen), offset.z});
    place.SetLocalScale(size * glm::vec3(1 + Wider * squash, 1 - Flatter * squash, 1 + Wider * squash));
}

bool CharacterPreview::IsIdle() const { return animator && animator->StateName() == "Idle"; }

void CharacterPreview::UpdateColorPalette(const CharacterConfig& config, int colorPalette, bool showLocked) {
    const CharacterColorPalettes* palette = config.GetColorPalette(colorPalette, {}, showLocked);
    const Palette* materials = palette ? palette->materials.Get() : nullptr;
    if (materials) WearColours(Object(), *materials);
}

}  // namespace vorlan
