/*
 * Holds a plan of talents in `edited` next to the state in `saved`, and lets the plan grow or
 * shrink by the rules of the tree. Begin sets both alike and stores the tree, which the later
 * questions about single talents need. Claim and Unclaim check with GetStateType and CanUnclaim
 * before they write, and what a plan costs is worked out from `edited` each time instead of being
 * counted along.
 */
#include "player/talents/TalentPlan.h"

#include <algorithm>
#include <set>

namespace vorlan {

void TalentPlan::Begin(const TalentTreeCharacterNodeManager* ofTree, CharacterTitleDataTalentTree known, int tokens) {
    tree = ofTree;
    saved = edited = std::move(known);
    earned = tokens;
}

void TalentPlan::Update(CharacterTitleDataTalentTree known, int tokens) {
    // Compares with the old `saved`, so this must stay above the assignment.
    const bool hasPlan = HasChanges();
    saved = std::move(known);
    earned = tokens;
    // A player without a plan simply gets the new state; a plan that costs more than `earned` is
    // given up entirely, not trimmed.
    if (!hasPlan || edited.ClaimedNodesTokensUsed() > earned) Discard();
}

bool TalentPlan::HasChanges() const { return !edited.HasSameClaims(saved); }

// Saved claims may cost more than is earned now: 3 used of 1 earned gives 0, not -2.
int TalentPlan::TokensLeft() const { return std::max(0, earned - edited.ClaimedNodesTokensUsed()); }

static bool AreNeighbours(const TalentTreeNodeDrawer& one, const TalentTreeNodeDrawer& other) {
    return std::ranges::count(one.LinkedNodes, other.Guid) > 0 || std::ranges::count(other.LinkedNodes, one.Guid) > 0;
}

// The first talent of a group is open to everybody, each other one through a neighbour that is claimed.
TalentTreeNodeStateType TalentPlan::GetStateType(const TalentTreeNodeDrawer& node) const {
    // Asked first, so that a finished talent stays Claimed even when no token is left.
    if (edited.IsFullyUnlocked(node)) return TalentTreeNodeStateType::Claimed;
    const std::vector<TalentTreeNodeDrawer>& all = tree->GetNodesByType(node.Group())->Nodes;
    const bool isReached = &node == &all.front() || std::ranges::any_of(all, [&](const TalentTreeNodeDrawer& other) {
        return AreNeighbours(node, other) && edited.IsFullyUnlocked(other);
    });
    return isReached && TokensLeft() > 0 ? TalentTreeNodeStateType::CanClaim : TalentTreeNodeStateType::CannotClaim;
}

bool TalentPlan::Claim(const TalentTreeNodeDrawer& node) {
    if (GetStateType(node) != TalentTreeNodeStateType::CanClaim) return false;
    edited.ClaimNode(node);
    return true;
}

// Only what isn't applied yet, and what nothing else hangs on: every other talent with a step must still be reached from
// the first one.
bool TalentPlan::CanUnclaim(const TalentTreeNodeDrawer& node) const {
    // One saved step is enough to hold the talent, together with steps planned on top of it.
    if (edited.GetClaimedCount(node.Guid) == 0 || saved.GetClaimedCount(node.Guid) > 0) return false;
    const std::vector<TalentTreeNodeDrawer>& all = tree->GetNodesByType(node.Group())->Nodes;
    std::set<const TalentTreeNodeDrawer*> reached;
    std::vector<const TalentTreeNodeDrawer*> toVisit{&all.front()};
    while (!toVisit.empty()) {
        const TalentTreeNodeDrawer* next = toVisit.back();
        toVisit.pop_back();
        // Walks on through fully claimed talents but not through `node`, which shows what would
        // still be connected without it.
        if (!reached.insert(next).second || next == &node || !edited.IsFullyUnlocked(*next)) continue;
        for (const TalentTreeNodeDrawer& other : all)
            if (AreNeighbours(*next, other)) toVisit.push_back(&other);
    }
    return std::ranges::all_of(all, [&](const TalentTreeNodeDrawer& other) {
        // Talents without a step may be cut off; a single step is enough to make a talent count.
        return &other == &node || edited.GetClaimedCount(other.Guid) == 0 || reached.contains(&other);
    });
}

bool TalentPlan::Unclaim(const TalentTreeNodeDrawer& node) {
    if (!CanUnclaim(node)) return false;
    // None of the steps is saved here, as CanUnclaim has checked, so none has to be put back.
    edited.UnclaimNode(node);
    return true;
}

}  // namespace vorlan
