#pragma once

#include "engine/controls/Selectable.h"
#include "engine/objects/SceneEvent.h"

namespace vorlan {

class Button : public Selectable {
public:
    SceneEvent<> onClick;

    void Click() { OnClick(); }  // as if a player had

protected:
    void OnClick() override { onClick.Invoke(); }
};

}  // namespace vorlan
