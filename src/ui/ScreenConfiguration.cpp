#include "ui/ScreenConfiguration.h"

#include "app/VorlanManager.h"

namespace vorlan {

float TweenConfiguration::Duration() const {
    if (duration != 0) return float(duration);
    const VorlanManager* game = VorlanManager::Instance();
    return float(game ? game->MenuConfig.defaultTweenDuration : MenuConfiguration().defaultTweenDuration);
}

glm::vec2 TweenConfiguration::GetDirection(bool forward) const {
    const float way = forward ? 1 : -1;
    return {horizontal ? way : 0, vertical ? way : 0};
}

void ScreenConfiguration::EnableCanvasGroup() {
    if (!canvasGroup) return;
    canvasGroup->interactable = true;
    onCanvasGroupEnableCallback.Invoke();
}

Listeners<const ScreenConfiguration&>& ScreenConfiguration::Shown() {
    static Listeners<const ScreenConfiguration&> listeners;
    return listeners;
}

}  // namespace vorlan
