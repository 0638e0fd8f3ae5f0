/*
 * Plays the welcome once in a run of the game and looks for a newer version at each start of the
 * component. The check is a routine, so the menu doesn't wait for it.
 */
#include "app/StartupManager.h"

#include "app/BackendSession.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(StartupManager, DebuggableComponent, (welcomeAudio, checkGameVersionTimeout), ())

void StartupManager::OnStart() {
    StartRoutine(CRCheckGameVersion());
    if (std::exchange(firstStartup, false)) VorlanManager::PlayAudio(welcomeAudio.Get(), AudioTypes::Voices);
}

Routine StartupManager::CRCheckGameVersion() {
    // Both the session and its version may still be missing, and an empty version counts as
    // unknown.
    auto isKnown = [] {
        const BackendSession* session = BackendSession::Current();
        return session && !session->PlayFabGameVersion().value_or("").empty();
    };
    for (float waited = 0; !isKnown(); waited += Time().delta) {
        // When time runs out the routine ends without a popup, as there is nothing to compare
        // with.
        if (waited >= checkGameVersionTimeout) co_return;
        co_await NextFrame();
    }
    VorlanManager* root = VorlanManager::Instance();
    if (root && !VorlanManager::IsOnNewestVersion()) root->ShowUpdatePopup();
}

}  // namespace vorlan
