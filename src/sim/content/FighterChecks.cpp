/*
 * Refuses fighters and states with contradictory or missing data, each failure pointing at the
 * JSON place it belongs to. CheckState judges one state by itself, while CheckFighter needs the
 * whole set, because that alone shows whether a request finds an answer. The table Demands serves
 * two checks: CheckFighter compares it with the authored ways into states, FindUnanswered with the
 * transitions of a finished graph. The former throws at the first fault, the latter returns a list
 * and leaves the verdict to its caller.
 */
#include "sim/content/FighterChecks.h"

#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/FighterVariable.h"

#include <algorithm>
#include <set>

namespace vorlan::sim {
namespace {

using enum CharacterStateType;

// Each turn of a loop counts as entering the state anew, which repeats its attack and whatever else it does.
bool MayLoop(const AuthoredState& state) {
    if (state.type == None) return !state.attack;
    return state.type == Walk || state.type == Fall || state.type == KnockbackLoop || state.type == SpecialAttackHold;
}

void CheckRootFrames(const JsonPlace& place, const AuthoredState& state) {
    const std::vector<AnimatorFrame>& frames = state.AnimationData.frames;
    // An empty list passes: CompileState runs this check first and then puts in two frames that
    // leave the root at rest.
    if (frames.empty()) return;
    // Finds the first neighbours that don't rise. Equal times count as a fault too, so 0, 0.2, 0.5
    // passes and 0, 0.2, 0.2 doesn't.
    const auto backwards = std::ranges::adjacent_find(frames, std::greater_equal<>(), &AnimatorFrame::time);
    if (frames.size() < 2 || frames[0].time != 0 || backwards != frames.end())
        place.At("AnimationData").Fail("frames are at least two, begin at 0 and follow one another in time");
}

void CheckWindows(const JsonPlace& place, const AuthoredState& state) {
    const bool isDodge = state.type == DodgeAir || state.type == DodgeForward || state.type == DodgeBackward;
    const bool isJump = state.type == Jump || state.type == JumpAir;
    // Just the first window is looked at. An EndFrame of 0 stands for no end, so it would give no
    // tick for the take-off.
    if ((isJump || state.type == DodgeAir) && (state.Movement.empty() || state.Movement[0].FrameData.EndFrame == 0))
        place.Fail("a jump or an air dodge needs a window of Movement, whose end is the take-off");
    // Their limits are asked for by state type in CheckMoves, so an AirExecutionType would name a
    // second one for the same move.
    if ((state.type == JumpAir || state.type == DodgeAir) &&
        state.General.AirExecutionType != AirStateExecutionType::None)
        place.At("General").Fail("air jumps and air dodges are counted without an AirExecutionType");
    for (const CharacterRotationStateInfo& turn : state.Rotation)
        if (turn.FaceDirFlipAtEnd && (turn.FrameData.EndFrame == 0 || isDodge || isJump))
            place.At("Rotation").Fail("FaceDirFlipAtEnd needs an EndFrame, and a state that is no jump and no dodge");
    if (state.Collision.Enabled && state.Collision.CollisionMaskVertical.HasLayer(SimLayer::Character))
        place.At("Collision").Fail("a character would stand on itself: no Character in CollisionMaskVertical");
}

// What players and the match can ask for, and where. While nothing answers a request, all others are blocked.
struct Demand {
    RequestAnimState Request;
    bool OnGround, InAir;
};
constexpr Demand Demands[] = {{RequestAnimState::NormalAttack, true, true},
    {RequestAnimState::SpecialAttack, true, true}, {RequestAnimState::SpecialAttackUp, true, true},
    {RequestAnimState::HeavyForward, true, false}, {RequestAnimState::HeavyUp, true, false},
    {RequestAnimState::HeavyDown, true, false}, {RequestAnimState::Grab, true, false},
    {RequestAnimState::Jump, true, true}, {RequestAnimState::Block, true, false},
    {RequestAnimState::DodgeForward, true, false}, {RequestAnimState::DodgeBackward, true, false},
    {RequestAnimState::DodgeAir, false, true}, {RequestAnimState::EdgeGrab, false, true},
    {RequestAnimState::ItemPickup, true, true}, {RequestAnimState::ItemPlace, true, true},
    {RequestAnimState::Spawn, true, true}, {RequestAnimState::Dizzy, true, true},
    {RequestAnimState::Resurrect, true, true}, {RequestAnimState::Victory, true, true},
    {RequestAnimState::Defeat, true, true}};

// Whatever the stick says.
bool Answers(const AuthoredState& state, const AuthoredEnter& enter, const Demand& demand, bool onGround) {
    // Ways in that hang on a chain, a former state, earned empowerments, the stick or movement
    // don't count, since they leave moments in which the request stays open and blocks the rest.
    if (enter.request != demand.Request || enter.chained != 0 || !enter.from.empty()) return false;
    const PlayerEmpowerments& earned = enter.empowerments;
    if (earned.Attack > 0 || earned.Defence > 0 || earned.Agility > 0) return false;
    if (enter.stick != StickDirection::Any || enter.moving) return false;
    // An authored grounded has the last word, even over force and the place of the state.
    if (enter.grounded) return *enter.grounded == onGround;
    // The last comparison covers both places: for a state in the air its left side is false, which
    // equals onGround exactly when the fighter is in the air.
    return enter.force || state.on == StatePlace::Both || (state.on == StatePlace::Ground) == onGround;
}

class FighterChecker {
public:
    FighterChecker(
        const JsonPlace& place, const AuthoredFighter& fighter, const std::vector<const AuthoredState*>& states)
        : place(place), fighter(fighter), states(states) {}

