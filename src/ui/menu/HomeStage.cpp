/*
 * Runs the stage of the menu: a fighter that follows the player's selection, a camera that glides
 * between two places, and the arena around them. Each frame OnFrame looks at the current screen.
 * While that has an ArenaSelectManager, the fighter is hidden, the camera moves over the arena and
 * ShowArena gets the name of the one looked at. Otherwise the name is empty, which brings back the
 * stage's own arena.
 */
#include "ui/menu/HomeStage.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneFile.h"
#include "progression/inventory/InventoryManager.h"
#include "ui/MenuManager.h"
#include "ui/menu/ArenaSelectManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(HomeStage, Component, (debug, preview, arena, camera, overArena), ())

void HomeStage::OnCreate() { cameraHome = camera->transform.LocalPosition(); }

void HomeStage::OnStart() {
    chosen = InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] {
        preview->UpdateUsingSelectedCharacter();
        const std::string_view fighter = EnumName(InventoryManager::Instance()->SelectedCharacter());
        VorlanManager::PlayAudio(Format("event:/voice/{0}/taunt", {fighter}));
    });
}

void HomeStage::OnFrame() {
    constexpr float StepsASecond = 10;
    // At 60 frames a second this is a sixth of the way still left. The limit keeps a frame longer
    // than 0.1 seconds from overshooting.
    const float step = std::min(Time().unscaledDelta * StepsASecond, 1.0f);
    const MenuScreen* screen = MenuScreen::Current();
    const auto* arenas = screen ? screen->Object().GetComponent<ArenaSelectManager>() : nullptr;
    camera->transform.SetLocalPosition(
        glm::mix(camera->transform.LocalPosition(), arenas ? overArena : cameraHome, step));
    preview->characterWrapper->SetActive(!arenas);
    ShowArena(arenas ? arenas->LookedAt() : "");
}

void HomeStage::ShowArena(std::string name) {
    // The stage's own arena needs no loading, so its name counts as none.
    if (EqualsIgnoreCase(name, arena->name)) name.clear();
    // This is called every frame, and an unchanged name must not start the loading again.
    if (std::exchange(shownArena, name) == name) return;
    // Otherwise an earlier arena that is still loading could replace the one wanted now.
    StopRoutine(coming);
    const std::string look = "looks/" + name;
    if (name.empty()) PutInPlace(nullptr);
    else if (AssetLibrary::Current().Contains(look)) coming = StartRoutine(CRShowArena(look));  // not for a random one
}

// What stands there stays until the next one can be drawn.
Routine HomeStage::CRShowArena(std::string look) {
    AssetLibrary& assets = AssetLibrary::Current();
    const auto preparation = assets.Prepare({look});
    co_await Until([&] { return preparation->IsDone(); });
    const auto* next = assets.Load<Template>(look);
    co_await Until([&] { return assets.IsReadyToDraw(); });
    PutInPlace(&Instantiate(*next->object));
}

void HomeStage::PutInPlace(SceneObject* other) {
    if (otherArena) Destroy(otherArena.Get());
    otherArena = other;
    arena->SetActive(!other);
}

}  // namespace vorlan
