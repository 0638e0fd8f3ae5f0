#include "sim/content/BotDataCompiler.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/bots/CharacterBotAttackAction.h"
#include "sim/bots/CharacterBotRecoveryAction.h"

#include <algorithm>
#include <set>

namespace vorlan::sim {
namespace {

class BotDataCompiler {
public:
    BotDataCompiler(const std::string& fighter, const std::vector<const AuthoredState*>& states,
        const std::function<std::string(const AuthoredState&)>& guidOf, AssetList& assets)
        : fighter(fighter), states(states), guidOf(guidOf), assets(assets) {}

    void Compile(const JsonPlace& place, const AuthoredBot& bot) {
        auto data = std::make_unique<CharacterBotData>();
        data->Guid = fighter + "/Bot";
        CharacterBotCombatAttackingData& attacking = data->CombatData.AttackingData;
        using enum CharacterBotCombatAttackingResults;
        for (auto [result, key] : {std::pair{DealDamage, "damage"}, {Knockout, "knockout"}, {Zoning, "zoning"}}) {
            CharacterBotCombatAttackingResultData& entry = attacking.ResultData.emplace_back();
            static_cast<CharacterBotCombatAttackingActionData&>(entry) = Attacks(place, key);
            entry.Result = result;
        }
        attacking.EdgeGuardActions = Attacks(place, "edgeGuard");
        attacking.AttacksWhenOpponentOnEdge = Attacks(place, "atEdge");

        CharacterBotCombatTriggeredData& triggered = data->CombatData.TriggeredData;
        triggered.DodgeConfig.DodgeConfig = Move<CharacterBotRecoveryActionDodge>(place, "DodgeForward");
        triggered.DodgeConfig.AirDodgeConfig = Move<CharacterBotRecoveryActionDodge>(place, "DodgeAir");
        triggered.CounterData.Weight = bot.counters.empty() ? 0 : 1;
        for (const std::string& counter : bot.counters)
            triggered.CounterData.CounterGroundedConfig.emplace_back(Press(place, counter));

        data->RecoveryData.RecalculatePath = true;
        data->RecoveryData.JumpState = Move<CharacterBotRecoveryActionJump>(place, "AirJump");
        data->RecoveryData.DodgeState = Move<CharacterBotRecoveryActionDodge>(place, "DodgeAir");
        for (const std::string& special : bot.recovery)
            data->RecoveryData.RecoveryStates.emplace_back(Move<CharacterBotRecoveryActionState>(place, special));
        assets.push_back(std::move(data));
    }

private:
    const AuthoredState* Find(std::string_view name) const {
        auto state = std::ranges::find(states, name, [](const AuthoredState* entry) { return entry->name; });
        return state == states.end() ? nullptr : *state;
    }

    // The attacks for damage serve for whatever has none of its own.
    CharacterBotCombatAttackingActionData Attacks(const JsonPlace& bot, std::string_view key) {
        JsonPlace place = bot.At(bot.Has(key) ? key : "damage");
        AuthoredBotAttacks attacks;
        ReadJson(place, attacks);
        if (attacks.ground.empty() || attacks.air.empty())
            place.Fail("bots need an attack on the ground and one in the air");
        CharacterBotCombatAttackingActionData data;
        for (const auto& [name, weight] : attacks.ground)
            data.LinkedGroundedStates.push_back({weight, Press(place, name)});
        for (const auto& [name, weight] : attacks.air) data.LinkedAirStates.push_back({weight, Press(place, name)});
        return data;
    }

