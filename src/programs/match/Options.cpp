/*
 * Turns the command line into Options. Each option is first registered with the place or the
 * handler that takes its value, then one call to Read goes through the arguments. Fighters and
 * records are collected in local lists and put into the request only afterwards, because who is a
 * player and who is a bot depends on several options together.
 */
#include "Options.h"

#include "base/CommandLine.h"
#include "base/Files.h"
#include "sim/frame/Characters.h"
#include "sim/kernel/KernelJson.h"

using namespace vorlan;
using sim::PlayerConfig;

// Each option listed here has its registration in ReadOptions, and the two have to be kept in
// step.
static constexpr const char* Help =
    "match [options]   plays one match without a window, or many\n"
    "  --arena NAME         ruin, shrine, fang or lake\n"
    "  --fighters A,B,C,D   A:hard gives one bot a level of its own\n"
    "  --records A,,C       files with what these fighters have learned, as `records` writes them\n"
    "  --teams N            deals them to N teams in turn; without it each fights alone\n"
    "  --bots LEVEL         beginner, easy, normal, skilled or hard\n"
    "  --mode MODE          lives, first (a newcomer's first match), time or survival\n"
    "  --seed N             of the first match\n"
    "  --ticks N            at most, 60 a second\n"
    "  --random-input       random presses in the place of bots; with --bots only for the first fighter\n"
    "  --rollback N         simulate up to N ticks anew after each one and compare\n"
    "  --restore N          go on from a snapshot every N ticks and compare\n"
    "  --checksums FILE     write that of every tick\n"
    "  --follow             print what fighters do and what their bots think\n"
    "  --dump TICK          print the whole frame\n"
    "  --debug NAME         log what this fighter and its bot do\n"
    "  --report N           play N matches and sum them up\n"
    "  --pairings N         play N duels of each two fighters, all of them by default, and print who wins against "
    "whom\n"
    "  --threads N          for pairings, 1 by default\n"
    "  --content FOLDER     read the authored files there, not what the build has packed\n";

Options ReadOptions(int count, char** arguments) {
    Options options;
    std::vector<std::string> fighters, records;
    bool hasBots = false;
    CommandLine line(Help);
    line.Text("--arena", options.Request.Arena);
    // The handlers hold references to locals of this function, so Read has to be called while
    // these still exist.
    line.Value("--fighters", [&](std::string_view names) { fighters = sim::ReadNames(names); });
    line.Value("--records", [&](std::string_view files) { records = sim::ReadNames(files); });
    line.Number("--teams", options.Request.Teams);
    line.Value("--bots", [&](std::string_view level) {
        options.Request.Difficulty = level;
        // Remembered apart from the level, because giving --bots at all changes what
        // --random-input means.
        hasBots = true;
    });
    line.Text("--mode", options.Request.Mode);
    line.Number("--seed", options.Request.Seed);
    line.Number("--ticks", options.Ticks);
    line.Flag("--random-input", options.RandomInput);
    line.Number("--rollback", options.Rollback);
    line.Number("--restore", options.Restore);
    line.Text("--checksums", options.Checksums);
    line.Flag("--follow", options.Follow);
    line.Number("--dump", options.Dump);
    line.Text("--debug", options.Request.Debug);
    line.Number("--report", options.Report);
    line.Number("--pairings", options.Pairings);
    line.Number("--threads", options.Threads);
    line.Text("--content", options.Content);
    line.Read(count, arguments);
    // An empty name still adds a record, left at its defaults, so that those after it keep their
    // places: A,,C gives three records.
    for (const std::string& file : records) {
        PlayerConfig& record = options.Request.Records.emplace_back();
        if (!file.empty()) ReadJson(JsonPlace(ParseJson(file, ReadTextFile(file).value_or(""))), record);
    }
    // Has to wait until Read is done, since the default depends on --pairings: two fighters for a
    // match, all of them for pairings.
    if (fighters.empty()) {
        fighters = {"Spartacus", "Thor"};
        if (options.Pairings > 0) fighters = sim::AllFighters();
    }
    // With three fighters, no --random-input gives 0 players and 3 bots, --random-input alone 3
    // players and no bots, and both options 1 player and 2 bots.
    size_t players = !options.RandomInput ? 0 : hasBots ? 1 : fighters.size();
    options.Request.Players.assign(fighters.begin(), fighters.begin() + ptrdiff_t(players));
    options.Request.Bots.assign(fighters.begin() + ptrdiff_t(players), fighters.end());
    return options;
}
