/*
 * Keeps a player's unapplied choice of talents beside the applied state and decides which steps
 * may be added or taken back. Begin must come first, since the rules read a group's talents
 * through the tree pointer that it sets. Claim asks GetStateType, which joins IsReached with
 * TokensLeft, and Unclaim asks CanUnclaim, so a refused call changes nothing. Both write to
 * `claimed` alone, while Update brings in new applied claims and tokens.
 */
#include "player/talents/TalentChoice.h"

#include <algorithm>
#include <set>

namespace vorlan {

void TalentChoice::Begin(const TalentTreeCharacterNodeManager* ofTree, CharacterTitleDataTalentTree known, int tokens) {
    tree = ofTree;
    applied = claimed = std::move(known);
    earned = tokens;
}

void TalentChoice::Update(CharacterTitleDataTalentTree known, int tokens) {
    // Has to be asked before `applied` is replaced, or news from the service would itself look
    // like a change of the player's.
    const bool hadChanges = HasChanges();
    applied = std::move(known);
    earned = tokens;
    // With 2 tokens chosen, 9 earned keep the choice and 1 earned drops it as a whole.
    if (!hadChanges || claimed.ClaimedNodesTokensUsed() > earned) Discard();
}

int TalentChoice::TokensLeft() const { return std::max(0, earned - claimed.ClaimedNodesTokensUsed()); }

// A link may be written down at either end and counts both ways.
static bool AreNeighbours(const TalentTreeNodeDrawer& one, const TalentTreeNodeDrawer& other) {
    return std::ranges::count(one.LinkedNodes, other.Guid) > 0 || std::ranges::count(other.LinkedNodes, one.Guid) > 0;
}

// The first talent of a group is open to everybody, each other one through a neighbour that is claimed.
bool TalentChoice::IsReached(const TalentTreeNodeDrawer& node) const {
    const std::vector<TalentTreeNodeDrawer>& all = tree->GetNodesByType(node.Group())->Nodes;
    // Compares addresses, so `node` has to be the object inside the tree, not a copy.
    return &node == &all.front() || std::ranges::any_of(all, [&](const TalentTreeNodeDrawer& other) {
        return AreNeighbours(node, other) && claimed.IsFullyUnlocked(other);
    });
}

TalentTreeNodeStateType TalentChoice::GetStateType(const TalentTreeNodeDrawer& node) const {
    if (claimed.IsFullyUnlocked(node)) return TalentTreeNodeStateType::Claimed;
    return IsReached(node) && TokensLeft() > 0 ? TalentTreeNodeStateType::CanClaim
                                               : TalentTreeNodeStateType::CannotClaim;
}

bool TalentChoice::Claim(const TalentTreeNodeDrawer& node) {
    if (GetStateType(node) != TalentTreeNodeStateType::CanClaim) return false;
    claimed.ClaimNode(node);
    return true;
}

// Only what isn't applied yet, and what nothing else hangs on: every other talent with a step must still be reached from
// the first one.
bool TalentChoice::CanUnclaim(const TalentTreeNodeDrawer& node) const {
    if (claimed.GetClaimedCount(node.Guid) <= applied.GetClaimedCount(node.Guid)) return false;
    const std::vector<TalentTreeNodeDrawer>& all = tree->GetNodesByType(node.Group())->Nodes;
    std::set<const TalentTreeNodeDrawer*> reached;
    std::vector<const TalentTreeNodeDrawer*> toVisit{&all.front()};
    while (!toVisit.empty()) {
        const TalentTreeNodeDrawer* next = toVisit.back();
        toVisit.pop_back();
        // Stops at `node` as if it were taken back already. A half claimed talent is reached but
        // leads no further, and the set ends circles in the links.
        if (!reached.insert(next).second || next == &node || !claimed.IsFullyUnlocked(*next)) continue;
        for (const TalentTreeNodeDrawer& other : all)
            if (AreNeighbours(*next, other)) toVisit.push_back(&other);
    }
    return std::ranges::all_of(all, [&](const TalentTreeNodeDrawer& other) {
        return &other == &node || claimed.GetClaimedCount(other.Guid) == 0 || reached.contains(&other);
    });
}

bool TalentChoice::Unclaim(const TalentTreeNodeDrawer& node) {
    if (!CanUnclaim(node)) return false;
    claimed.UnclaimNode(node);
    // UnclaimNode drops the applied steps too, so they are put back: with 1 applied and 2 claimed,
    // the count goes from 2 to 0 to 1.
    for (int step = 0; step < applied.GetClaimedCount(node.Guid); ++step) claimed.ClaimNode(node);
    return true;
}

}  // namespace vorlan
