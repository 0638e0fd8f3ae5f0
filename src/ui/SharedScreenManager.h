#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "ui/MenuScreen.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// What surrounds every screen of the menu: the way back, the trail above the title, balances, the tabs at its foot.
class SharedScreenManager : public DebuggableComponent, public SelectReceiver {
public:
    static SharedScreenManager* Instance();

    Ref<SceneObject> header;
    Ref<SceneObject> headerBackground;
    Ref<VorlanButton> backButton;  // its `onClickTween` is how screens slide on the way back
    Ref<VorlanButton> socialButton;
    Ref<VorlanButton> chatButton;      // in its place where friends are already
    ScreenConfiguration screenConfig;  // of the frame itself; popups switch its group off
    Ref<SceneObject> breadCrumpWrapper;
    Ref<Label> historyBreadCrump;    // copied for each crumb; a press leads to its screen
    Ref<Image> breadCrumpSeparator;  // and this between them
    Ref<Label> title;                // shows the last crumb, if it is the current screen
    glm::vec4 historyAfterColor{1};
    glm::vec4 historyActiveColor{1};
    Ref<SceneObject> currencyInformation;
    Ref<SceneObject> homeTab, settingsTab, friendsTab, storeTab;
    Listeners<> OnHomeClicked;
    Ref<MenuScreen> onWayBackTo;  // until that screen is shown

    void OnEnableScreen(MenuScreen* lastScreen, MenuScreen& newScreen);
    void ShowSocialButton(const ScreenConfiguration& config);
    void ShowCurrencyInformation(const ScreenConfiguration& config);
    void SyncFooterBar(const FooterbarConfiguration& footer);
    void UpdateBreadCrump(const MenuScreen& newScreen);

    // Goes back by so many screens and shows only the last of them.
    void GoBack(int steps, bool skipTween);
    void OnBackClicked();  // by the header's button: a second press waits for the first
    void OnBack() { GoBack(1, false); }
    void OnBackClickedUntil(const MenuScreen& menuScreen);  // nothing when it isn't on the way back
    void OnHomeClick() { OnHomeClicked.Call(); }
    void OnSettingsClicked();
    void OnSelect(SceneObject& selected) override;

private:
    void OnLateFrame() override;
    void UpdateHeader(MenuScreen* lastScreen, MenuScreen& newScreen);
    Ref<MenuScreen> LeaveForLast(const MenuScreen* from);
    void Switch(MenuScreen* from, MenuScreen& to, bool skipTween);
    void Leave(std::function<void()> goOn) const;  // once a step back has ended and no question is open
    void OnCrumbClicked(Ref<MenuScreen> screen);
    Routine CRGoBackTo(Ref<MenuScreen> screen);

    std::vector<Subscription> crumbClicks;
};

}  // namespace vorlan
