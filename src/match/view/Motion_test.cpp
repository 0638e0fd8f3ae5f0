#include "app/EngineDB.h"
#include "engine/objects/Engine.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimInputProvider.h"
#include "match/flow/SimRunner.h"
#include "match/view/EntityTemplateViewUpdaterVorlan.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/kernel/TestRoom.h"

#include <gtest/gtest.h>

#include <map>

namespace vorlan {
namespace {

sim::Input Presses(const sim::SimGame& game) {
    return sim::RandomPresses(7, game.LocalPlayers()[0], game.Current().Number);
}

class RandomInput : public SimInputProvider {
public:
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        return {Presses(*GameManager::Game()), sim::SimInputFlags::Repeatable};
    }
};

// A device with views in a match over the network.
TEST(MotionTest, ViewsDontJumpWhenTheMatchIsRolledBack) {
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    EngineDB::Init();
    constexpr sim::LineQuality Line{.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05};
    const sim::MatchSetup setup = sim::PrepareMatch({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}});
    sim::TestRoom room(setup.Session, setup.FrameMaker(), 4);
    auto& updater = NewObject("Updater").AddComponent<EntityTemplateViewUpdaterVorlan>();
    NewObject("Input").AddComponent<RandomInput>();

    const sim::TestRoom::Client& here = room.Connect("here", Line);
    SimStartParameters start;
    start.RuntimeConfig = setup.RuntimeConfig;
    start.SessionConfig = setup.Session;
    start.Mode = sim::SimGameMode::Multiplayer;
    start.LocalSeats = {here.Seat};
    start.Connection = here.Connection.get();
    SimRunner::StartGame(std::move(start));
    GameManager::Game()->SendPlayerData(0, setup.PlayerPayload(here.Seat));
    for (const char* name : {"b", "c", "d"}) {
        sim::TestRoom::Client& other = room.Enter(name, Line, [](sim::SimGame& game) {
            return sim::SimSeatInput{sim::SimInputFlags::Repeatable, sim::WriteInput(Presses(game)), {}};
        });
        other.Game->SendPlayerData(0, setup.PlayerPayload(other.Seat));
    }

    constexpr float Jump = 0.8f;  // a fighter runs a tenth of a unit in a frame, and is launched at half a unit
    std::map<int, glm::vec3> lastPlaces;
    for (int frame = 0; frame < 60 * 15; ++frame) {
        room.Advance(1.0 / 60);
        engine.Step();
        for (const sim::Character& character : GameManager::CurrentFrame()->GetAllCharacters()) {
            const auto* view = updater.GetTemplate(character.EntityRef());
            if (!view) continue;
            const glm::vec3 place = view->Object().transform.Position();
            auto last = lastPlaces.find(character.EntityRef()._index);
            const bool wasSeen = last != lastPlaces.end() && !character.CharacterInfo.GeneralInfo.IsDead;
            if (wasSeen) { EXPECT_LT(glm::distance(place, last->second), Jump) << "frame " << frame; }
            lastPlaces[character.EntityRef()._index] = place;
        }
    }
    EXPECT_EQ(lastPlaces.size(), 4u);
    EXPECT_GT(GameManager::Game()->Timeline().RollbackCount(), 100);
    SimRunner::ShutdownAll(true);
}

}  // namespace
}  // namespace vorlan
