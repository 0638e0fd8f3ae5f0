#pragma once

#include "app/DebuggableComponent.h"

namespace vorlan {

// The screen that everything begins from.
class MainMenuManager : public DebuggableComponent {
public:
    void OnVersusClick();
};

}  // namespace vorlan
