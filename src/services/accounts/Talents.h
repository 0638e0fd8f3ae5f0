#pragma once

#include "services/accounts/PlayerRecords.h"

#include <filesystem>

// Which talents a player may send. The game shows the same tree, so that honest players never hear a no.
namespace vorlan::accounts {

// A talent of the tree that all fighters share, as far as the service needs to know it.
struct TalentNode {
    using Step = std::map<std::string, double>;  // the points that it adds
    std::string Guid;
    std::vector<std::string> LinkedNodes;  // that it leads to
    std::vector<Step> AgilityUpgrades, AttackUpgrades, DefenceUpgrades;

    int32_t Steps() const { return int32_t(AgilityUpgrades.size() + AttackUpgrades.size() + DefenceUpgrades.size()); }
};
VORLAN_DESCRIBE(TalentNode, (), (Guid, LinkedNodes, AgilityUpgrades, AttackUpgrades, DefenceUpgrades))

struct TalentGroup {
    std::vector<TalentNode> Nodes;  // one begins with the first
};
VORLAN_DESCRIBE(TalentGroup, (), (Nodes))

struct TalentTree {
    TalentGroup Attack, Defence, Agility;

    static TalentTree Read(const std::filesystem::path& file);
};
VORLAN_DESCRIBE(TalentTree, (), (Attack, Defence, Agility))

bool HaveSameTalents(const CharacterTitleDataTalentTree& one, const CharacterTitleDataTalentTree& other);

// Whether somebody who holds the one can come to the other. Tokens are for others to count.
bool CanBecome(
    const TalentTree& tree, const CharacterTitleDataTalentTree& held, const CharacterTitleDataTalentTree& sent);

}  // namespace vorlan::accounts
