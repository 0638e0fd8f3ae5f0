/*
 * Turns what an author writes of a bot into a CharacterBotData asset and the actions that it names
 * by Guid. Compile goes through the section once: Press makes the actions for attacks and
 * counters, Move those for jumps, dodges and specials on the way back. Both note their Guids in a
 * shared set, so that an action wanted in several places is made once. The authored presses are
 * checked last against that set. Whatever doesn't fit is reported through JsonPlace::Fail with the
 * place in the author's file.
 */
#include "sim/content/BotDataCompiler.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"

#include <algorithm>
#include <set>

namespace vorlan::sim {
namespace {

using Button = Bool32 CharacterInput::*;

// Null means that no button asks for the state, which the callers report as a fault. The three
// heavy requests share a button, and StickFor tells them apart.
Button ButtonFor(RequestAnimState request) {
    switch (request) {
        case RequestAnimState::NormalAttack:
            return &CharacterInput::NormalAttack;
        case RequestAnimState::HeavyForward:
        case RequestAnimState::HeavyUp:
        case RequestAnimState::HeavyDown:
            return &CharacterInput::HeavyAttack;
        case RequestAnimState::Grab:
            return &CharacterInput::Grab;
        case RequestAnimState::SpecialAttack:
        case RequestAnimState::SpecialAttackUp:
            return &CharacterInput::SpecialAttack;
        default:
            return nullptr;
    }
}

// Whatever isn't one of the first three becomes a special, so null has to be refused beforehand.
std::unique_ptr<CharacterBotAttackAction> MakeAction(Button button) {
    if (button == &CharacterInput::NormalAttack) return std::make_unique<CharacterBotNormalAttackAction>();
    if (button == &CharacterInput::HeavyAttack) return std::make_unique<CharacterBotHeavyAttackAction>();
    if (button == &CharacterInput::Grab) return std::make_unique<CharacterBotGrabAttackAction>();
    return std::make_unique<CharacterBotSpecialAttackAction>();
}

// Keeps references to what it is given, so it must not outlive the call that creates it.
class BotDataCompiler {
public:
    BotDataCompiler(const JsonPlace& place, const std::string& fighter, const AuthoredBot& bot,
        const std::vector<const AuthoredState*>& states, const std::function<std::string(const AuthoredState&)>& guidOf,
        AssetList& assets)
        : place(place), fighter(fighter), bot(bot), states(states), guidOf(guidOf), assets(assets) {}

    void Compile() {
        auto data = std::make_unique<CharacterBotData>();
        data->Guid = fighter + "/Bot";
        CharacterBotCombatAttackingData& attacking = data->CombatData.AttackingData;
        using enum CharacterBotCombatAttackingResults;
        for (auto [result, key] : {std::pair{DealDamage, "damage"}, {Knockout, "knockout"}, {Zoning, "zoning"}}) {
            CharacterBotCombatAttackingResultData& entry = attacking.ResultData.emplace_back();
            // Assigns the base part alone, so the result has to be set separately.
            static_cast<CharacterBotCombatAttackingActionData&>(entry) = Attacks(key);
            entry.Result = result;
        }
        attacking.EdgeGuardActions = Attacks("edgeGuard");
        attacking.AttacksWhenOpponentOnEdge = Attacks("atEdge");
        attacking.DisabledPrimaryStates = bot.DisabledPrimaryStates;

        CharacterBotCombatTriggeredData& triggered = data->CombatData.TriggeredData;
        // Each fighter with a bot needs the states DodgeForward, DodgeAir and AirJump, since Move
        // fails without them.
        triggered.DodgeConfig.DodgeConfig = Move<CharacterBotRecoveryActionDodge>("DodgeForward");
        triggered.DodgeConfig.AirDodgeConfig = Move<CharacterBotRecoveryActionDodge>("DodgeAir");
        const bool isDefenceless = bot.counters.empty() && bot.airCounters.empty();
        triggered.BlockConfig.Weight = bot.weights.block;
        triggered.DodgeConfig.Weight = bot.weights.dodge;
        // A written weight counts even if it is 0. Otherwise it is 1 with at least one counter of
        // either kind and 0 without any.
        triggered.CounterData.Weight = bot.weights.counter.value_or(isDefenceless ? 0 : 1);
        for (const std::string& counter : bot.counters)
            triggered.CounterData.CounterGroundedConfig.emplace_back(Press(place, counter));
        for (const std::string& counter : bot.airCounters)
            triggered.CounterData.CounterAirConfig.emplace_back(Press(place, counter));

        data->RecoveryData.RecalculatePath = true;
        data->RecoveryData.PathData = bot.PathData;
        data->RecoveryData.JumpState = Move<CharacterBotRecoveryActionJump>("AirJump");
        // Already made for the dodges above, so this yields the same Guid and no second asset.
        data->RecoveryData.DodgeState = Move<CharacterBotRecoveryActionDodge>("DodgeAir");
        for (const std::string& special : bot.recovery)
            data->RecoveryData.RecoveryStates.emplace_back(Move<CharacterBotRecoveryActionState>(special));
        assets.push_back(std::move(data));
        // Has to come last, because the set of what was made is complete only now.
        CheckPresses();
    }

private:
    const AuthoredState* Find(std::string_view name) const {
        auto state = std::ranges::find(states, name, [](const AuthoredState* entry) { return entry->name; });
        return state == states.end() ? nullptr : *state;
    }

