#pragma once

#include "net/EmbeddedService.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/RoomClient.h"
#include "sim/kernel/SimRelayLink.h"

#include <random>

namespace vorlan {

// A player with a client of his own making and as many accounts as he likes. He wants to win without a fight, and to keep
// others from theirs. In a match he runs into his ruin, so that whatever he wins isn't earned.
class Cheat final : RoomCallbacks {
public:
    static bool IsHis(const std::string& account) { return account.starts_with(Name); }

    Cheat(EmbeddedService& service, std::string version, RoomTypes kind, unsigned seed);  // of rooms to haunt
    void LiveOn(double now);

private:
    static constexpr const char* Name = "Cheat";

    // What he tries in a match beside his lies about the fighter.
    enum class Trick { None, Silence, LateFighter, OtherChecksums, Nonsense, Haste, Count };

    void OnPhotonRandomJoinFailed(const std::string&) override;
    void OnJoinedRoom() override;
    void OnMatchEntered(const MatchPlace& place) override;
    void OnMatchRefused(const std::string&) override { link.reset(); }
    void OnLeftRoom() override;
    void OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) override;

    void Search();
    void PlayTrick();
    void LieAboutRoom();
    void LieAboutPlayers();
    void OfferNonsense();
    void CallOthers();
    void PutOthersOut();
    void ComeAndGo();
    void Fight(double seconds);
    void Boast();
    int SomebodyElse();
    int Draw(int count) { return int(random() % unsigned(count)); }

    RoomClient client;
    Subscription news;
    const std::string version;
    const RoomTypes kind;
    std::mt19937 random;
    double updated = 0, nextTrick = 0;
    std::string lastRoom;
    std::vector<std::vector<uint8_t>> oldFrame;  // in pieces, as somebody has sent it
    bool hasOldFrame = false;                    // the whole of it
    int account = 0;

    std::optional<sim::SimRelayLink> link;  // to the match that he is in
    Trick trick{};
    double boastTime = 0;
    int closedTick = 0;
    bool isOnTheLeft = false;
};

}  // namespace vorlan
