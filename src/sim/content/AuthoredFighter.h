#pragma once

#include "sim/bots/BotRecoveryConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CreatureData.h"
#include "sim/frame/PlayerConfig.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CharacterStateData.h"

#include <map>
#include <optional>

// A fighter as its author writes it. Records that go into the simulation as they are can be written in full as well:
// an attack has all fields of AttackData, a state those of CharacterStateData.
namespace vorlan::sim {

// What the stick has to say for a state to be entered.
enum class StickDirection : int32_t { Any, Up, Down, Side };
VORLAN_DESCRIBE_ENUM(StickDirection, Any, Up, Down, Side)

struct AuthoredEnter {
    RequestAnimState request = RequestAnimState::None;
    PrimaryAnimState primary = PrimaryAnimState::None;  // a hit reaction, entered from everywhere
    bool force = false;                                 // the request, too, is answered from everywhere
    std::vector<std::string> from;                      // only from these states, and at once
    int32_t chained = 0;                                // the place in a chain of attacks
    StickDirection stick = StickDirection::Any;
    std::optional<bool> grounded;     // as the state's place, unless written
    std::optional<bool> moving;       // the stick points sideways
    PlayerEmpowerments empowerments;  // only for fighters who have as much or more of each
};
VORLAN_DESCRIBE(AuthoredEnter, (), (request, primary, force, from, chained, stick, grounded, moving, empowerments))

struct AuthoredAttack : AttackData {
    Fixed damage = 0;
    std::array<Fixed, 2> power{};  // the growing part and the fixed one
    Fixed degree = 0;
    FixedVector2 size{};  // half the box
    FixedVector2 offset{};
    FixedVector2 velocity{};
    std::array<int32_t, 2> frames{};  // the box's first, and the first without it
    int32_t chain = 0;                // the place in a chain that the next press leads to
    int32_t landLag = 0;

    AuthoredAttack() { General.Category = Unsaid; }
    static constexpr AttackCategories Unsaid = AttackCategories(-1);
};
VORLAN_DESCRIBE(AuthoredAttack, (AttackData), (damage, power, degree, size, offset, velocity, frames, chain, landLag))

enum class StatePlace : int32_t { Both, Ground, Air };
VORLAN_DESCRIBE_ENUM(StatePlace, Both, Ground, Air)

// How long a state lasts when no action breaks it off.
enum class StateEnd : int32_t {
    Clip,       // until its clip has ended
    Always,     // as long as nothing else fits better
    Released,   // until its request is withdrawn
    Recovered,  // until the hit has worn off
    Never,
};
VORLAN_DESCRIBE_ENUM(StateEnd, Clip, Always, Released, Recovered, Never)

struct AuthoredState : CharacterStateData {
    std::string name;
    std::string like;  // a state further up, and all that isn't said here is as it is there
    CharacterStateType type = CharacterStateType::None;
    std::string clip;  // its name, where the state's own doesn't serve
    int32_t ticks = 0;
    bool looped = false;
    StatePlace on = StatePlace::Both;
    std::vector<AuthoredEnter> enter;  // any of them
    std::optional<int32_t> cancel;     // the tick from which actions are accepted; only at the end when absent
    StateEnd until = StateEnd::Clip;
    RequestAnimState leaveOn = RequestAnimState::None;
    std::optional<AuthoredAttack> attack;

    bool IsLinkOfChain() const { return attack && attack->chain != 0; }
};
VORLAN_DESCRIBE(AuthoredState, (CharacterStateData),
    (name, like, type, clip, ticks, looped, on, enter, cancel, until, leaveOn, attack))

struct AuthoredStateGroup {
    std::string group;
    std::vector<AuthoredState> states;
};
VORLAN_DESCRIBE(AuthoredStateGroup, (), (group, states))

// Weights of attacks, by the name of their state.
struct AuthoredBotAttacks {
    std::map<std::string, Fixed> ground;
    std::map<std::string, Fixed> air;
};
VORLAN_DESCRIBE(AuthoredBotAttacks, (), (ground, air))

// How bots ask for a state, where the way into it doesn't say enough. Other states are meant by their names.
struct AuthoredBotPress {
    std::optional<CharacterInput> ToTrigger;  // on the way back to the arena, X towards it
    CharacterBotAttackActionBefore ExecuteBefore;
    CharacterBotAttackActionAfter ExecuteAfter;
};
VORLAN_DESCRIBE(AuthoredBotPress, (), (ToTrigger, ExecuteBefore, ExecuteAfter))

// Of the answers to a blow.
struct AuthoredBotWeights {
    Fixed block = 1;
    Fixed dodge = 1;
    std::optional<Fixed> counter;  // 1 for whoever has any
};
VORLAN_DESCRIBE(AuthoredBotWeights, (), (block, dodge, counter))

struct AuthoredBot {
    AuthoredBotAttacks damage;
    AuthoredBotAttacks knockout;
    AuthoredBotAttacks zoning;
    AuthoredBotAttacks edgeGuard;  // against those who try to come back
    AuthoredBotAttacks atEdge;     // against those who hang there
    std::vector<std::string> recovery;
    std::vector<std::string> counters;     // on the ground
    std::vector<std::string> airCounters;  // in the air
    AuthoredBotWeights weights;
    std::map<std::string, AuthoredBotPress> presses;  // by the name of the state
    std::vector<CharacterBotCombatPrimaryStates> DisabledPrimaryStates;
    CharacterBotRecoveryPathData PathData;
};
VORLAN_DESCRIBE(AuthoredBot, (),
    (damage, knockout, zoning, edgeGuard, atEdge, recovery, counters, airCounters, weights, presses,
        DisabledPrimaryStates, PathData))

// A look beside the fighter's own.
struct AuthoredSkin {
    std::string look;
    std::vector<CharacterSkinStateOverride> StateDataOverrides;
};
VORLAN_DESCRIBE(AuthoredSkin, (), (look, StateDataOverrides))

// His animator follows from what his states say, unless he names an `AnimatorGraph` of his own, which needs a state for
// each of them. Where `AnimationData` of a state has frames, its clip carries him as they say; a graph of his own has to
// have them, too.
//
// With a `Template` it is another form of that fighter: it has no look and no place in the selection of its own.
struct AuthoredFighter : PlayerData {
    std::string name;
    std::string use;  // the group of states that it shares with others
    FixedVector2 body{};
    FixedVector2 hang{};
    Fixed weight = 100;
    int32_t landLag = 0;
    ShieldCharacterData shield;
    CharacterMovement movement;
    std::map<std::string, int32_t> air;      // how often before it lands, by AirStateExecutionType
    std::map<std::string, Fixed> cooldowns;  // seconds, by CooldownExecutionType
    std::vector<AuthoredState> states;       // replace those of the group that bear the same name
    std::vector<AuthoredSkin> skins;
    std::optional<AuthoredBot> bot;
    std::optional<CreatureData> creature;  // it is none to be played
};
VORLAN_DESCRIBE(AuthoredFighter, (PlayerData),
    (name, use, body, hang, weight, landLag, shield, movement, air, cooldowns, states, skins, bot, creature))

}  // namespace vorlan::sim
