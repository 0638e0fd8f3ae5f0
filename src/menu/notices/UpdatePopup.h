#pragma once

#include "app/DebuggableComponent.h"
#include "ui/VorlanButton.h"

#include <string>

namespace vorlan {

// Tells that there is a newer version, and leads to it where the device has a store.
class UpdatePopup : public DebuggableComponent {
public:
    Ref<SceneObject> popup;
    Ref<VorlanButton> gotoStoreButton;

    void ShowUpdatePopup();
    static std::string GetGotoStoreUrl();  // empty where there is none

private:
    void OnCreate() override;

    Subscription asked;  // by whoever finds the game too old
};

}  // namespace vorlan
