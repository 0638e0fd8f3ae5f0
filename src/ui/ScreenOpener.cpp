/*
 * Shows a screen by its name. With a menu it searches below the menu's object, and a MenuScreen
 * slides in through LeaveFor. Without one it looks on this object's canvas and makes the popup
 * from its template if need be.
 */
#include "ui/ScreenOpener.h"

#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneFile.h"
#include "ui/MenuManager.h"

namespace vorlan {

VORLAN_COMPONENT(ScreenOpener, Component, (), (Open))

void ScreenOpener::Open(std::string name) {
    MenuManager* menu = MenuManager::Instance();
    SceneObject* screen = menu ? menu->Object().Find(name) : FindPopupOverMatch(name);
    if (!screen) throw std::invalid_argument("there is no screen " + name);
    if (menu && screen->GetComponent<MenuScreen>()) MenuManager::LeaveFor([=] { menu->SlideTo(*screen); });
    else screen->SetActive(true);
}

void ScreenOpener::OnDisable() {
    if (overMatch) overMatch->SetActive(false);
}

SceneObject* ScreenOpener::FindPopupOverMatch(const std::string& name) {
    SceneObject& canvas = Canvas::Of(Object())->Object();
    // A child found by that name is used again, so a second call makes no second copy. Either way
    // OnDisable can hide it later.
    if (SceneObject* made = canvas.Find(name)) return (overMatch = made).Get();
    const auto* original = AssetLibrary::Current().Load<Template>("menu/" + name);
    if (!original) return nullptr;
    SceneObject& made = Instantiate(*original->object, &canvas);
    if (auto* popup = made.GetComponent<PopupScreen>()) popup->inPlaceOf = Object().GetComponent<CanvasGroup>();
    return (overMatch = made).Get();
}

}  // namespace vorlan
