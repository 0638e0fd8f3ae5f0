/*
 * Plays matches without a window and judges them by its exit code, 0 if all is well. main reads
 * the options, loads and checks the content, and then plays the pairings, a series with a report,
 * or a single match. A Match builds the systems, adds an Observer that writes into the caller's
 * Tally, and simulates a frame tick by tick. CountResult then adds how the match ended, which the
 * observer does not record. On request HoldsWhenDisturbed plays the match again with rollbacks and
 * restored snapshots and compares.
 */
#include "Observer.h"
#include "Options.h"
#include "Pairings.h"

#include "sim/bots/HFSM.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/CharacterChecks.h"
#include "sim/content/Content.h"
#include "sim/content/ContentChecks.h"
#include "sim/content/RandomPresses.h"
#include "sim/content/SystemSetup.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/kernel/SyncTest.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <future>
#include <mutex>

using namespace vorlan;
using namespace vorlan::sim;

namespace {

// A line for each fighter that begins something new, or whose bot does.
class Follower {
public:
    void Print(const Frame& frame) {
        for (const Character& character : frame.GetAllCharacters()) {
            const CharacterStateData* state = character.CharacterState.CurrentState();
            const HFSMState* thought = character.HFSMAgent.Data.CurrentState();
            std::string now = (state ? state->StateName : "-") + " / " + (thought ? thought->Label : "-");
            // Text that stays the same prints nothing. A slot seen for the first time holds an
            // empty string, which differs from any text built above, so a new fighter gets a line
            // at once.
            if (std::exchange(last[character.EntityRef()._index], now) == now) continue;
            std::printf("%6d %d %-12s %6.2f %6.2f %4.0f %%  %s\n", frame.Number, character.EntityRef()._index,
                NameOf(frame, character).c_str(), character.Transform2D.Position.X.ToDouble(),
                character.Transform2D.Position.Y.ToDouble(), character.CharacterInfo.GeneralInfo.TotalDamage.ToDouble(),
                now.c_str());
        }
    }

private:
    std::map<int, std::string> last;
};

class Match {
public:
    // Keeps a reference to the options and hands the tally on to the observer, so both must
    // outlive the match. The observer is added after the systems of the game, before the context
    // becomes const and is shared by all frames.
    Match(const Options& options, Tally& tally) : options(options), setup(PrepareMatch(options.Request)) {
        auto shared = SystemSetup::CreateFrameContext(setup.RuntimeConfig, setup.Session);
        shared->AddSystem<Observer>(tally);
        context = shared;
    }

    std::unique_ptr<SimFrameBase> NewFrame() const { return std::make_unique<Frame>(context); }

    // Compare asks for the same tick more than once, so the presses have to follow from seed, seat
    // and tick alone, with nothing remembered between calls.
    SimTickInput InputOf(int tick, int seed) const {
        SimTickInput input{.Tick = tick};
        for (int seat = 0; seat < setup.Session.PlayerCount; ++seat) {
            SimSeatInput& sent = input.Seats.emplace_back();
            sent.Input = WriteInput(RandomPresses(seed, seat, tick));
            // Tick 1 is the first that Play simulates, and the only one that carries the players'
            // payload.
            if (tick == 1) sent.Payload = setup.PlayerPayload(seat);
        }
        return input;
    }

    // Until the winner has had his pose, or the ticks run out.
    std::unique_ptr<Frame> Play() const {
        auto frame = std::make_unique<Frame>(context);
        frame->Start();
        std::ofstream checksums(options.Checksums);
        Follower follower;
        for (int tick = 1; tick <= options.Ticks && !frame->Global().GameState.EndgameSent; ++tick) {
            frame->Simulate(InputOf(tick, options.Request.Seed), true);
            frame->Reset();
            if (options.Follow) follower.Print(*frame);
            // Checked after each tick, so that a broken frame is reported at the tick where it
            // broke. PlayDuels catches the exception and notes it as a fault; elsewhere it ends
            // the program.
            std::string fault = FindLooseLinks(*frame) + FindBuried(*frame);
            if (!fault.empty()) throw std::runtime_error(Title() + fault);
            if (checksums.is_open())
                checksums << tick << " " << std::hex << frame->CalculateChecksum() << std::dec << "\n";
            // Ticks count from 1, so the default of 0 prints nothing.
            if (tick == options.Dump) std::printf("%s\n", frame->DumpFrame().c_str());
        }
        return frame;
    }

    // The same match, disturbed by predictions that fail and by snapshots.
    SyncTestResult Compare(int ticks) const {
        // The wrong input comes from the next seed, which makes predictions fail. At least one
        // tick is predicted even if only --restore was given, because HoldsWhenDisturbed demands a
        // rollback. The cast to Frame holds because NewFrame makes nothing else.
        return RunSyncTest({.NewFrame = [this] { return NewFrame(); },
            .Input = [this](int tick) { return InputOf(tick, options.Request.Seed); },
            .WrongInput = [this](int tick) { return InputOf(tick, options.Request.Seed + 1); },
            .Mislead = [](SimFrameBase& frame) { static_cast<Frame&>(frame).RandomBoolean(); },  // other luck for bots
            .Ticks = ticks,
            .PredictedTicks = std::max(options.Rollback, 1),
            .RestoreInterval = options.Restore});
    }

private:
    // Names what is needed to play the match again, such as "ruin, seed 7, A, B: ".
    std::string Title() const {
        std::string title = options.Request.Arena + ", seed " + std::to_string(options.Request.Seed);
        for (const std::string& bot : options.Request.Bots) title += ", " + bot;
        return title + ": ";
    }

