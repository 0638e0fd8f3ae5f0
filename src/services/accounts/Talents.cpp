#include "services/accounts/Talents.h"

#include "base/Files.h"
#include "base/JsonText.h"

#include <algorithm>
#include <set>

namespace vorlan::accounts {
namespace {

using Claims = std::map<std::string, int32_t>;  // steps by talent

// A group of the tree, and what of it is claimed.
struct ClaimedGroup {
    const std::vector<TalentNode>& Nodes;
    const Claims& Steps;

    int32_t StepsOf(const TalentNode& node) const {
        const auto found = Steps.find(node.Guid);
        return found == Steps.end() ? 0 : found->second;
    }
    bool IsFull(const TalentNode& node) const { return StepsOf(node) >= node.Steps(); }

    template <class Condition>
    bool HasNeighbour(const TalentNode& node, Condition condition) const {
        return std::ranges::any_of(Nodes, [&](const TalentNode& other) {
            const bool isNeighbour =
                std::ranges::count(node.LinkedNodes, other.Guid) || std::ranges::count(other.LinkedNodes, node.Guid);
            return isNeighbour && condition(other);
        });
    }
    // Whoever takes talents back can leave others without the way that led to them, but none alone. Only what lies next to
    // the first one may outlive it.
    bool IsHeld(const TalentNode& node) const {
        return &node == &Nodes.front() || HasNeighbour(node, [&](const TalentNode& other) {
            return &other == &Nodes.front() || StepsOf(other) > 0;
        });
    }
};

}  // namespace

TalentTree TalentTree::Read(const std::filesystem::path& file) {
    const auto text = ReadTextFile(file);
    if (!text) throw JsonError(file.string() + " can't be read");
    return ParseRecord<TalentTree>(file.string(), *text);
}

static Claims ClaimsOf(const CharacterTitleDataTalentTree& tree) {
    Claims claims;
    if (tree.ClaimedNodes)
        for (const CharacterTitleDataTalentTreeNode& node : *tree.ClaimedNodes)
            if (node.TotalUnlockedCount != 0) claims[node.Guid] += node.TotalUnlockedCount;
    return claims;
}

bool HaveSameTalents(const CharacterTitleDataTalentTree& one, const CharacterTitleDataTalentTree& other) {
    return ClaimsOf(one) == ClaimsOf(other);
}

// New steps are claimed one after another: of the first talent, or next to one that is full.
static bool CanBecome(const ClaimedGroup& held, const ClaimedGroup& sent) {
    std::set<const TalentNode*> reached, open;
    for (const TalentNode& node : sent.Nodes)
        if (sent.StepsOf(node) > 0) (sent.StepsOf(node) <= held.StepsOf(node) ? reached : open).insert(&node);
    const auto canBeReached = [&](const TalentNode* node) {
        return sent.StepsOf(*node) <= node->Steps() &&
               (node == &sent.Nodes.front() || sent.HasNeighbour(*node, [&](const TalentNode& other) {
                   return reached.contains(&other) && sent.IsFull(other);
               }));
    };
    for (auto next = std::ranges::find_if(open, canBeReached); next != open.end();
        next = std::ranges::find_if(open, canBeReached)) {
        reached.insert(*next);
        open.erase(next);
    }
    return open.empty() && std::ranges::all_of(reached, [&](const TalentNode* node) {
        return sent.IsHeld(*node) || (held.StepsOf(*node) > 0 && !held.IsHeld(*node));
    });
}

bool CanBecome(
    const TalentTree& tree, const CharacterTitleDataTalentTree& held, const CharacterTitleDataTalentTree& sent) {
    const Claims before = ClaimsOf(held);
    Claims after = ClaimsOf(sent);
    for (const TalentGroup* group : {&tree.Attack, &tree.Defence, &tree.Agility}) {
        if (!CanBecome({group->Nodes, before}, {group->Nodes, after})) return false;
        for (const TalentNode& node : group->Nodes) after.erase(node.Guid);
    }
    // What is left the tree doesn't know: talents that it had once stay with whoever has them.
    return std::ranges::all_of(after, [&](const auto& claim) {
        const auto known = before.find(claim.first);
        return known != before.end() && claim.second <= known->second;
    });
}

}  // namespace vorlan::accounts
