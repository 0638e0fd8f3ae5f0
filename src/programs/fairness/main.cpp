/*
 * Measures how fair the fights are, prints tables and ends with a list of what breaks the limits
 * below. The options are read first, then the content is loaded, then the chosen measures run one
 * after another in main's order, whatever the order on the command line. Each spreads its work
 * over threads and prints once the results are back. All but the levels can add sentences to the
 * shared faults, which main prints last and turns into the exit code.
 */
#include "CarefulPlayer.h"
#include "Combos.h"
#include "Evolution.h"
#include "HabitPlayer.h"
#include "InParallel.h"
#include "Kills.h"
#include "Moves.h"

#include "base/CommandLine.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <random>
#include <stdexcept>
#include <utility>

using namespace vorlan;
using namespace vorlan::sim;

static constexpr const char* Help =
    "fairness [options] [MEASURE...]   measures what a fight allows; by default the first three of these\n"
    "  habits:  how often somebody who always does the same, 200 ms late, wins, or nobody is struck for 30 s\n"
    "  kills:   from which damage on each move throws somebody out who steers well\n"
    "  combos:  the longest that nobody can leave, and whether a light blow leads into a kill\n"
    "  buttons: how often each fighter wins with each move alone, pressed from 1.4 or 2.8 away or anywhere\n"
    "  levels:  how often a careful player beats each level of bots\n"
    "  search:  finds habits that win or that bots stand about before; the worst belong to the known ones then\n"
    "  alone:   the same for each fighter by himself, in his share of the time; begins with the known ones\n"
    "  --matches N        with each fighter, 16 by default\n"
    "  --bots LEVEL       beginner, easy, normal, skilled or hard\n"
    "  --fighters A,B     only these\n"
    "  --arenas A,B       only there\n"
    "  --habit CODE       in place of the known ones\n"
    "  --talent NAME      Attack, Defence or Agility: one that buttons and search are tried with\n"
    "  --answers N        how many different ones a habit that is searched may have, 1 by default\n"
    "  --seconds N        to search for, 600 by default\n"
    "  --seed N           of a search that is to be repeated\n"
    "  --threads N        1 by default\n"
    "  --content FOLDER   read the authored files there, not what the build has packed\n";

// What the game asks of itself.
struct Limit {
    int All, One;  // percent of matches, with all fighters and with each
};
// Normal bots may lose to one habit as often as to somebody careful.
static Limit MostWins(std::string_view bots) { return bots == "normal" ? Limit{80, 90} : Limit{55, 65}; }
// Only more than this is a fault: 4 stalls in 16 matches pass, 5 don't.
static constexpr int MostStalls = 25;  // percent of matches
static constexpr int FirstKill = 60;   // percent of damage, from the middle
static constexpr int FirstKillAfterJab = 100;
static constexpr int MostOfCombo = 50;  // percent of damage, from 0

// Filled by the thread that runs main, after InParallel has returned. The lambdas given to
// InParallel don't touch it, and so it has no lock.
static std::vector<std::string> faults;

// ReadOptions accepts just these names, and main asks for each by the same text. A new one needs a
// branch in main too, or it is accepted and measures nothing.
static const std::vector<std::string> AllMeasures = {
    "habits", "kills", "combos", "buttons", "levels", "search", "alone"};

struct FairnessOptions {
    std::vector<std::string> Measures, Fighters, Arenas = Duels().Arenas;
    std::vector<Habit> Habits = KnownHabits();
    std::string Bots = "hard", Content;
    TalentTreeGroupType Talent{};
    int Matches = 16, Threads = 1;
    int MostAnswers = 1, Seconds = 600;
    // Differs from run to run unless --seed sets it; AnnounceSearch prints it so that a search can
    // be repeated.
    uint32_t Seed = std::random_device()();

    bool Names(const char* measure) const { return std::ranges::count(Measures, measure) > 0; }
    // An empty list wants everything but names nothing. So main asks Wants for the three measures
    // that run by default, and Names for those that run only on request.
    bool Wants(const char* measure) const { return Measures.empty() || Names(measure); }
};

