/*
 * Runs the stage behind the home menu: the chosen fighter, the camera that looks at him and the
 * arena around him. Events from the inventory and the backend renew the fighter. In each frame
 * OnFrame looks at the current screen, moves the camera over the arena or back to the fighter, and
 * brings in the arena that is being looked at. It also lets him cheer during the first startup,
 * and answer to presses in the main menu.
 */
#include "menu/home/HomeStage.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/Devices.h"
#include "engine/drawing/TallScreen.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneFile.h"
#include "menu/room/ArenaSelectManager.h"
#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"
#include "ui/MenuManager.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(HomeStage, Component, (debug, preview, arena, camera, overArena, startup, besideQuestion), ())

void HomeStage::OnCreate() {
    // MoveCamera overwrites both place and angle, so what was authored is kept to start from in
    // each frame.
    cameraHome = camera->Object().transform.LocalPosition();
    homeView = camera->fieldOfView;
}

static void Taunt() {
    const std::string_view fighter = EnumName(InventoryManager::Instance()->SelectedCharacter());
    VorlanManager::PlayAudio(Format("event:/voice/{0}/taunt", {fighter}));
}

void HomeStage::OnStart() {
    shownLook = InventoryManager::Instance()->SelectedCharacterGear();
    news.push_back(InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] {
        ShowFighter();
        Taunt();
    }));
    // After a log-in the account's fighters come, and then what they wear.
    const auto lookAgain = [this] {
        // Both answers of the backend lead here, and one that changes nothing he wears doesn't
        // build him again.
        if (InventoryManager::Instance()->SelectedCharacterGear() != shownLook) ShowFighter();
    };
    PlayFabManager& backend = *PlayFabManager::Instance();
    news.push_back(backend.OnInventoryRetrievedFromServer.Add(lookAgain));
    news.push_back(backend.OnCharacterDataRetrievedFromServer.Add([=](CharacterResultWrapper&) { lookAgain(); }));
}

void HomeStage::ShowFighter() {
    shownLook = InventoryManager::Instance()->SelectedCharacterGear();
    preview->UpdateUsingSelectedCharacter();
}

void HomeStage::OnFrame() {
    const MenuScreen* screen = MenuScreen::Current();
    const auto* arenas = screen ? screen->Object().GetComponent<ArenaSelectManager>() : nullptr;
    const bool isAsked = startup->isInitialStartup;
    MoveCamera(arenas, isAsked);
    preview->characterWrapper->SetActive(!arenas);
    ShowArena(arenas ? arenas->LookedAt() : "");
    Cheer(isAsked);
    if (MenuManager::Instance()->InMainMenu()) FeelPresses();
}

// How far it goes to the side for him to stand where the buttons leave room, which keep clear of a notch.
static float BesideNotch(const Camera& camera, float distance) {
    // With insets of 100 on the left and 0 on the right, a screen height of 1080, an angle of 60
    // degrees and a distance of 5, the height seen is about 5.77. The shift is then -50 * 5.77 /
    // 1080, about -0.27.
    const Screen& screen = Engine::Current().screen;
    const float height = 2 * distance * std::tan(glm::radians(camera.fieldOfView) / 2);  // of what it sees there
    return float(screen.insets.right - screen.insets.left) / 2 * height / float(screen.height);
}

// The fighter keeps his place between the buttons.
void HomeStage::MoveCamera(bool showsArena, bool isAsked) {
    // Set first, because BesideNotch reads the angle below.
    camera->fieldOfView = ForTallScreen(homeView);

    constexpr float StepsASecond = 10, HigherWhenTaller = 1.05f;  // so that his feet stay near the lower border
    glm::vec3 beforeHim = isAsked ? besideQuestion : cameraHome;
    beforeHim += glm::vec3(BesideNotch(*camera, -beforeHim.z), HigherWhenTaller * (HowMuchTaller() - 1), 0);
    Transform& place = camera->Object().transform;
    // At 60 frames a second it goes a sixth of the remaining way in each. The limit of 1 keeps a
    // frame longer than a tenth of a second from carrying it past its goal.
    place.SetLocalPosition(glm::mix(place.LocalPosition(), showsArena ? overArena : beforeHim,
        std::min(Time().unscaledDelta * StepsASecond, 1.0f)));
}

void HomeStage::Cheer(bool isAsked) {
    if (isCheering == isAsked) return;
    auto* fighter = preview->characterWrapper->GetComponentInChildren<CharacterPreview>();
    // isCheering stays as it was, so the next frame tries again.
    if (!fighter || !fighter->animator) return;  // he is still on his way
    fighter->animator->Play(isAsked ? "Victory" : "Idle");
    isCheering = isAsked;
}

void HomeStage::FeelPresses() {
    // Together they span a box 1.2 wide, from the wrapper's own height up to 1.8 above it.
    constexpr glm::vec3 Middle{0, 0.9f, 0}, Reach{0.6f, 0.9f, 0};
    auto* fighter = preview->characterWrapper->GetComponentInChildren<CharacterPreview>();
    if (!fighter || !fighter->IsIdle()) return;
    const glm::vec3 place = preview->characterWrapper->transform.Position() + Middle;
    const glm::vec2 middle = camera->WorldToScreen(place),
                    reach = glm::vec2(camera->WorldToScreen(place + Reach)) - middle;
    for (const TouchPoint& touch : Devices::Current().Touches()) {
        const bool isOnHim = glm::all(glm::lessThan(glm::abs(touch.position - middle), reach));
        // Only a press that has just begun counts, and one on a control belongs to that control.
        if (!touch.isNew || !isOnHim || EventSystem::ObjectAt(touch.position)) continue;
        fighter->Flourish();
        Taunt();
    }
}

void HomeStage::ShowArena(std::string name) {
    // The arena that stands here anyway counts as no other one, so it isn't loaded a second time.
    if (EqualsIgnoreCase(name, arena->name)) name.clear();
    if (std::exchange(shownArena, name) == name) return;
    // Otherwise an earlier choice that is still loading could arrive late and replace the newer
    // one.
    StopRoutine(coming);
    const std::string look = "looks/" + name;
    if (name.empty()) PutInPlace(nullptr);
    else if (AssetLibrary::Current().Contains(look)) coming = StartRoutine(CRShowArena(look));  // not for a random one
}

// What stands there stays until the next one can be drawn.
Routine HomeStage::CRShowArena(std::string look) {
    // The look is taken by value, since this goes on after ShowArena's own string is gone.
    AssetLibrary& assets = AssetLibrary::Current();
    const auto preparation = assets.Prepare({look});
    co_await Until([&] { return preparation->IsDone(); });
    const auto* next = assets.Load<Template>(look);
    co_await Until([&] { return assets.IsReadyToDraw(); });
    PutInPlace(&Instantiate(*next->object));
}

// Replaces the arena that was brought in, if there is one; null brings back the stage's own, which
// is only hidden meanwhile.
void HomeStage::PutInPlace(SceneObject* other) {
    if (otherArena) Destroy(otherArena.Get());
    otherArena = other;
    arena->SetActive(!other);
}

}  // namespace vorlan
