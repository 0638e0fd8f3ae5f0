#pragma once

#include "engine/canvas/Label.h"
#include "services/rooms/Room.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

// Leads to the rooms of another region.
class ServerSelectButton : public Component {
public:
    Ref<VorlanToggle> toggle;
    Ref<Label> serverNameText;

    void Initialise(CloudRegionCode itsRegion, ToggleGroup& group, const std::string& keyPrefix);
    void Mark();  // as the one whose rooms are shown
    void OnToggled();

private:
    CloudRegionCode region = CloudRegionCode::none;
};

}  // namespace vorlan
