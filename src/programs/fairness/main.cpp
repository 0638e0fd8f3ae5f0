#include "Combos.h"
#include "Habit.h"
#include "Kills.h"

#include "base/CommandLine.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <future>
#include <stdexcept>

using namespace vorlan;
using namespace vorlan::sim;

static constexpr const char* Help =
    "fairness [options] [MEASURE...]   measures what a fight allows; by default the first three of these\n"
    "  buttons: how often somebody wins who always presses the same, and sees everything 200 ms late\n"
    "  kills:   from which damage on each move throws somebody out who steers well\n"
    "  combos:  the longest that nobody can leave, and whether a light blow leads into a kill\n"
    "  levels:  how often a careful player beats easy, normal and hard bots\n"
    "  search:  finds ways to fight that win too often; they belong to the known habits then\n"
    "  --matches N        of each habit, 78 by default\n"
    "  --bots LEVEL       easy, normal or hard\n"
    "  --fighters A,B     only these\n"
    "  --threads N        1 by default\n"
    "  --content FOLDER   read the authored files there, not what the build has packed\n";

// What the game asks of itself.
static constexpr int MostWins = 50;   // percent
static constexpr int FirstKill = 60;  // percent of damage, from the middle
static constexpr int FirstKillAfterJab = 100;
static constexpr int MostOfCombo = 50;  // percent of damage, from 0

static std::vector<std::string> faults;

// Does all of it on so many threads, and gives the results in their order.
template <class Measure>
static auto MeasureAll(size_t count, int threads, Measure measure) {
    std::vector<decltype(measure(size_t()))> results(count);
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (int i = 0; i < threads; ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t at = next++; at < count; at = next++) results[at] = measure(at);
        }));
    for (auto& worker : workers) worker.get();
    return results;
}

static const std::vector<std::string> AllMeasures = {"buttons", "kills", "combos", "levels", "search"};

struct FairnessOptions {
    std::vector<std::string> Measures, Fighters;
    std::string Bots = "hard", Content;
    int Matches = 78, Threads = 1;

    bool Names(const char* measure) const { return std::ranges::count(Measures, measure) > 0; }
    bool Wants(const char* measure) const { return Measures.empty() || Names(measure); }
};

static std::vector<int> CountWins(const std::vector<Habit>& habits, int matches, const FairnessOptions& options) {
    return MeasureAll(
        habits.size(), options.Threads, [&](size_t i) { return habits[i].CountWins(matches, options.Bots); });
}

static void MeasureButtons(const FairnessOptions& options) {
    const std::vector<Habit> habits = KnownHabits();
    const std::vector<int> wins = CountWins(habits, options.Matches, options);
    std::printf("Matches won with one button, or with two in turn, of %d\n", options.Matches);
    const double chance = options.Matches < 78 ? 3 * 50 / std::sqrt(options.Matches) : 0;  // few matches prove little
    for (size_t i = 0; i < habits.size(); ++i) {
        std::printf("%4d  %s\n", wins[i], habits[i].Name().c_str());
        if (100 * wins[i] > (MostWins + chance) * options.Matches)
            faults.push_back(habits[i].Name() + " is all that a player needs");
    }
}

static void MeasureLevels(const FairnessOptions& options) {
    const std::vector<std::string> levels = {"easy", "normal", "hard"};
    const std::vector<int> wins = MeasureAll(levels.size(), options.Threads,
        [&](size_t level) { return CarefulHabit().CountWins(options.Matches, levels[level]); });
    std::printf("A careful player (%s) wins of %d matches\n", CarefulHabit().Name().c_str(), options.Matches);
    for (size_t i = 0; i < levels.size(); ++i) std::printf("%4d  against %s bots\n", wins[i], levels[i].c_str());
}

// Tries many habits in a few matches each, and the best of them in more.
static void SearchHabits(const FairnessOptions& options) {
    constexpr int Rounds[][2] = {{600, 13}, {100, 39}, {20, 208}};  // so many habits, in so many matches each
    std::vector<Habit> habits;
    for (int seed = 1; seed <= Rounds[0][0]; ++seed) habits.push_back(RandomHabit(seed));
    std::vector<std::pair<int, size_t>> best;
    for (const auto& [count, matches] : Rounds) {
        habits.resize(size_t(count));
        const std::vector<int> wins = CountWins(habits, matches, options);
        best.clear();
        for (size_t i = 0; i < habits.size(); ++i) best.emplace_back(-wins[i], i);
        std::ranges::sort(best);
        std::vector<Habit> sorted;
        for (const auto& [lost, i] : best) sorted.push_back(habits[i]);
        habits = sorted;
    }
    std::printf("Habits that win most of %d matches\n", Rounds[2][1]);
    for (size_t i = 0; i < habits.size(); ++i) std::printf("%4d  %s\n", -best[i].first, habits[i].Name().c_str());
}

