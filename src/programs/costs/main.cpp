/*
 * Charges the rooms and then the chat for their phrases in each situation, and keeps the highest
 * cost for each kind of message and column, with the situation that caused it. IsCheap prints
 * these and holds them against the limits of MostWithin. The program ends with 0 only if both
 * scenes pass and each kind was answered.
 */
#include "base/CommandLine.h"
#include "base/Log.h"
#include "programs/costs/Bill.h"
#include "sim/content/Content.h"
#include "sim/kernel/SimAssetDB.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <map>

using namespace vorlan;

static constexpr const char* Help =
    R"(Goes through all that accounts may say to rooms, matches and chat, as large as it is accepted and after the longest
preparation. It tells what the worst of each kind costs, and fails if that is too much for one account.

  --all    goes on with each for a minute, also where it hardly matters, and tells each situation's as well
)";

namespace {

constexpr double Glance = 10, Minute = 60;  // seconds

// The longest list of rooms takes a fifth of that time. Some may be sent much at once, but no more than 300 kB a second in a
// whole minute.
Bill MostWithin(double seconds) {
    // EachSecond is 300 - 4000 / 60, about 233. A glance of 10 seconds thus allows 400 + 233 = 633
    // kB a second, and a whole minute 67 + 233 = 300.
    constexpr double AtOnce = 4000, EachSecond = 300 - AtOnce / Minute;
    return {.Milliseconds = 5, .Kilobytes = AtOnce / seconds + EachSecond, .Megabytes = 2};
}

struct Column {
    const char* Name;
    double Bill::* Cost;
};
constexpr Column Columns[] = {
    {"ms a call", &Bill::Milliseconds}, {"kB a second", &Bill::Kilobytes}, {"MB kept", &Bill::Megabytes}};

struct Worst {
    double Cost = 0;
    std::string Situation;
};
struct Line {
    std::array<Worst, std::size(Columns)> Costs;
    bool IsAnswered = false;
};

}  // namespace

static void Print(const std::string& name, const Bill& bill) {
    std::printf("  %-16s", name.c_str());
    for (const Column& column : Columns) std::printf("  %8.2f %s", bill.*column.Cost, column.Name);
    std::printf("\n");
}

static bool IsCheap(const Scene& scene, bool isThorough) {
    const double seconds = isThorough ? Minute : Glance;
    const Bill most = MostWithin(seconds);
    std::map<std::string, Line> lines;
    for (Situation situation : scene.Situations) {
        // The loop holds a copy of the situation, so clearing its kinds, which makes it count for
        // all, leaves the scene unchanged.
        if (isThorough) situation.Kinds.clear();
        const std::vector<Bill> bills = Charge(scene, situation, seconds);
        if (isThorough) std::printf("%s\n", situation.Name.c_str());
        for (size_t i = 0; i < bills.size(); ++i) {
            // Bills come in the order of the phrases. Phrases of one kind share a line, so the
            // dearest of them counts, and a single answer to one of them is enough.
            Line& line = lines[scene.Phrases[i].Kind];
            line.IsAnswered |= bills[i].IsAnswered;
            // With >=, even a cost of 0 gets a situation's name, and of equal costs the later one
            // stays.
            for (size_t column = 0; column < std::size(Columns); ++column)
                if (const double cost = bills[i].*Columns[column].Cost; cost >= line.Costs[column].Cost)
                    line.Costs[column] = {cost, situation.Name};
            if (isThorough) Print(scene.Phrases[i].Kind, bills[i]);
        }
    }
    bool isCheap = true;
    for (const auto& [kind, line] : lines) {
        std::printf("%-16s", kind.c_str());
        for (size_t column = 0; column < std::size(Columns); ++column) {
            const Worst& worst = line.Costs[column];
            const bool isTooMuch = worst.Cost > most.*Columns[column].Cost;
            std::printf(
                "  %s%7.2f %s %-16s", isTooMuch ? "!" : " ", worst.Cost, Columns[column].Name, worst.Situation.c_str());
            isCheap &= !isTooMuch;
        }
        std::printf("%s\n", line.IsAnswered ? "" : "  ! is never answered, so it needs a phrase that is");
        isCheap &= line.IsAnswered;
    }
    return isCheap;
}

int main(int argc, char** argv) try {
    bool isThorough = false;
    CommandLine line(Help);
    line.Flag("--all", isThorough);
    line.Read(argc, argv);
    SetLogSink([](LogLevel, std::string_view) {});
    sim::SimAssetDB::Init(sim::LoadPack(VORLAN_PACK));
    // Both run before they are combined, so the chat is printed even if the rooms are too dear.
    const bool areRoomsCheap = IsCheap(SetRooms(), isThorough), isChatCheap = IsCheap(SetChat(), isThorough);
    return areRoomsCheap && isChatCheap ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
}