    const Options& options;
    MatchSetup setup;
    std::shared_ptr<const SimFrameContext> context;
};

}  // namespace

// To be called once for each match played, since the length of Seconds serves as the number of
// matches. One that ran out of ticks counts as unfinished and goes to team -1.
static void CountResult(const Frame& frame, Tally& tally) {
    const GameState& state = frame.Global().GameState;
    tally.Seconds.push_back(state.Time.ToDouble());
    bool hasEnded = !state.IsPlaying();
    if (!hasEnded) ++tally.Unfinished;
    int winner = hasEnded ? state.GameType()->GetWinningTeam(frame).TeamId : -1;
    ++tally.WinsOfTeam[winner];
    for (const Character& character : frame.GetAllCharacters()) {
        const bool isReplaced = character.CharacterInfo.DestroyOnFrame > 0;  // he has become somebody else
        // Leaving out the replaced keeps a fighter who changed during the match from being counted
        // twice.
        if (!character.CreatureInfo.Owner.IsNone() || isReplaced) continue;
        Tally::Fighter& fighter = tally.Fighters[NameOf(frame, character)];
        ++fighter.Matches;
        fighter.Wins += character.Fields.TeamId == winner;
    }
}

// The value below which about the given share of the others lies. It takes a copy because it
// sorts. Ten values and a share of 0.5 give index 5, and the cap keeps a share of 1 inside the
// list.
static double Share(std::vector<double> values, double share) {
    if (values.empty()) return 0;
    std::ranges::sort(values);
    return values[std::min(values.size() - 1, size_t(share * double(values.size())))];
}

static void PrintReport(const Tally& tally) {
    std::printf("%zu matches, %d without an end; seconds %.0f / %.0f / %.0f, knock-outs at %.0f / %.0f / %.0f %%\n",
        tally.Seconds.size(), tally.Unfinished, Share(tally.Seconds, 0.1), Share(tally.Seconds, 0.5),
        Share(tally.Seconds, 0.9), Share(tally.KnockoutDamage, 0.1), Share(tally.KnockoutDamage, 0.5),
        Share(tally.KnockoutDamage, 0.9));
    // The divisors are at least 1, so a fighter without a counted match or a single tick of
    // running shows 0 percent. Rests are divided by 60 ticks a second: 180 become 3.0 s.
    for (const auto& [name, fighter] : tally.Fighters)
        std::printf(
            "%-18s wins %3.0f %%  kills %5d  deaths %5d  falls %4d  shields %5d  dodges %5d  ledges %4d  "
            "items %4d  runs in vain %2.0f %%  longest rest %.1f s\n",
            name.c_str(), 100.0 * fighter.Wins / std::max(fighter.Matches, 1), fighter.Kills, fighter.Deaths,
            fighter.Falls, fighter.Shields, fighter.Dodges, fighter.Ledges, fighter.Items,
            100.0 * fighter.RunsInVain / std::max(fighter.Runs, 1), fighter.LongestRest / 60.0);
    for (const auto& [team, wins] : tally.WinsOfTeam)
        if (team >= 0) std::printf("team %d wins %.0f %%  ", team, 100.0 * wins / double(tally.Seconds.size()));
    std::printf("\n");
    // An attack without a slash is its own owner, since substr then returns the whole name, and so
    // it shows 100 percent.
    auto ownerOf = [](const std::string& attack) { return attack.substr(0, attack.find('/')); };
    std::map<std::string, int> hitsOf;
    // The sums have to be complete before the shares are taken: 30 hits of a fighter's 120 make 25
    // percent.
    for (const auto& [attack, count] : tally.Hits) hitsOf[ownerOf(attack)] += count;
    std::vector<std::pair<double, std::string>> shares;
    for (const auto& [attack, count] : tally.Hits) shares.emplace_back(100.0 * count / hitsOf[ownerOf(attack)], attack);
    std::ranges::sort(shares, std::greater());
    std::printf("Each move's share of its fighter's hits:\n");
    for (const auto& [share, attack] : shares) std::printf("%5.1f %%  %s\n", share, attack.c_str());
}

