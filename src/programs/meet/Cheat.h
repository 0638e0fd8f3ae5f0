#pragma once

#include "net/EmbeddedService.h"
#include "services/rooms/RoomClient.h"

#include <random>

namespace vorlan {

// A player with a client of his own making. He wants to win without a fight, and to keep others from theirs.
class Cheat final : RoomCallbacks {
public:
    static constexpr const char* Name = "Cheat";

    Cheat(EmbeddedService& service, std::string version, bool isRanked, unsigned seed);
    void LiveOn(double now);

private:
    void OnPhotonRandomJoinFailed(const std::string&) override;
    void OnMatchEntered(const MatchPlace&) override { isInMatch = true; }
    void OnLeftRoom() override { isInMatch = false; }

    void Search();
    void PlayTrick();
    void BoastInMatch();
    int SomebodyElse();
    int Draw(int count) { return int(random() % unsigned(count)); }

    RoomClient client;
    Subscription news;
    const std::string version;
    const bool isRanked;
    std::mt19937 random;
    double nextTrick = 0;
    bool isInMatch = false;
};

}  // namespace vorlan
