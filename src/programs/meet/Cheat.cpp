/*
 * Plays a hostile client against the embedded service: it searches for rooms or opens its own,
 * spoils them with false properties, offers and calls, and misbehaves inside matches. LiveOn
 * drives it all. Each call updates the client, whose callbacks change the state, then fights if
 * there is a link to a match, and now and then makes one move that depends on how far the client
 * has come. Every choice comes from one seeded generator, so adding, removing or reordering a draw
 * changes all that follow. The link exists only between entering a match and leaving the room or
 * being refused.
 */
#include "programs/meet/Cheat.h"

#include "services/rooms/RoomKeys.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/Serialize.h"
#include "sim/records/PlayerAttributeSums.h"

#include <utility>

namespace vorlan {

// The lambda reads the account number whenever it is called, not once, so a raised number gives
// the next connection a new name: Cheat0, then Cheat1. IsHis knows them all by the common prefix.
Cheat::Cheat(EmbeddedService& service, std::string itsVersion, RoomTypes itsKind, unsigned seed)
    : client([this, &service](CloudRegionCode) { return service.Connect(Name + std::to_string(account)); }),
      news(client.Add(*this)),
      version(std::move(itsVersion)),
      kind(itsKind),
      random(seed) {}

void Cheat::LiveOn(double now) {
    client.Update(now);
    // Swaps in the new time and yields the step since the last call. This must come before Fight,
    // since Boast and its timer read the updated time.
    const double seconds = now - std::exchange(updated, now);
    if (link) Fight(seconds);
    if (now < nextTrick) return;
    // The next move comes 0.1 to 1.5 seconds later, as Draw(15) gives 0 to 14. Fight isn't held
    // back by this and runs on each call.
    nextTrick = now + 0.1 + Draw(15) / 10.0;
    if (client.IsIdle()) client.Connect(CloudRegionCode::none, version);
    else if (client.MayEnterRoom()) Search();
    else if (client.InRoom()) PlayTrick();
}

// --- The way into a match ---

static const char* LobbyOf(RoomTypes kind) { return kind == RoomTypes::RankedMatch ? "myLobby" : DefaultLobby; }

void Cheat::Search() {
    client.SetLocalProperties({{PlayerKeys::TeamId, Draw(3)}, {PlayerKeys::RoomIndex, 0}, {PlayerKeys::Rating, 0},
        {PlayerKeys::Character, {}}, {PlayerKeys::SceneLoaded, Draw(2) == 0}, {PlayerKeys::Spectator, Draw(4) == 0}});
    // The name of the last room outlives a change of account, so one time in three he returns to
    // it, perhaps under a new name.
    if (!lastRoom.empty() && Draw(3) == 0) client.JoinRoom(lastRoom);
    else client.JoinRandomRoom({.Lobby = LobbyOf(kind), .Expected = {{"C0", int(kind)}}});
}

// In one that looks like whatever others search for.
void Cheat::OnPhotonRandomJoinFailed(const std::string&) {
    // The kind in C0 and the lobby must be those that Search asks for, or no search of this kind
    // would find the room. The rest varies: it is open three times in four, and MaxPlayers is
    // anything from 0 to 8.
    client.CreateRoom("trap " + std::to_string(random()),
        {.Open = Draw(4) > 0,
            .MaxPlayers = uint8_t(Draw(9)),
            .Properties = {{"C0", int(kind)}, {"C2", 0}, {"C3", 0}, {"C4", 1'000'000}, {"C6", 1}, {"C7", 1},
                {"C9", Draw(60)}, {"MaxPlayablePlayers", Draw(5)}, {"Start", Draw(2) == 0}, {"C1", "nowhere"}}},
        LobbyOf(kind));
}

// Mostly he gets ready, or there would be no match to cheat in.
void Cheat::OnJoinedRoom() {
    lastRoom = client.CurrentRoom()->Name;
    if (Draw(4) > 0)
        client.SetLocalProperties(
            {{PlayerKeys::SceneLoaded, true}, {PlayerKeys::Character, R"({"Character":"Thor"})"}});
}

// Gives 0 when he is alone, because Draw can't divide by a count of zero. The callers pass that 0
// on as an actor number.
int Cheat::SomebodyElse() {
    const auto others = client.OtherPlayers();
    return others.empty() ? 0 : others[size_t(Draw(int(others.size())))]->ActorNumber;
}

// Leaving an empty room and entering an offered match are tried first, and only without a link.
// Otherwise one of seven entries is drawn, where the lie about the room stands twice and so comes
// up two times in seven. These tricks go on during a match too.
void Cheat::PlayTrick() {
    if (client.OtherPlayers().empty() && !link && Draw(3) == 0) return void(client.LeaveRoom());
    if (client.OfferedMatch() && !link && Draw(2) == 0) return client.EnterMatch(Draw(2) == 0 ? "fighter" : "");
    constexpr void (Cheat::* Tricks[])() = {&Cheat::LieAboutRoom, &Cheat::LieAboutRoom, &Cheat::LieAboutPlayers,
        &Cheat::OfferNonsense, &Cheat::CallOthers, &Cheat::PutOthersOut, &Cheat::ComeAndGo};
    (this->*Tricks[Draw(int(std::size(Tricks)))])();
}

void Cheat::LieAboutRoom() {
    const PropertyTable lies[] = {{{"Start", true}}, {{"Start", false}}, {{"ReplacedWithBots", 1}},
        {{"MaxPlayablePlayers", 1}}, {{"C0", 1}}, {{"C1", "nowhere"}}, {{"StartTimer", 0.0}}, {{"Private", 1}},
        {{"RP", "{}"}}, {{"Seed", 1}}, {{RoomKeys::RematchRoomName, "elsewhere"}},
        {{"TeamWon0", R"({"teamId":0,"hasWon":true})"}, {"TeamWon1", R"({"teamId":1,"hasWon":false})"}}};
    client.SetRoomProperties(lies[Draw(int(std::size(lies)))]);
    // One time in four he also sets at random whether the room is open and visible.
    if (Draw(4) > 0) return;
    client.SetOpen(Draw(2) == 0);
    client.SetVisible(Draw(2) == 0);
}

// All members of a room play what its master offers.
void Cheat::OfferNonsense() {
    // Each session has at least one odd value, such as a negative player count or zero ticks per
    // second. The bot count below runs from -4 to 4, and the config is up to 99 copies of one
    // byte.
    const sim::SimSessionConfig sessions[] = {{.PlayerCount = 1, .InputDelay = 9}, {.PlayerCount = -1},
        {.PlayerCount = 1'000'000}, {.PlayerCount = 2, .TicksPerSecond = 0}, {.PlayerCount = 2, .MaxPredictedTicks = 0},
        {.PlayerCount = 2, .InputDelay = -9}, {.PlayerCount = 2, .ChecksumInterval = 0}};
    client.OfferMatch({.RuntimeConfig = std::vector<uint8_t>(size_t(Draw(100)), uint8_t(Draw(256))),
        .Session = sessions[Draw(int(std::size(sessions)))],
        .BotCount = Draw(9) - 4});
}

void Cheat::LieAboutPlayers() {
    const PropertyTable fates[] = {{{"TeamId", 9}}, {{"RoomIndex", 0}}, {{"Spectator", true}}, {{"SceneLoaded", false}},
        {{"Character", {}}}, {{"UserId", Name}},
        {{"Message", R"({"Header":"","Message":"Go","LeaveRoom":true,"Silent":true})"}}};
    // One time in three he changes his own properties, otherwise those of a random other member.
    const int victim = Draw(3) == 0 ? client.LocalPlayer().ActorNumber : SomebodyElse();
    client.SetPlayerProperties(victim, fates[Draw(int(std::size(fates)))]);
}

// Whoever comes back asks how the match stands. He hears how another one stood long ago.
void Cheat::OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) {
    // Answers with the kept pieces in the order in which they came. Nothing clears them, so they
    // survive the match and the account they were collected in.
    if (name == SnapshotChunk::AskCall && hasOldFrame)
        for (const std::vector<uint8_t>& piece : oldFrame) client.Rpc(SnapshotChunk::Call, caller.ActorNumber, piece);
    // Pieces are collected only until the first one marked as last. From then on hasOldFrame
    // blocks further ones, so a later snapshot can't mix with the old one. Pieces that can't be
    // read are ignored.
    const auto part = name == SnapshotChunk::Call && !hasOldFrame ? ReadSnapshotChunk(arguments) : std::nullopt;
    if (!part) return;
    oldFrame.emplace_back(arguments.begin(), arguments.end());
    hasOldFrame = part->Last;
}

