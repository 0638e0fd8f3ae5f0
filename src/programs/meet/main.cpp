// Lets players look for matches while messages are late, somebody gives up, somebody's line breaks and somebody's game
// dies, and says whether anyone is stuck. Each player is a process of his own; all live by one simulated clock.

#include "app/TutorialProgress.h"
#include "backend/PlayFabManager.h"
#include "base/Log.h"
#include "engine/objects/SceneLoad.h"
#include "engine/platform/Platform.h"
#include "programs/meet/Client.h"
#include "services/rooms/RoomService.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <deque>
#include <map>
#include <random>
#include <stdexcept>
#include <vector>

using namespace vorlan;

namespace {

constexpr float Frame = 1 / 30.0f;
constexpr float RoundSeconds = 75;
constexpr int PlayerCount = 3;

// A client as the referee sees it: his line to the service, on which messages take their time, and what happens to him.
struct Player {
    std::string Name;
    pid_t Process = 0;
    std::unique_ptr<Pipe> Client;
    int ServiceClient = 0;
    std::deque<std::pair<double, GameMessage>> ToService, ToClient;   // with the time of their arrival
    float PressTime = 0, CancelTime = 0, CutTime = 0, DeathTime = 0;  // beyond the round for never
    vorlan::Answer Last;
    int TickBefore = 0;
};

class Round {
public:
    Round(Engine& itsEngine, unsigned itsSeed, Wish itsWish)
        : engine(itsEngine), seed(itsSeed), random(itsSeed), wish(itsWish) {}

    // Of all rounds, at their ends.
    static inline int Fighting = 0, Resting = 0;  // players
    static inline int Matches = 0;

    std::string Play() {  // what went wrong, or nothing
        players.resize(PlayerCount);
        for (int i = 0; i < PlayerCount; ++i) Begin(players[size_t(i)], i);
        // One of these happens to one of them, at any moment.
        Player& unlucky = players[random() % PlayerCount];
        float* fates[] = {&unlucky.CancelTime, &unlucky.CutTime, &unlucky.DeathTime, &quietFate};
        *fates[random() % 4] = Seconds(0, 50);
        for (time = 0; time < RoundSeconds; time += double(Frame)) Step();
        std::string trouble;
        for (const Player& player : players) trouble += TroubleOf(player);
        for (Player& player : players) End(player);
        Matches += int(fighters.size());
        return trouble.empty() ? "" : "round " + std::to_string(seed) + ":" + trouble;
    }

private:
    float Seconds(float min, float max) { return std::uniform_real_distribution(min, max)(random); }

