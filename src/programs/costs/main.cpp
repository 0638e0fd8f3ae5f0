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

  --all    tells each situation's as well
)";

namespace {

// The longest list of rooms takes a fifth of that time.
constexpr Bill Most{.Milliseconds = 5, .Kilobytes = 300, .Megabytes = 2};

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

static bool IsCheap(const Scene& scene, bool tellsAll) {
    std::map<std::string, Line> lines;
    for (const Situation& situation : scene.Situations) {
        const std::vector<Bill> bills = Charge(scene, situation);
        if (tellsAll) std::printf("%s\n", situation.Name.c_str());
        for (size_t i = 0; i < bills.size(); ++i) {
            Line& line = lines[scene.Phrases[i].Kind];
            line.IsAnswered |= bills[i].IsAnswered;
            for (size_t column = 0; column < std::size(Columns); ++column)
                if (const double cost = bills[i].*Columns[column].Cost; cost >= line.Costs[column].Cost)
                    line.Costs[column] = {cost, situation.Name};
            if (tellsAll) Print(scene.Phrases[i].Kind, bills[i]);
        }
    }
    bool isCheap = true;
    for (const auto& [kind, line] : lines) {
        std::printf("%-16s", kind.c_str());
        for (size_t column = 0; column < std::size(Columns); ++column) {
            const Worst& worst = line.Costs[column];
            const bool isTooMuch = worst.Cost > Most.*Columns[column].Cost;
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
    bool tellsAll = false;
    CommandLine line(Help);
    line.Flag("--all", tellsAll);
    line.Read(argc, argv);
    SetLogSink([](LogLevel, std::string_view) {});
    sim::SimAssetDB::Init(sim::LoadPack(VORLAN_PACK));
    const bool areRoomsCheap = IsCheap(SetRooms(), tellsAll), isChatCheap = IsCheap(SetChat(), tellsAll);
    return areRoomsCheap && isChatCheap ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
}
