#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Component.h"
#include "player/catalogue/CatalogItemCustomData.h"
#include "sim/frame/Characters.h"

#include <glm/glm.hpp>

#include <string>
#include <vector>

namespace vorlan {

// How a piece of gear sits on a fighter, seen from the joint that it hangs on.
struct GearPositionData {
    sim::Characters character = sim::Characters::Spartacus;
    glm::vec3 position{0};
    glm::vec3 rotation{0};  // in degrees
    glm::vec3 scale{1};
};
VORLAN_DESCRIBE(GearPositionData, (), (character, position, rotation, scale))

// On each piece of gear: whom it fits, and how.
class GearController : public Component {
public:
    std::vector<GearPositionData> positionData;
    bool coversNothing = false;  // what else is worn there stays in sight

    static GearController* Of(std::string_view itemId);  // on the item's template; none for an item without one

    void UpdateTransform(sim::Characters character);  // invisible on whom it doesn't fit
};

// One place on a fighter where gear is worn.
struct CharacterGearConfig {
    Ref<GearController> gear;         // none leaves everything as it is
    std::vector<std::string> joints;  // of his model; a copy hangs on each
    std::string toHide;               // a joint of his model with what the gear takes the place of
    std::vector<Ref<GearController>> spawnedGear;
};
VORLAN_DESCRIBE(CharacterGearConfig, (), (joints, toHide))

// Dresses the fighter whose model is on this object.
class CharacterGearController : public Component {
public:
    CharacterGearConfig headGear{.joints = {"Head"}, .toHide = "Crest"};
    CharacterGearConfig weaponGear{.joints = {"Prop"}, .toHide = "Prop"};
    CharacterGearConfig backGear{.joints = {"Chest"}};

    void Wear(sim::Characters character, std::string_view head, std::string_view weapon, std::string_view back);

private:
    void Update(CharacterGearConfig& slot, sim::Characters character);
};

// Gives a fighter these colours. The gear on him keeps its own.
void WearColours(SceneObject& fighter, const Palette& colours);

}  // namespace vorlan