    void Begin(Player& player, int number) {
        int sockets[2];
        if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, sockets) != 0) throw std::runtime_error("no sockets are left");
        player.Name = "Player" + std::to_string(number);
        player.PressTime = Seconds(0, 10);
        player.CancelTime = player.CutTime = player.DeathTime = 2 * RoundSeconds;
        player.Process = fork();
        if (player.Process == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            close(sockets[0]);
            for (Player& other : players) other.Client.reset();  // or nobody hears when one is gone
            LiveAsClient(engine, Pipe(sockets[1]), player.Name, seed * 10 + unsigned(number));
            _exit(0);
        }
        close(sockets[1]);
        player.Client = std::make_unique<Pipe>(sockets[0]);
        Connect(player);
    }

    void Connect(Player& player) {
        player.ToService.clear();
        player.ToClient.clear();
        player.ServiceClient = service.Connect(
            player.Name, {.Send = [this, &player](GameMessage message) { Post(player.ToClient, std::move(message)); },
                             .Close = [] {}});
    }

    // Nothing overtakes what is ordered.
    void Post(std::deque<std::pair<double, GameMessage>>& line, GameMessage message) {
        const double arrival = time + double(Seconds(0.02f, 0.2f));
        line.emplace_back(line.empty() ? arrival : std::max(arrival, line.back().first), std::move(message));
    }

    template <class Deliver>
    void Arrive(std::deque<std::pair<double, GameMessage>>& line, Deliver deliver) const {
        while (!line.empty() && line.front().first <= time) {
            deliver(line.front().second);
            line.pop_front();
        }
    }

    static bool IsNow(float moment, double now) { return moment >= now && moment < now + double(Frame); }

    void Step() {
        for (Player& player : players) {
            if (!player.Client) continue;
            if (IsNow(player.DeathTime, time)) {
                End(player);
                service.Disconnect(player.ServiceClient);
                continue;
            }
            Arrive(player.ToClient, [&](const GameMessage& message) { player.Client->Send(message); });
            const bool isCut = IsNow(player.CutTime, time);
            const Wish pressed = IsNow(player.PressTime, time)    ? wish
                                 : IsNow(player.CancelTime, time) ? Wish::Cancel
                                                                  : Wish::Nothing;
            player.Client->Send(Turn{Frame, pressed, isCut});
            if (isCut) {
                service.Disconnect(player.ServiceClient);
                Connect(player);
            }
        }
        for (Player& player : players) Listen(player);
        for (Player& player : players) {
            Arrive(player.ToService,
                [&](const GameMessage& message) { service.Receive(player.ServiceClient, message, time); });
        }
        service.Update(time, {});
    }

    void Listen(Player& player) {
        while (player.Client) {
            auto packet = player.Client->Receive();
            if (!packet) {
                crashed += " " + player.Name + "'s game crashed;";
                End(player);
            } else if (packet->Message) {
                Post(player.ToService, std::move(*packet->Message));
            } else {
                if (time < double(RoundSeconds) - 5) player.TickBefore = packet->Answer->Tick;
                player.Last = *packet->Answer;
                return;
            }
        }
    }

    std::string TroubleOf(const Player& player) {
        if (!player.Client) return std::exchange(crashed, {});
        ++(player.Last.Place == Whereabouts::Match ? Fighting : Resting);
        const bool gaveUp = player.CancelTime < RoundSeconds || player.CutTime < RoundSeconds;
        switch (player.Last.Place) {
            case Whereabouts::Menu:
                return gaveUp ? "" : " " + player.Name + " is in the menu again;";
            case Whereabouts::Searching:
                return " " + player.Name + " still searches;";
            case Whereabouts::Between:
                return " " + player.Name + " is nowhere;";
            case Whereabouts::Match:
                break;
        }
        if (player.Last.Tick <= player.TickBefore) return " " + player.Name + "'s match stands still;";
        const auto [known, isNew] = fighters.emplace(player.Last.Room, player.Last.Fighters);
        return isNew || known->second == player.Last.Fighters ? "" : " " + player.Name + " sees other fighters;";
    }

    static void End(Player& player) {
        if (!player.Client) return;
        player.Client.reset();
        kill(player.Process, SIGKILL);
        waitpid(player.Process, nullptr, 0);
    }

    Engine& engine;
    unsigned seed;
    std::mt19937 random;
    Wish wish;
    double time = 0;
    float quietFate = 0;
    RoomService service;
    std::vector<Player> players;
    std::map<uint64_t, uint64_t> fighters;  // by room
    std::string crashed;
};

// Nobody has an account here.
struct NoAccounts : accounts::AccountsTransport {
    void Send(accounts::CallMessage) override {}
    std::optional<accounts::AnswerMessage> Receive() override { return std::nullopt; }
};

void StepUntilMenu(Engine& engine) {
    for (int frame = 0; frame < 600; ++frame) engine.Step();
}

}  // namespace

int main(int argc, char** argv) try {
    const int rounds = argc > 1 ? std::atoi(argv[1]) : 30;
    const unsigned first = argc > 2 ? unsigned(std::atoi(argv[2])) : 1;
    Engine engine;
    Platform::Current().contentFolder = VORLAN_CONTENT;
    engine.assets.Open(VORLAN_CONTENT);
    SetLogSink([](LogLevel, std::string_view) {});  // much goes wrong here on purpose
    PlayFabManager::OpenService = [] { return std::make_unique<NoAccounts>(); };
    TutorialProgress::TutorialEnabled.Set(false);
    LoadSceneAsync("Menu");
    StepUntilMenu(engine);
    int troubles = 0;
    for (int round = 0; round < rounds; ++round) {
        const std::string trouble = Round(engine, first + unsigned(round), Wish::QuickMatch).Play();
        if (trouble.empty()) continue;
        ++troubles;
        std::printf("%s\n", trouble.c_str());
        std::fflush(stdout);
    }
    std::printf("%d rounds, %d with somebody stuck; %d players fight in %d matches, %d are in the menu\n", rounds,
        troubles, Round::Fighting, Round::Matches, Round::Resting);
    return troubles > 0;
} catch (const std::exception& error) {
    LogError("{0}", error.what());
    return 1;
}