    void Check() const {
        if (states.empty()) place.Fail("a fighter needs states");
        if (!fighter.bot) place.Fail("\"bot\" is missing: bots play every character");
        // body holds half extents: with a body.X of 0.4 a hang.X of 0.3 is refused and 0.4 passes.
        // A file without "hang" skips the comparison.
        if (place.Has("hang") && fighter.hang.X < fighter.body.X)
            place.At("hang").Fail("whoever hangs closer than half his width hangs in the wall");
        if (fighter.cooldowns.size() > 10) place.At("cooldowns").Fail("a character can have 10 of them");
        for (const AuthoredState* state : states) CheckMoves(*state);
        if (!fighter.creature) CheckAnswers();  // a creature's bot presses only what it knows
        if (fighter.body.X <= 0 || fighter.body.Y <= 0) place.At("body").Fail("a body has a width and a height");
    }

private:
    void CheckAnswers() const {
        for (const Demand& demand : Demands) {
            if (demand.OnGround) NeedAnswer(demand, true);
            if (demand.InAir) NeedAnswer(demand, false);
        }
        // Without anything to gather the ability is not asked for, so no state has to answer it.
        if (fighter.SpecialAbility.GatherTypes.empty()) return;
        for (bool onGround : {true, false})  // a full meter asks for it at each press of Special
            NeedAnswer({RequestAnimState::SpecialAttackAbility, onGround, !onGround}, onGround);
    }

    void CheckMoves(const AuthoredState& state) const {
        if (state.type == JumpAir) NeedLimit("JumpAir");
        if (state.type == DodgeAir) NeedLimit("DodgeAir");
        // The name of the enum value is the key to look for in air, the same spelling that
        // FillCharacter later turns back into the value.
        if (state.General.AirExecutionType != AirStateExecutionType::None)
            NeedLimit(std::string(EnumName(state.General.AirExecutionType)));

        const TransformPosition& arrival = state.Teleport.Position;
        // body.Y is half the height, so it is the least Offset.Y at which the feet clear the
        // ground: for a body.Y of 0.9 an Offset.Y of 0.9 passes and 0.5 doesn't.
        if (state.Teleport.Enabled && arrival.OnLayer.LayerMask.IsSet() && arrival.Offset.Y < fighter.body.Y)
            place.Fail(state.name + ": a teleport needs half the body's height as Offset, or it ends in the ground");

        if (state.type == SpecialAttackCounter) NeedAnswer(state, RequestAnimState::SpecialAttackCounter);
        if (!state.attack) return;
        NeedAnswer(state, state.attack->Event.RequestAnimStateOnHit);
        if (state.attack->IsGrab() || state.attack->IsRemoteGrab())
            for (auto next :
                {RequestAnimState::GrabHold, RequestAnimState::ThrowForward, RequestAnimState::ThrowBackward})
                NeedAnswer(state, next);
    }

