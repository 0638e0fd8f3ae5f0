#pragma once

#include "match/judge/ContentRules.h"
#include "net/GameServer.h"
#include "programs/server/Options.h"
#include "services/accounts/Accounts.h"
#include "services/chat/ChatService.h"
#include "services/rooms/Regions.h"
#include "services/rooms/RoomService.h"

namespace vorlan {

// Rooms, matches and chat for the players of some regions.
class MeetingPlace {
public:
    MeetingPlace(uint16_t port, const ServerOptions& options, const accounts::ConnectionTokens& tokens,
        accounts::Accounts& accounts);

    static std::string Regions(const ServerOptions& options);  // title data that leads players here
    void FinishMatches() { rooms.FinishMatches(); }            // as far as they have ended
    std::string Report() const;                                // a line of JSON about the whole run

private:
    const RankedConfig ranked;
    ContentRules rules;
    Referee referee;
    RoomService rooms;
    ChatService chat;
    GameServer server;
    const long memoryAtStart;  // of all that doesn't depend on players
};

}  // namespace vorlan
