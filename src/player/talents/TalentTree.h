#pragma once

#include "engine/objects/Asset.h"
#include "engine/objects/Authored.h"
#include "engine/pictures/Sprite.h"
#include "sim/frame/FighterGrowth.h"

#include <string>
#include <utility>
#include <vector>

namespace vorlan {

class CharacterConfig;

enum class TalentTreeNodeType { Small, Medium, Large };
VORLAN_DESCRIBE_ENUM(TalentTreeNodeType, Small, Medium, Large)

// A level of a group's power. Level 0 is none.
struct TalentTreeNodeEmpowerment {
    int Level = 0;
    Ref<Sprite> Icon;

    bool Enabled() const { return Level > 0; }
    std::string GetEmpowermentName(const CharacterConfig& character, sim::TalentTreeGroupType type) const;
    std::string GetEmpowermentDescription(const CharacterConfig& character, sim::TalentTreeGroupType type) const;

private:
    std::string LocalizationKey(
        const CharacterConfig& character, sim::TalentTreeGroupType type, std::string_view key) const;
};
VORLAN_DESCRIBE(TalentTreeNodeEmpowerment, (), (Level, Icon))

// A talent as its tree shows it.
struct TalentTreeNodeDrawer : sim::TalentSteps {
    std::string Name;
    glm::vec2 Position{0};                 // in the picture of its group
    std::vector<std::string> LinkedNodes;  // that it leads to, by their ids
    TalentTreeNodeType Type = TalentTreeNodeType::Small;
    Ref<Sprite> Icon;
    TalentTreeNodeEmpowerment Empowerment;  // comes when all steps are claimed
};
VORLAN_DESCRIBE(TalentTreeNodeDrawer, (sim::TalentSteps), (Name, Position, LinkedNodes, Type, Icon, Empowerment))

struct TalentTreeCharacterNodeConfiguration {
    std::vector<TalentTreeNodeDrawer> Nodes;  // one begins with the first
};
VORLAN_DESCRIBE(TalentTreeCharacterNodeConfiguration, (), (Nodes))

// All talents that a fighter can learn.
class TalentTreeCharacterNodeManager : public Asset {
public:
    TalentTreeCharacterNodeConfiguration Attack;
    TalentTreeCharacterNodeConfiguration Defence;
    TalentTreeCharacterNodeConfiguration Agility;

    std::vector<const TalentTreeNodeDrawer*> AllNodes() const;  // attack, then defence, then agility
    const TalentTreeNodeDrawer* FindNode(std::string_view guid) const;
    const TalentTreeCharacterNodeConfiguration* GetNodesByType(sim::TalentTreeGroupType type) const;
};

// The points of one group by their names, "damage_ground".
std::vector<std::pair<std::string, double>> AttributesOf(
    const sim::PlayerAttributes& all, sim::TalentTreeGroupType group);

}  // namespace vorlan
