#include "Options.h"

#include "base/Files.h"
#include "sim/frame/Characters.h"
#include "sim/kernel/KernelJson.h"

#include <charconv>
#include <functional>
#include <map>
#include <stdexcept>

using namespace vorlan;
using sim::PlayerConfig;

const char* const Usage =
    "match [options]   plays one match without a window, or many\n"
    "  --arena NAME         ruin, shrine, fang or lake\n"
    "  --fighters A,B,C,D   A:hard gives one bot a level of its own\n"
    "  --records A,,C       files with what these fighters have learned, as `records` writes them\n"
    "  --teams N            deals them to N teams in turn; without it each fights alone\n"
    "  --bots LEVEL         beginner, easy, normal or hard\n"
    "  --mode MODE          lives, first (a newcomer's first match), time or survival\n"
    "  --seed N             of the first match\n"
    "  --ticks N            at most, 60 a second\n"
    "  --random-input       random presses in the place of bots; with --bots only for the first fighter\n"
    "  --rollback N         simulate up to N ticks anew after each one and compare\n"
    "  --restore N          go on from a snapshot every N ticks and compare\n"
    "  --checksums FILE     write that of every tick\n"
    "  --follow             print what fighters do and what their bots think\n"
    "  --dump TICK          print the whole frame\n"
    "  --report N           play N matches and sum them up\n"
    "  --pairings N         play N duels of each two fighters, all of them by default, and print who wins against "
    "whom\n"
    "  --threads N          for pairings, 1 by default\n"
    "  --content FOLDER     read the authored files there, not what the build has packed\n";

static int ReadNumber(const std::string& name, const std::string& text) {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 0)
        throw std::invalid_argument(name + " needs a number, not \"" + text + "\".");
    return number;
}

Options ReadOptions(int count, char** arguments) {
    Options options;
    std::vector<std::string> fighters, records;
    std::map<std::string, std::string*> texts = {{"--arena", &options.Request.Arena},
        {"--bots", &options.Request.Difficulty}, {"--mode", &options.Request.Mode}, {"--checksums", &options.Checksums},
        {"--content", &options.Content}};
    std::map<std::string, int*> numbers = {{"--seed", &options.Request.Seed}, {"--ticks", &options.Ticks},
        {"--rollback", &options.Rollback}, {"--restore", &options.Restore}, {"--dump", &options.Dump},
        {"--report", &options.Report}, {"--pairings", &options.Pairings}, {"--threads", &options.Threads},
        {"--teams", &options.Request.Teams}};
    bool hasBots = false;
    for (int i = 1; i < count; ++i) {
        std::string name = arguments[i];
        hasBots |= name == "--bots";
        if (name == "--random-input" || name == "--follow") {
            (name == "--follow" ? options.Follow : options.RandomInput) = true;
            continue;
        }
        if (name != "--fighters" && name != "--records" && !texts.contains(name) && !numbers.contains(name))
            throw std::invalid_argument("There is no option " + name + ". See --help.");
        if (++i == count) throw std::invalid_argument(name + " needs a value.");
        if (name == "--fighters") fighters = sim::ReadNames(arguments[i]);
        else if (name == "--records") records = sim::ReadNames(arguments[i]);
        else if (auto text = texts.find(name); text != texts.end()) *text->second = arguments[i];
        else *numbers[name] = ReadNumber(name, arguments[i]);
    }
    for (const std::string& file : records) {
        PlayerConfig& record = options.Request.Records.emplace_back();
        if (!file.empty()) ReadJson(JsonPlace(ParseJson(file, ReadTextFile(file).value_or(""))), record);
    }
    if (fighters.empty()) {
        fighters = {"Spartacus", "Thor"};
        if (options.Pairings > 0) fighters = sim::AllFighters();
    }
    size_t players = !options.RandomInput ? 0 : hasBots ? 1 : fighters.size();
    options.Request.Players.assign(fighters.begin(), fighters.begin() + ptrdiff_t(players));
    options.Request.Bots.assign(fighters.begin() + ptrdiff_t(players), fighters.end());
    return options;
}
