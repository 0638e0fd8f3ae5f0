/*
 * Keeps how many steps of each talent node a character has claimed, as a list of guids with
 * counts. The list is optional, and a missing one reads like an empty one. Status and comparison
 * go through GetClaimedCount, so a node without an entry counts as 0.
 */
#include "player/talents/CharacterTitleDataTalentTree.h"

#include "app/Text.h"
#include "services/accounts/Rules.h"

#include <algorithm>

namespace vorlan {

int CharacterTitleDataTalentTree::ClaimedNodesTokensUsed() const { return accounts::TokensUsed(*this); }

bool CharacterTitleDataTalentTree::HasAnyClaimedNode() const {
    return ClaimedNodes &&
           std::ranges::any_of(*ClaimedNodes, [](const auto& node) { return node.TotalUnlockedCount > 0; });
}

// The parameter is `auto&`, so that const methods get a const iterator and ClaimNode one it can
// write through.
static auto FindClaimed(auto& nodes, std::string_view guid) {
    return std::ranges::find_if(nodes, [&](const auto& node) { return EqualsIgnoreCase(node.Guid, guid); });
}

int CharacterTitleDataTalentTree::GetClaimedCount(std::string_view guid) const {
    if (!ClaimedNodes) return 0;
    const auto found = FindClaimed(*ClaimedNodes, guid);
    return found == ClaimedNodes->end() ? 0 : found->TotalUnlockedCount;
}

CharacterTitleDataTalentTreeNodeClaimedStatus CharacterTitleDataTalentTree::GetClaimedStatus(
    const TalentTreeNodeDrawer& node) const {
    using enum CharacterTitleDataTalentTreeNodeClaimedStatus;
    const int count = GetClaimedCount(node.Guid);
    if (count == 0) return NotFound;
    // A node that needs 3 tokens is Claimed at 1 and 2 and FullyClaimed at 3.
    return count == node.TokensRequired() ? FullyClaimed : Claimed;
}

bool CharacterTitleDataTalentTree::IsFullyUnlocked(const TalentTreeNodeDrawer& node) const {
    return GetClaimedStatus(node) == CharacterTitleDataTalentTreeNodeClaimedStatus::FullyClaimed;
}

bool CharacterTitleDataTalentTree::HasSameClaims(const CharacterTitleDataTalentTree& other) const {
    // The walk below sees only this tree's nodes. If the other one has a further claimed node,
    // only the different totals show it.
    return ClaimedNodesTokensUsed() == other.ClaimedNodesTokensUsed() &&
           (!ClaimedNodes || std::ranges::all_of(*ClaimedNodes, [&](const auto& node) {
               return node.TotalUnlockedCount == other.GetClaimedCount(node.Guid);
           }));
}

bool CharacterTitleDataTalentTree::ClaimNode(const TalentTreeNodeDrawer& node) {
    if (!ClaimedNodes) ClaimedNodes.emplace();
    auto found = FindClaimed(*ClaimedNodes, node.Guid);
    // The iterator is taken from insert, since the old one may no longer be valid.
    if (found == ClaimedNodes->end()) found = ClaimedNodes->insert(found, {.Guid = node.Guid});
    ++found->TotalUnlockedCount;
    return IsFullyUnlocked(node);
}

// Removes the whole entry with all its steps, whereas ClaimNode adds one at a time.
void CharacterTitleDataTalentTree::UnclaimNode(const TalentTreeNodeDrawer& node) {
    if (!ClaimedNodes) return;
    const auto found = FindClaimed(*ClaimedNodes, node.Guid);
    if (found != ClaimedNodes->end()) ClaimedNodes->erase(found);
}

std::vector<sim::ClaimedTalent> CharacterTitleDataTalentTree::Claims() const {
    std::vector<sim::ClaimedTalent> claims;
    if (ClaimedNodes)
        for (const auto& [guid, steps] : *ClaimedNodes) claims.push_back({guid, steps});
    return claims;
}

}  // namespace vorlan
