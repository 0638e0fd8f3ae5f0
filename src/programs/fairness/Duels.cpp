/*
 * Plays whole matches of a player function against bots and adds up the scores. Play turns each
 * duel number into a pairing, an arena and a seed. PlayOne steps the match tick by tick, showing
 * the player his opponent late and feeding his input back in.
 */
#include "Duels.h"

#include "Moves.h"

#include "sim/content/MatchRequest.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/PlayerInput.h"

#include <deque>
#include <utility>

using namespace vorlan::sim;

// 200 ms at 60 ticks a second.
static constexpr int TicksLate = 12;

FixedVector2 View::PlaceByNow() const {
    FixedVector2 place = Seen.Transform2D.Position;
    // A speed of 5 puts him 1 further on; his height stays as it was seen.
    place.X += Seen.CharacterInfo.GeneralInfo.Velocity.X * TicksLate / 60;
    return place;
}

Score& Score::operator+=(const Score& other) {
    Wins += other.Wins;
    Matches += other.Matches;
    Lives += other.Lives;
    Stalls += other.Stalls;
    return *this;
}

// Changes with each blow, and with each death.
static Fixed HarmOf(const Character& fighter) {
    const auto& info = fighter.CharacterInfo.GeneralInfo;
    return info.TotalDamage + 1000 * info.TotalDeaths;
}

static Score PlayOne(const MatchRequest& request, const Player& player) {
    const MatchSetup setup = PrepareMatch(request);
    std::unique_ptr<SimFrameBase> made = setup.FrameMaker()();
    Frame& frame = static_cast<Frame&>(*made);
    frame.Start();
    std::deque<Character> seen;
    Score score{.Matches = 1};
    constexpr int Stall = 30 * 60;
    Fixed harm = 0;
    int quietTicks = 0;
    for (int tick = 1; !frame.Global().GameState.EndgameSent && tick < 60 * 60 * 10; ++tick) {
        SimTickInput input{.Tick = tick, .Seats = std::vector<SimSeatInput>(1)};
        if (tick == 1) input.Seats[0].Payload = setup.PlayerPayload(0);
        const Character *self = nullptr, *bot = nullptr;
        for (const Character& character : frame.GetAllCharacters())
            if (character.CreatureInfo.Owner.IsNone())
                (character.CharacterInfo.CharacterBotInfo.IsBot ? bot : self) = &character;
        if (self && bot) {
            seen.push_back(*bot);
            // Holds copies, as the frame moves on. The front is the oldest of at most 12, and
            // during the first ticks it is less late than later on.
            if (seen.size() > TicksLate) seen.pop_front();
            input.Seats[0].Input = WriteInput(player({frame, *self, seen.front(), EdgeOf(frame).X, tick}));
            score.Lives = bot->CharacterInfo.GeneralInfo.TotalDeaths - self->CharacterInfo.GeneralInfo.TotalDeaths;
            const Fixed now = HarmOf(*self) + HarmOf(*bot);
            // exchange stores the new sum and gives the old one, so equal sums mean a tick without
            // harm. More than 1800 of them in a row mark the match as stalled, once at most.
            quietTicks = std::exchange(harm, now) == now ? quietTicks + 1 : 0;
            if (quietTicks > Stall) score.Stalls = 1;
        }
        frame.Simulate(input, true);
        frame.Reset();
    }
    const GameState& state = frame.Global().GameState;
    // A match cut off by the limit of ten minutes while still playing is no win.
    score.Wins = !state.IsPlaying() && state.GameType()->GetWinningTeam(frame).TeamId == 0;
    return score;
}

Score Play(const Duels& duels, const std::function<Player()>& makePlayer) {
    const std::vector<std::string> bots = AllFighters();
    Score score;
    for (int number = duels.First; number < duels.First + duels.Count; ++number) {
        // Each round goes through all bots and moves the arenas on by one: of four, bot 2 in round
        // 3 gets number 5 % 4 = 1. Fighters and Arenas must not be empty.
        const size_t bot = size_t(number) % bots.size(), round = size_t(number) / bots.size();
        score += PlayOne({.Arena = duels.Arenas[(bot + round) % duels.Arenas.size()],
                             .Players = {duels.Fighters[(bot + 5 * round + 1) % duels.Fighters.size()]},
                             .Bots = {bots[bot]},
                             .Difficulty = duels.Difficulty,
                             .Items = false,
                             .Seed = number + 1,
                             .Records = {{.Empowerments = duels.Talents}}},
            makePlayer());
    }
    return score;
}
