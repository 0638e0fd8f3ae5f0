#pragma once

#include "engine/canvas/Label.h"
#include "ui/ScreenConfiguration.h"
#include "ui/SlideShowController.h"
#include "ui/TabContainer.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

// Pages behind a row of tabs.
class TabPanel : public Component {
public:
    Ref<ToggleGroup> tabs;  // on or above the tabs
    bool onEnableAlwaysSetToInitialIndex = false;
    int currentIndex = 0;  // at first the tab to begin with
    Ref<Label> header;
    SceneEvent<int> OnTabChange;
    TweenConfiguration tween;
    SlideShowController slideShow;
    bool skipOnEnableSetActiveTab = false;

    Ref<TabContainer> ActiveTab;
    std::vector<Ref<VorlanToggle>> toggles;  // collected once
    int previousIndex = 0;

    void SetActiveTab(int index);
    void SetActiveTab(VorlanToggle* toggle);
    void SetActiveTab(TabContainer* container);
    void SetActiveTab(SceneObject* tab);
    void MoveTabBack() { SetActiveTab(previousIndex); }
    void OnShowNextTab();
    void OnShowPreviousTab();
    VorlanToggle* Beside(int way) const;  // the tab that a controller's shoulder button leads to, or none
    void ShowTabWithoutInternet();        // the previous one, or the first that needs none

private:
    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;
    void GetTabs();
    void OnChange(int newIndex);
    bool Activate(int index);
    void Slide(int newIndex, int oldIndex);
    void RefuseTab(VorlanToggle& toggle);
    void ShowOnly(VorlanToggle& toggle);

    int initialIndex = 0;
    std::vector<Subscription> changes;
};

}  // namespace vorlan
