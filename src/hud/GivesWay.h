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

// Stands where it is placed whenever it appears, and goes elsewhere if it covers less there. On phones it stays: no
// fighter gets between the thumbs.
class GivesWay : public Component {
public:
    std::vector<PlaceOnScreen> places;    // beside its own
    std::vector<Ref<SceneObject>> signs;  // which are to be read all the time, as long as they are shown
    Ref<SceneObject> subject;             // what it speaks of
    float patience = 0;                   // seconds that it covers what its reader looks at before it goes
    bool staysPut = false;                // until it appears anew

    bool FindPlace();  // whether it covers nothing there

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    PlaceOnScreen Place() const;
    int Covered() const;
    bool HidesSubject() const;
    void StandAt(const PlaceOnScreen& place);

    float coveringFor = 0;  // seconds
};

}  // namespace vorlan