    // The attacks for damage serve for whatever has none of its own.
    CharacterBotCombatAttackingActionData Attacks(std::string_view key) {
        // Falls back for the whole purpose, not for half of it: an "edgeGuard" with attacks on the
        // ground alone is refused instead of taking those in the air from "damage". The chosen
        // place is also the one that faults name.
        JsonPlace purpose = place.At(place.Has(key) ? key : "damage");
        AuthoredBotAttacks attacks;
        ReadJson(purpose, attacks);
        if (attacks.ground.empty() || attacks.air.empty())
            purpose.Fail("bots need an attack on the ground and one in the air");
        CharacterBotCombatAttackingActionData data;
        for (const auto& [name, weight] : attacks.ground)
            data.LinkedGroundedStates.push_back({weight, Press(purpose, name)});
        for (const auto& [name, weight] : attacks.air) data.LinkedAirStates.push_back({weight, Press(purpose, name)});
        return data;
    }

    // The button and the stick that ask for the state.
    std::string Press(const JsonPlace& purpose, const std::string& name) {
        const AuthoredState* state = Find(name);
        const Button button = state ? ButtonOf(*state) : nullptr;
        if (!button) purpose.Fail("no press leads to " + name);
        std::string guid = fighter + "/" + name + "/Press";
        // Noted before the follow-up is looked for, so that a chain leading back to its start ends
        // here: when A leads to B and B to A, the second A just returns its Guid.
        if (!made.insert(guid).second) return guid;
        // Bots use the first way into a state and ignore the others. There is one, or no button
        // would have been found.
        const AuthoredEnter& enter = state->enter[0];
        std::unique_ptr<CharacterBotAttackAction> action = MakeAction(button);
        action->Guid = guid;
        action->State = guidOf(*state);
        if (const AuthoredState* blow = BlowAfter(*state)) action->Blow = guidOf(*blow);
        action->Directional = StickFor(enter, *state);
        // FollowUp reads the attack, so states without one must not get there.
        const AuthoredState* next = state->attack ? FollowUp(*state, enter.request) : nullptr;
        // The follow-up gets an action of its own in the same way, so it needs a button too, and a
        // whole chain is made from its first blow.
        if (next) action->ChainedState = Press(purpose, next->name);
        // Copies the author's conditions, so that the names in them can be replaced by Guids
        // without touching the authored bot.
        if (const auto own = bot.presses.find(name); own != bot.presses.end()) {
            action->ExecuteBefore = own->second.ExecuteBefore;
            action->ExecuteAfter = own->second.ExecuteAfter;
            LinkStates(name, action->ExecuteBefore.StatesToBeIn);
            LinkStates(name, action->ExecuteAfter.ExecutedWhenInStates);
        }
        assets.push_back(std::move(action));
        return guid;
    }

    static Button ButtonOf(const AuthoredState& state) {
        return state.enter.empty() ? nullptr : ButtonFor(state.enter[0].request);
    }

    // Authors write their names.
    void LinkStates(const std::string& press, std::vector<CharacterStateDataLink>& links) const {
        // Until here the Guid of a link holds the name that the author wrote; from here on it
        // holds that of the state.
        for (CharacterStateDataLink& link : links) {
            const AuthoredState* state = Find(link.Guid);
            if (!state) place.At("presses").At(press).Fail("there is no state " + link.Guid);
            link = guidOf(*state);
        }
    }

    // What no bot ever presses would wait there for nothing.
    void CheckPresses() const {
        for (const auto& [name, press] : bot.presses) {
            // A press with ToTrigger must belong to a state in "recovery", and one without it to
            // an attack that was made above, be it as the follow-up of another. ToTrigger for a
            // Jab1 that "recovery" doesn't list is refused.
            const bool isWayBack = std::ranges::count(bot.recovery, name) > 0;
            const bool isAttack = made.contains(fighter + "/" + name + "/Press");
            if (press.ToTrigger ? !isWayBack : !isAttack)
                place.At("presses").At(name).Fail(
                    press.ToTrigger ? "ToTrigger is for what \"recovery\" names" : "bots have no such attack");
        }
    }

