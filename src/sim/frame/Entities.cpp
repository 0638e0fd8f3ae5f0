/*
 * Defines getters that turn the asset references of entities into assets, in a source that
 * includes the asset types.
 */
#include "sim/frame/Entities.h"

#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan::sim {

const AttackData* AttackFields::AttackData() const { return AttackData_.Asset(); }
const CharacterSkinData* CharacterFields::CharacterSkinData() const { return CharacterSkinData_.Asset(); }
const ItemSpec* ItemFields::ItemSpec() const { return ItemSpec_.Asset(); }

}  // namespace vorlan::sim
