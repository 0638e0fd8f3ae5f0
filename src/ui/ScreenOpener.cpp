#include "ui/ScreenOpener.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "ui/MenuManager.h"

namespace vorlan {

VORLAN_COMPONENT(ScreenOpener, Component, (), (Open))

void ScreenOpener::Open(std::string name) {
    MenuManager& menu = *MenuManager::Instance();
    SceneObject* screen = menu.Object().Find(name);
    if (!screen) throw std::invalid_argument("the menu has no screen " + name);
    if (screen->GetComponent<MenuScreen>()) menu.TweenObjects(screen, nullptr, {.horizontal = true}, true, true);
    else screen->SetActive(true);
}

}  // namespace vorlan