    // The next blow of a chain, or of one that goes on from what each hit leads to.
    const AuthoredState* FollowUp(const AuthoredState& blow, RequestAnimState request) const {
        // If a hit leads to a state in between, the follow-up is what the same request enters from
        // there, and the chain number isn't looked at even when nothing is found.
        const RequestAnimState onHit = blow.attack->Event.RequestAnimStateOnHit;
        const AuthoredState* between = onHit == RequestAnimState::None ? nullptr : EnteredFrom(blow.name, onHit);
        if (between) return EnteredFrom(between->name, request);
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (blow.attack->chain != 0 && enter.request == request && enter.chained == blow.attack->chain)
                    return state;
        return nullptr;
    }

    // The first match in the order of the states wins. Ways that don't list the name are passed
    // over, even those open from everywhere.
    const AuthoredState* EnteredFrom(const std::string& name, RequestAnimState request) const {
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (enter.request == request && std::ranges::count(enter.from, name) > 0) return state;
        return nullptr;
    }

    // What a held blow ends in: whoever gathers for it has to know how far it will reach.
    const AuthoredState* BlowAfter(const AuthoredState& gathering) const {
        // Applies to charges without an attack of their own; other states have no later blow to
        // point to.
        if (gathering.type != CharacterStateType::SpecialAttackCharge || gathering.attack) return nullptr;
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (std::ranges::count(enter.from, gathering.name) > 0)
                    return state->attack ? state : BlowAfter(*state);
        return nullptr;
    }

    // Where the stick doesn't choose between attacks, it turns the bot towards its opponent.
    FixedVector2 StickFor(const AuthoredEnter& enter, const AuthoredState& state) const {
        using enum RequestAnimState;
        if (enter.stick == StickDirection::Up || enter.request == HeavyUp || enter.request == SpecialAttackUp)
            return {0, 1};
        if (enter.stick == StickDirection::Down || enter.request == HeavyDown) return {0, -1};
        if (enter.stick == StickDirection::Side || enter.request == HeavyForward) return {1, 0};
        // If a state for the same place answers the same request with the stick to the side,
        // leaning on it would ask for that one, so the stick stays at (0, 0). Otherwise it is (1,
        // 0). The places have to be equal: Both doesn't match Ground.
        bool isChoice = std::ranges::any_of(states, [&](const AuthoredState* other) {
            return other->on == state.on && std::ranges::any_of(other->enter, [&](const AuthoredEnter& way) {
                return way.request == enter.request && way.stick == StickDirection::Side;
            });
        });
        return {isChoice ? 0 : 1, 0};
    }

    template <class Action>
    std::string Move(const std::string& stateName) {
        const AuthoredState* state = Find(stateName);
        if (!state) place.Fail("bots need a state " + stateName);
        // The ending differs from that of Press, so a state can serve as an attack and as a way
        // back without the two being taken for one.
        std::string guid = fighter + "/" + stateName + "/Move";
        if (!made.insert(guid).second) return guid;
        auto action = std::make_unique<Action>();
        action->Guid = guid;
        action->LinkedState = guidOf(*state);
        // Jumps and dodges get no trigger here, so their types need no such field.
        if constexpr (std::is_same_v<Action, CharacterBotRecoveryActionState>) action->ToTrigger = TriggerFor(*state);
        assets.push_back(std::move(action));
        return guid;
    }

    // A ToTrigger from the author is taken whole, with nothing added from the state's own way in.
    CharacterInput TriggerFor(const AuthoredState& state) const {
        if (const auto own = bot.presses.find(state.name); own != bot.presses.end() && own->second.ToTrigger)
            return *own->second.ToTrigger;
        const Button button = ButtonOf(state);
        if (!button) place.Fail("no press leads to " + state.name);
        CharacterInput trigger{};
        trigger.*button = true;
        trigger.Directional = StickFor(state.enter[0], state);
        // StickFor gives (0, 1) for a special upwards, which would rise on the spot; (1, 1) also
        // leads towards the arena.
        if (trigger.Directional.Y > 0) trigger.Directional.X = 1;  // up and home
        return trigger;
    }

    const JsonPlace& place;
    const std::string& fighter;
    const AuthoredBot& bot;
    const std::vector<const AuthoredState*>& states;
    const std::function<std::string(const AuthoredState&)>& guidOf;
    AssetList& assets;
    // Guids of presses and moves made so far, for one fighter.
    std::set<std::string> made;
};

}  // namespace

void CompileBotData(const JsonPlace& place, const std::string& fighter, const AuthoredBot& bot,
    const std::vector<const AuthoredState*>& states, const std::function<std::string(const AuthoredState&)>& guidOf,
    AssetList& assets) {
    // The compiler lives for this one statement, so its references stay valid throughout.
    BotDataCompiler(place, fighter, bot, states, guidOf, assets).Compile();
}

}  // namespace vorlan::sim
