#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

#include <string>

namespace vorlan {

// Who a player is, wherever one is shown: his picture, a border for what he has spent, his name. Every part is optional.
class PlayerIcon : public DebuggableComponent {
public:
    bool usePlayerInformation = false;  // shows the player at this device, and follows his name
    Ref<Image> icon;
    Ref<Image> border;
    Ref<Label> playerName;
    Ref<Label> playerId;
    Ref<SceneObject> editPlayerNameButton;  // only on the player's own

    void UpdateUsingConfig(Sprite* iconSprite, uint32_t valueToDate, const std::string& name, const std::string& id);
    void ResetIcon() { UpdateUsingConfig(nullptr, 0, "", ""); }
    bool IsPlayerAccount() const;

protected:
    void OnStart() override;

private:
    void ShowOwnAccount();

    std::string accountId;  // of the player shown
    Subscription loggedIn, nameChanged;
};

}  // namespace vorlan
