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
    // Each of their lines has the name of an action, as the bindings call it, and the buttons "Key" and "Button".
    std::vector<Ref<SceneObject>> columns;

    void OnReset();

private:
    struct Binding {
        std::string action;
        ControlKind kind;
        Ref<VorlanButton> button;
    };

    void OnStart() override;
    void OnEnable() override { Show(); }  // keys have other names in another language
    void OnFrame() override;
    void OnDisable() override { EndWait(); }
    void AddBinding(const SceneObject& line, const char* buttonName, ControlKind kind);
    void WaitFor(size_t index);
    void EndWait();
    bool IsWaitOver(ControlKind kind) const;  // without a choice
    void Show() const;

    std::vector<Binding> bindings;
    std::optional<size_t> waiting;  // for the control of this one
    int64_t waitingSince = 0;       // the frame of the press that began it, which isn't the choice
    std::vector<Subscription> subscriptions;
};

}  // namespace vorlan
