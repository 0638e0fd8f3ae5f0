#include "ui/menu/MainMenuManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneLoad.h"

namespace vorlan {

VORLAN_COMPONENT(MainMenuManager, Component, (debug), (OnVersusClick))

void MainMenuManager::OnVersusClick() { LoadSceneAsync("scenes/ruin"); }

}  // namespace vorlan
