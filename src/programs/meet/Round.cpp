/*
 * Plays one round as a loop over simulated time in steps of a thirtieth of a second. Play forks
 * the clients, draws a fate for one of them, steps until the duration is over, and gathers the
 * trouble before it ends the processes. In a step the clients get their turns and answer, then the
 * service reads what has arrived by now. Between them stand two queues for each line, in which
 * messages wait for their moment.
 */
#include "programs/meet/Round.h"

#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "match/judge/MatchJudge.h"
#include "programs/meet/Client.h"
#include "programs/meet/Past.h"

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <stdexcept>

namespace vorlan {

constexpr float Frame = 1 / 30.0f;
constexpr float LongestIdleTime = 60;
constexpr int PlayerCount = 3;
constexpr float TimeToHaunt = 40;  // among friends. Their rooms have a host who can do much to others
// Indexed by Wish, so the order must follow that enum; Leave has no entry here.
constexpr RoomTypes Kinds[] = {RoomTypes::None, RoomTypes::QuickMatch, RoomTypes::RankedMatch, RoomTypes::CustomRoom};

// The service gets pointers to the rules, the books and the referee, so these are declared before
// it in the class and outlive it. It belongs to services; service is a bare pointer to the same
// object.
Round::Round(Engine& engine, unsigned seed, Wish wish)
    : engine(engine),
      seed(seed),
      random(seed),
      wish(wish),
      duration(wish == Wish::Friends ? 150 : 75),
      rules(MatchManager::Ranked, seed),
      referee(JudgeMatch, books),
      service(new RoomService({}, {.Rules = &rules, .Accounts = &books, .Referee = &referee})),
      services(std::unique_ptr<RoomService>(service)) {
    if (seed % 2 == 0)
        cheat.emplace(services, VorlanManager::Instance()->PhotonGameVersion(), Kinds[size_t(wish)], seed);
}

// The window is one frame wide and open at its end, so that a moment falls into one step: 10.01 is
// met at about 10.00 and no longer at 10.03.
bool Round::IsNow(float moment) const { return moment >= time && moment < time + double(Frame); }

std::string Round::Play() {
    players.resize(PlayerCount);
    for (int i = 0; i < PlayerCount; ++i) Begin(players[size_t(i)], i);
    // Fates come after Begin, which would overwrite their moments with ones that the clock doesn't
    // reach.
    DrawFate(players[random() % PlayerCount]);
    for (time = 0; time < duration; time += double(Frame)) Step();
    // This must precede End, since TroubleOf passes over a player without a client. It also fills
    // the fighters, one entry for each room, which Matches counts.
    for (const Player& player : players) trouble += TroubleOf(player);
    trouble += books.Trouble();
    for (Player& player : players) End(player);
    Matches = int(fighters.size());
    Judged = books.Judged();
    return trouble;
}

// Some have none.
void Round::DrawFate(Player& player) {
    const float moment = Seconds(0, 45);
    switch (random() % 6) {
        case 0:
            player.LeaveTime = moment;
            break;
        case 1:
            player.LeaveTime = moment;
            player.ReturnTime = moment + Seconds(0.1f, 4);
            break;
        case 2:
            player.CutTime = moment;
            break;
        case 3:
            player.DeathTime = moment;
            break;
        case 4:
            // With a press at 8 and a drawn moment of 3, he falls asleep at 8.03.
            player.SleepTime = std::max(moment, player.PressTime + Frame);  // nobody presses in his sleep
            player.WakeTime = player.SleepTime + Seconds(0.5f, 9);
            break;
        default:
            return;
    }
    hasVanished = true;
    books.Unsteady.insert(player.Name);
}

void Round::Begin(Player& player, int number) {
    // Sequenced packets keep their bounds, so that one Receive yields one whole packet, and they
    // tell when the other end is closed.
    int sockets[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, sockets) != 0) throw std::runtime_error("no sockets are left");
    player.Name = "Player" + std::to_string(number);
    const bool isAgreed = seed % 4 < 2;  // on the moment
    player.PressTime = Seconds(0, isAgreed ? 0.3f : 10);
    player.LeaveTime = player.ReturnTime = player.CutTime = player.DeathTime = player.SleepTime = 2 * duration;
    // One frame before the start, so that the first turn lasts a frame and not zero seconds.
    player.LivedUntil = -double(Frame);
    // The past is drawn before the fork: the child inherits the account as it stands then, while
    // the record stays with the books here. Player 2 of round 7 has the seed 72.
    engine.random.seed(seed * 10 + unsigned(number));
    books.Records[player.Name] = GiveHimAPast();
    player.Process = fork();
    if (player.Process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        close(sockets[0]);
        for (Player& other : players) other.Client.reset();  // or nobody hears when one is gone
        LiveAsClient(engine, Pipe(sockets[1]), player.Name, seed * 10 + unsigned(number), IsHeard);
        // Leaves without running destructors or flushing output buffers, which were copied from
        // the parent.
        _exit(0);
    }
    // While this copy stayed open, Receive would wait forever for a client that has died.
    close(sockets[1]);
    player.Client = std::make_unique<Pipe>(sockets[0]);
}

