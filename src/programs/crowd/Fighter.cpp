// One player of `crowd match`, as a process of its own: he meets the others in a room, fights with random presses, and
// prints the checksums of what he saw.

#include "base/Files.h"
#include "programs/crowd/Entrance.h"
#include "services/rooms/RoomClient.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/AssetPack.h"
#include "sim/rules/TimeGameType.h"

#include <cstdio>
#include <span>
#include <thread>

namespace vorlan {
namespace {

constexpr int PlayersAtFirst = 3;  // one more comes late
constexpr size_t ChunkBytes = 40'000;
constexpr int SecondsOfMatch = 75;

class Fighter final : RoomCallbacks {
public:
    Fighter(std::string itsName, RoomClient::Connector connector)
        : name(std::move(itsName)),
          isHost(name == "a"),
          setup(sim::PrepareMatch(
              {.Mode = "time", .Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Bots = {"Thor:hard"}})),
          client(std::move(connector)),
          news(client.Add(*this)) {
        client.Connect(CloudRegionCode::eu, "match");
    }

    // False when the match is over.
    bool Update(double now) {
        const double elapsed = now - updatedTime;
        updatedTime = now;
        client.Update(now);
        if (isHost && client.InRoom() && !client.OfferedMatch() &&
            client.CurrentRoom()->PlayerCount == PlayersAtFirst) {
            client.SetRoomProperties({{"Start", true}});
            client.OfferMatch({setup.RuntimeConfig.ToByteArray(), setup.Session, 1});
        }
        if (!game) return true;
        game->Update(elapsed);
        const auto& checksums = game->Recording().Checksums;
        for (; printed < checksums.size(); ++printed)
            std::printf("%d %016lx\n", checksums[printed].Tick, checksums[printed].Checksum);
        std::fflush(stdout);
        return !static_cast<const sim::Frame&>(game->Verified()).Global().GameState.EndgameSent;
    }

private:
    void OnConnectedToMaster() override {
        if (isHost) client.CreateRoom("match", {.MaxPlayers = 8});
        else client.JoinRoom("match");
    }
    void OnPhotonJoinRoomFailed(const std::string&) override { client.JoinRoom("match"); }
    void OnMatchOffered(const MatchOffer&) override { client.EnterMatch(); }

    void OnMatchEntered(const MatchPlace& newPlace) override {
        place = newPlace;
        if (place.ClosedTick > 0) return client.Rpc("SnapshotRequested", request::Master, {});
        Start({});
        game->SendPlayerData(0, setup.PlayerPayload(place.Seat));
    }

    void OnRpc(const RoomMember& caller, const std::string& call, std::span<const uint8_t> bytes) override {
        if (call == "SnapshotRequested" && game) return SendSnapshot(caller.ActorNumber);
        if (call != "ReceiveSnap" || game) return;
        snapshot.Data.insert(snapshot.Data.end(), bytes.begin() + 1, bytes.end());
        if (bytes[0] == 0) return;  // there is more
        for (int i = 0; i < 4; ++i) snapshot.Tick |= int32_t(snapshot.Data[size_t(i)]) << (8 * i);
        snapshot.Data.erase(snapshot.Data.begin(), snapshot.Data.begin() + 4);
        Start(std::move(snapshot));
    }

    void SendSnapshot(int actor) {
        const auto& frame = static_cast<const sim::Frame&>(game->Verified());
        std::vector<uint8_t> data;
        for (int i = 0; i < 4; ++i) data.push_back(uint8_t(frame.Number >> (8 * i)));
        const std::vector<uint8_t> content = frame.Serialize();
        data.insert(data.end(), content.begin(), content.end());
        for (size_t from = 0; from < data.size(); from += ChunkBytes) {
            const size_t to = std::min(data.size(), from + ChunkBytes);
            std::vector<uint8_t> chunk{uint8_t(to == data.size())};
            chunk.insert(chunk.end(), data.begin() + ptrdiff_t(from), data.begin() + ptrdiff_t(to));
            client.Rpc("ReceiveSnap", actor, std::move(chunk));
        }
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
    }

    const std::string name;
    const bool isHost;
    sim::MatchSetup setup;
    RoomClient client;
    Subscription news;
    MatchPlace place;
    sim::SimSnapshot snapshot;
    std::unique_ptr<sim::SimGame> game;
    double updatedTime = 0;
    size_t printed = 0;
};

}  // namespace

static void LoadAssets() {
    sim::RegisterSimulationAssets();
    auto assets = sim::ReadAssetPack(ReadBinaryFile(VORLAN_PACK).value());
    for (const auto& asset : assets)
        if (auto* type = dynamic_cast<sim::TimeGameType*>(asset.get())) type->Time = SecondsOfMatch;
    sim::SimAssetDB::Init(std::move(assets));
}

// Options: name, port, the server's data folder.
bool PlayFighter(std::span<char*> options) {
    if (options.size() != 3) throw std::invalid_argument("crowd match starts this by itself");
    LoadAssets();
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
