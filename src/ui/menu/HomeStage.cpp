#include "ui/menu/HomeStage.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "progression/inventory/InventoryManager.h"
#include "progression/screens/CharacterSelectScreenManager.h"
#include "ui/MenuManager.h"
#include "ui/menu/ArenaSelectManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(HomeStage, Component, (debug, preview, besideFighters, camera, overArena), ())

void HomeStage::OnCreate() {
    home = Object().transform.LocalPosition().x;
    cameraHome = camera->transform.LocalPosition();
}

void HomeStage::OnStart() {
    chosen = InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] {
        preview->UpdateUsingSelectedCharacter();
        const std::string_view fighter = EnumName(InventoryManager::Instance()->SelectedCharacter());
        VorlanManager::PlayAudio(Format("event:/voice/{0}/taunt", {fighter}));
    });
}

template <class Manager>
static bool IsShown() {
    const MenuScreen* screen = MenuScreen::Current();
    return screen && screen->Object().GetComponent<Manager>();
}

// Screens may be narrow or wide.
float HomeStage::PlaceAt(float partOfScreen) const {
    const auto* view = camera->GetComponent<Camera>();
    const glm::vec3 middle = Object().transform.Position() * glm::vec3(0, 1, 1);
    const float start = view->WorldToViewport(middle).x;
    return (partOfScreen - start) / (view->WorldToViewport(middle + glm::vec3(1, 0, 0)).x - start);
}

void HomeStage::OnFrame() {
    constexpr float StepsASecond = 10;
    const float step = std::min(Time().unscaledDelta * StepsASecond, 1.0f);
    auto glide = [step](SceneObject& object, glm::vec3 goal) {
        object.transform.SetLocalPosition(glm::mix(object.transform.LocalPosition(), goal, step));
    };
    const bool isArenaShown = IsShown<ArenaSelectManager>();
    glm::vec3 place = Object().transform.LocalPosition();
    place.x = IsShown<CharacterSelectScreenManager>() ? PlaceAt(besideFighters) : home;
    glide(Object(), place);
    glide(*camera, isArenaShown ? overArena : cameraHome);
    preview->characterWrapper->SetActive(!isArenaShown);
}

}  // namespace vorlan