// How often each fighter wins with each habit: first all of them with the first one.
static std::vector<Score> PlayEach(const std::vector<Habit>& habits, const FairnessOptions& options) {
    const size_t fighters = options.Fighters.size(), matches = size_t(options.Matches);
    // One task is one match, counted habit by habit and within that fighter by fighter. With 3
    // fighters and 16 matches, task 100 is match 4 of fighter 0 with habit 2: 100 / 16 = 6, 6 % 3
    // = 0 and 6 / 3 = 2. Its result goes to scores[6].
    const std::vector<Score> single = InParallel(habits.size() * fighters * matches, options.Threads, [&](size_t i) {
        const std::string& fighter = options.Fighters[i / matches % fighters];
        return Play({{fighter}, options.Bots, 1, int(i % matches), {}, options.Arenas}, habits[i / matches / fighters]);
    });
    std::vector<Score> scores(habits.size() * fighters);
    for (size_t i = 0; i < single.size(); ++i) scores[i / matches] += single[i];
    return scores;
}

static void CheckWins(const Score& score, int mostPercent, const std::string& what) {
    // With 16 matches the margin is 75 / 4 = 18.75 points. A limit of 65 then allows 13.4 wins, so
    // 13 pass and 14 are a fault. From 208 matches on the limit holds as it stands.
    const double chance = score.Matches < 208 ? 1.5 * 50 / std::sqrt(score.Matches) : 0;  // few matches prove little
    if (100 * score.Wins > (mostPercent + chance) * score.Matches)
        faults.push_back(what + " is all that a player needs");
}

static void MeasureHabits(const std::vector<Habit>& habits, const FairnessOptions& options) {
    const std::vector<Score> scores = PlayEach(habits, options);
    std::printf("Matches won against %s bots by who always does the same\n", options.Bots.c_str());
    // Moves on in step with both loops, so they must keep PlayEach's order: habits outside,
    // fighters inside.
    auto score = scores.begin();
    for (const Habit& habit : habits) {
        std::string each;
        Score all;
        for (const std::string& fighter : options.Fighters) {
            CheckWins(*score, MostWins(options.Bots).One, fighter + " with " + habit.Code());
            each += "  " + fighter + " " + std::to_string(score->Wins);
            all += *score++;
        }
        // With a single fighter the sum is his own score, which has been judged by the limit for
        // one already.
        if (options.Fighters.size() > 1) CheckWins(all, MostWins(options.Bots).All, habit.Code());
        if (100 * all.Stalls > MostStalls * all.Matches) faults.push_back("bots stand about before " + habit.Code());
        std::printf("%4d of %d, %d without a blow for 30 s  %s\n     %s\n    %s\n", all.Wins, all.Matches, all.Stalls,
            habit.Code().c_str(), habit.Name().c_str(), each.c_str());
    }
}

static void MeasureButtons(int reach, const std::string& from, const FairnessOptions& options) {
    std::vector<Habit> habits;
    std::printf("Matches won of %d with one button, pressed from %s\n%-13s", options.Matches, from.c_str(), "");
    for (size_t move = 0; move < AllMoves.size(); ++move) {
        habits.push_back(AlwaysPressing(move, reach));
        habits.back().Talent = options.Talent;
        std::printf(" %13s", AllMoves[move].Name);
    }
    const std::vector<Score> scores = PlayEach(habits, options);
    std::vector<Score> all(AllMoves.size());
    for (size_t fighter = 0; fighter < options.Fighters.size(); ++fighter) {
        const std::string& name = options.Fighters[fighter];
        std::printf("\n%-13s", name.c_str());
        for (size_t move = 0; move < AllMoves.size(); ++move) {
            // The table goes fighter by fighter but the scores lie move by move: with 3 fighters,
            // move 2 of fighter 1 is scores[7].
            const Score& score = scores[move * options.Fighters.size() + fighter];
            std::printf(" %13d", score.Wins);
            CheckWins(score, MostWins(options.Bots).One, name + "'s " + AllMoves[move].Name + " from " + from);
            all[move] += score;
        }
    }
    std::printf("\n%-13s", "all, in %");
    for (size_t move = 0; move < AllMoves.size(); ++move) {
        // Cut to whole percent for the table only, 11 of 16 being shown as 68; CheckWins counts
        // with the wins themselves.
        std::printf(" %13d", 100 * all[move].Wins / all[move].Matches);
        CheckWins(all[move], MostWins(options.Bots).All, std::string(AllMoves[move].Name) + " from " + from);
    }
    std::printf("\n");
}

