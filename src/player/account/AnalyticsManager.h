#pragma once

#include "base/Json.h"
#include "services/accounts/AccountsClient.h"

#include <string>

// What players do, for those who look after the game: it goes to the service of the accounts, and into the log. Every event
// is a record with a name of its own.
namespace vorlan::AnalyticsManager {

enum class MatchTypes { Singleplayer, Friendly, Ranked, QuickMatch, Survival };
VORLAN_DESCRIBE_ENUM(MatchTypes, Singleplayer, Friendly, Ranked, QuickMatch, Survival)

inline constexpr size_t MAX_AMOUNT_OF_PARAMETERS = 10;  // the player's id among them

enum class Result { Ok = 0, InvalidData = 6 };

Result WriteCustomEvent(std::string_view name, boost::json::object values, accounts::Delivery delivery = {});

template <class Event>
Result WriteCustomEvent(const Event& event, accounts::Delivery delivery = {}) {
    return WriteCustomEvent(Event::EventName, WriteJson(event).as_object(), std::move(delivery));
}

}  // namespace vorlan::AnalyticsManager

namespace vorlan {

struct StartMatchPlayFabEvent {
    static constexpr std::string_view EventName = "StartMatchInfo";

    std::string MatchId;  // the room's name
    std::string MatchType;
    std::string Arena;
    std::string Character;
    std::string AllCharacters;
    int32_t AmountOfBots = 0;
    std::string BotLevel;
};
VORLAN_DESCRIBE(
    StartMatchPlayFabEvent, (), (MatchId, MatchType, Arena, Character, AllCharacters, AmountOfBots, BotLevel))

struct AfterMatchEvent {
    static constexpr std::string_view EventName = "AfterMatchReport";

    std::string MatchId;
    std::string MatchType;
    bool ReplacedWithBots = false;
    std::string Arena;
    std::string Character;
    std::string AllCharacters;
    int32_t AmountOfBots = 0;
    bool Won = false;
    int32_t TimeInSeconds = 0;
};
VORLAN_DESCRIBE(AfterMatchEvent, (),
    (MatchId, MatchType, ReplacedWithBots, Arena, Character, AllCharacters, AmountOfBots, Won, TimeInSeconds))

struct AfterMatchPlayFabEvent {
    static constexpr std::string_view EventName = "AfterMatchInfo";

    std::string MatchId;
    bool Won = false;
    int32_t TimeInSeconds = 0;
};
VORLAN_DESCRIBE(AfterMatchPlayFabEvent, (), (MatchId, Won, TimeInSeconds))

struct FueFunnelEvent {
    static constexpr std::string_view EventName = "FueFunnel";

    std::string FueFunnelType;
    std::string Info;
    std::string Version;  // of the game
};
VORLAN_DESCRIBE(FueFunnelEvent, (), (FueFunnelType, Info, Version))

}  // namespace vorlan
