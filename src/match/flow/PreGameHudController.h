#pragma once

#include "engine/canvas/Label.h"

namespace vorlan {

// Lies over the arena while a quick or ranked room fills.
class PreGameHudController : public Component {
public:
    Ref<SceneObject> playersInRoom;     // of a quick room
    Ref<SceneObject> countdown;         // the same
    Ref<SceneObject> eloRatingWrapper;  // of a ranked room: which ratings are looked for
    Ref<Label> eloRatingText;

private:
    void OnEnable() override;
};

}  // namespace vorlan
