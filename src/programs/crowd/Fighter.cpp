// One player of `crowd match`, as a process of its own: he meets the others in a room, fights with random presses, comes
// back when he has lost his line, and prints the checksums of what he saw.

#include "programs/crowd/Entrance.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/Serialize.h"
#include "sim/rules/TimeGameType.h"

#include <cstdio>
#include <span>
#include <thread>

namespace vorlan {
namespace {

constexpr int PlayersAtFirst = 3;  // one more comes late
constexpr double SecondsBetweenQuestions = 5;

sim::MatchSetup ShortMatch() {
    sim::MatchSetup setup =
        sim::PrepareMatch({.Mode = "time", .Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Bots = {"Thor:hard"}});
    setup.RuntimeConfig.GameModeData.GameType = "ShortTime";
    return setup;
}

class Fighter final : RoomCallbacks {
public:
    Fighter(std::string itsName, RoomClient::Connector connector)
        : name(std::move(itsName)),
          opensRoom(name == "a"),
          setup(ShortMatch()),
          client(std::move(connector)),
          news(client.Add(*this)) {}

    // False when the match is over.
    bool Update(double now) {
        const double elapsed = now - updatedTime;
        updatedTime = now;
        if (client.IsIdle()) {  // at first, and when the line was lost
            game.reset();
            client.Connect(CloudRegionCode::eu, "match");
        }
        client.Update(now);
        if (client.IsMasterClient() && !isOffered && client.CurrentRoom()->PlayerCount == PlayersAtFirst) {
            isOffered = true;
            for (const RoomMember& player : client.CurrentRoom()->Players)
                client.SetPlayerProperties(player.ActorNumber, {{"RoomIndex", player.ActorNumber - 1}});
            client.SetRoomProperties({{"Start", true}});
            client.OfferMatch({setup.RuntimeConfig.ToByteArray(), setup.Session, 1});
        }
        if (!game) {
            if (client.InRoom() && place.ClosedTick > 0 && now > askedTime + SecondsBetweenQuestions) AskForFrame();
            return !isOver;
        }
        game->Update(elapsed);
        const auto& checksums = game->Recording().Checksums;
        for (; printed < checksums.size(); ++printed)
            std::printf("%d %016lx\n", checksums[printed].Tick, checksums[printed].Checksum);
        std::fflush(stdout);
        return !static_cast<const sim::Frame&>(game->Verified()).Global().GameState.EndgameSent;
    }

private:
    void OnConnectedToMaster() override {
        if (opensRoom) client.CreateRoom("match", {.MaxPlayers = 8});
        else client.JoinRoom("match");
    }
    void OnCreatedRoom() override { opensRoom = false; }
    void OnPhotonJoinRoomFailed(const std::string&) override {
        isOver = isOffered;
        if (!isOver) client.JoinRoom("match");
    }
    void OnMatchOffered(const MatchOffer&) override {
        isOffered = true;
        client.EnterMatch();
    }

    void OnMatchEntered(const MatchPlace& newPlace) override {
        place = newPlace;
        if (place.ClosedTick > 0) return;
        Start({});
        game->SendPlayerData(0, setup.PlayerPayload(place.Seat));
    }

    void AskForFrame() {
        askedTime = updatedTime;
        snapshot = {};
        client.Rpc(SnapshotChunk::AskCall, client.LocalPlayer().ActorNumber, {});
    }

    void OnRpc(const RoomMember& caller, const std::string& call, std::span<const uint8_t> bytes) override {
        if (call == SnapshotChunk::AskCall && game) {
            const sim::SimFrameBase& frame = game->Verified();
            for (std::vector<uint8_t>& message : ToMessages({frame.Number, frame.Serialize()}))
                client.Rpc(SnapshotChunk::Call, caller.ActorNumber, std::move(message));
        }
        if (call != SnapshotChunk::Call || game) return;
        const std::optional<SnapshotChunk> chunk = ReadSnapshotChunk(bytes);
        if (!chunk) return;
        askedTime = updatedTime;  // an answer is on its way
        if (chunk->Tick != snapshot.Tick) snapshot = {chunk->Tick, {}};
        snapshot.Data.insert(snapshot.Data.end(), chunk->Data.begin(), chunk->Data.end());
        if (chunk->Last && snapshot.Data.size() == size_t(chunk->TotalSize)) Start(std::move(snapshot));
    }

    void Start(std::optional<sim::SimSnapshot> from) {
        sim::SimGameSetup start;
        start.Mode = sim::SimGameMode::Multiplayer;
        start.Session = setup.Session;
        start.NewFrame = setup.FrameMaker();
        start.RuntimeConfig = setup.RuntimeConfig.ToByteArray();
        start.LocalSeats = {place.Seat};
        start.PollInput = [this](int seat) {
            const sim::Input input = sim::RandomPresses(5, seat, game->Current().Number);
            return sim::SimSeatInput{sim::SimInputFlags::Repeatable, sim::WriteInput(input), {}};
        };
        start.Connection = &client.MatchConnection();
        start.RecordsChecksums = true;
        start.Snapshot = std::move(from);
        game = std::make_unique<sim::SimGame>(std::move(start));
        printed = 0;
    }

    const std::string name;
    bool opensRoom = false;
    bool isOffered = false;  // the match, at some time
    bool isOver = false;     // while he was away
    sim::MatchSetup setup;
    RoomClient client;
    Subscription news;
    MatchPlace place;
    double askedTime = 0;  // for a frame of the running match
    sim::SimSnapshot snapshot;
    std::unique_ptr<sim::SimGame> game;
    double updatedTime = 0;
    size_t printed = 0;
};

}  // namespace

// The server can't follow a match that is shorter than it knows.
static void LoadAssets(bool areOthers) {
    constexpr int SecondsOfMatch = 75;
    auto assets = sim::LoadPack(VORLAN_PACK);
    for (const auto& asset : assets)
        if (auto* type = dynamic_cast<sim::TimeGameType*>(asset.get()); type && areOthers) type->Time = SecondsOfMatch;
    sim::SimAssetDB::Init(std::move(assets));
}

// Options: name, port, the server's data folder, and whose content he has: its own or another.
bool PlayFighter(std::span<char*> options) {
    if (options.size() != 4) throw std::invalid_argument("crowd match starts this by itself");
    LoadAssets(options[3] == std::string_view("other"));
    const std::string name = options[0];
    const Entrance entrance(std::string("//127.0.0.1:") + options[1], options[2], 1);
    GameNetwork network;
    Fighter fighter(name, [&](CloudRegionCode) { return entrance.Connect(network, 0, entrance.PassOf(name)); });
    const auto start = std::chrono::steady_clock::now();
    auto now = [&] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(); };
    while (fighter.Update(now())) std::this_thread::sleep_for(std::chrono::milliseconds(16));
    return true;
}

}  // namespace vorlan
