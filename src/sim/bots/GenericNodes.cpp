/*
 * Supplies the general building blocks of the bots' state machine: decisions that combine others,
 * watch a state's timer or compare a blackboard number, and actions that write to the blackboard.
 * The nodes hold only configured values and their methods are const; what differs between bots is
 * read from and written to the frame and character passed in. Parameters are resolved anew at
 * every call for that bot. The logical decisions reach their parts through Answer, which settles
 * what a missing part counts as. RegisterGenericNodes adds the types to SimAssetTypes by name.
 */
#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotNodes.h"
#include "sim/frame/Frame.h"
#include "sim/frame/SimMethods.h"

#include <algorithm>

// Decisions and actions that know nothing of fighting.
namespace vorlan::sim {

struct HFSMAndDecision : HFSMLogicalDecision {  // true when there are none
    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(HFSMAndDecision, (HFSMLogicalDecision), ())

struct HFSMOrDecision : HFSMLogicalDecision {
    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(HFSMOrDecision, (HFSMLogicalDecision), ())

struct HFSMNotDecision : HFSMLogicalDecision {  // of the first
    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(HFSMNotDecision, (HFSMLogicalDecision), ())

struct TrueDecision : HFSMDecision {
    // Holds on every check, as does a transition whose decision link is none.
    bool Decide(Frame&, Character&) const override { return true; }
};
VORLAN_DESCRIBE(TrueDecision, (HFSMDecision), ())

// The state has lasted that long.
struct TimerDecision : HFSMDecision {
    AIParamFP TimeToTrueState = Fixed(3);  // seconds

    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(TimerDecision, (HFSMDecision), (TimeToTrueState))

struct HFSMFrameTimerDecision : HFSMDecision {
    AIParamInt FramesToTrueState = 60;

    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(HFSMFrameTimerDecision, (HFSMDecision), (FramesToTrueState))

struct BooleanParameterDecision : HFSMDecision {
    AIParamBool Parameter;

    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(BooleanParameterDecision, (HFSMDecision), (Parameter))

struct IdleAction : AIAction {
    // Leaves NextAction at its default, so the actions behind it in the list still run.
    void Update(Frame&, Character&) const override {}
};
VORLAN_DESCRIBE(IdleAction, (AIAction), ())

// --- Blackboard ---------------------------------------------------------------------------------------------------

struct SetBlackboardBoolean : AIAction {
    std::string Key;
    AIParamBool Value;

