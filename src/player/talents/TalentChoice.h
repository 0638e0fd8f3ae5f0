#pragma once

#include "player/talents/CharacterTitleDataTalentTree.h"

namespace vorlan {

enum class TalentTreeNodeStateType { CannotClaim, CanClaim, Claimed };

// What a player chooses of a fighter's talents. Nobody but him knows of it until he applies it.
class TalentChoice {
public:
    // `earned` are all tokens that the fighter has got, spent or not.
    void Begin(const TalentTreeCharacterNodeManager* tree, CharacterTitleDataTalentTree applied, int earned);
    // What the service says meanwhile. The choice outlives it, as long as the player can still pay for it.
    void Update(CharacterTitleDataTalentTree applied, int earned);
    void Discard() { claimed = applied; }

    const CharacterTitleDataTalentTree& Applied() const { return applied; }
    const CharacterTitleDataTalentTree& Claimed() const { return claimed; }  // with what isn't applied yet
    bool HasChanges() const { return !claimed.HasSameClaims(applied); }
    int TokensLeft() const;

    bool IsReached(const TalentTreeNodeDrawer& node) const;  // so that a token is all it takes
    TalentTreeNodeStateType GetStateType(const TalentTreeNodeDrawer& node) const;
    bool Claim(const TalentTreeNodeDrawer& node);  // one more step; false when it isn't to be had
    bool CanUnclaim(const TalentTreeNodeDrawer& node) const;
    bool Unclaim(const TalentTreeNodeDrawer& node);  // all its steps that aren't applied yet

private:
    const TalentTreeCharacterNodeManager* tree = nullptr;
    CharacterTitleDataTalentTree applied, claimed;
    int earned = 0;
};

}  // namespace vorlan
