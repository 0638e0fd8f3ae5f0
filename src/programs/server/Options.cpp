#include "programs/server/Options.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

namespace vorlan {

static constexpr const char* Help =
    R"(Keeps the accounts of many players, and their rooms, matches and chat. Give them the address that it prints.

  --data FOLDER          where everything is kept (~/.local/share/vorlan-server)
  --port N               where it listens (7350; 0 takes a free port). Matches need the UDP ports from there on.
  --database ADDRESS     postgresql://... in place of a file in the data folder. Several servers may share it. Leave the
                         password to ~/.pgpass or PGPASSWORD.
  --keep DAYS            how long events, ranked matches and feedback that was passed on stay there (30)
  --regions NAMES        whose players meet here: eu, us, asia, jp, au, usw, sa, cae, kr, in, ru, rue, hk (eu)
  --elsewhere PLACES     where players of other regions meet: us=play.example.org:7350-7357,... with a port for each of
                         its workers. Those servers need the same shared.key and --database. Players go to the nearest
                         place, or to the region that they choose.
  --workers N            threads for matches, each with a port (one for each core). Each bears 1,000 players who fight;
                         with more, its core is what runs out first.
  --content FOLDER       with the folder "services": stores, prices, rules

For players who forget their password:
  --address ADDRESS      https://... under which browsers find this server
  --mail SERVER          smtps://user@host; the password comes from VORLAN_MAIL_PASSWORD
  --mail-from ADDRESS    who writes the letters

What players say about the game is kept in the table "feedback". An https://... address in VORLAN_FEEDBACK_BOARD, keys
and all, gets each report posted as a card: {"name", "desc", "idList"}.

A folder with certificate.pem and key.pem of your own, and shared.key of your other servers, is taken as it is. Without
them they are made.

Limits for each address that calls:
  --new-accounts N       at once, and then one a minute (20)
  --requests N           a second (50)

  --begin-season         begins the next season of all rankings and ends. Servers that run may go on.
  --for-tests            lets anybody set the clock, protects passwords badly, and bots come late, so that players find
                         each other first
)";

static std::filesystem::path DefaultData() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return std::filesystem::path(data) / "vorlan-server";
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::filesystem::path(home) / ".local/share/vorlan-server";
    return "vorlan-server";
}

static double Number(const std::string& option, const std::string& text, double most) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    if (text.empty() || *end || number < 0 || number > most)
        throw std::invalid_argument(option + " can't be " + text + "; --help tells the options");
    return number;
}

static std::vector<CloudRegionCode> RegionsIn(const std::string& names) {
    std::vector<CloudRegionCode> regions;
    std::istringstream list(names);
    for (std::string name; std::getline(list, name, ',');)
        if (!EnumFromName(name, regions.emplace_back()))
            throw std::invalid_argument("there is no region " + name + "; --help tells them");
    return regions;
}

static std::vector<RegionAddress> PlacesIn(const std::string& text) {
    std::vector<RegionAddress> places;
    std::istringstream list(text);
    for (std::string place; std::getline(list, place, ',');) {
        const size_t host = place.find('=') + 1, port = place.rfind(':');
        if (host == 0 || port == std::string::npos || port <= host)
            throw std::invalid_argument(place + " is no place; --help tells how to write one");
        const std::string ports = place.substr(port + 1);
        const size_t dash = std::min(ports.find('-'), ports.size());
        const auto first = int32_t(Number("--elsewhere", ports.substr(0, dash), 65535));
        const auto last = dash == ports.size() ? first : int32_t(Number("--elsewhere", ports.substr(dash + 1), 65535));
        places.push_back({.Region = RegionsIn(place.substr(0, host - 1)).at(0),
            .Host = place.substr(host, port - host),
            .Port = first,
            .PortCount = std::max(1, last - first + 1)});
    }
    return places;
}

ServerOptions ReadServerOptions(int argc, char** argv) {
    ServerOptions options{.Data = DefaultData()};
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        if (option == "--help") {
            std::fputs(Help, stdout);
            std::exit(0);
        }
        if (option == "--for-tests" || option == "--begin-season") {
            (option == "--for-tests" ? options.IsForTests : options.BeginsSeason) = true;
            continue;
        }
        if (i + 1 == argc) throw std::invalid_argument("what does " + option + " mean? --help tells the options");
        const std::string value = argv[++i];
        if (option == "--data") options.Data = value;
        else if (option == "--content") options.Content = value;
        else if (option == "--database") options.Database = value;
        else if (option == "--address") options.Address = value;
        else if (option == "--mail") options.Mail.Address = value;
        else if (option == "--mail-from") options.Mail.From = value;
        else if (option == "--port") options.Port = uint16_t(Number(option, value, 65535));
        else if (option == "--new-accounts") options.NewAccounts = Number(option, value, 1e9);
        else if (option == "--requests") options.Requests = Number(option, value, 1e9);
        else if (option == "--keep") options.DaysKept = int64_t(std::max(1.0, Number(option, value, 36500)));
        else if (option == "--regions") options.Regions = RegionsIn(value);
        else if (option == "--elsewhere") options.Elsewhere = PlacesIn(value);
        else if (option == "--workers") options.Workers = int(std::max(1.0, Number(option, value, 64)));
        else throw std::invalid_argument("there is no option " + option + "; --help tells them");
    }
    if (const char* password = std::getenv("VORLAN_MAIL_PASSWORD")) options.Mail.Password = password;
    if (const char* board = std::getenv("VORLAN_FEEDBACK_BOARD")) options.FeedbackBoard = board;
    return options;
}

}  // namespace vorlan
