#pragma once

#include "player/talents/TalentTree.h"
#include "services/accounts/Records.h"

namespace vorlan {

using accounts::CharacterTitleDataTalentTreeNode;

enum class CharacterTitleDataTalentTreeNodeClaimedStatus { NotFound, Claimed, FullyClaimed };

// What a player has claimed of a fighter's talents.
struct CharacterTitleDataTalentTree : accounts::CharacterTitleDataTalentTree {
    int ClaimedNodesTokensUsed() const;
    bool HasAnyClaimedNode() const;
    int GetClaimedCount(std::string_view guid) const;
    CharacterTitleDataTalentTreeNodeClaimedStatus GetClaimedStatus(const TalentTreeNodeDrawer& node) const;
    bool IsFullyUnlocked(const TalentTreeNodeDrawer& node) const;
    bool HasSameClaims(const CharacterTitleDataTalentTree& other) const;

    bool ClaimNode(const TalentTreeNodeDrawer& node);    // one more step; whether that was the last one
    void UnclaimNode(const TalentTreeNodeDrawer& node);  // all its steps at once

    std::vector<sim::ClaimedTalent> Claims() const;
};
VORLAN_DESCRIBE(CharacterTitleDataTalentTree, (accounts::CharacterTitleDataTalentTree), ())

}  // namespace vorlan
