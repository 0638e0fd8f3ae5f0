/*
 * Looks up talents in a fighter's three groups and the texts and attributes that belong to a
 * group. The lookups hand out pointers into the groups' own vectors, so they hold only as long as
 * those vectors are neither changed nor destroyed. Code that recognises a talent by its address
 * depends on getting these very objects.
 */
#include "player/talents/TalentTree.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "player/fighters/CharacterConfig.h"
#include "sim/kernel/KernelJson.h"
#include "sim/records/PlayerAttributeSums.h"

#include <algorithm>

namespace vorlan {

VORLAN_ASSET(TalentTreeCharacterNodeManager, Asset, (Attack, Defence, Agility))

std::string TalentTreeNodeEmpowerment::LocalizationKey(
    const CharacterConfig& character, sim::TalentTreeGroupType type, std::string_view key) const {
    // Level 2 of the attack group gives "<prefix>.empowerments.attack.#2.name" for the key "name".
    return Format(
        "{0}.empowerments.{1}.#{2}.{3}", {character.LocalizationPrefix(), ToLower(EnumName(type)), Level, key});
}

std::string TalentTreeNodeEmpowerment::GetEmpowermentName(
    const CharacterConfig& character, sim::TalentTreeGroupType type) const {
    return LocalizationManager::GetLocalizedValue(LocalizationKey(character, type, "name"));
}

std::string TalentTreeNodeEmpowerment::GetEmpowermentDescription(
    const CharacterConfig& character, sim::TalentTreeGroupType type) const {
    return LocalizationManager::GetLocalizedValue(LocalizationKey(character, type, "description"));
}

std::vector<const TalentTreeNodeDrawer*> TalentTreeCharacterNodeManager::AllNodes() const {
    std::vector<const TalentTreeNodeDrawer*> all;
    // Goes through the groups in the same fixed order as FindNode.
    for (const auto* group : {&Attack, &Defence, &Agility})
        for (const TalentTreeNodeDrawer& node : group->Nodes) all.push_back(&node);
    return all;
}

const TalentTreeNodeDrawer* TalentTreeCharacterNodeManager::FindNode(std::string_view guid) const {
    for (const auto* group : {&Attack, &Defence, &Agility}) {
        // Compares the Guid of each talent. If two shared one, the earlier would be found, with
        // attack before defence before agility.
        const auto found = std::ranges::find(group->Nodes, guid, &TalentTreeNodeDrawer::Guid);
        if (found != group->Nodes.end()) return &*found;
    }
    // An unknown guid gives null, which callers must expect.
    return nullptr;
}

const TalentTreeCharacterNodeConfiguration* TalentTreeCharacterNodeManager::GetNodesByType(
    sim::TalentTreeGroupType type) const {
    switch (type) {
        case sim::TalentTreeGroupType::Agility:
            return &Agility;
        case sim::TalentTreeGroupType::Attack:
            return &Attack;
        case sim::TalentTreeGroupType::Defence:
            return &Defence;
        // Null for a type outside the three groups. The talent choice and plan use the result
        // without asking, so their talents have to belong to one of them.
        default:
            return nullptr;
    }
}

std::vector<std::pair<std::string, double>> AttributesOf(
    const sim::PlayerAttributes& all, sim::TalentTreeGroupType group) {
    switch (group) {
        case sim::TalentTreeGroupType::Attack:
            return AsDictionary(all.Attack);
        case sim::TalentTreeGroupType::Defence:
            return AsDictionary(all.Defence);
        case sim::TalentTreeGroupType::Agility:
            return AsDictionary(all.Agility);
        // Here an unknown group gives an empty list instead, which can be looped over as it is.
        default:
            return {};
    }
}

}  // namespace vorlan