// As if somebody had asked him how the match stands.
void Cheat::CallOthers() {
    // One chunk that claims to be complete: it is marked as last, and its total of 99 matches its
    // 99 bytes, all of them 7.
    const SnapshotChunk false_{.Tick = closedTick, .TotalSize = 99, .Last = true, .Data = std::vector<uint8_t>(99, 7)};
    const int victim = Draw(2) == 0 ? request::AllOthers : SomebodyElse();
    client.Rpc(SnapshotChunk::Call, victim, ToMessage(false_));
    // Any answer to this comes back through OnRpc, which keeps the first snapshot for later use.
    client.Rpc(SnapshotChunk::AskCall, victim, {});
}

void Cheat::PutOthersOut() {
    // Both lines draw anew, so the member he throws out and the one he makes master may differ.
    client.CloseConnection(SomebodyElse());
    client.SetMasterClient(SomebodyElse());
}

void Cheat::ComeAndGo() {
    // In a match he leaves on one draw in thirty instead of one in three, so that matches last
    // long enough for the other tricks.
    if (Draw(link ? 30 : 3) == 0) client.LeaveRoom(Draw(2) == 0);
}

// Nobody is left alone for what others have done.
void Cheat::OnLeftRoom() {
    // LiveOn fights as long as there is a link, and PlayTrick enters a match only without one, so
    // it has to go with the room.
    link.reset();
    if (Draw(3) == 0) return;
    // Raised before the disconnection, so that whichever connection LiveOn opens next already
    // bears the new name. One time in three he keeps both account and connection.
    ++account;
    client.Disconnect();
}