static void MeasureKills(const FairnessOptions& options) {
    const auto all = MeasureAll(options.Fighters.size(), options.Threads,
        [&](size_t fighter) { return MeasureKills(options.Fighters[fighter], {"ruin", "shrine", "fang", "lake"}); });
    std::printf("Damage from which moves kill: from the middle / at the edge\n%-13s", "");
    for (const KillDamage& kill : all[0]) std::printf(" %13s", kill.Move.c_str());
    for (const auto& kills : all) {
        std::printf("\n%-13s", kills[0].Fighter.c_str());
        for (const KillDamage& kill : kills) {
            std::printf(" %7d / %3d", kill.FromMiddle, kill.AtEdge);
            if (kill.AtClimber != KillDamage::Never) std::printf(", at climbers %3d", kill.AtClimber);
            const std::string what = kill.Fighter + "'s " + kill.Move + " kills ";
            if (kill.FromMiddle < FirstKill) faults.push_back(what + "at " + std::to_string(kill.FromMiddle) + " %");
            if (kill.AtClimber < FirstKill)
                faults.push_back(what + "climbers at " + std::to_string(kill.AtClimber) + " %");
            if (kill.AtEdge == 0) faults.push_back(what + "the unhurt at the edge");
        }
    }
    std::printf("\n");
}

// The first of these is the usual victim, in the middle of the arena.
static const std::vector<ComboStart> ComboStarts = {{}, {.AtEdge = true}, {.Victim = "Cupid"}, {.Victim = "Tonatiuh"}};

static void MeasureCombos(const FairnessOptions& options) {
    struct Found {
        std::vector<Combo> From0, Later, AfterJab;
    };
    const auto all = MeasureAll(options.Fighters.size(), options.Threads, [&](size_t at) {
        Found found;
        const auto find = [&](ComboStart start) {
            start.Fighter = options.Fighters[at];
            return FindCombo(start);
        };
        for (const ComboStart& start : ComboStarts) found.From0.push_back(find(start));
        for (int damage : {50, 100}) found.Later.push_back(find({.Damage = damage}));
        for (int damage = 15; damage < FirstKillAfterJab; damage += 20)
            found.AfterJab.push_back(find({.Damage = damage, .First = "Attack"}));
        return found;
    });
    std::printf(
        "Combos that nobody can leave, from 0 %% (also at the edge, on the lightest and the heaviest), 50 and 100 "
        "%%\n");
    for (size_t at = 0; at < all.size(); ++at) {
        const std::string& fighter = options.Fighters[at];
        const auto print = [&](const Combo& combo) {
            std::printf("%-13s %4.0f  %s%s\n", fighter.c_str(), combo.Damage, combo.Moves.c_str(),
                combo.Kills ? ", and out" : "");
        };
        std::ranges::for_each(all[at].From0, print);
        std::ranges::for_each(all[at].Later, print);
        for (const Combo& combo : all[at].From0)
            if (combo.Damage > MostOfCombo) faults.push_back(fighter + "'s combo is too strong: " + combo.Moves);
        for (const Combo& combo : all[at].AfterJab)
            if (combo.Kills) faults.push_back(fighter + " kills after a jab: " + combo.Moves);
    }
}

static FairnessOptions ReadOptions(int count, char** arguments) {
    FairnessOptions options{.Fighters = AllFighters()};
    CommandLine line(Help);
    line.Number("--matches", options.Matches, 1);
    line.Text("--bots", options.Bots);
    line.Value("--fighters", [&](std::string_view names) { options.Fighters = ReadNames(names); });
    line.Number("--threads", options.Threads, 1);
    line.Text("--content", options.Content);
    options.Measures = line.Read(count, arguments, 0, AllMeasures.size());
    for (const std::string& measure : options.Measures)
        if (std::ranges::count(AllMeasures, measure) == 0)
            throw std::invalid_argument("nothing measures " + measure + "; --help tells what does");
    return options;
}

int main(int count, char** arguments) try {
    const FairnessOptions options = ReadOptions(count, arguments);
    SimAssetDB::Init(options.Content.empty() ? LoadPack(VORLAN_PACK) : LoadContent(options.Content));
    if (options.Wants("kills")) MeasureKills(options);
    if (options.Wants("combos")) MeasureCombos(options);
    if (options.Wants("buttons")) MeasureButtons(options);
    if (options.Names("levels")) MeasureLevels(options);
    if (options.Names("search")) SearchHabits(options);
    for (const std::string& fault : faults) std::printf("! %s\n", fault.c_str());
    return !faults.empty();
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
