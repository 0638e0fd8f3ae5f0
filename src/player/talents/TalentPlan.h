#pragma once

#include "player/talents/CharacterTitleDataTalentTree.h"

namespace vorlan {

enum class TalentTreeNodeStateType { CannotClaim, CanClaim, Claimed };

// What a player means to learn. Nobody but him knows of it until he applies it.
class TalentPlan {
public:
    // `earned` are all tokens that the fighter has got, spent or not.
    void Begin(const TalentTreeCharacterNodeManager* tree, CharacterTitleDataTalentTree saved, int earned);
    // What the service says meanwhile. The plan outlives it, as long as the player can still pay for it.
    void Update(CharacterTitleDataTalentTree saved, int earned);
    void Discard() { edited = saved; }

    const CharacterTitleDataTalentTree& Saved() const { return saved; }
    const CharacterTitleDataTalentTree& Edited() const { return edited; }
    bool HasChanges() const;
    int TokensLeft() const;

    TalentTreeNodeStateType GetStateType(const TalentTreeNodeDrawer& node) const;
    bool Claim(const TalentTreeNodeDrawer& node);  // one more step; false when it isn't to be had
    bool CanUnclaim(const TalentTreeNodeDrawer& node) const;
    bool Unclaim(const TalentTreeNodeDrawer& node);  // all its steps

private:
    const TalentTreeCharacterNodeManager* tree = nullptr;
    CharacterTitleDataTalentTree saved;   // as the service knows it
    CharacterTitleDataTalentTree edited;  // as the player plans it
    int earned = 0;
};

}  // namespace vorlan
