/*
 * Turns the command line and a few environment variables into the ServerOptions that the server
 * starts with. ReadServerOptions binds each option to its field, reads them all, and only then
 * checks and corrects values that depend on each other. RegionsIn, PlacesIn and ListsIn take apart
 * the settings that hold lists. Whatever can't be understood ends in an exception whose text is
 * meant for the person who started the server.
 */
#include "programs/server/Options.h"

#include "base/CommandLine.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

namespace vorlan {

static constexpr const char* Help =
    R"(Keeps the accounts of many players, and their rooms, matches and chat. Give them the address that it prints.
Friends on the internet need your public address or name in it, in place of this machine's, and a router and a firewall that
let the ports through: that of --port for TCP, and from the same number on one for each worker for UDP.

  --data FOLDER          where everything is kept (~/.local/share/vorlan-server)
  --port N               where it listens (7350; 0 takes a free port). Matches need the UDP ports from there on.
  --database ADDRESS     postgresql://... in place of a file in the data folder. Several servers may share it. Leave the
                         password to ~/.pgpass or PGPASSWORD.
  --keep DAYS            how long events, ranked matches and feedback that was passed on stay there (30)
  --regions NAMES        whose players meet here: eu, us, asia, jp, au, usw, sa, cae, kr, in, ru, rue, hk (eu)
  --elsewhere PLACES     where players of other regions meet: us=play.example.org:7350-7357,... with a port for each of
                         its workers. Those servers need the same shared.key and --database, and clocks that agree.
                         Players go to the nearest place, or to the region that they choose.
  --workers N            threads for matches, each with a port (one for each core). Each bears 1,000 players who fight;
                         with more, its core is what runs out first.
  --content FOLDER       with the folder "services", stores, prices and rules, and characters/talents.asset.json

For players who forget their password:
  --address ADDRESS      https://... under which browsers find this server
  --mail SERVER          smtps://user@host; the password comes from VORLAN_MAIL_PASSWORD
  --mail-from ADDRESS    who writes the letters

What players say about the game is kept in the table "feedback". An https://... address in VORLAN_FEEDBACK_BOARD, keys
and all, gets each report posted as a card: {"name", "desc", "idList"}. VORLAN_FEEDBACK_LISTS has the ids of the board's
lists by their names: Reviews=ID,Review Fights (FB)=ID,Fights=ID,... Every review goes to Reviews, and once more to the list
of each box that was ticked, from Review Fights (FB) to Menus, Online and Other. What players write in the settings goes to
Fights, Menus, Online or Other. What has no list there, or is refused, stays in the table, and is offered again when the
server starts.

What games tell of their players is kept in the table "event": the newest 100 of each, and beside them his first steps,
whose name is "FueFunnel".

A folder with certificate.pem and key.pem of your own, and shared.key of your other servers, is taken as it is. Without
them they are made. What follows "#" in the address names the key: leave it out if an authority has signed yours, since it
changes whenever that is renewed.

The database is yours to change, and players see it when they start the game anew. Say, for the player 12345678:
  UPDATE player SET banned = 1 WHERE id = '12345678'
  UPDATE player SET name = 'Nika' WHERE id = '12345678'
  UPDATE balance SET amount = amount + 100 WHERE player = '12345678' AND code = 'SC'
Vorlan coins have the code QC.

Before you put back an older copy of accounts.sqlite, end its servers and remove accounts.sqlite-wal, which belongs to the
newer one.

Limits for each address that calls:
  --new-accounts N       at once, and then one every ten seconds (200)
  --requests N           a second (500)

  --begin-season         begins the next season of all rankings and ends. Servers that run may go on.
  --for-tests            lets anybody set the clock, protects passwords badly, and bots come late, so that players find
                         each other first
)";

static std::filesystem::path DefaultData() {
    // A variable that is set but empty counts as missing, or the path would become relative by
    // accident.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::filesystem::path(data) / "vorlan-server";
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::filesystem::path(home) / ".local/share/vorlan-server";
    // Without either variable the data goes into the working folder.
    return "vorlan-server";
}

static std::vector<CloudRegionCode> RegionsIn(const std::string& names) {
    std::vector<CloudRegionCode> regions;
    std::istringstream list(names);
    // A place is added first and then filled in by EnumFromName. If that fails, the exception
    // discards the whole list, so no half-made region gets out. A comma at the very end adds
    // nothing, but an empty name between two commas is looked up like any other.
    for (std::string name; std::getline(list, name, ',');)
        if (!EnumFromName(name, regions.emplace_back()))
            throw std::invalid_argument("there is no region " + name + "; --help tells them");
    if (regions.empty()) throw std::invalid_argument("a region is missing; --help tells them");
    return regions;
}

