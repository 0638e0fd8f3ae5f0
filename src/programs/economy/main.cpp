/*
 * Plays a simulated year for several players of each kind on all processor threads, then prints
 * tables of what they had when. Each worker writes a result into a slot of its own, chosen by kind
 * and player, and printing starts when the workers have been joined. The measurements of silver,
 * chests and seasons follow one after the other. All of them work below one temporary folder,
 * under names that don't collide.
 */
#include "base/CommandLine.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"
#include "programs/economy/Seasons.h"
#include "programs/economy/WaysToFighters.h"
#include "programs/economy/WorthlessChests.h"
#include "programs/economy/YearOfPlayer.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <thread>

using namespace vorlan;

static constexpr const char* Help =
    R"(Plays the game for a year against the real service, for players with little, some and much time,
and tells what they own when. Days and amounts are those of the player in the middle. They save for the next fighter on the
cheapest way, and are tempted by chests. Then it tells what fighters cost in silver on each way, whether any chest was
worthless, and how far trophies tell who is good in one season after the other.

  --days N       instead of 365
  --players N    of each kind (10)
  --chests N     to look into (10,000)
)";

static constexpr KindOfPlayer Kinds[] = {{"10 minutes", 10, 1}, {"1 hour", 60, 2}, {"4 hours", 240, 3}};

// Takes a copy, since it sorts. Of an even count it gives the upper of the two middle values, so
// of 10 the sixth smallest. An empty list has no middle and must not come here.
static int Middle(std::vector<int> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

// Days count from 1. Nobody gets further than the last one.
static void Print(const KindOfPlayer& kind, const std::vector<YearResult>& players, int days) {
    std::map<std::string, std::vector<int>> fighters;
    std::vector<int> firstNew, all;
    for (const YearResult& player : players) {
        std::vector<int> order;
        for (const auto& [fighter, day] : player.FighterOnDay) {
            fighters[fighter].push_back(day + 1);
            order.push_back(day + 1);
        }
        std::ranges::sort(order);
        // The earliest day is passed over, so days 1, 12 and 41 give 12 for the first new fighter
        // and 41 for the last. Whoever never got a second one counts with the day after the end.
        // Each player needs at least one fighter here.
        firstNew.push_back(order.size() > 1 ? order[1] : days + 1);
        all.push_back(order.back());
    }
    std::vector<int> chests;
    for (const YearResult& player : players) chests.push_back(player.ChestsBought);
    std::printf("\n%s a day, %d matches, %d chests bought\n", kind.Name, players.front().Matches, Middle(chests));
    std::printf("  first new fighter on day %d (latest %d), the last on day %d (latest %d)\n", Middle(firstNew),
        std::ranges::max(firstNew), Middle(all), std::ranges::max(all));
    std::vector<std::pair<int, std::string>> byDay;
    for (auto& [fighter, found] : fighters) {
        // Players who never got him count with the day after the end, or the middle would be taken
        // among the lucky ones alone. If 4 of 10 have him within 365 days, the middle is 366 and
        // is printed as >365.
        found.resize(players.size(), days + 1);
        byDay.emplace_back(Middle(found), fighter.substr(fighter.find('.') + 1));
    }
    std::ranges::sort(byDay);
    std::printf(" ");
    for (const auto& [day, fighter] : byDay)
        std::printf(" %s %s%d", fighter.c_str(), day > days ? ">" : "", std::min(day, days));
    std::printf("\n  after day   fighters   stars   level   silver   Vorlan coins\n");
    for (const auto& [day, possessions] : players.front().AfterDays) {
        // Each column gets a middle of its own, so a row needn't belong to any single player.
        // Every player must have the days of the first one, as at() throws otherwise.
        const auto middle = [&, day = day](int Possessions::* amount) {
            std::vector<int> values;
            for (const YearResult& player : players) values.push_back(player.AfterDays.at(day).*amount);
            return Middle(values);
        };
        std::printf("  %9d %10d %7d %7d %8d %14d\n", day, middle(&Possessions::Fighters), middle(&Possessions::Stars),
            middle(&Possessions::HighestLevel), middle(&Possessions::Silver), middle(&Possessions::VorlanCoins));
    }
}

int main(int argc, char** argv) try {
    int days = 365, count = 10, chests = 10'000;
    CommandLine line(Help);
    line.Number("--days", days, 1);
    line.Number("--players", count, 1);
    line.Number("--chests", chests, 1);
    line.Read(argc, argv);
    // In memory, where the system has a place for that.
    const std::filesystem::path memory = "/dev/shm";
    const TemporaryFolder folder(exists(memory) ? memory : std::filesystem::temp_directory_path());
    std::vector<std::vector<YearResult>> results(std::size(Kinds), std::vector<YearResult>(size_t(count)));
    // With 3 kinds of 10 this starts at 30, and the first decrement hands out 29: kind 2, player
    // 9. A worker stops once it gets a negative number.
    std::atomic<int> next = int(std::size(Kinds)) * count;  // those who play most come first
    std::vector<std::jthread> workers;
    for (unsigned worker = 0; worker < std::max(1u, std::thread::hardware_concurrency()); ++worker) {
        workers.emplace_back([&] {
            for (int player = --next; player >= 0; player = --next)
                results[size_t(player / count)][size_t(player % count)] =
                    PlayYear(Kinds[player / count], player, days, folder.Path / std::to_string(player));
        });
    }
    // Destroying the threads joins them, so the results are complete before they are read.
    workers.clear();
    for (size_t kind = 0; kind < std::size(Kinds); ++kind) Print(Kinds[kind], results[kind], days);
    std::printf(
        "\nSilver for a fighter, beside what he costs under FIGHTERS\n                   first three   first seven\n");
    for (const WayToFighters& way : MeasureWays(count, folder.Path / "ways"))
        std::printf("  %-16s %11.0f %% %11.0f %%\n", way.Name.c_str(), way.FirstThree * 100, way.FirstSeven * 100);
    std::printf("\n%d of %d chests brought nothing useful while there was something\n",
        CountWorthlessChests(chests, folder.Path / "chests"), chests);
    constexpr int Matches = 50;
    std::printf("\nTrophies and skill after %d ranked matches (1: the better have more, 0: anybody has)\n", Matches);
    for (const double agreement : MeasureSeasons(3, Matches, folder.Path / "seasons")) std::printf("  %.2f", agreement);
    std::printf("\n");
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
