#pragma once

#include "base/Describe.h"
#include "base/Listeners.h"
#include "engine/drawing/Animation.h"
#include "engine/objects/SceneFile.h"

#include <string>
#include <vector>

namespace vorlan {

struct AnimationStateSpawnObject {
    Ref<Template> ToSpawn;
    float AnimatorTime = 0;  // share of the state's clip
};
VORLAN_DESCRIBE(AnimationStateSpawnObject, (), (ToSpawn, AnimatorTime))

// Lets things appear while the animator of its object plays a certain state, each once every time the state is entered.
class AnimationStateSpawn : public Component {
public:
    std::string state;
    std::vector<AnimationStateSpawnObject> objectsToSpawn;

private:
    void OnCreate() override;
    void OnLateFrame() override;

    Ref<Animator> animator;
    Subscription entered;
    std::vector<AnimationStateSpawnObject> objectsLeftToSpawn;
};

}  // namespace vorlan
