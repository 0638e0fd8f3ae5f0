/*
 * Plays whole matches of a simple player who reacts late against a bot, and counts how many he
 * wins. PlayHabit spreads the matches over bots, arenas and fighters; Wins runs one of them tick
 * by tick, and Player turns what he saw some ticks ago into the input for seat 0. Each match has a
 * frame and a Player of its own.
 */
#include "OneButton.h"

#include "Moves.h"

#include "sim/content/MatchRequest.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/PlayerInput.h"

#include <deque>

using namespace vorlan::sim;

namespace {

constexpr int TicksLate = 12;  // 200 ms

struct Buttons {
    const char *One, *Other;
};
const std::vector<Buttons> Habits = {{"Attack"}, {"AttackUp"}, {"HeavyForward"}, {"HeavyUp"}, {"HeavyDown"},
    {"Special"}, {"SpecialSide"}, {"SpecialDown"}, {"ThrowForward"}, {"AirForward"}, {"AirUp"}, {"AirDown"},
    {"Attack", "HeavyForward"}, {"Attack", "HeavyUp"}, {"AttackUp", "AirUp"}, {"ThrowForward", "HeavyUp"},
    {"AirForward", "HeavyUp"}, {"AirForward", "HeavyForward"}, {"HeavyDown", "HeavyUp"}, {"SpecialSide", "HeavyUp"}};

const Move& Find(const char* name) {
    for (const Move& move : AllMoves)
        if (std::string_view(move.Name) == name) return move;
    throw std::logic_error(name);
}

class Player {
public:
    explicit Player(const Buttons& habit) : one(Find(habit.One)), other(Find(habit.Other ? habit.Other : habit.One)) {}

    Input Play(const Character& self, const Character& bot, Fixed edge, int tick) {
        // Copies, since the frame's own characters move on. For the first twelve calls the front
        // stays the first pair; the thirteenth drops it and acts on the second.
        seen.emplace_back(self, bot);
        if (seen.size() > TicksLate) seen.pop_front();
        const auto& [me, him] = seen.front();
        if (IsOutside(me, edge)) return ComeBack(me, tick);
        if (IsOutside(him, edge)) return {};  // and lets him come back
        // The move changes every 20 ticks: one from 0 to 19, other from 20 to 39, and at 45 it is
        // one again.
        return Chase(me, him, tick / 20 % 2 == 0 ? one : other, 1.4_fp, tick);
    }

private:
    const Move &one, &other;
    std::deque<std::pair<Character, Character>> seen;
};

}  // namespace

size_t HabitCount() { return Habits.size(); }

static bool Wins(const Buttons& habit, const MatchRequest& request) {
    const MatchSetup setup = PrepareMatch(request);
    std::unique_ptr<SimFrameBase> made = setup.FrameMaker()();
    Frame& frame = static_cast<Frame&>(*made);
    frame.Start();
    Player player(habit);
    // At most 35999 ticks, just under ten minutes at 60 a second. A match that is still being
    // played then isn't counted as won.
    for (int tick = 1; !frame.Global().GameState.EndgameSent && tick < 60 * 60 * 10; ++tick) {
        SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(1)};
        if (tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
        const Character *self = nullptr, *bot = nullptr;
        // Looked up anew in each tick. Creatures that belong to somebody are passed over, and
        // until both fighters are there the seat's input stays empty.
        for (const Character& character : frame.GetAllCharacters())
            if (character.CreatureInfo.Owner.IsNone())
                (character.CharacterInfo.CharacterBotInfo.IsBot ? bot : self) = &character;
        if (self && bot) input.Seats[0].Input = WriteInput(player.Play(*self, *bot, EdgeOf(frame).X, tick));
        frame.Simulate(input, true);
        frame.Reset();
    }
    const GameState& state = frame.Global().GameState;
    return !state.IsPlaying() && state.GameType()->GetWinningTeam(frame).TeamId == 0;
}

Habit PlayHabit(size_t habit, int matches, const std::string& difficulty) {
    const Buttons& buttons = Habits.at(habit);
    Habit result{.Name = buttons.One, .Matches = matches};
    if (buttons.Other) result.Name += std::string(", ") + buttons.Other;
    const std::vector<std::string> fighters = AllFighters(), arenas = {"ruin", "shrine", "fang", "lake"};
    for (int i = 0; i < matches; ++i) {
        // With ten fighters, match 23 has bot 3 in round 2: arena (3 + 2) % 4 = 1, the shrine, and
        // player (3 + 10 + 1) % 10 = 4. Its seed is 24, the same in each call.
        const size_t bot = size_t(i) % fighters.size(), round = size_t(i) / fighters.size();
        result.Wins += Wins(buttons, {.Arena = arenas[(bot + round) % arenas.size()],
                                         .Players = {fighters[(bot + 5 * round + 1) % fighters.size()]},
                                         .Bots = {fighters[bot]},
                                         .Difficulty = difficulty,
                                         .Items = false,
                                         .Seed = i + 1});
    }
    return result;
}