    // The button and the stick that ask for the state.
    std::string Press(const JsonPlace& place, const std::string& name) {
        const AuthoredState* state = Find(name);
        if (!state || state->enter.empty()) place.Fail("no press leads to " + name);
        std::string guid = fighter + "/" + name + "/Press";
        if (!made.insert(guid).second) return guid;
        const AuthoredEnter& enter = state->enter[0];
        std::unique_ptr<CharacterBotAttackAction> action;
        switch (enter.request) {
            case RequestAnimState::NormalAttack:
                action = std::make_unique<CharacterBotNormalAttackAction>();
                break;
            case RequestAnimState::HeavyForward:
            case RequestAnimState::HeavyUp:
            case RequestAnimState::HeavyDown:
                action = std::make_unique<CharacterBotHeavyAttackAction>();
                break;
            case RequestAnimState::Grab:
                action = std::make_unique<CharacterBotGrabAttackAction>();
                break;
            case RequestAnimState::SpecialAttack:
            case RequestAnimState::SpecialAttackUp:
                action = std::make_unique<CharacterBotSpecialAttackAction>();
                break;
            default:
                place.Fail("no press leads to " + name);
        }
        action->Guid = guid;
        action->State = guidOf(*state);
        if (const AuthoredState* blow = BlowAfter(*state)) action->Blow = guidOf(*blow);
        action->Directional = StickFor(enter, *state);
        const AuthoredState* next = state->attack ? FollowUp(*state, enter.request) : nullptr;
        if (next) action->ChainedState = Press(place, next->name);
        assets.push_back(std::move(action));
        return guid;
    }

    // The next blow of a chain, or of one that goes on from what each hit leads to.
    const AuthoredState* FollowUp(const AuthoredState& blow, RequestAnimState request) const {
        const RequestAnimState onHit = blow.attack->Event.RequestAnimStateOnHit;
        const AuthoredState* between = onHit == RequestAnimState::None ? nullptr : EnteredFrom(blow.name, onHit);
        if (between) return EnteredFrom(between->name, request);
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (blow.attack->chain != 0 && enter.request == request && enter.chained == blow.attack->chain)
                    return state;
        return nullptr;
    }

    const AuthoredState* EnteredFrom(const std::string& name, RequestAnimState request) const {
        for (const AuthoredState* state : states)
            for (const AuthoredEnter& enter : state->enter)
                if (enter.request == request && std::ranges::count(enter.from, name) > 0) return state;
        return nullptr;
    }

    // What a held blow ends in: whoever gathers for it has to know how far it will reach.
    const AuthoredState* BlowAfter(const AuthoredState& gathering) const {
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
        bool isChoice = std::ranges::any_of(states, [&](const AuthoredState* other) {
            return other->on == state.on && std::ranges::any_of(other->enter, [&](const AuthoredEnter& way) {
                return way.request == enter.request && way.stick == StickDirection::Side;
            });
        });
        return {isChoice ? 0 : 1, 0};
    }

    template <class Action>
    std::string Move(const JsonPlace& place, const std::string& stateName) {
        const AuthoredState* state = Find(stateName);
        if (!state) place.Fail("bots need a state " + stateName);
        std::string guid = fighter + "/" + stateName + "/Move";
        if (!made.insert(guid).second) return guid;
        auto action = std::make_unique<Action>();
        action->Guid = guid;
        action->LinkedState = guidOf(*state);
        if constexpr (std::is_same_v<Action, CharacterBotRecoveryActionState>) {
            action->ToTrigger.Directional = {1, 1};
            action->ToTrigger.SpecialAttack = true;
        }
        assets.push_back(std::move(action));
        return guid;
    }

    const std::string& fighter;
    const std::vector<const AuthoredState*>& states;
    const std::function<std::string(const AuthoredState&)>& guidOf;
    AssetList& assets;
    std::set<std::string> made;
};

}  // namespace

void CompileBotData(const JsonPlace& place, const std::string& fighter, const AuthoredBot& bot,
    const std::vector<const AuthoredState*>& states, const std::function<std::string(const AuthoredState&)>& guidOf,
    AssetList& assets) {
    BotDataCompiler(fighter, states, guidOf, assets).Compile(place, bot);
}

}  // namespace vorlan::sim
