/*
 * Gives an indicator the background colour and the sprite that the theme in the game's menu
 * configuration holds for on and off.
 */
#include "ui/UITheme.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_ASSET(UITheme, Asset, (enabledBackgroundColor, enabledSprite, disabledBackgroundColor, disabledSprite))
VORLAN_COMPONENT(ThemedEnabledIndicator, Component, (background, icon), (UpdateUsingTheme))

UITheme* UITheme::Instance() {
    const VorlanManager* game = VorlanManager::Instance();
    return game ? dynamic_cast<UITheme*>(game->MenuConfig.theme.Get()) : nullptr;
}

void ThemedEnabledIndicator::UpdateUsingTheme(bool isOn) {
    isEnabled = isOn;
    const UITheme* theme = UITheme::Instance();
    // The state is already stored by now. Without a game, or with a theme of another type, the
    // images stay as they are.
    if (!theme) return;
    if (background) background->colour = isOn ? theme->enabledBackgroundColor : theme->disabledBackgroundColor;
    if (icon) icon->sprite = isOn ? theme->enabledSprite : theme->disabledSprite;
}

}  // namespace vorlan
