#pragma once

#include "services/accounts/MatchRecords.h"
#include "services/accounts/RankedMatches.h"
#include "services/rooms/MatchOffer.h"
#include "services/rooms/Room.h"
#include "sim/kernel/SimIdentity.h"

#include <functional>

namespace vorlan {

// Somebody in a room, and what his account says of him. Where there are no accounts he is believed.
struct Contestant {
    const RoomMember& Member;
    const accounts::MatchRecord* Record = nullptr;
};

// A match of strangers, and what the room's table tells of it.
struct PreparedMatch {
    MatchOffer Offer;
    PropertyTable Told;
    std::vector<accounts::RankedPlayer> Bots{};  // as the books of ranked matches take them
};

// What depends on the game's content. The room service itself knows no fighters and no arenas.
class MatchRules {
public:
    virtual ~MatchRules() = default;
    virtual sim::SimIdentity Identity() const = 0;  // of the simulation by which the service judges

    // Puts right what a player says of himself in a match. Nothing is left of a fighter that isn't his.
    using Correction = std::function<void(std::vector<uint8_t>& record)>;
    virtual Correction CorrectionFor(
        const MatchOffer& match, accounts::MatchRecord owner, const std::string& fighterId) const = 0;
    // With what a bot fights in the place of a player who doesn't come. Empty when he has chosen no fighter.
    virtual std::vector<uint8_t> StandInFor(const MatchOffer& match, const Contestant& player) const = 0;

    // Rooms of strangers: where they fight, what, and against whom. Their tables say so from the start.
    virtual PropertyTable OpenRoom(bool isRanked) = 0;
    virtual double TotalCountdown() const { return SecondsToGather; }
    virtual double SecondsUntilBots(const Contestant& first) = 0;  // take the free places; infinity for never
    virtual PreparedMatch Prepare(const Room& room, const std::vector<Contestant>& players) = 0;
};

}  // namespace vorlan
