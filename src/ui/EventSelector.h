#pragma once

#include "engine/controls/EventReceivers.h"
#include "ui/VorlanButton.h"

#include <vector>

namespace vorlan {

enum class EventInputTypes { None, Pause, Cancel };  // named after the buttons of the players' controls
VORLAN_DESCRIBE_ENUM(EventInputTypes, None, Pause, Cancel)

// A key that clicks a button on the screen.
struct EventInputAction {
    EventInputTypes type = EventInputTypes::None;
    Ref<VorlanButton> buttonToClick;
    bool mustBeActive = false;  // only while the player could press the button too

    bool NeedsAction() const;
    void CheckAndExecute() const;
};
VORLAN_DESCRIBE(EventInputAction, (), (type, buttonToClick, mustBeActive))

// Keeps one control of its screen selected for whoever plays without a mouse, and listens to keys that click others.
class EventSelector : public Component, public AnswerReceiver {
public:
    Ref<Selectable> firstSelected;
    Ref<Selectable> untilThen;  // as long as that one can't be used
    std::vector<EventInputAction> eventInputActions;
    Ref<Selectable> lastSelected;  // and selected again after whatever covers the screen

    static bool CanSelect();
    void BeginWith(Selectable& control);  // now, and whenever the screen opens again
    void BeginAnew();
    void BeginWhereLeft() { comesBack = true; }  // this time, before it is enabled
    Selectable* Answer() const override;

private:
    void OnEnable() override;
    void OnFrame() override;
    void Select(Selectable& next) const;
    bool IsMine(const Selectable& control) const;

    Selectable* ToBeginWith() const;

    bool comesBack = false;
};

}  // namespace vorlan
