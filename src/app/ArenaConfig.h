#pragma once

#include "base/Describe.h"
#include "engine/pictures/Sprite.h"

#include <string>

namespace vorlan {

struct SceneField {
    std::string sceneName;  // "ruin", without a folder

    friend bool operator==(const SceneField&, const SceneField&) = default;
};
VORLAN_DESCRIBE(SceneField, (), (sceneName))

// An arena as players choose it.
struct ArenaConfig {
    std::string name;  // as rooms and preferences remember it; "RANDOM" stands for any
    bool enabled = true;
    Ref<Sprite> preview;
    SceneField scene;

    bool IsRandom() const;
    // Itself, or where this stands for a random arena one of those that are enabled.
    const ArenaConfig& GetArena() const;
};
VORLAN_DESCRIBE(ArenaConfig, (), (name, enabled, preview, scene))

}  // namespace vorlan
