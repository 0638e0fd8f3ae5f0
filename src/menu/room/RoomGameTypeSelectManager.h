#pragma once

#include "engine/canvas/Label.h"
#include "sim/records/References.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

// One of the ways to win that a host can choose from.
class RoomGameTypeSelectToggle : public Component {
public:
    Ref<VorlanToggle> toggle;
    Ref<Label> iconText;
    Ref<Label> header;
    Ref<Label> description;
    sim::AbstractGameTypeLink linkedConfig;

    void ShowTexts();  // in the language of now
};

// The popup with all of them.
class RoomGameTypeSelectManager : public Component {
public:
    Ref<SceneObject> wrapper;
    Ref<RoomGameTypeSelectToggle> roomGameTypeSelectToggle;  // copied for each

private:
    void OnEnable() override;
    void CreateElement(const sim::AbstractGameTypeLink& gameType);
    void OnToggled(const sim::AbstractGameTypeLink& gameType);

    std::vector<Ref<RoomGameTypeSelectToggle>> createdElements;
    std::vector<Subscription> choices;
};

}  // namespace vorlan
