/*
 * Picks a crowd by the first argument, hands it the arguments behind that name and turns its
 * answer into an exit code: 0 if all went well, 1 if not or if an exception got this far. The
 * table Crowds ties names to functions and help texts, and main walks it once. Without a name that
 * fits, or with --help, no crowd plays, and the same walk has gathered the help for CommandLine.
 */
#include "base/CommandLine.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <span>
#include <string>
#include <string_view>

namespace vorlan {
// Each has its own options, prints one line of JSON and returns whether all went well.
bool PlayAccounts(std::span<char*> options);
bool PlayRooms(std::span<char*> options);
bool PlayNeighbours(std::span<char*> options);
bool PlaySearches(std::span<char*> options);
bool PlayMatch(std::span<char*> options);
bool PlayPests(std::span<char*> options);
bool PlayFighter(std::span<char*> options);
}  // namespace vorlan

using namespace vorlan;

// A new crowd needs a declaration above and an entry here. The order of the entries is their order
// in the help, and an empty Help, as for the fighter, leaves a crowd out of it although it can be
// played.
static constexpr struct {
    const char* Name;
    bool (*Play)(std::span<char*> options);
    const char* Help;
} Crowds[] = {
    {"accounts", PlayAccounts, R"(
  crowd accounts      logs in, makes accounts and buys things

  --seconds N         for so long (30)
  --server ADDRESS    as the server printed it; without it, one is started
  --accounts N        puts so many accounts there before
  --database ADDRESS  of the server that is started: postgresql://... in place of a file
  --fools N           so many strangers, all from one address, do what no game does while others log in with passwords
  --kill N            kills the server so often while they shop. Afterwards nothing may be lost or paid twice.
)"},
    {"rooms", PlayRooms, R"(
  crowd rooms         plays matches of four in rooms

  --players N         so many (2000)
  --seconds N         for so long (60)
  --server ADDRESS    as the server printed it; without it, one is started
  --data FOLDER       that server's
  --workers N         it has (4)
  --fools N           so many others, all from one address, do what no game does (0)
)"},
    {"neighbours", PlayNeighbours, R"(
  crowd neighbours    start the game in the same moment behind one address, as in a school

  --players N         so many (200)
)"},
    {"searches", PlaySearches, R"(
  crowd searches      four look for any match in the same moment, a hundred times
)"},
    {"match", PlayMatch, R"(
  crowd match         plays one match over a bad line; somebody leaves, comes late, crashes and comes back

  --other-content     they have other content than the server, so that it can't follow them
)"},
    {"pests", PlayPests, R"(
  crowd pests         leave players no peace who are at a server already

  --server ADDRESS    as the server printed it
  --data FOLDER       that server's
  --workers N         it has (1)
  --with WHAT         invitations, whispers, presence or friendship to one player, whose friends they become; questions to
                      those in the newest room; rooms that fill the list; lists, asked for by hundreds of lines, or
                      filters, by which they ask for long; matches that the server has to play, or frames of such;
                      replays of matches that they have kept alive until then; checksums that are false; ticks that they
                      say haven't arrived; searches, after which they make no room; visits to the newest room, in which
                      they change their fighters all the time (invitations)
  --player ID         that player's
  --pests N           so many (10)
  --seconds N         for so long (10)
  --duels N           so many pairs fight for their ratings beside those who pester rooms (5)
)"},
    {"fighter", PlayFighter, ""},
};

// The try spans the whole body, so it also catches what a crowd throws while it plays.
int main(int argc, char** argv) try {
    const std::span arguments(argv + 1, size_t(argc - 1));
    // Looked for among all arguments, so that "crowd rooms --help" starts no rooms. The
    // string_view makes this compare text and not pointers.
    const bool asksForHelp = std::ranges::count(arguments, std::string_view("--help")) > 0;
    std::string help = "Plays many players against a server and tells in a line of JSON how that went.\n";
    for (const auto& crowd : Crowds) {
        // argc has to be checked before argv[1] is read. For "crowd rooms --players 50", PlayRooms
        // gets only "--players" and "50".
        if (argc > 1 && !asksForHelp && std::string_view(crowd.Name) == argv[1])
            return crowd.Play(arguments.subspan(1)) ? 0 : 1;
        help += crowd.Help;
    }
    // Reached only if no crowd was played, so help holds every entry's text by now. If Read
    // returns, main ends without a return statement, which means 0.
    CommandLine(help.c_str()).Read(arguments, 1);
} catch (const std::exception& error) {
    // Goes to stderr, as standard output is for the line of JSON.
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
