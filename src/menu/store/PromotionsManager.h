#pragma once

#include "app/DebuggableComponent.h"
#include "ui/HomePopups.h"

namespace vorlan {

// Shows an offer on Home, once a day of this device and after some videos: the better welcome pack as long as it is sold, then the other one, and
// then what supporters buy, to everybody who isn't one yet.
class PromotionsManager : public DebuggableComponent, public HomePopup {
public:
    std::string welcomePackItemIdx5 = "bundle.pack.welcome.x5";
    std::string welcomePackItemIdx4 = "bundle.pack.welcome.x4";
    Ref<SceneObject> welcomePackx5Popup;
    Ref<SceneObject> welcomePackx4Popup;
    Ref<SceneObject> supporterPacksPopup;

    bool IsDue() const override;
    void OpenOnHome() override;
    bool ComesUnasked() const override { return true; }

private:
    void OnStart() override { StartRoutine(CRCheckForPopup()); }
    void OnFrame() override;
    Routine CRCheckForPopup();
    SceneObject* ChoosePopup() const;

    static inline bool popupChecked = false;  // since the game was started
    bool isNewDay = false;                    // and what is for sale is known
    Ref<SceneObject> openPopup;
    Ref<MenuScreen> openedOver;
};

}  // namespace vorlan
