#include "sim/bots/HFSM.h"

#include "sim/bots/BotTargets.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

const HFSMRoot* HFSMData::Root() const { return Root_.Asset(); }
const HFSMState* HFSMData::CurrentState() const { return CurrentState_.Asset(); }

bool HFSMState::IsChildOf(const HFSMState& other) const {
    for (const HFSMState* state = ParentLink.Instance(); state; state = state->ParentLink.Instance())
        if (state == &other) return true;
    return false;
}

void HFSMRoot::Loaded() {
    RegisteredEvents.clear();
    for (size_t i = 0; i < EventsNames.size(); ++i) RegisteredEvents[EventsNames[i]] = int32_t(i) + 1;  // 0 is for none
}

namespace HFSMManager {

static void Run(const std::vector<AIActionLink>& actions, Frame& frame, Character& bot) {
    for (int32_t i = 0; i < int32_t(actions.size()); ++i) {
        const AIAction* action = actions[size_t(i)].Instance();
        if (!action) continue;
        action->Update(frame, bot);
        i = std::max(i, action->NextAction(frame, bot));
    }
}

static Fixed& TimerOf(const HFSMState& state, Character& bot) {
    return bot.HFSMAgent.Data.Times.at(size_t(state.Level));
}

void ChangeState(Frame& frame, Character& bot, const HFSMState& next, const std::string& transition) {
    HFSMData& data = bot.HFSMAgent.Data;
    for (const HFSMState* state = data.CurrentState(); state && !next.IsChildOf(*state);
        state = state->ParentLink.Instance())
        Run(state->OnExitLinks, frame, bot);

    // A state with children is left at once for the first of them, down to a leaf.
    for (const HFSMState* state = &next; state;
        state = state->ChildrenLinks.empty() ? nullptr : state->ChildrenLinks[0].Instance()) {
        data.CurrentState_.Set(state);
        if (StateChanged && frame.IsVerified) StateChanged(bot.EntityRef(), *state, state == &next ? transition : "");
        TimerOf(*state, bot) = 0;
        Run(state->OnEnterLinks, frame, bot);
    }
}

static bool CheckTransitions(const std::vector<HFSMTransition>& transitions, Frame& frame, Character& bot, int depth) {
    if (depth > HFSMTransitionSet::MaxDepth) return false;
    for (const HFSMTransition& transition : transitions) {
        const HFSMState* state = transition.StateLink.Instance();
        const HFSMTransitionSet* set = transition.TransitionSetLink.Instance();
        if ((!state && !set) || transition.EventKey != 0) continue;
        if (!transition.DecisionLink.IsNone()) {
            const HFSMDecision* decision = transition.DecisionLink.Instance();
            if (!decision || !decision->Decide(frame, bot)) continue;
        }
        if (state) {
            ChangeState(frame, bot, *state, transition.Guid);
            return true;
        }
        if (CheckTransitions(set->Transitions, frame, bot, depth + 1)) return true;
    }
    return false;
}

// A player's finger stays down for a few ticks, and only the first of them is a press. A bot decides anew in each: what
// it asks for again while the answer is on its way is held, or it would do everything twice and waste its jumps.
static void HoldAnsweredButtons(Character& bot) {
    // The animator knows a tick before the character.
    bool isAnswered = bot.CustomAnimator.current_state_id != bot.CharacterState.LastStateId;
    Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
    auto hold = [](SimButton& button) {
        if (button) button.Update(button.frameCurrent + 1, true);
    };
    if (isAnswered || RisesFromJump(bot)) hold(input.Jump);
    if (!isAnswered) return;
    for (SimButton* button : {&input.NormalAttack, &input.HeavyAttack, &input.SpecialAttack, &input.Grab})
        hold(*button);
}

static bool Presses(const Input& input) {
    return input.Jump || input.SpecialAttack || input.NormalAttack || input.Defend || input.Grab || input.HeavyAttack;
}

// While a bot changes its mind it wishes for nothing, and it would stumble at every thought, or turn round for a tick.
// It stops when it has come to its opponent all the same: below somebody in the air it thinks anew in every tick, and
// would run to and fro.
static void KeepWalking(const Frame& frame, Character& bot) {
    const FixedVector2 opponent = GetTargetPosition(frame, bot, TargetType::Opponent);
    const bool isPastHim =
        !IsFacingOpponent(frame, bot) && IsCloseEnoughX(frame, bot.Transform2D.Position, opponent, RunStep, false);
    Input& input = bot.CharacterInfo.CharacterBotInfo.BotInput;
    Fixed& stick = input.Directional.X;
    const bool turnsRound = stick * bot.CollisionInfo.faceDir < 0 && !Presses(input);
    if (turnsRound || (stick == 0 && !isPastHim)) stick = bot.CharacterInfo.RawInput.Directional.X;
}

static bool UpdateState(const HFSMState& state, Frame& frame, Character& bot) {
    const HFSMState* parent = state.ParentLink.Instance();
    if (parent && UpdateState(*parent, frame, bot)) return true;
    TimerOf(state, bot) += frame.DeltaTime();
    Run(state.OnUpdateLinks, frame, bot);
    bot.HFSMAgent.Data.Time = TimerOf(state, bot);
    return CheckTransitions(state.Transitions, frame, bot, 0);
}

void Init(Frame& frame, Character& bot, const HFSMRoot* root) {
    bot.HFSMAgent.Data.Root_.Set(root);
    if (const HFSMState* initial = root ? root->InitialState() : nullptr) ChangeState(frame, bot, *initial, "");
}

void Update(Frame& frame, Character& bot) {
    const HFSMState* state = bot.HFSMAgent.Data.CurrentState();
    const bool hasChanged = state && UpdateState(*state, frame, bot);
    if (hasChanged) KeepWalking(frame, bot);
    HoldAnsweredButtons(bot);
    if (OnVerifiedFrame && frame.IsVerified) OnVerifiedFrame(frame);
}

}  // namespace HFSMManager
}  // namespace vorlan::sim
