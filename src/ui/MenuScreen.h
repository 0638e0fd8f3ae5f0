#pragma once

#include "engine/controls/Button.h"
#include "engine/controls/EventReceivers.h"
#include "ui/ScreenAbstract.h"

#include <functional>

namespace vorlan {

// A full page. One is shown at a time, and most can be come back to.
class MenuScreen : public ScreenAbstract, public SelectReceiver, public CancelReceiver {
public:
    SceneEvent<> onBackClick;  // after a step back has left it
    SceneEvent<> onEnableCallback;
    Ref<SceneObject> lastSelectedElement;
    Ref<Button> wayOut;        // what a step back presses where the frame has no button for it
    Ref<MenuScreen> overview;  // of all that this screen shows one of
    // Before somebody goes back from it: then the answer goes on.
    std::function<bool(std::function<void()> goOn)> AsksFirst;
    bool asksOnEveryWay = false;  // also before another screen takes its place

    static MenuScreen* Current();
    bool ShowInBreadCrump() const;
    bool ShowAfterInBreadCrump() const;

    void OnCancel() override;
    const Selectable* CancelControl() const override;
    void OnSelect(SceneObject& selected) override { lastSelectedElement = selected; }

private:
    void OnStart() override;
    void OnEnable() override;
    void OnEnableCanvasGroup();
    Button* WayBack() const;
    Routine CRReportWhenMenuExists();
    Routine CRSelectLastElement();

    Subscription groupEnabled;
};

}  // namespace vorlan