    void Update(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(SetBlackboardBoolean, (AIAction), (Key, Value))

struct SetBlackboardInt : AIAction {
    std::string Key;
    AIParamInt Value = 1;

    void Update(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(SetBlackboardInt, (AIAction), (Key, Value))

struct IncreaseBlackboardInt : AIAction {
    std::string Key = "PickupCount";
    AIParamInt IncrementAmount;

    void Update(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(IncreaseBlackboardInt, (AIAction), (Key, IncrementAmount))

enum class EValueComparison : int32_t { None, LessThan, MoreThan, EqualTo };
VORLAN_DESCRIBE_ENUM(EValueComparison, None, LessThan, MoreThan, EqualTo)

struct CheckBlackboardInt : HFSMDecision {
    std::string Key = "PickupCount";
    EValueComparison Comparison = EValueComparison::MoreThan;
    // With these defaults the decision holds from a count of 2 on, because MoreThan is strict: 1 >
    // 1 is false.
    AIParamInt DesiredValue = 1;

    bool Decide(Frame& frame, Character& bot) const override;
};
VORLAN_DESCRIBE(CheckBlackboardInt, (HFSMDecision), (Key, Comparison, DesiredValue))

static bool Answer(const HFSMDecisionLink& link, Frame& frame, Character& bot) {
    // A link that leads to no decision counts as false. That makes an And fail, leaves an Or to
    // its other entries, and turns a Not true.
    const HFSMDecision* decision = link.Instance();
    return decision && decision->Decide(frame, bot);
}

bool HFSMAndDecision::Decide(Frame& frame, Character& bot) const {
    // Asks in list order and stops at the first false, so the decisions behind it aren't run in
    // that tick.
    return std::ranges::all_of(Decisions, [&](const HFSMDecisionLink& link) { return Answer(link, frame, bot); });
}

bool HFSMOrDecision::Decide(Frame& frame, Character& bot) const {
    // Stops at the first true; an empty list gives false, unlike the And.
    return std::ranges::any_of(Decisions, [&](const HFSMDecisionLink& link) { return Answer(link, frame, bot); });
}

bool HFSMNotDecision::Decide(Frame& frame, Character& bot) const {
    // The test for an empty list guards the access to entry 0 and makes a Not without parts false.
    // Entries after the first are ignored.
    return !Decisions.empty() && !Answer(Decisions[0], frame, bot);
}

bool TimerDecision::Decide(Frame& frame, Character& bot) const {
    // UpdateState copies the timer of the state whose transitions it is about to check into Time,
    // with this tick already added. On a parent's transition this is therefore the parent's time,
    // which runs on while its children change.
    return bot.HFSMAgent.Data.Time >= TimeToTrueState.Resolve(frame, bot);
}

bool HFSMFrameTimerDecision::Decide(Frame& frame, Character& bot) const {
    // The state's timer is kept in seconds, so it is converted before the comparison with a number
    // of frames.
    return SecondsToFrames(frame, bot.HFSMAgent.Data.Time) >= FramesToTrueState.Resolve(frame, bot);
}

bool BooleanParameterDecision::Decide(Frame& frame, Character& bot) const { return Parameter.Resolve(frame, bot); }

void SetBlackboardBoolean::Update(Frame& frame, Character& bot) const {
    SetBlackboard(frame, bot, Key, Value.Resolve(frame, bot));
}

void SetBlackboardInt::Update(Frame& frame, Character& bot) const {
    SetBlackboard(frame, bot, Key, Value.Resolve(frame, bot));
}

void IncreaseBlackboardInt::Update(Frame& frame, Character& bot) const {
    // Adds as unsigned because signed overflow is undefined in C++. The sum wraps instead:
    // 2147483647 + 1 is stored as -2147483648, the same on every machine.
    auto sum = uint32_t(GetBlackboardInteger(frame, bot, Key)) + uint32_t(IncrementAmount.Resolve(frame, bot));
    SetBlackboard(frame, bot, Key, int32_t(sum));
}

bool CheckBlackboardInt::Decide(Frame& frame, Character& bot) const {
    int32_t value = GetBlackboardInteger(frame, bot, Key), desired = DesiredValue.Resolve(frame, bot);
    switch (Comparison) {
        case EValueComparison::LessThan:
            return value < desired;
        case EValueComparison::MoreThan:
            return value > desired;
        case EValueComparison::EqualTo:
            return value == desired;
        // Without a comparison the decision never holds, whatever the values are.
        case EValueComparison::None:
            return false;
    }
    // Reached only when Comparison holds a number outside the enum.
    return false;
}

void RegisterGenericNodes() {
    // Each name is a string of its own, so renaming a struct leaves the registered name as it was.
    SimAssetTypes::Add<HFSMAndDecision>("HFSMAndDecision");
    SimAssetTypes::Add<HFSMOrDecision>("HFSMOrDecision");
    SimAssetTypes::Add<HFSMNotDecision>("HFSMNotDecision");
    SimAssetTypes::Add<TrueDecision>("TrueDecision");
    SimAssetTypes::Add<TimerDecision>("TimerDecision");
    SimAssetTypes::Add<HFSMFrameTimerDecision>("HFSMFrameTimerDecision");
    SimAssetTypes::Add<BooleanParameterDecision>("BooleanParameterDecision");
    SimAssetTypes::Add<IdleAction>("IdleAction");
    SimAssetTypes::Add<SetBlackboardBoolean>("SetBlackboardBoolean");
    SimAssetTypes::Add<SetBlackboardInt>("SetBlackboardInt");
    SimAssetTypes::Add<IncreaseBlackboardInt>("IncreaseBlackboardInt");
    SimAssetTypes::Add<CheckBlackboardInt>("CheckBlackboardInt");
}

}  // namespace vorlan::sim
