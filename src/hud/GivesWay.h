#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

struct PlaceOnScreen {
    glm::vec2 anchor{0.5f};  // sideways also the pivot, so that it touches the same edge however wide it is
    glm::vec3 anchoredPosition{0};
};
VORLAN_DESCRIBE(PlaceOnScreen, (), (anchor, anchoredPosition))

// Stands where it is placed whenever it appears, and goes elsewhere if it covers fewer fighters there. On
// phones it stays: no fighter gets between the thumbs.
class GivesWay : public Component {
public:
    std::vector<PlaceOnScreen> places;  // beside its own
    Ref<SceneObject> clock;             // which is to be read all the time, as long as it is shown
    bool staysPut = false;              // until it appears anew

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void FindPlace();
    PlaceOnScreen Place() const;
    int Covered() const;
    void StandAt(const PlaceOnScreen& place);
};

}  // namespace vorlan