    // Without one it is allowed without end.
    void NeedLimit(const std::string& move) const {
        // Presence is what counts: an entry of 0 passes as well.
        if (!fighter.air.contains(move)) place.Fail("\"air\" must say how often " + move + " is allowed");
    }

    void NeedAnswer(const Demand& demand, bool onGround) const {
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (Answers(*state, enter, demand, onGround)) return;
        place.Fail("no state answers " + std::string(EnumName(demand.Request)) +
                   (onGround ? " on the ground" : " in the air") + " whatever the stick says");
    }

    // A way in counts here whatever its conditions are, unlike in the NeedAnswer for a Demand,
    // which turns down those that depend on a chain, a former state or the stick.
    void NeedAnswer(const AuthoredState& by, RequestAnimState request) const {
        bool isAnswered = std::ranges::any_of(states, [&](const AuthoredState* state) {
            return std::ranges::count(state->enter, request, &AuthoredEnter::request) > 0;
        });
        if (request != RequestAnimState::None && !isAnswered)
            place.Fail("no state answers " + std::string(EnumName(request)) + ", which " + by.name + " leads to");
    }

    const JsonPlace& place;
    const AuthoredFighter& fighter;
    const std::vector<const AuthoredState*>& states;
};

}  // namespace

// Expects the state as it was read, before CompileState adds effects, locks and flags of its own:
// the limit of 20 effects, for one, is about what the author wrote.
void CheckState(const JsonPlace& place, const AuthoredState& state) {
    if (state.ticks < 2) place.Fail("a state takes at least 2 ticks");
    if (state.looped && !MayLoop(state)) place.At("looped").Fail("each turn would begin the state anew");
    if (state.effects.size() > 20) place.At("effects").Fail("a state can have 20 of them");
    if (state.type == CharacterStateType::GrabHold && state.until != StateEnd::Never)
        place.Fail("whoever holds somebody does so until something else happens: \"until\" is Never");
    // A state without a way in has no request to keep, and ResetRequestAnimState gives it up.
    if (state.until == StateEnd::Released && (state.General.ResetRequestAnimState || state.enter.empty()))
        place.Fail("a state that lasts until its button is released must keep its request");
    if (state.attack && state.attack->size == FixedVector2::Zero())
        place.At("attack").Fail("an attack needs the size of its box");
    const bool rests = state.General.CooldownExecutionType != CooldownExecutionType::None;
    if (rests && !state.attack && state.Creature.Creature.IsNone())
        place.At("General").Fail("only what strikes or calls somebody has to rest afterwards");
    CheckRootFrames(place, state);
    CheckWindows(place, state);
}

std::vector<RequestAnimState> FindUnanswered(const CustomAnimatorGraph& graph) {
    std::set<int32_t> answered;
    // A single condition anywhere in the graph is enough. Neither the other conditions of its
    // transition nor ground and air are looked at, so this is weaker than CheckAnswers. NotEqual
    // is left out, since it names a request that does not lead through.
    for (const CustomAnimatorLayer& layer : graph.layers)
        for (const CustomAnimatorState& state : layer.states)
            for (const AnimatorTransition& transition : state.transitions)
                for (const AnimatorCondition& condition : transition.conditions)
                    if (condition.variableName == EnumName(FighterVariable::RequestAnimState) &&
                        condition.mode != AnimatorCondition::Modes::NotEqual)
                        answered.insert(condition.thresholdInt);
    std::vector<RequestAnimState> unanswered;
    for (const Demand& demand : Demands)
        if (!answered.contains(int32_t(demand.Request))) unanswered.push_back(demand.Request);
    return unanswered;
}

void CheckFighter(
    const JsonPlace& place, const AuthoredFighter& fighter, const std::vector<const AuthoredState*>& states) {
    FighterChecker(place, fighter, states).Check();
}

}  // namespace vorlan::sim
