#include "Habit.h"

#include "Moves.h"

#include "sim/character/Holds.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/FixedMath.h"
#include "sim/kernel/SimLayerMask.h"

#include <cstdio>
#include <deque>
#include <random>
#include <stdexcept>

using namespace vorlan::sim;

namespace {

constexpr int TicksLate = 12;  // 200 ms

const Move& Find(const std::string& name) {
    for (const Move& move : AllMoves)
        if (move.Name == name) return move;
    throw std::logic_error(name);
}

class Player {
public:
    explicit Player(const Habit& habit)
        : habit(habit),
          one(Find(habit.One)),
          other(Find(habit.Other.empty() ? habit.One : habit.Other)),
          reach(Fixed::FromFloat(float(habit.Reach))) {}

    Input Play(const Character& self, const Character& bot, Fixed edge, int tick) {
        seen.push_back(bot);
        if (seen.size() > TicksLate) seen.pop_front();
        if (IsOutside(self, edge)) return ComeBack(self, tick);
        const Character him = Guess(seen.front());
        const Move& move = tick / 20 % 2 == 0 ? one : other;
        if (IsOutside(him, edge))
            return habit.Approach == Habit::Way::AtEdge ? Meet(self, him, move, edge, tick) : Input{};

        const bool isStriking = IsStriking(self);
        if (isStriking) struckAt = tick;
        if (habit.Defends && !isStriking && IsStriking(him) && IsNear(self, him)) return {.Defend = true};
        if (!isStriking && tick < struckAt + 20 && habit.After != Habit::Then::Nothing) return Rest(self, him);

        const Fixed height = him.Transform2D.Position.Y - self.Transform2D.Position.Y;
        const bool waits = habit.Approach == Habit::Way::Waits;
        const bool isAbove = self.CollisionInfo.verticalLayer == SimLayer::Platform && height < -1.5_fp;
        if (isAbove && !waits) return {.Directional = {0, -1}};
        if (IsNear(self, him) ? height > move.Height : waits) return {};
        return Chase(self, him, move, reach, tick);
    }

private:
    static bool IsStriking(const Character& fighter) {
        const CharacterStateType state = fighter.CharacterInfo.ActiveState;
        return IsGrabbing(fighter) || state == CharacterStateType::NormalAttack ||
               state == CharacterStateType::SpecialAttack;
    }

    // Where he is by now if he has gone on like that
    static Character Guess(Character seen) {
        seen.Transform2D.Position.X += seen.CharacterInfo.GeneralInfo.Velocity.X * TicksLate / 60;
        return seen;
    }

    bool IsNear(const Character& self, const Character& him) const {
        return FixedMath::Abs(him.Transform2D.Position.X - self.Transform2D.Position.X) < reach + 1;
    }

    // Stands a step from the ledge that he comes back to.
    Input Meet(const Character& self, const Character& him, const Move& move, Fixed edge, int tick) const {
        const int side = FixedMath::ToSign(him.Transform2D.Position.X);
        const Fixed way = side * (edge - 0.9_fp) - self.Transform2D.Position.X;
        if (self.CollisionInfo.below && FixedMath::Abs(way) > 0.5_fp)
            return {.Directional = {FixedMath::ToSign(way), 0}};
        return him.Transform2D.Position.Y > -1 && IsNear(self, him) ? Chase(self, him, move, reach + 1, tick) : Input{};
    }

    Input Rest(const Character& self, const Character& him) const {
        const int away = -FixedMath::ToSign(him.Transform2D.Position.X - self.Transform2D.Position.X);
        switch (habit.After) {
            case Habit::Then::Shields:
                return {.Defend = true};
            case Habit::Then::Jumps:
                return {.Directional = {away, 0}, .Jump = true};
            default:
                return {.Directional = {away, 0}};
        }
    }

    const Habit& habit;
    const Move &one, &other;
    const Fixed reach;
    std::deque<Character> seen;
    int struckAt = -60;
};

}  // namespace

static bool Wins(const Habit& habit, const MatchRequest& request) {
    const MatchSetup setup = PrepareMatch(request);
    std::unique_ptr<SimFrameBase> made = setup.FrameMaker()();
    Frame& frame = static_cast<Frame&>(*made);
    frame.Start();
    Player player(habit);
    for (int tick = 1; !frame.Global().GameState.EndgameSent && tick < 60 * 60 * 10; ++tick) {
        SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(1)};
        if (tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
        const Character *self = nullptr, *bot = nullptr;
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

int Habit::CountWins(int matches, const std::string& difficulty) const {
    const std::vector<std::string> fighters = AllFighters(), arenas = {"ruin", "shrine", "fang", "lake"};
    int wins = 0;
    for (int i = 0; i < matches; ++i) {
        const size_t bot = size_t(i) % fighters.size(), round = size_t(i) / fighters.size();
        wins += Wins(*this, {.Arena = arenas[(bot + round) % arenas.size()],
                                .Players = {fighters[(bot + 5 * round + 1) % fighters.size()]},
                                .Bots = {fighters[bot]},
                                .Difficulty = difficulty,
                                .Items = false,
                                .Seed = i + 1});
    }
    return wins;
}

std::string Habit::Name() const {
    static const std::string Ways[] = {"runs up", "waits", "at the edge"},
                             Thens[] = {"", ", steps back", ", shields", ", jumps away"};
    char reach[16];
    std::snprintf(reach, sizeof reach, "%.1f", Reach);
    return One + (Other.empty() ? "" : " and " + Other) + ": " + Ways[int(Approach)] + ", presses from " + reach +
           Thens[int(After)] + (Defends ? ", defends himself" : "");
}

std::vector<Habit> KnownHabits() {
    std::vector<Habit> habits;
    for (const Move& move : AllMoves)
        for (Habit::Way way : {Habit::Way::RunsUp, Habit::Way::Waits, Habit::Way::AtEdge})
            habits.push_back({.One = move.Name, .Other = "", .Approach = way});
    habits.push_back({.One = "Attack", .Other = "AirForward", .Approach = Habit::Way::AtEdge});
    habits.push_back(
        {.One = "HeavyUp", .Other = "HeavyForward", .Approach = Habit::Way::AtEdge, .Reach = 2.8, .Defends = true});
    habits.push_back(
        {.One = "HeavyUp", .Other = "", .Approach = Habit::Way::AtEdge, .Reach = 1, .After = Habit::Then::Jumps});
    habits.push_back(
        {.One = "HeavyUp", .Other = "", .Approach = Habit::Way::Waits, .Reach = 2, .After = Habit::Then::Jumps});
    habits.push_back({.One = "SpecialSide", .Other = "", .Reach = 5, .Defends = true});
    return habits;
}

Habit CarefulHabit() { return {.One = "HeavyUp", .Other = "ThrowForward", .Defends = true}; }

Habit RandomHabit(int seed) {
    std::minstd_rand random{uint32_t(seed)};
    const auto draw = [&](size_t count) { return random() / 7 % count; };
    Habit habit{.One = AllMoves[draw(AllMoves.size())].Name, .Other = ""};
    if (draw(2) == 0) habit.Other = AllMoves[draw(AllMoves.size())].Name;
    habit.Approach = Habit::Way(draw(3));
    habit.Reach = std::vector{1.0, 1.4, 2.0, 2.8, 5.0}[draw(5)];
    habit.After = Habit::Then(draw(4));
    habit.Defends = draw(2) == 0;
    return habit;
}
