/*
 * Starts or joins a quick match through MatchManager when OnVersusClick is called.
 */
#include "ui/menu/MainMenuManager.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(MainMenuManager, Component, (debug), (OnVersusClick))

void MainMenuManager::OnVersusClick() { MatchManager::Instance()->JoinOrCreateQuickMatch(); }

}  // namespace vorlan
