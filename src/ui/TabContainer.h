#pragma once

#include "ui/ScreenAbstract.h"

namespace vorlan {

class AutoShowSceneObjects;
class TabPanel;
class VorlanToggle;

// One page of a panel with tabs.
class TabContainer : public ScreenAbstract {
public:
    bool useScreenConfig = false;    // it changes the frame around the screen, as a screen does
    Ref<VorlanToggle> linkedToggle;  // its tab
    std::string headerText;
    Ref<AutoShowSceneObjects> autoShowSceneObjects;
    Ref<TabPanel> tabPanel;

    void ShowContainer();

private:
    void OnCreate() override;
    void OnEnable() override;
};

}  // namespace vorlan
