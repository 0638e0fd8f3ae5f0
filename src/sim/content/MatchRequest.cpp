/*
 * Turns a request written in short names into the configuration, session and players that a match
 * starts from. Modes and difficulties are looked up in tables, and the arena's name is extended to
 * those of its assets. Players and bots then get their places from one counter, which also decides
 * their records and teams. Colours and the debug mark come last, since they need the complete list
 * of fighters. Names that lead nowhere throw at once, and the message repeats the name.
 */
#include "sim/content/MatchRequest.h"

#include "sim/character/CharacterData.h"
#include "sim/content/SystemSetup.h"
#include "sim/frame/Frame.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <stdexcept>

namespace vorlan::sim {
namespace {

struct ModeNames {
    const char* GameMode;
    const char* GameType;
};

// Several names may share their assets: "tutorial" uses the same pair as "lives" and differs by
// what PrepareLessons changes.
const std::map<std::string, ModeNames, std::less<>> AuthoredModes = {{"lives", {"Versus", "Lifes"}},
    {"first", {"Versus", "FirstLifes"}}, {"time", {"Versus", "Time"}}, {"survival", {"Survival", "Lifes"}},
    {"tutorial", {"Versus", "Lifes"}}};

}  // namespace

static const std::map<std::string, const char*, std::less<>> Difficulties = {{"beginner", "BeginnerBot"},
    {"easy", "EasyBot"}, {"normal", "NormalBot"}, {"skilled", "SkilledBot"}, {"hard", "HardBot"}};

template <class Value>
static const Value& Choose(
    const std::map<std::string, Value, std::less<>>& choices, const std::string& what, const std::string& name) {
    // The reference returned points into the table, so a table has to outlive its users, as the
    // two constant ones here do.
    auto choice = choices.find(name);
    if (choice != choices.end()) return choice->second;
    std::string names;
    // The map is sorted, so the names are listed alphabetically: an unknown difficulty ends with
    // "only beginner easy hard normal skilled."
    for (const auto& [known, value] : choices) names += " " + known;
    throw std::invalid_argument("There is no " + what + " \"" + name + "\", only" + names + ".");
}

// A fighter in a place of the room.
static PlayerConfig Fighter(const MatchRequest& request, const std::string& name, int place) {
    PlayerConfig config;
    // Records belong to places, not names. With two records and three fighters, the third starts
    // from a default configuration.
    if (size_t(place) < request.Records.size()) config = request.Records[size_t(place)];
    // Comes after the record is copied, so the fighter asked for wins over the one in the record.
    config.SetCharacterData(name);
    if (!config.CharacterData.Instance()) throw std::invalid_argument("There is no fighter \"" + name + "\".");
    if (config.UserName.empty()) config.UserName = name;
    config.IndexInRoom = place;
    // With 2 teams the places 0, 1, 2, 3 go to teams 0, 1, 0, 1. With 0 teams the place itself is
    // the team, so everybody has his own.
    config.TeamId = request.Teams > 0 ? place % request.Teams : place;
    return config;
}

// "Thor", or "Thor:hard" for one with a difficulty of its own.
static PlayerConfig Bot(const MatchRequest& request, const std::string& entry, int place) {
    const size_t colon = entry.find(':');
    // Without a colon the position is npos, and substr then takes the whole entry.
    const std::string name = entry.substr(0, colon);
    PlayerConfig bot = Fighter(request, name, place);
    const bool isSpecial = colon != std::string::npos;
    bot.BotConfig.Difficulty =
        Choose(Difficulties, "difficulty", isSpecial ? entry.substr(colon + 1) : request.Difficulty);
    // A bot without a name of its own is shown as "Thor:hard", which tells it from an ordinary
    // Thor. A different name from a record stays.
    if (isSpecial && bot.UserName == name) bot.UserName = entry;
    return bot;
}

static void PrepareLessons(GameConfig& config) {
    config.Tutorial = "Tutorial";
    config.InfiniteMode = true;         // or whoever falls too often never learns the rest
    config.ManuallySpawnPlayer = true;  // the player chooses his fighter in the first lesson
    config.AttributesOverrideConfiguration = "EqualAttributes";
    // Takes back what the request's items switched on, so the lessons have to be prepared after
    // that.
    config.EnabledItems.clear();
}

// Whoever plays the same fighter as somebody before him wears other colours.
static void ChooseColours(MatchSetup& setup) {
    // Counts the wearers of each fighter. A new entry starts at 0, so the first Thor gets palette
    // 0 and the second 1, players before bots. This replaces any palette from a record.
    std::map<std::string, int32_t> worn;
    for (RuntimePlayer& player : setup.Players)
        player.PlayerConfig.ColorPaletteIndex = worn[player.PlayerConfig.Character]++;
    for (PlayerConfig& bot : setup.RuntimeConfig.GameConfig.Bots) bot.ColorPaletteIndex = worn[bot.Character]++;
}

static void DebugFighter(MatchSetup& setup, const std::string& name) {
    // Holds pointers into both lists, so neither may grow before the mark is set. If two play the
    // same fighter, the first is marked, players before bots.
    std::vector<PlayerConfig*> fighters;
    for (RuntimePlayer& player : setup.Players) fighters.push_back(&player.PlayerConfig);
    for (PlayerConfig& bot : setup.RuntimeConfig.GameConfig.Bots) fighters.push_back(&bot);
    const auto found = std::ranges::find(fighters, name, &PlayerConfig::Character);
    if (found == fighters.end()) throw std::invalid_argument("\"" + name + "\" doesn't fight in this match.");
    (*found)->Debug = true;
}

std::vector<std::string> AllFighters() {
    std::vector<std::string> names;
    // Stops at the first value without a name, so the values have to run from 0 without a gap.
    for (int who = 0; !EnumName(Characters(who)).empty(); ++who) names.emplace_back(EnumName(Characters(who)));
    return names;
}

std::vector<std::string> ReadNames(std::string_view list) {
    std::vector<std::string> names;
    // An empty list gives no names, but "Thor,,Cupid" gives an empty one in the middle. Blanks
    // around a comma stay part of the name.
    for (const auto name : std::views::split(list, ',')) names.emplace_back(name.begin(), name.end());
    return names;
}

MatchSetup PrepareMatch(const MatchRequest& request) {
    MatchSetup setup;
    RuntimeConfig& config = setup.RuntimeConfig;
    config.GameData = "GameData";
    config.ItemConfig = "ItemConfiguration";
    config.KnockbackConfig = "KnockbackConfiguration";
    config.SystemLogger = "SystemLogger";
    // "ruin" becomes "ruinMapConfig" and "ruinMap". The map has to be found among the loaded
    // assets, so the content must be there before a match is prepared.
    config.MapConfig = request.Arena + "MapConfig";
    config.Map = request.Arena + "Map";
    if (!config.Map.Instance()) throw std::invalid_argument("There is no arena \"" + request.Arena + "\".");
    config.Seed = request.Seed;

    const ModeNames& mode = Choose(AuthoredModes, "mode", request.Mode);
    config.GameModeData.GameMode = mode.GameMode;
    config.GameModeData.GameType = mode.GameType;
    config.BotDifficulty = Choose(Difficulties, "difficulty", request.Difficulty);
    // A bot that stands in for an absent player is as strong as the request's difficulty, even if
    // single bots have their own.
    config.PlayerNotPresentConfig = config.BotDifficulty;
    config.GameConfig.ItemSpawnFrequency = ItemSpawnFrequency::Normal;
    if (request.Items) config.GameConfig.EnabledItems = {"Blaster", "Bomb", "Heart"};
    if (request.Mode == "tutorial") PrepareLessons(config.GameConfig);

    // Runs on from players to bots: after two players the first bot has place 2. Records and teams
    // rely on this order.
    int place = 0;
    for (const std::string& name : request.Players) setup.Players.push_back({Fighter(request, name, place++)});
    for (const std::string& entry : request.Bots) config.GameConfig.Bots.push_back(Bot(request, entry, place++));
    ChooseColours(setup);
    if (!request.Debug.empty()) DebugFighter(setup, request.Debug);
    // Counts seats that people play; the bots are counted from their own list.
    setup.Session.PlayerCount = int32_t(request.Players.size());
    return setup;
}

SimTimeline::FrameMaker MatchSetup::FrameMaker() const {
    // The context is made once and shared by all frames this maker creates.
    auto context = SystemSetup::CreateFrameContext(RuntimeConfig, Session);
    return [context] { return std::make_unique<Frame>(context); };
}

// Numbers in the room start at 1, so seat 0 sends as number 1. A seat without a player throws
// std::out_of_range.
std::vector<uint8_t> MatchSetup::PlayerPayload(int seat) const { return Players.at(size_t(seat)).ToPayload(seat + 1); }

}  // namespace vorlan::sim
