/*
 * Sets up a game with a menu, a lobby and other players' clients, all on services within the
 * process. RegionLines makes the player's connections RegionLine objects, which can delay answers
 * or play a dead region. LobbyFixture builds the menu on top, and its Wait moves the game and the
 * hosts on together, so tests decide how much time passes.
 */
#pragma once

#include "engine/objects/SceneFile.h"
#include "match/flow/MatchManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/GameFixture.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"
#include "ui/MenuManager.h"

#include <deque>
#include <set>

namespace vorlan {

// The player's, to a region whose machine may die. Whoever calls there then waits for a while in vain.
struct RegionLine : GameConnection {
    static inline std::set<CloudRegionCode> Dead;
    static constexpr double Patience = 7;
    static inline double Way = 0;  // seconds until an answer has come
    const CloudRegionCode region;
    const FrameTime& time = Engine::Current().time;
    // Reads time, so it must be declared after it.
    const double calledAt = time.unscaledElapsed;
    std::unique_ptr<GameConnection> line;
    std::deque<std::pair<double, GameMessage>> underway;  // with the time at which each arrives

    explicit RegionLine(CloudRegionCode wanted)
        : region(wanted == CloudRegionCode::none ? CloudRegionCode::eu : wanted) {  // which is the nearest
        const std::string& player = PlayFabAccount::Instance().PlayFabId;
        // For a region that is dead at the call there is never a line, even if it revives later.
        // Called at second 10, it is Connecting until 17 and Lost from then on.
        if (!IsDead()) line = RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, player);
    }
    bool IsDead() const { return Dead.contains(region); }
    State CurrentState() const override {
        // Dead is asked each time, so a test can break an open line by adding its region.
        if (line) return IsDead() ? State::Lost : line->CurrentState();
        return time.unscaledElapsed < calledAt + Patience ? State::Connecting : State::Lost;
    }
    void Send(GameMessage message) override {
        if (line) line->Send(std::move(message));
    }
    // Way delays only what comes in. With 0.5, a message picked up at second 10 is handed out from
    // 10.5 on. Each call gives at most one, in order, so a later one never overtakes the first.
    std::optional<GameMessage> Receive() override {
        if (!line || IsDead()) return std::nullopt;
        while (auto message = line->Receive()) underway.emplace_back(time.unscaledElapsed + Way, std::move(*message));
        if (underway.empty() || underway.front().first > time.unscaledElapsed) return std::nullopt;
        GameMessage next = std::move(underway.front().second);
        underway.pop_front();
        return next;
    }
};

// As a base of the fixture it is built before the game and destroyed after it, so the game never
// opens a line without it. The statics are reset for the next test.
struct RegionLines {
    RegionLines() {
        RealtimeServices::OpenLine = [](GameServiceNumber, CloudRegionCode region) {
            return std::make_unique<RegionLine>(region);
        };
    }
    ~RegionLines() {
        RealtimeServices::OpenLine = nullptr;
        RegionLine::Dead.clear();
        RegionLine::Way = 0;
    }
};

struct LobbyFixture : accounts::AccountsFixture, RegionLines {
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    // A deque, since adding at its end leaves the references that OpenRoom has returned valid.
    std::deque<RoomClient> hosts;
    SceneObject* menu = nullptr;
    int coveredFrames = 0;  // in which he was told to wait until he is connected or in a room

    LobbyFixture() {
        // Must exist before the menu, because LobbyManager uses it in OnStart without asking
        // whether it is there.
        NewObject("Matches").AddComponent<MatchManager>();
        game.WaitUntilQuiet();
        menu = &game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"},
            {"type": "MenuManager", "managers": ["Lobby", "Rooms"], "mainMenu": "Home"}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}, {"type": "MenuScreen"}]},
            {"template": "rooms/Lobby"}, {"template": "rooms/Rooms"}, {"template": "ui/Popup"}]})")),
            nullptr);
    }

    // Sixty steps count as a second. Hosts are updated after the game, so it sees their work in
    // the next step at the earliest.
    void Wait(int seconds = 1) {
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            game.Step();
            for (RoomClient& host : hosts) host.Update(game.engine.time.unscaledElapsed);
            const LobbyManager& lobby = *LobbyManager::Instance();
            for (const auto& panel : {lobby.connectingPanel, lobby.creatingRoomPanel, lobby.joiningRoomPanel})
                coveredFrames += panel->IsActive();
        }
    }
    RoomClient& OpenRoom(const std::string& name, CloudRegionCode region = CloudRegionCode::eu) {
        // Hosts connect directly and not through OpenLine, so Dead and Way don't touch them.
        RoomClient& host = hosts.emplace_back([name](CloudRegionCode) {
            return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, name);
        });
        host.Connect(region, VorlanManager::Instance()->PhotonGameVersion());
        // The line must be ready before a room can be created. With the second wait, which lets
        // the news spread, each call takes two seconds of game time.
        Wait();
        host.CreateRoom(name,
            {.LobbyKeys = {"C0", "C6"}, .Properties = {{"C0", 1}, {"C6", int(VorlanManager::Instance()->Platform())}}});
        Wait();
        return host;
    }
};

}  // namespace vorlan
