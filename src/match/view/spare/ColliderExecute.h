#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

#include <string>
#include <vector>

namespace vorlan {

// Calls somebody when an object with one of its tags comes into the trigger beside it.
class ColliderExecute : public Component {
public:
    std::vector<std::string> tags;
    SceneEvent<> methodToExecute;

private:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace vorlan