// All turns are sent before the first answer is awaited, so the clients can work side by side.
void Round::Step() {
    for (Player& player : players)
        if (player.Client) LetLive(player);
    for (Player& player : players) Listen(player);
    for (Player& player : players) ServeLines(player);
    services.Update(time);
    if (cheat && wish == Wish::Friends && time > double(TimeToHaunt)) cheat.reset();
    if (cheat) cheat->LiveOn(time);
}

// A sleeper gets neither messages nor a turn. Both pile up: one who sleeps from 20 to 26 wakes to
// a turn of about six seconds, because LivedUntil stood still. The lines of a dead player stay
// until the service has read their ends.
void Round::LetLive(Player& player) {
    const bool isCut = IsNow(player.CutTime), isDead = IsNow(player.DeathTime);
    if (isCut || isDead) BreakLines(player);
    if (isDead) return void(End(player));
    if (IsAsleep(player)) return;
    // Messages go ahead of the turn, so that they are there when the client starts to live it.
    for (auto& [number, line] : player.Lines)
        for (; !line.ToClient.empty() && line.ToClient.front().first <= time; line.ToClient.pop_front())
            player.Client->Send(LineMessage{number, std::move(line.ToClient.front().second)});
    const bool isEager = IsNow(player.PressTime) || IsNow(player.ReturnTime);
    const Wish pressed = isEager ? wish : IsNow(player.LeaveTime) ? Wish::Leave : Wish::Nothing;
    player.Client->Send(Turn{float(time - std::exchange(player.LivedUntil, time)), pressed, isCut});
}

void Round::Listen(Player& player) {
    // A turn is over with its answer; what comes before that are messages for the service. A
    // sleeper was sent no turn, and waiting for him would block the round.
    while (player.Client && !IsAsleep(player)) {
        auto packet = player.Client->Receive();
        if (!packet) {
            trouble += " " + player.Name + "'s game ended with " + std::to_string(End(player)) + ";";
        } else if (packet->Message) {
            Post(LineOf(player, packet->Message->Line).ToService, std::move(packet->Message->Message));
        } else {
            // Stands still for the last five seconds, so that TroubleOf can see whether the match
            // has moved on since. In a round of 75 seconds it keeps a tick from just before 70.
            if (time < double(duration) - 5) player.TickBefore = packet->Answer->Tick;
            player.Last = *packet->Answer;
            const bool isSearching = player.Last.Place == Whereabouts::Searching;
            player.SearchTime = isSearching ? player.SearchTime + Frame : 0;
            // As wide as one step, so that a long search is reported once and not in each step
            // after the minute.
            if (player.SearchTime > LongestIdleTime && player.SearchTime <= LongestIdleTime + Frame)
                trouble += " " + player.Name + " searches for a minute;";
            return;
        }
    }
}

