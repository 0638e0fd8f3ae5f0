#pragma once

#include "engine/controls/EventReceivers.h"
#include "ui/ScreenAbstract.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// Opens over the current screen, which can't be used meanwhile.
class PopupScreen : public ScreenAbstract, public CancelReceiver {
public:
    bool disableSharedMenuCanvasGroup = true;  // the frame around the screen too
    Ref<VorlanButton> closeButton;             // for which the key to go back stands
    Ref<CanvasGroup> inPlaceOf;                // of another popup: it isn't seen meanwhile
    Ref<Graphic> ground;                       // darkens all that it covers

    void OnCancel() override;
    const Selectable* CancelControl() const override { return closeButton.Get(); }
    void OnPressBeside();     // closes it if it has a button for that
    glm::vec3 Shade() const;  // what its ground makes of white

private:
    void OnEnable() override;
    void OnDisable() override;
    void LieBefore(const SceneObject& other);
    Routine CRBlockWhatIsBelow();
    void CheckAndDisableCanvasGroupCurrentScreen(ScreenAbstract* screen);
    CanvasGroup* SharedScreenCanvasGroup() const;
    void BlockFrame() const;
    void FreeFrame() const;
    static PopupScreen* Uppermost();  // of all that are open

    std::vector<Ref<ScreenAbstract>> canvasGroupDisabled;  // screens that this popup has blocked
};

}  // namespace vorlan
