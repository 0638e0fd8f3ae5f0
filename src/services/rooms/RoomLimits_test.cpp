/*
 * Holds IsSound against two lists of requests: large or unusual ones that must pass, and others
 * that must not. A failure names the request by its kind in the first list and by its place in the
 * second.
 */
#include "services/rooms/RoomLimits.h"

#include <gtest/gtest.h>

using namespace vorlan;

namespace {

TEST(RoomLimits, OnlyWhatAGameSendsIsSound) {
    PropertyTable largest, many;
    // 60 keys with 200 bytes each come to some 12,350 bytes with their names, under the 16,384 of
    // a table and its 64 keys.
    for (int i = 0; i < 60; ++i) largest["key " + std::to_string(i)] = std::string(200, 'x');
    for (int i = 0; i < 5000; ++i) many[std::to_string(i)] = i;
    std::string name;  // the longest that an account may have
    // Each of these letters takes four bytes in UTF-8, so the name has 256; with the 19 around it
    // the room's name stays below 400.
    for (int letter = 0; letter < 64; ++letter) name += "🐉";
    const RoomRequest sound[] = {
        request::CreateRoom{"Raum von " + name + "1798672813", {}, DefaultLobby, {{0, name, {}}}},
        request::CreateRoom{"Zoë's den", {.Properties = largest}, DefaultLobby, {{0, "Zoë", {{"lines", "a\nb"}}}}},
        request::CallProcedure{1, "ReceiveSnap", std::vector<uint8_t>(50'000)},
        request::OfferMatch{{.Session = {.PlayerCount = 4}}},
    };
    for (const RoomRequest& request : sound) EXPECT_TRUE(IsSound(request)) << request.index();

    // The call with 50'001 bytes is one past the limit, which the one above just meets.
    const std::vector<RoomRequest> unsound = {
        request::CreateRoom{"", {}, DefaultLobby, {}},
        request::CreateRoom{"two\nlines", {}, DefaultLobby, {}},
        request::CreateRoom{"den", {.Properties = many}, DefaultLobby, {}},
        request::CreateRoom{"den", {.LobbyKeys = {std::string(60'000, 'x')}}, DefaultLobby, {}},
        request::JoinRoom{"den", {{0, "bell\a", {}}}},
        request::JoinRoom{"den", {{0, "name", {{"\x1b[2J", 1}}}}},
        request::JoinRandomRoom{{.Filter = std::string(5000, '(')}, {}},
        request::SetProperties{1, {{"long", std::string(20'000, 'x')}}},
        request::SetProperties{1, {{"", 1}}},
        request::CallProcedure{1, "ReceiveSnap", std::vector<uint8_t>(50'001)},
        request::OfferMatch{{.Session = {.PlayerCount = 4, .TicksPerSecond = 0}}},
        request::OfferMatch{{.Session = {.PlayerCount = 1'000'000}}},
        request::OfferMatch{{.Session = {.PlayerCount = 0}}},
        request::OfferMatch{{.Session = {.PlayerCount = 4, .MaxPredictedTicks = INT32_MAX}}},
        request::OfferMatch{{.Session = {.PlayerCount = 4, .InputDelay = 600}}},
        request::OfferMatch{{.Session = {.PlayerCount = 4, .ChecksumInterval = 0}}},
        request::OfferMatch{{.Session = {.PlayerCount = 4}, .BotCount = INT32_MIN}},
    };
    for (size_t i = 0; i < unsound.size(); ++i) EXPECT_FALSE(IsSound(unsound[i])) << i;
}

}  // namespace