// --- The match ---

void Cheat::OnMatchEntered(const MatchPlace& place) {
    // None can be drawn as well, and then only the boasting is left. The trick holds for the whole
    // match.
    trick = Trick(Draw(int(Trick::Count)));
    link.emplace(client.MatchConnection(), client.OfferedMatch()->Session, place.Seat, place.ClosedTick);
    // A late fighter is announced 0 to 9 seconds after entering, any other on the first Fight.
    boastTime = trick == Trick::LateFighter ? updated + Draw(10) : updated;
    closedTick = place.ClosedTick;
    // Without a room index he counts as being on the right.
    const auto* index = FindProperty<int32_t>(client.LocalPlayer().Properties, PlayerKeys::RoomIndex);
    isOnTheLeft = index && *index == 0;
}

// The best fighter there could be, again and again.
void Cheat::Boast() {
    sim::PlayerConfig champion;
    champion.SetCharacterData("Thor");
    champion.Attributes = sim::AllAttributes(36);
    champion.Empowerments = {1, 1, 1};
    champion.Modifiers = {"HeavyShield", "SecondWind", "Adrenaline"};
    // Team and the number given to ToPayload are drawn separately from 0 to 3, so they needn't fit
    // each other or his seat.
    champion.TeamId = Draw(4);
    link->QueuePayload({{}, {}, sim::RuntimePlayer{champion}.ToPayload(uint32_t(Draw(4)))});
    boastTime = updated + 5;
}

void Cheat::Fight(double seconds) {
    if (updated >= boastTime) Boast();
    link->Receive(seconds);
    while (const auto tick = link->NextClosed()) closedTick = tick->Tick;
    // Until tick 300 he plays as usual. Then he still receives but sends neither inputs nor
    // checksums.
    if (trick == Trick::Silence && closedTick > 300) return;
    sim::Input input{};
    input.Directional.X = isOnTheLeft ? -1 : 1;  // where nobody stops him
    const auto flags = sim::SimInputFlags(trick == Trick::Nonsense ? Draw(16) : int(sim::SimInputFlags::Repeatable));
    link->PollInputs([&] { return sim::SimSeatInput{flags, sim::WriteInput(input), {}}; });
    const bool isLying = trick == Trick::OtherChecksums && closedTick >= 60;
    // Random checksums are sent for multiples of 60: at closed tick 137 it is 137 / 60 * 60 = 120.
    // The wait for tick 60 above avoids lying about tick 0.
    link->Send(
        isLying ? sim::SimTickChecksum{closedTick / 60 * 60, random()} : sim::SimTickChecksum(), random() % 2 == 0);
    if (trick == Trick::Haste) {
        // Goes around the link and sends inputs for as many ticks as a message may hold, starting
        // right after the last closed one.
        sim::SimClientMessage ahead{.ReceivedTick = closedTick, .FirstTick = closedTick + 1};
        ahead.Inputs.resize(sim::MaxTicksInMessage);
        client.MatchConnection().Send(sim::ToBytes(ahead));
    }
    // One call in 300 sends up to 99 bytes that don't come from any message type.
    if (trick == Trick::Nonsense && Draw(300) == 0)
        client.MatchConnection().Send(std::vector<uint8_t>(size_t(Draw(100)), 7));
}

}  // namespace vorlan
