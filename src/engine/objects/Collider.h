#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

// A box that takes part in contacts. When another one comes into a trigger, the components beside the trigger hear of it
// through OnTriggerEnter, once until it has left again. It keeps to the axes of the world, however its object is turned:
// as large as the turned box needs.
class Collider : public Component {
public:
    glm::vec3 centre{0};
    glm::vec3 size{1};
    bool isTrigger = false;

private:
    friend class TriggerContacts;
    void OnEnable() override;
    void OnDisable() override;

    std::vector<Ref<Collider>> inside;  // of the trigger, in the last frame
};

}  // namespace vorlan
