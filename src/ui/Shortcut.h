#pragma once

#include "engine/controls/Button.h"

namespace vorlan {

// A controller's button that presses the one on its object, wherever the selection is.
class Shortcut : public Component {
public:
    std::string action;  // as the input bindings call it

    Button* Target() const;  // none while it can't be pressed

private:
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override { wasThere = false; }

    bool wasThere = false;  // before this frame: else the player has pressed something else
};

}  // namespace vorlan
