#pragma once

#include "app/LocalizedText.h"

namespace vorlan {

// The balloon at the end of the tutorial, which tells how much silver that has brought.
class TutorialCompleted : public DebuggableComponent {
public:
    Ref<LocalizedText> balloonText;  // with "{0}" for the amount

private:
    void OnCreate() override;

    Subscription localized;
};

}  // namespace vorlan
