#include "programs/server/MeetingPlace.h"

#include "base/Json.h"
#include "match/judge/MatchJudge.h"
#include "services/rooms/Regions.h"
#include "sim/content/Content.h"
#include "sim/kernel/SimAssetDB.h"

#include <sys/resource.h>

#include <algorithm>

namespace vorlan {
namespace {

struct MeetingReport {
    int rooms = 0;        // at most at one time
    double tick99 = 0;    // ms within which 99 % of the ticks have left
    double tickCost = 0;  // microseconds of computing for each; it hardly depends on what else the machine does
    double roomKilobytes = 0;
};
VORLAN_DESCRIBE(MeetingReport, (), (rooms, tick99, tickCost, roomKilobytes))

}  // namespace

static long MostKilobytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss;
}

// The rules and the referee know the same content as the players.
static ContentRules LoadRules(const RankedConfig& ranked) {
    const std::filesystem::path pack =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "simulation.pack";
    sim::SimAssetDB::Init(sim::LoadPack(pack));
    return ContentRules([&ranked]() -> const RankedConfig& { return ranked; });
}

// On a busy machine players who search at once may be many seconds apart.
static RankedConfig WithLateBots(RankedConfig ranked) {
    for (RankedConfigBotConfig& bracket : ranked.BotConfig) bracket.TimeToReplaceMin = bracket.TimeToReplaceMax = 15;
    return ranked;
}

MeetingPlace::MeetingPlace(
    uint16_t port, const ServerOptions& options, const accounts::ConnectionTokens& tokens, accounts::Accounts& accounts)
    : ranked(options.IsForTests ? WithLateBots(accounts.Ranked()) : accounts.Ranked()),
      rules(LoadRules(ranked)),
      referee(JudgeMatch, accounts),
      rooms(options.Regions, {.Rules = &rules, .Accounts = &accounts, .Referee = &referee}),
      chat(accounts.ChatChannels(), [&accounts](const std::string& player) { return accounts.SpeakerName(player); }),
      server({.Port = port, .Workers = options.Workers},
          {{uint32_t(GameServiceNumber::Rooms), &rooms}, {uint32_t(GameServiceNumber::Chat), &chat}},
          [&tokens](std::string_view pass) -> std::optional<GameServer::Guest> {
              const auto holder = tokens.Open(pass);
              if (!holder) return std::nullopt;
              return GameServer::Guest{holder->PlayFabId, holder->Key};
          }),
      memoryAtStart(MostKilobytes()) {}

std::string MeetingPlace::Regions(const ServerOptions& options) {
    vorlan::Regions regions{options.Elsewhere};
    for (CloudRegionCode region : options.Regions)
        regions.All.push_back({.Region = region, .Port = options.Port, .PortCount = options.Workers});
    std::ranges::sort(regions.All, {}, &RegionAddress::Region);  // older games talk at the first
    return boost::json::serialize(WriteJson(regions));
}

std::string MeetingPlace::Report() const {
    const int count = rooms.MostRooms();
    const double kilobytes = double(MostKilobytes() - memoryAtStart) / std::max(1, count);
    const MeetingReport report{count, server.Delay99() * 1000, server.CostOfMessage() * 1e6, kilobytes};
    return boost::json::serialize(WriteJson(report));
}

}  // namespace vorlan