static std::vector<RegionAddress> PlacesIn(const std::string& text) {
    std::vector<RegionAddress> places;
    std::istringstream list(text);
    for (std::string place; std::getline(list, place, ',');) {
        // Without "=", find gives npos, and adding 1 wraps it to 0, which the check below looks
        // for. The last colon is taken, so a host may contain colons itself. In
        // "us=host:7350-7357" host is 3 and port is 7.
        const size_t host = place.find('=') + 1, port = place.rfind(':');
        if (host == 0 || port == std::string::npos || port <= host)
            throw std::invalid_argument(place + " is no place; --help tells how to write one");
        const std::string ports = place.substr(port + 1);
        // Without a dash this is the length of the text, so all of it is read as the first port.
        const size_t dash = std::min(ports.find('-'), ports.size());
        // Errors name the option, and no number outside 0 to 65535 gets through.
        auto read = [](const std::string& text) { return CommandLine::ReadNumber("--elsewhere", text, 0, 65535); };
        const int32_t first = read(ports.substr(0, dash));
        const int32_t last = dash == ports.size() ? first : read(ports.substr(dash + 1));
        // Both ends belong to the range: 7350-7357 makes 8 ports, and a single port makes 1. A
        // range written backwards also counts as 1. Commas have already split the text, so
        // RegionsIn finds one region here or throws.
        places.push_back({.Region = RegionsIn(place.substr(0, host - 1)).at(0),
            .Host = place.substr(host, port - host),
            .Port = first,
            .PortCount = std::max(1, last - first + 1)});
    }
    return places;
}

// Whoever has mixed up the two settings shall not read the board's key here.
static std::map<std::string, std::string> ListsIn(const std::string& text) {
    std::map<std::string, std::string> lists;
    std::istringstream entries(text);
    // Spaces after a comma are skipped, while those within a name such as "Review Fights (FB)"
    // stay.
    for (std::string entry; std::getline(entries >> std::ws, entry, ',');) {
        const size_t end = entry.find('=');
        // One comparison covers three cases: nothing after "=", no "=" at all, and an empty entry.
        // In the last two find gives npos, the greatest size_t, which is never below size() - 1,
        // even where that wraps for an empty text.
        if (end == 0 || end >= entry.size() - 1)
            throw std::invalid_argument("VORLAN_FEEDBACK_LISTS takes NAME=ID,...; --help tells more");
        // Only the first "=" divides, so an ID may contain more of them. If a name comes twice,
        // the later ID counts.
        lists[entry.substr(0, end)] = entry.substr(end + 1);
    }
    return lists;
}

ServerOptions ReadServerOptions(int argc, char** argv) {
    ServerOptions options{.Data = DefaultData()};
    CommandLine line(Help);
    line.Text("--data", options.Data);
    line.Number("--port", options.Port);
    line.Text("--database", options.Database);
    line.Number("--keep", options.DaysKept, 0, 36500);
    // The given regions replace the default ones instead of joining them.
    line.Value("--regions", [&](std::string_view names) { options.Regions = RegionsIn(std::string(names)); });
    line.Value("--elsewhere", [&](std::string_view places) { options.Elsewhere = PlacesIn(std::string(places)); });
    line.Number("--workers", options.Workers, 0, 64);
    line.Text("--content", options.Content);
    line.Text("--address", options.Address);
    line.Text("--mail", options.Mail.Address);
    line.Text("--mail-from", options.Mail.From);
    line.Number("--new-accounts", options.NewAccounts, 0, 1e9);
    line.Number("--requests", options.Requests, 0, 1e9);
    line.Flag("--begin-season", options.BeginsSeason);
    line.Flag("--for-tests", options.IsForTests);
    // Fills the fields bound above, so every option has to be declared before this line, and every
    // check has to follow it.
    line.Read(argc, argv);
    if (options.Mail.IsThere() && options.Address.empty())
        throw std::invalid_argument("the address is missing where letters lead; --help tells how to write it");
    // Zero is accepted on the command line for days and workers, and raised to 1 here.
    options.DaysKept = std::max<int64_t>(1, options.DaysKept);
    options.Workers = std::max(1, options.Workers);
    // The workers use the ports from Port to Port + Workers - 1, and 65535 is the last there is.
    // From 65530 on there is room for 6 workers, but not for 7. Workers has to be raised to 1
    // before this.
    if (options.Port + options.Workers > 65536)
        throw std::invalid_argument("--port leaves no room for a port of each worker");
    // No option takes the password, since other users of a machine can often see the command lines
    // of running programs.
    if (const char* password = std::getenv("VORLAN_MAIL_PASSWORD")) options.Mail.Password = password;
    if (const char* board = std::getenv("VORLAN_FEEDBACK_BOARD")) options.FeedbackBoard = board;
    // A malformed list stops the start even when no board is set.
    if (const char* lists = std::getenv("VORLAN_FEEDBACK_LISTS")) options.FeedbackLists = ListsIn(lists);
    return options;
}

}  // namespace vorlan