static void MeasureLevels(const FairnessOptions& options) {
    const std::vector<std::string> levels = {"easy", "normal", "skilled", "hard"};
    const int matches = options.Matches * int(options.Fighters.size());
    // One task for each level, with all of its matches, so there are no more than four to share
    // out. The levels are fixed here, and --bots doesn't change them.
    const auto scores = InParallel(levels.size(), options.Threads, [&](size_t level) {
        return Play({options.Fighters, levels[level], matches, 0, {}, options.Arenas}, [] { return PlayCarefully; });
    });
    std::printf("A careful player wins of %d matches\n", matches);
    for (size_t i = 0; i < levels.size(); ++i) std::printf("%4d  against %s bots\n", scores[i].Wins, levels[i].c_str());
}

static std::vector<Habit> FindHabits(const FairnessOptions& options, const std::vector<Habit>& known) {
    const Evolution evolution{options.Fighters, options.Arenas, options.Bots, options.Talent, options.Seed,
        options.MostAnswers, options.Seconds, options.Threads, known};
    return evolution.FindBest(5);
}

static void AnnounceSearch(const FairnessOptions& options) {
    std::printf("Searching for %d s, with --seed %u --answers %d --talent %s\n", options.Seconds, options.Seed,
        options.MostAnswers, std::string(EnumName(options.Talent)).c_str());
    // Otherwise the line, and the seed with it, could stay in the buffer until the long search is
    // over.
    std::fflush(stdout);
}

static void SearchHabits(const FairnessOptions& options) {
    AnnounceSearch(options);
    MeasureHabits(FindHabits(options, {}), options);
}

// What wins with one fighter often wins with another. So each is searched a second time, with what the first has found
// for all.
static void SearchForEach(FairnessOptions options) {
    AnnounceSearch(options);
    // Takes the names out, as Fighters holds just one at a time from here on. The options are a
    // copy, so the caller's stay as they are.
    const std::vector<std::string> fighters = std::exchange(options.Fighters, {});
    // Each fighter is searched twice: 600 s for 10 fighters make 600 / 20 = 30 s a search. Where
    // the division gives 0, 1 s is left.
    options.Seconds = std::max(options.Seconds / int(2 * fighters.size()), 1);
    options.Matches *= int(AllFighters().size());  // as many as all have together
    std::vector<Habit> known = KnownHabits();
    // The known ones grow while this runs, so a later fighter already begins with the finds of
    // those before him. The second loop then gives all of them to everybody.
    for (const std::string& fighter : fighters) {
        options.Fighters = {fighter};
        for (const Habit& habit : FindHabits(options, known))
            if (std::ranges::count(known, habit) == 0) known.push_back(habit);
    }
    for (const std::string& fighter : fighters) {
        options.Fighters = {fighter};
        MeasureHabits(FindHabits(options, known), options);
        std::fflush(stdout);
    }
}

