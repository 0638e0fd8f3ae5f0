#include "programs/meet/Cheat.h"

#include "sim/frame/PlayerConfig.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimRelayMessages.h"
#include "sim/records/PlayerAttributeSums.h"

namespace vorlan {

Cheat::Cheat(EmbeddedService& service, std::string itsVersion, bool ranked, unsigned seed)
    : client([&service](CloudRegionCode) { return service.Connect(Name); }),
      news(client.Add(*this)),
      version(std::move(itsVersion)),
      isRanked(ranked),
      random(seed) {}

void Cheat::LiveOn(double now) {
    client.Update(now);
    if (isInMatch) BoastInMatch();
    if (now < nextTrick) return;
    nextTrick = now + 0.1 + Draw(15) / 10.0;
    if (client.IsIdle()) client.Connect(CloudRegionCode::none, version);
    else if (client.MayEnterRoom()) Search();
    else if (client.InRoom()) PlayTrick();
}

void Cheat::Search() {
    client.SetLocalProperties({{"TeamId", Draw(3)}, {"RoomIndex", 0}, {"Rating", 0}, {"Character", {}},
        {"SceneLoaded", Draw(2) == 0}, {"Spectator", Draw(4) == 0}});
    client.JoinRandomRoom({.Lobby = isRanked ? "myLobby" : DefaultLobby, .Expected = {{"C0", isRanked ? 3 : 2}}});
}

// In one that looks like whatever others search for.
void Cheat::OnPhotonRandomJoinFailed(const std::string&) {
    client.CreateRoom("trap " + std::to_string(random()),
        {.Open = Draw(4) > 0,
            .MaxPlayers = uint8_t(Draw(9)),
            .Properties = {{"C0", isRanked ? 3 : 2}, {"C2", 0}, {"C3", 0}, {"C4", 1'000'000}, {"C6", 1}, {"C7", 1},
                {"C9", Draw(60)}, {"MaxPlayablePlayers", Draw(5)}, {"Start", Draw(2) == 0}, {"C1", "nowhere"}}},
        isRanked ? "myLobby" : DefaultLobby);
}

int Cheat::SomebodyElse() {
    const auto others = client.OtherPlayers();
    return others.empty() ? 0 : others[size_t(Draw(int(others.size())))]->ActorNumber;
}

void Cheat::PlayTrick() {
    const PropertyTable lies[] = {{{"Start", true}}, {{"ReplacedWithBots", 1}}, {{"MaxPlayablePlayers", 1}},
        {{"C0", 1}}, {{"C1", "nowhere"}}, {{"StartTimer", 0.0}}, {{"Private", 1}}, {{"RP", "{}"}},
        {{"TeamWon0", R"({"teamId":0,"hasWon":true})"}, {"TeamWon1", R"({"teamId":1,"hasWon":false})"}}};
    const PropertyTable fates[] = {{{"TeamId", 9}}, {{"RoomIndex", 0}}, {{"Spectator", true}}, {{"SceneLoaded", false}},
        {{"Character", {}}}, {{"Message", R"({"Header":"","Message":"Go","LeaveRoom":true})"}}};
    switch (Draw(10)) {
        case 0:
        case 1:
            return client.SetRoomProperties(lies[Draw(int(std::size(lies)))]);
        case 2:
            return client.SetPlayerProperties(SomebodyElse(), fates[Draw(int(std::size(fates)))]);
        case 3:
            return client.CloseConnection(SomebodyElse());
        case 4:
            client.SetOpen(Draw(2) == 0);
            return client.SetVisible(Draw(2) == 0);
        case 5:
            return client.OfferMatch({.Session = {.PlayerCount = 1, .InputDelay = 9}, .BotCount = 1});
        case 6:
            return client.SetLocalProperties({{"SceneLoaded", true}, {"Character", R"({"Character":"Thor"})"}});
        case 7:
            return client.EnterMatch(Draw(2) == 0 ? "fighter" : "");
        case 8:
            return client.Rpc("ReceiveSnap", request::AllOthers, std::vector<uint8_t>(size_t(Draw(100)), 7));
        default:
            if (Draw(4) == 0) client.LeaveRoom(Draw(2) == 0);
    }
}

// The best fighter there could be, who then does nothing.
void Cheat::BoastInMatch() {
    sim::PlayerConfig champion;
    champion.SetCharacterData("Thor");
    champion.Attributes = sim::AllAttributes(36);
    champion.Empowerments = {1, 1, 1};
    champion.Modifiers = {"HeavyShield", "SecondWind", "Adrenaline"};
    const sim::SimClientMessage message{
        .PayloadNumber = 1, .Payload = {.Payload = sim::RuntimePlayer{champion}.ToPayload(1)}};
    client.MatchConnection().Send(sim::ToBytes(message));
    while (client.MatchConnection().Receive()) {}
}

}  // namespace vorlan