// Whether the match takes the same course when it is disturbed. One in which nothing happened proves nothing.
static bool HoldsWhenDisturbed(const Options& options, const Frame& played, const Tally& tally) {
    if (options.Rollback == 0 && options.Restore == 0) return true;
    // The second run has an observer too, which hears ticks that are simulated again. A tally of
    // its own keeps these out of the real counts.
    Tally ignored;
    SyncTestResult result = Match(options, ignored).Compare(played.Number);
    if (!result.Passed()) {
        std::printf("seed %d, tick %d differs: %s\n", options.Request.Seed, result.Tick, result.Difference.c_str());
        return false;
    }
    // In a series the tally covers all matches so far, while the rollbacks are those of this
    // match.
    bool hasHappened = tally.TotalHits() > 0 && tally.TotalDeaths() > 0 && result.Rollbacks > 0;
    if (!hasHappened || options.Report == 0)
        std::printf("seed %d: %d hits, %d deaths, %d rollbacks, %d restorations\n", options.Request.Seed,
            tally.TotalHits(), tally.TotalDeaths(), result.Rollbacks, result.Restorations);
    return hasHappened;
}

// Takes a copy because the seed counts up: --seed 5 --report 3 plays seeds 5, 6 and 7. The seed
// moves on only after the comparison, which needs the same one as the match.
static int Report(Options options) {
    Tally tally;
    int failures = 0;
    for (int i = 0; i < options.Report; ++i, ++options.Request.Seed) {
        auto frame = Match(options, tally).Play();
        CountResult(*frame, tally);
        failures += !HoldsWhenDisturbed(options, *frame, tally);
    }
    PrintReport(tally);
    // A series without a hit or a death counts as failed too, as it has tested nothing.
    return failures > 0 || tally.Unfinished > 0 || tally.TotalHits() == 0 || tally.TotalDeaths() == 0;
}

// On two arenas, and from both sides.
static void PlayDuels(Options duel, Tally& tally) {
    for (int i = 0; i < duel.Pairings; ++i, ++duel.Request.Seed) {
        // Duels 0 and 1 take place on the first arena, 2 and 3 on the second, and so on. With the
        // swap of seats after each, four duels cover both arenas from both sides.
        duel.Request.Arena = i / 2 % 2 == 0 ? "ruin" : "shrine";
        try {
            CountResult(*Match(duel, tally).Play(), tally);
        } catch (const std::runtime_error& fault) { tally.Faults.emplace_back(fault.what()); }
        std::swap(duel.Request.Bots[0], duel.Request.Bots[1]);
    }
}

// Everybody against everybody.
static int PlayPairings(const Options& options) {
    Pairings pairings{options.Pairings, options.Request.Bots, {}};
    // All entries are made before the threads start, 45 for ten fighters. The map then no longer
    // changes, so each thread can fill its own tally without a lock. The smaller index comes
    // first, as Pairings expects.
    for (size_t one = 0; one < pairings.Fighters.size(); ++one)
        for (size_t other = one + 1; other < pairings.Fighters.size(); ++other) pairings.Duels[{one, other}];
    std::mutex mutex;
    auto next = pairings.Duels.begin();
    const auto playRest = [&] {
        while (true) {
            std::unique_lock lock(mutex);
            if (next == pairings.Duels.end()) return;
            auto& [pair, tally] = *next++;
            // The lock guards only the choice of the next pair. Held any longer, it would make the
            // threads play one after another.
            lock.unlock();
            // Each pair gets its own copy, since PlayDuels changes seed, arena and seats, and so
            // each begins with the same seed.
            Options duel = options;
            duel.Request.Bots = {pairings.Fighters[pair.first], pairings.Fighters[pair.second]};
            PlayDuels(duel, tally);
        }
    };
    std::vector<std::future<void>> threads;
    for (int i = 0; i < std::max(options.Threads, 1); ++i) threads.push_back(std::async(std::launch::async, playRest));
    // get waits for the thread and throws again here what it threw, so that main can report it.
    for (auto& thread : threads) thread.get();
    return !pairings.Print();
}

static int PlayOne(const Options& options) {
    Tally tally;
    auto frame = Match(options, tally).Play();
    CountResult(*frame, tally);
    bool holds = HoldsWhenDisturbed(options, *frame, tally);
    const GameState& state = frame->Global().GameState;
    // A match still going on when the ticks ran out shows winner -1.
    std::printf("tick %d checksum 0x%016llx winner %d", frame->Number, (unsigned long long)frame->CalculateChecksum(),
        state.IsPlaying() ? -1 : state.GameType()->GetWinningTeam(*frame).TeamId);
    for (const auto& [name, fighter] : tally.Fighters)
        std::printf("  %s %d %d %.0f", name.c_str(), fighter.Kills, fighter.Deaths, fighter.DamageTaken);
    std::printf("\n");
    return !holds;
}

int main(int count, char** arguments) try {
    Options options = ReadOptions(count, arguments);
    // The content has to be there before FindFaults checks it and before a match is prepared or a
    // thread started.
    SimAssetDB::Init(options.Content.empty() ? LoadPack(VORLAN_PACK) : LoadContent(options.Content));
    if (std::string faults = FindFaults(); !faults.empty()) throw std::runtime_error(faults);
    // Pairings take precedence if --report is given as well.
    if (options.Pairings > 0) return PlayPairings(options);
    return options.Report > 0 ? Report(options) : PlayOne(options);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
