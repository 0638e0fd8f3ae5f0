#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "engine/devices/InputMap.h"
#include "ui/VorlanButton.h"

#include <optional>
#include <vector>

namespace vorlan {

// Lets players choose their keys and buttons: a press on one waits for the next.
class ControlsSettings : public DebuggableComponent {
public:
    std::vector<std::string> actions;  // as the bindings call them: "Jump", "Horizontal-"
    Ref<SceneObject> wrapper;          // has a line of that name for each, with the buttons "Key" and "Button"

    void OnReset();

private:
    struct Binding {
        std::string action;
        ControlKind kind;
        Ref<VorlanButton> button;
    };

    void OnStart() override;
    void OnFrame() override;
    void WaitFor(size_t index);
    void Show() const;

    std::vector<Binding> bindings;
    std::optional<size_t> waiting;  // for the control of this one
    int64_t waitingSince = 0;       // the frame of the press that began it, which isn't the choice
    std::vector<Subscription> subscriptions;
};

}  // namespace vorlan