static void MeasureKills(const FairnessOptions& options) {
    // Inside the lambda the two arguments choose the function from Kills.h, which has the same
    // name as this one.
    const auto all = InParallel(options.Fighters.size(), options.Threads,
        [&](size_t fighter) { return MeasureKills(options.Fighters[fighter], options.Arenas); });
    std::printf("Damage from which moves kill: from the middle / at the edge\n%-13s", "");
    // The columns are named after the first fighter's moves, so the others need the same moves in
    // the same order, and there must be at least one fighter with one move.
    for (const KillDamage& kill : all[0]) std::printf(" %13s", kill.Move.c_str());
    for (const auto& kills : all) {
        std::printf("\n%-13s", kills[0].Fighter.c_str());
        for (const KillDamage& kill : kills) {
            std::printf(" %7d / %3d", kill.FromMiddle, kill.AtEdge);
            if (kill.AtClimber != KillDamage::Never) std::printf(", at climbers %3d", kill.AtClimber);
            const std::string what = kill.Fighter + "'s " + kill.Move + " kills ";
            // Never is 250 and so stays above the limit without a check of its own.
            if (kill.FromMiddle < FirstKill) faults.push_back(what + "at " + std::to_string(kill.FromMiddle) + " %");
            if (kill.AtClimber < FirstKill)
                faults.push_back(what + "climbers at " + std::to_string(kill.AtClimber) + " %");
            // At the edge an early kill is accepted, and only one from 0 is a fault.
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
    const auto all = InParallel(options.Fighters.size(), options.Threads, [&](size_t at) {
        Found found;
        // Takes the start as a copy, since each task writes its fighter into it while the threads
        // share ComboStarts.
        const auto find = [&](ComboStart start) {
            start.Fighter = options.Fighters[at];
            return FindCombo(start);
        };
        for (const ComboStart& start : ComboStarts) found.From0.push_back(find(start));
        for (int damage : {50, 100}) found.Later.push_back(find({.Damage = damage}));
        // Tries 15, 35, 55, 75 and 95. These combos are not printed; just the kills among them
        // become faults.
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
        // Only combos from 0 are held to this limit, and exactly 50 still passes; those from 50
        // and 100 are just printed.
        for (const Combo& combo : all[at].From0)
            if (combo.Damage > MostOfCombo) faults.push_back(fighter + "'s combo is too strong: " + combo.Moves);
        for (const Combo& combo : all[at].AfterJab)
            if (combo.Kills) faults.push_back(fighter + " kills after a jab: " + combo.Moves);
    }
}

static FairnessOptions ReadOptions(int count, char** arguments) {
    // The defaults come first and the options overwrite them. AllFighters is asked here before
    // main has loaded the content.
    FairnessOptions options{.Fighters = AllFighters()};
    CommandLine line(Help);
    line.Number("--matches", options.Matches, 1);
    line.Text("--bots", options.Bots);
    line.Value("--fighters", [&](std::string_view names) { options.Fighters = ReadNames(names); });
    line.Value("--arenas", [&](std::string_view names) { options.Arenas = ReadNames(names); });
    line.Value("--habit", [&](std::string_view code) { options.Habits = {Habit::Decode(code)}; });
    line.Value("--talent", [&](std::string_view name) {
        if (!EnumFromName(name, options.Talent))
            throw std::invalid_argument("nobody learns " + std::string(name) + "; --help tells what he can");
    });
    line.Number("--answers", options.MostAnswers, 1);
    line.Number("--seconds", options.Seconds, 1);
    line.Number("--seed", options.Seed);
    line.Number("--threads", options.Threads, 1);
    line.Text("--content", options.Content);
    options.Measures = line.Read(count, arguments, 0, AllMeasures.size());
    for (const std::string& measure : options.Measures)
        if (std::ranges::count(AllMeasures, measure) == 0)
            throw std::invalid_argument("nothing measures " + measure + "; --help tells what does");
    return options;
}

// The try covers the whole body, so a wrong option ends with its message on stderr and with 1, the
// same code that faults give.
int main(int count, char** arguments) try {
    const FairnessOptions options = ReadOptions(count, arguments);
    // Has to come before the measures, whose matches need the content.
    SimAssetDB::Init(options.Content.empty() ? LoadPack(VORLAN_PACK) : LoadContent(options.Content));
    if (options.Wants("kills")) MeasureKills(options);
    if (options.Wants("combos")) MeasureCombos(options);
    if (options.Wants("habits")) MeasureHabits(options.Habits, options);
    // The reach is in tenths, so 14 is 1.4.
    if (options.Names("buttons"))
        for (const auto& [reach, from] : {std::pair(14, "1.4 away"), {28, "2.8 away"}, {1000, "anywhere"}})
            MeasureButtons(reach, from, options);
    if (options.Names("levels")) MeasureLevels(options);
    if (options.Names("search")) SearchHabits(options);
    if (options.Names("alone")) SearchForEach(options);
    for (const std::string& fault : faults) std::printf("! %s\n", fault.c_str());
    return !faults.empty();
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
