#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/References.h"

#include <vector>

namespace vorlan::sim {

class Frame;
enum class CharacterStateType : int32_t;
struct AttackData;
struct Character;
struct Input;

// A step before the attack, until the bot is in one of these states. Without states there is none.
struct CharacterBotAttackActionBefore {
    std::vector<CharacterStateDataLink> StatesToBeIn;
    FixedVector2 Directional{};

    bool CanBeExecuted(const Character& bot) const;
};
VORLAN_DESCRIBE(CharacterBotAttackActionBefore, (), (StatesToBeIn, Directional))

// A step after it, likewise.
struct CharacterBotAttackActionAfter {
    std::vector<CharacterStateDataLink> ExecutedWhenInStates;
    std::vector<CharacterStateType> ExecuteWhenInStateTypes;
    FixedVector2 Directional{};

    bool HasBeenExecuted(const Character& bot) const;
};
VORLAN_DESCRIBE(CharacterBotAttackActionAfter, (), (ExecutedWhenInStates, ExecuteWhenInStateTypes, Directional))

// A press that a bot may use, and the state that it leads to.
struct CharacterBotAttackAction : SimAsset {
    FixedVector2 Directional{};  // X towards the opponent
    CharacterStateDataLink State;
    CharacterStateDataLink Blow;  // what the state gathers for, when it doesn't strike itself
    CharacterBotAttackActionLink ChainedState;
    CharacterBotAttackActionBefore ExecuteBefore;
    CharacterBotAttackActionAfter ExecuteAfter;

    virtual Input GetInput(const Frame& frame, const Character& bot) const = 0;
    virtual Fixed GetWeightMultiplier(const Frame&, const Character&, const Character*) const { return 1; }

    const AttackData* GetAttackData() const;
    int32_t GetStartupFrames() const;  // until a counter holds; 0 for all others
};
VORLAN_DESCRIBE(
    CharacterBotAttackAction, (SimAsset), (Directional, State, Blow, ChainedState, ExecuteBefore, ExecuteAfter))

struct CharacterBotNormalAttackAction : CharacterBotAttackAction {
    Input GetInput(const Frame& frame, const Character& bot) const override;
};
VORLAN_DESCRIBE(CharacterBotNormalAttackAction, (CharacterBotAttackAction), ())

struct CharacterBotHeavyAttackAction : CharacterBotAttackAction {
    Input GetInput(const Frame& frame, const Character& bot) const override;
};
VORLAN_DESCRIBE(CharacterBotHeavyAttackAction, (CharacterBotAttackAction), ())

struct CharacterBotSpecialAttackAction : CharacterBotAttackAction {
    Input GetInput(const Frame& frame, const Character& bot) const override;
    // Nobody presses for what has to cool down first.
    Fixed GetWeightMultiplier(const Frame& frame, const Character& bot, const Character* opponent) const override;
};
VORLAN_DESCRIBE(CharacterBotSpecialAttackAction, (CharacterBotAttackAction), ())

struct CharacterBotGrabAttackAction : CharacterBotAttackAction {
    Input GetInput(const Frame& frame, const Character& bot) const override;
    Fixed GetWeightMultiplier(const Frame& frame, const Character& bot, const Character* opponent) const override;
};
VORLAN_DESCRIBE(CharacterBotGrabAttackAction, (CharacterBotAttackAction), ())

// Turns an authored direction towards the bot's opponent.
FixedVector2 TowardsOpponent(const Frame& frame, const Character& bot, FixedVector2 directional);

bool IsInOneOf(const Character& character, const std::vector<CharacterStateDataLink>& states);

}  // namespace vorlan::sim
