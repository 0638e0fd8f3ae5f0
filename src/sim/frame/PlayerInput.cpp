/*
 * Keeps each seat's input and shapes it into what a character acts on. SetPlayerInput stores a
 * tick's input in the frame, GetInput picks the seat's or the bot's, and PeekRealPlayerInput
 * shapes a copy of it. During a freeze UpdateFrozenInput collects presses in InputWhenFrozen; on
 * the first tick after it they are merged into the input, and GetRealPlayerInput then clears them.
 */
#include "sim/frame/PlayerInput.h"

#include <stdexcept>

namespace vorlan::sim {
namespace {

struct ButtonPair {
    SimButton Input::* Button;
    Bool32 CharacterInput::* Flag;
};
// The loops over buttons run on this table, so a button without a row is neither updated nor
// remembered.
constexpr ButtonPair Buttons[] = {{&Input::Jump, &CharacterInput::Jump},
    {&Input::SpecialAttack, &CharacterInput::SpecialAttack}, {&Input::NormalAttack, &CharacterInput::NormalAttack},
    {&Input::Defend, &CharacterInput::Defend}, {&Input::Grab, &CharacterInput::Grab},
    {&Input::HeavyAttack, &CharacterInput::HeavyAttack}};

}  // namespace

// The check comes before the cast, which would turn a negative seat into a huge index.
static size_t SlotOf(int32_t player) {
    if (player < 0 || player >= Input::MAX_COUNT) throw std::out_of_range("player");
    return size_t(player);
}

static bool IsFirstTickAfterFreeze(const Frame& frame, const Character& character) {
    return frame.Global().FreezeFrameData.FirstFrameAfterFreeze() ||
           character.CharacterInfo.FreezeFrameData.FirstFrameAfterFreeze();
}

// Flags are only set, so a button released before the freeze ends still counts.
static void Remember(CharacterInput& whenFrozen, const Input& input) {
    for (auto [button, flag] : Buttons)
        if ((input.*button).IsDown()) whenFrozen.*flag = true;
}

void SetPlayerInput(Frame& frame, int32_t player, const Input& input) {
    Input& slot = frame.Global().input[SlotOf(player)];
    slot.Directional = input.Directional;
    // The slot's button is updated, not overwritten, because it has to know its earlier state to
    // tell a press from a hold.
    for (auto [button, flag] : Buttons) (slot.*button).Update(frame.Number, (input.*button).IsDown());
}

const Input& GetPlayerInput(const Frame& frame, int32_t player) { return frame.Global().input[SlotOf(player)]; }

const Input& GetInput(const Frame& frame, const Character& character) {
    const CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    // A bot's seat is not looked up, so it need not be a valid one.
    return bot.IsBot ? bot.BotInput : GetPlayerInput(frame, character.Fields.Player.Seat());
}

Input PeekRealPlayerInput(const Frame& frame, const Character& character) {
    if (frame.Global().GameState.Phase == GamePhase::Countdown) return {};

    Input input = GetInput(frame, character);
    if (IsFirstTickAfterFreeze(frame, character)) {
        CharacterInput pressed = character.CharacterInfo.GeneralInfo.InputWhenFrozen;
        Remember(pressed, input);
        // Made from a flag, each button that is down counts as freshly pressed, even if it was
        // held throughout the freeze.
        for (auto [button, flag] : Buttons) input.*button = SimButton(pressed.*flag);
    }
    // A centred stick has no bearing and stays zero.
    if (input.Directional != FixedVector2::Zero()) input.Directional = GetPizzaSliceInput(BearingOf(input.Directional));

    const TutorialInfo& tutorial = frame.Global().TutorialInfo;
    bool isMasked = tutorial.IsInputBlocked && !character.CharacterInfo.CharacterBotInfo.IsBot;
    return isMasked ? tutorial.AllowedInput.CheckAllowedInput(input) : input;
}

Input GetRealPlayerInput(Frame& frame, Character& character) {
    Input input = PeekRealPlayerInput(frame, character);
    // The same condition as in the peek: presses are cleared only when they were handed out, so
    // the countdown does not swallow them.
    if (frame.Global().GameState.Phase != GamePhase::Countdown && IsFirstTickAfterFreeze(frame, character))
        character.CharacterInfo.GeneralInfo.InputWhenFrozen = {};
    return input;
}

void UpdateFrozenInput(Frame& frame, Character& character) {
    Input input = GetRealPlayerInput(frame, character);
    Remember(character.CharacterInfo.GeneralInfo.InputWhenFrozen, input);
}

bool ActionIsEnabled(const Frame& frame, InputActions action) {
    const TutorialInfo& tutorial = frame.Global().TutorialInfo;
    return !tutorial.IsInputBlocked || tutorial.AllowedInput.ActionIsEnabled(action);
}

Fixed BearingOf(FixedVector2 direction) {
    // X comes first so that the angle runs clockwise from up: (1, 0) gives 90, and (-1, 0) gives
    // -90, which becomes 270.
    Fixed degrees = FixedMath::RadToDeg(FixedMath::Atan2(direction.X, direction.Y));
    return direction.X < 0 ? degrees + 360 : degrees;
}

FixedVector2 GetPizzaSliceInput(Fixed bearing) {
    struct Slice {
        int From, To;  // degrees, both excluded
        FixedVector2 Direction;
    };
    static constexpr Slice Slices[] = {{25, 65, {1, 1}}, {65, 115, {1, 0}}, {115, 155, {1, -1}}, {155, 205, {0, -1}},
        {205, 245, {-1, -1}}, {245, 295, {-1, 0}}, {295, 335, {-1, 1}}};
    // The upward slice wraps around 0 and is tested apart from the table. A stick at (-1, 50) has
    // a bearing of about 358.9 and goes up; one at exactly 25 matches nothing and gives zero.
    if (bearing < 25 || bearing > 335) return FixedVector2::Up();
    for (const Slice& slice : Slices)
        if (Fixed(slice.From) < bearing && bearing < Fixed(slice.To)) return slice.Direction;
    return FixedVector2::Zero();
}

}  // namespace vorlan::sim
