/*
 * Works out how a screen slides and whether the player may enter it, and holds the one list of
 * listeners for shown screens.
 */
#include "ui/ScreenConfiguration.h"

#include "app/BackendSession.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"

namespace vorlan {

float TweenConfiguration::Duration() const {
    if (duration != 0) return float(duration);
    const VorlanManager* game = VorlanManager::Instance();
    return float(game ? game->MenuConfig.defaultTweenDuration : MenuConfiguration().defaultTweenDuration);
}

glm::vec2 TweenConfiguration::GetDirection(bool forward) const {
    const float way = forward ? 1 : -1;
    // With only horizontal set, forward gives (1, 0) and back gives (-1, 0); an axis that is off
    // stays 0.
    return {horizontal ? way : 0, vertical ? way : 0};
}

void ScreenConfiguration::EnableCanvasGroup() {
    if (!canvasGroup) return;
    canvasGroup->interactable = true;
    onCanvasGroupEnableCallback.Invoke();
}

bool ScreenConfiguration::IsOpenToPlayer() const {
    VorlanManager* game = VorlanManager::Instance();
    BackendSession* session = accountRequired ? BackendSession::Current() : nullptr;
    // The order decides the answer: only the first check that fails acts, so without internet the
    // player hears nothing of account or version.
    if (internetRequired && !VorlanManager::HasInternet()) {
        if (game) SetShown(game->noInternetPopup, true);
    } else if (session && session->CheckAccountBanned()) {
        return false;
    } else if (session && !session->LoggedIn()) {
        session->ShowUnableToConnect();
    } else if (game && newestVersionRequired && !VorlanManager::IsOnNewestVersion()) {
        game->ShowUpdatePopup();
    } else {
        return true;
    }
    return false;
}

Listeners<const ScreenConfiguration&>& ScreenConfiguration::Shown() {
    // Built at the first call, so it is there for whoever subscribes first.
    static Listeners<const ScreenConfiguration&> listeners;
    return listeners;
}

}  // namespace vorlan
