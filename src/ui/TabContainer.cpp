/*
 * Ties one page to its tab panel. OnCreate looks up the panel above it, and OnEnable announces the
 * page's configuration, or hands over to another tab where the page isn't open to the player.
 */
#include "ui/TabContainer.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "ui/AutoShowSceneObjects.h"
#include "ui/SharedScreenManager.h"
#include "ui/TabPanel.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

VORLAN_COMPONENT(TabContainer, ScreenAbstract, (useScreenConfig, linkedToggle, headerText), (ShowContainer))

void TabContainer::ShowContainer() {
    if (linkedToggle) linkedToggle->InvokeOnToggle();
}

void TabContainer::OnCreate() {
    tabPanel = Object().GetComponentInParents<TabPanel>();
    autoShowSceneObjects = Object().GetComponent<AutoShowSceneObjects>();
    if (!tabPanel)
        ::vorlan::LogWarning("No TabPanel found in any of the parents! Make sure this exist: {0}", Object().name);
}

void TabContainer::OnEnable() {
    if (useScreenConfig) {
        // Returns before the frame and the listeners of Shown hear of a page that can't be used.
        if (!screenConfig.IsOpenToPlayer()) {
            if (tabPanel) tabPanel->ShowTabWithoutInternet();
            return;
        }
        if (SharedScreenManager* frame = SharedScreenManager::Instance()) {
            frame->ShowSocialButton(screenConfig);
            frame->ShowCurrencyInformation(screenConfig);
        }
    }
    // Reached without useScreenConfig, too; only the check and the frame's buttons depend on it.
    ScreenConfiguration::Shown().Call(screenConfig);
}

}  // namespace vorlan
