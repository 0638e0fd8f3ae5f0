#pragma once

#include "engine/objects/Engine.h"
#include "match/judge/ContentRules.h"
#include "programs/meet/Books.h"
#include "programs/meet/Cheat.h"
#include "programs/meet/Messages.h"
#include "services/rooms/RoomService.h"

#include <sys/types.h>

#include <deque>
#include <map>
#include <random>

namespace vorlan {

// Three players look for a match at one room service, each in a process of his own; all live by one simulated clock.
// Messages are late, and one of the players may leave, leave and want to play again, lose his lines, die, or sleep with his
// device at any moment. In every other round there is a cheat among them.
class Round {
public:
    Round(Engine& engine, unsigned seed, Wish wish);

    std::string Play();  // who is stuck, or nothing

    bool IsHeard = false;           // the players' logs go to the standard error stream
    int Fighting = 0, Resting = 0;  // players at the end
    int Matches = 0;
    int Judged = 0;  // of them, between the cheat and somebody honest

private:
    // One of a client's lines as the referee sees it, with what is on its way and when it arrives.
    struct Line {
        using Message = std::pair<double, std::optional<GameMessage>>;
        int Client = 0;  // as the service knows it
        std::deque<Message> ToService, ToClient;
    };
    struct Player {
        std::string Name;
        pid_t Process = 0;
        std::unique_ptr<Pipe> Client;  // none once his game is gone
        std::map<int32_t, Line> Lines;
        float PressTime = 0, LeaveTime = 0, ReturnTime = 0, CutTime = 0, DeathTime = 0;  // beyond the round for never
        float SleepTime = 0, WakeTime = 0;
        double LivedUntil = 0;
        vorlan::Answer Last;
        int TickBefore = 0;
        float SearchTime = 0;
    };

    float Seconds(float min, float max) { return std::uniform_real_distribution(min, max)(random); }
    bool IsNow(float moment) const;
    bool IsAsleep(const Player& player) const { return time >= player.SleepTime && time < player.WakeTime; }
    void DrawFate(Player& player);
    void Begin(Player& player, int number);
    void Step();
    void LetLive(Player& player);
    void Listen(Player& player);
    Line& LineOf(Player& player, int32_t number);
    void Post(std::deque<Line::Message>& messages, std::optional<GameMessage> message, float slowest = 0.2f);
    void BreakLines(Player& player);
    void ServeLines(Player& player);
    std::string TroubleOf(const Player& player);
    static int End(Player& player);

    Engine& engine;
    unsigned seed;
    std::mt19937 random;
    Wish wish;
    float duration;  // in seconds
    double time = 0;
    Books books;
    ContentRules rules;
    Referee referee;
    RoomService* const service;
    EmbeddedService services;  // the same, for the cheat
    std::vector<Player> players;
    std::optional<Cheat> cheat;             // ends before those who are told that he leaves
    bool hasVanished = false;               // one of them
    std::map<uint64_t, uint64_t> fighters;  // by room
    std::string trouble;
};

}  // namespace vorlan
