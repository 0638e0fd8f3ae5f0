/*
 * Puts several candidate lines behind one GameConnection and settles on the first that is found
 * open. The constructor asks for a pass, and its answer opens a line to each fitting place. Until
 * one is chosen, Send only stores messages. The choice is made in Receive, so the owner has to
 * keep calling it, or the state stays at Connecting even when a line is open.
 */
#include "player/rooms/RegionConnection.h"

#include "base/Json.h"
#include "base/Log.h"
#include "player/account/PlayFabManager.h"
#include "services/accounts/ConnectionTokens.h"

#include <algorithm>

namespace vorlan {

static Regions AllPlaces() {
    const std::string* text = PlayFabManager::Instance()->TitleData(Regions::Key);
    Regions regions;
    if (text) ReadJson(JsonPlace(ParseJson(Regions::Key, *text)), regions);
    if (regions.All.empty()) regions.All.emplace_back();  // where the accounts are
    return regions;
}

std::vector<CloudRegionCode> OfferedRegions() try {
    std::vector<CloudRegionCode> offered;
    for (const RegionAddress& place : AllPlaces().All)
        if (std::ranges::count(offered, place.Region) == 0) offered.push_back(place.Region);
    return offered;
} catch (const JsonError&) {
    return {};  // connecting to one says why
}

static std::vector<RegionAddress> PlacesOf(CloudRegionCode region, GameServiceNumber service) try {
    // Chat ignores the region, so that players of different regions reach the same place.
    return service == GameServiceNumber::Chat ? std::vector{AllPlaces().ForTalk()} : AllPlaces().Of(region);
} catch (const JsonError& error) {
    LogError("The list of regions can't be read: {0}", error.what());
    return {};
}

RegionConnection::RegionConnection(
    GameNetwork& network, const std::string& server, GameServiceNumber service, CloudRegionCode region) {
    PlayFabManager::Client().Call(
        accounts::GetPhotonAuthenticationTokenRequest{},
        [=, &network, lines = lines](const accounts::GetPhotonAuthenticationTokenResult& result) {
            lines->IsWaiting = false;
            lines->Player = PlayFabManager::Instance()->Account.PlayFabId;
            const auto token = accounts::ConnectionToken::Parse(result.PhotonCustomAuthenticationToken);
            if (!token || lines.use_count() == 1) return;  // nobody needs the line any more
            const auto player = unsigned(std::hash<std::string>()(lines->Player));
            for (const RegionAddress& place : PlacesOf(region, service)) {
                lines->All.push_back(
                    network.Connect(place.For(server, player), uint32_t(service), {token->Name, token->Key}));
            }
        },
        [lines = lines](const accounts::Error& error) {
            lines->IsWaiting = false;
            LogError("Error recieving token: {0}", error.GenerateErrorReport());
        });
}

GameConnection::State RegionConnection::CurrentState() const {
    // A pass belongs to one account. After a change of player even an open line counts as lost.
    const bool isSomebodyElses = !lines->IsWaiting && lines->Player != PlayFabManager::Instance()->Account.PlayFabId;
    if (isSomebodyElses) return State::Lost;
    if (chosen) return chosen->CurrentState();
    auto isLost = [](const auto& line) { return line->CurrentState() == State::Lost; };
    // For an empty list all_of is true, so a pass or a list of regions that can't be read ends as
    // Lost instead of Connecting forever.
    return !lines->IsWaiting && std::ranges::all_of(lines->All, isLost) ? State::Lost : State::Connecting;
}

bool RegionConnection::IsCutOff() const {
    // The test for emptiness keeps all_of from reporting a cut before there are lines, and again
    // after one is chosen.
    return !lines->All.empty() && std::ranges::all_of(lines->All, [](const auto& line) { return line->IsCutOff(); });
}

void RegionConnection::Send(GameMessage message) {
    if (chosen) chosen->Send(std::move(message));
    else unsent.push_back(std::move(message));
}

std::optional<GameMessage> RegionConnection::Receive() {
    for (auto& line : lines->All) {
        // Once a line is chosen the loop skips the rest. Testing chosen first also avoids touching
        // the entry that was moved out.
        if (chosen || line->CurrentState() != State::Open) continue;
        chosen = std::move(line);
        // What was stored goes out in its old order, before anything that is sent later.
        for (GameMessage& message : std::exchange(unsent, {})) chosen->Send(std::move(message));
    }
    if (!chosen) return std::nullopt;
    // Closes the lines that lost and removes the emptied entry, which IsCutOff would otherwise
    // follow.
    lines->All.clear();
    return chosen->Receive();
}

}  // namespace vorlan