// An unknown number opens a new connection. The callbacks look the line up again by its number,
// because ServeLines may have erased it by then. They also hold a reference to the player, so the
// vector of players must not grow after Play has sized it.
Round::Line& Round::LineOf(Player& player, int32_t number) {
    const auto [found, isNew] = player.Lines.try_emplace(number);
    if (!isNew) return found->second;
    auto post = [this, &player, number](std::optional<GameMessage> message) {
        const auto line = player.Lines.find(number);
        if (line != player.Lines.end()) Post(line->second.ToClient, std::move(message));
    };
    found->second.Client = service->Connect(player.Name, {.Send = post, .Close = [post] { post({}); }});
    return found->second;
}

// Nothing overtakes what is ordered.
void Round::Post(std::deque<Line::Message>& messages, std::optional<GameMessage> message, float slowest) {
    // Drawn at 10 with delays of 0.15 and 0.05, two messages both arrive at 10.15: the second is
    // held back to the first.
    const double arrival = time + double(Seconds(0.02f, slowest));
    messages.emplace_back(messages.empty() ? arrival : std::max(arrival, messages.back().first), std::move(message));
}

// It takes the service a while to notice.
void Round::BreakLines(Player& player) {
    for (auto& [number, line] : player.Lines) Post(line.ToService, {}, 5);
}

void Round::ServeLines(Player& player) {
    // Whatever is queued behind the end of a line is dropped with it. Disconnect comes before the
    // erasure, since client refers into the line.
    for (auto line = player.Lines.begin(); line != player.Lines.end();) {
        auto& [client, messages, unused] = line->second;
        bool hasEnded = false;
        for (; !hasEnded && !messages.empty() && messages.front().first <= time; messages.pop_front()) {
            const std::optional<GameMessage>& message = messages.front().second;
            hasEnded = !message;
            if (message && !service->Receive(client, *message, time))
                trouble += " the service refuses " + player.Name + ";";
        }
        if (hasEnded) service->Disconnect(client);
        line = hasEnded ? player.Lines.erase(line) : std::next(line);
    }
}

// The first thing found is reported, so the order matters: a complaint outranks a wrong place. One
// who left at 30 and came back at 32 hasn't given up and is expected in a match.
std::string Round::TroubleOf(const Player& player) {
    if (!player.Client) return {};
    ++(player.Last.Place == Whereabouts::Match ? Fighting : Resting);
    if (*player.Last.Complaint) return " " + player.Name + " " + player.Last.Complaint + ";";
    if (player.Last.IdleTime > LongestIdleTime) return " " + player.Name + " doesn't get to fight;";
    if (wish == Wish::Friends) return {};  // they come and go
    const bool gaveUp = (player.LeaveTime < duration && player.ReturnTime > duration) || player.CutTime < duration;
    // Whose only opponent has gone has nobody left to fight.
    const bool mayRest = gaveUp || (hasVanished && wish != Wish::QuickMatch);
    switch (player.Last.Place) {
        case Whereabouts::Menu:
            return mayRest ? "" : " " + player.Name + " is in the menu again;";
        case Whereabouts::Searching:
            return " " + player.Name + " still searches;";
        case Whereabouts::Between:
            return " " + player.Name + " is nowhere;";
        case Whereabouts::Match:
            break;
    }
    if (player.Last.Tick <= player.TickBefore) return " " + player.Name + "'s match stands still;";
    if (!player.Last.IsHimself) return " " + player.Name + " fights as somebody else;";
    // The first player seen in a room sets who fights there; the others must report the same.
    const auto [known, isNew] = fighters.emplace(player.Last.Room, player.Last.Fighters);
    return isNew || known->second == player.Last.Fighters ? "" : " " + player.Name + " sees other fighters;";
}

// The process' status, as it was if it had ended by itself.
int Round::End(Player& player) {
    int status = 0;
    if (!player.Client) return status;
    player.Client.reset();
    // A process that has ended by itself keeps its number until waitpid, so the signal hits nobody
    // else and its own status survives.
    kill(player.Process, SIGKILL);
    waitpid(player.Process, &status, 0);
    return status;
}

}  // namespace vorlan
