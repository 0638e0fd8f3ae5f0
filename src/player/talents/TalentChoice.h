#pragma once

#include "player/talents/CharacterTitleDataTalentTree.h"

namespace vorlan {

enum class TalentTreeNodeStateType { CannotClaim, CanClaim, Claimed };

// What a player chooses of a fighter's talents. What he takes he has; until he leaves he can also take it back.
class TalentChoice {
public:
    // `earned` are all tokens that the fighter has got, spent or not.
    void Begin(const TalentTreeCharacterNodeManager* tree, CharacterTitleDataTalentTree claimed, int earned);
    void Update(CharacterTitleDataTalentTree claimed, int earned);  // what the service says meanwhile

    const CharacterTitleDataTalentTree& Before() const { return before; }  // he came
    const CharacterTitleDataTalentTree& Claimed() const { return claimed; }
    int TokensLeft() const;

    bool IsReached(const TalentTreeNodeDrawer& node) const;  // so that a token is all it takes
    TalentTreeNodeStateType GetStateType(const TalentTreeNodeDrawer& node) const;
    bool Claim(const TalentTreeNodeDrawer& node);  // one more step; false when it isn't to be had
    bool CanUnclaim(const TalentTreeNodeDrawer& node) const;
    bool Unclaim(const TalentTreeNodeDrawer& node);  // all its steps

private:
    const TalentTreeCharacterNodeManager* tree = nullptr;
    CharacterTitleDataTalentTree before, claimed;
    int earned = 0;
};

}  // namespace vorlan
