#include "ui/menu/HomeStage.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "progression/screens/CharacterInventory.h"
#include "progression/screens/CharacterSelectScreenManager.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(HomeStage, Component, (debug, preview, besideFighters), ())

void HomeStage::OnCreate() {
    home = Object().transform.LocalPosition().x;
    chosen = CharacterInventory::CharacterChosen().Add(
        [this](const CharacterChoice&) { preview->UpdateUsingSelectedCharacter(); });
}

void HomeStage::OnFrame() {
    const MenuScreen* screen = MenuScreen::Current();
    const bool isChoosing = screen && screen->Object().GetComponent<CharacterSelectScreenManager>();
    glm::vec3 place = Object().transform.LocalPosition();
    constexpr float StepsASecond = 10;
    place.x =
        glm::mix(place.x, isChoosing ? besideFighters : home, std::min(Time().unscaledDelta * StepsASecond, 1.0f));
    Object().transform.SetLocalPosition(place);
}

}  // namespace vorlan
