/*
 * Runs a frame with four small systems that write down what reaches them, and compares the list
 * with the order expected. This covers handing out and freeing slots, the order of visits,
 * signals, faults within a system and the conversion of references. A test puts its own code into
 * the tick through Tick, which First runs in its Update. PlayerDataTest builds on the same fixture
 * for player records and bot configurations.
 */
#include "sim/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

namespace vorlan::sim {
namespace {

using testing::ElementsAre;

// Shared by all systems and tests of the file; the fixture's constructor empties it, and onUpdate
// with it, before each test.
std::vector<std::string> heard;
std::function<void(Frame&)> onUpdate;

// Comes after First in the context, so its entries show whether a tick or a signal went on past
// First.
struct Second : SimSystemBase {
    void OnCharacterDeath(Frame&, EntityRefCharacter) { heard.push_back("Second hears a death"); }
    void Update(Frame&) override { heard.push_back("Second runs"); }
};

struct First : SimSystemBase {
    void OnInit(Frame& frame) override {
        // Leaves a destroyed item behind before any tick has run, for the test of Start.
        frame.DestroyItem(frame.CreateItem());
        heard.push_back("First starts");
    }
    void Update(Frame& frame) override {
        if (onUpdate) onUpdate(frame);
    }
    void OnCharacterDeath(Frame& frame, EntityRefCharacter) {
        heard.push_back("First hears a death");
        // Switches off a system that is still to be reached by the very signal being handled.
        if (frame.Global().GameStarted) frame.SystemDisable<Second>();
    }
    void OnAttackDestroy(Frame&, Attack& attack) {
        heard.push_back("an attack of " + std::to_string(attack.Fields.faceDir) + " ends");
    }
};

// Sets out again wherever it gets to.
struct Wanderer : SimSystemBase {
    void OnNavMeshTargetReached(Frame&, SimNavMeshAgent*, Entity& entity, bool& resetAgent) {
        heard.push_back("character " + std::to_string(entity._ref._index) + " has arrived");
        resetAgent = true;
    }
};

// Starts disabled, so it hears signals only once a test enables it.
struct Sleeper : SimSystemBase {
    bool StartEnabled() const override { return false; }
    void OnInit(Frame&) override { heard.push_back("Sleeper starts"); }
    void OnEnabled(Frame&) override { heard.push_back("Sleeper wakes"); }
    void OnCharacterDeath(Frame&, EntityRefCharacter) { heard.push_back("Sleeper hears a death"); }
};

struct FrameTest : testing::Test {
    static std::shared_ptr<SimFrameContext> Context() {
        auto context = std::make_shared<SimFrameContext>();
        context->AddSystem<First>();
        context->AddSystem<Second>();
        context->AddSystem<Sleeper>();
        context->AddSystem<Wanderer>();
        return context;
    }
    FrameTest() {
        heard.clear();
        onUpdate = nullptr;
    }
    // Sets onUpdate anew each time, so code handed to an earlier tick doesn't run again.
    void Tick(std::function<void(Frame&)> during = nullptr) {
        onUpdate = std::move(during);
        frame.Simulate({}, true);
    }
    std::vector<int> Slots() {
        std::vector<int> slots;
        for (Attack& attack : frame.GetAllAttacks()) slots.push_back(attack._ref._index);
        return slots;
    }

    Frame frame{Context()};
};

TEST_F(FrameTest, NavigationKnowsClosedRegionsAndHearsBackFromWhoIsTold) {
    EXPECT_TRUE(frame.IsNavMeshRegionActive(6));
    // The argument is a mask, like the stored regions. With 4 switched off, 6 is closed since 6 &
    // 4 = 4, while 3 & 4 and 0 & 4 are 0 and stay open.
    frame.Global().NavMeshRegions = 4;
    EXPECT_EQ(frame.GetNavMeshRegionMask(), 4u);
    EXPECT_FALSE(frame.IsNavMeshRegionActive(6));
    EXPECT_TRUE(frame.IsNavMeshRegionActive(3));
    EXPECT_TRUE(frame.IsNavMeshRegionActive(0));

    bool resetAgent = false;
    // No agent is needed, as Wanderer doesn't look at it. Its answer comes back through the
    // reference.
    frame.Signals.OnNavMeshTargetReached(nullptr, *frame.CreateCharacter(), resetAgent);
    EXPECT_TRUE(resetAgent);
    EXPECT_THAT(heard, ElementsAre("character 0 has arrived"));
}

TEST_F(FrameTest, ReusesTheSlotFreedLastAndForgetsItsOldReferences) {
    for (int i = 0; i < Attack::MAX_COUNT; ++i) ASSERT_TRUE(frame.CreateAttack());
    EXPECT_EQ(frame.CreateAttack(), nullptr);

    // A slot handed out for the first time has version 2.
    Attack* attack = frame.GetAttack({7, 2});
    ASSERT_TRUE(attack);
    attack->Fields.faceDir = 5;
    EntityRefAttack before = attack->EntityRef();
    Tick([&](Frame&) { frame.DestroyAttack(attack); });
    EXPECT_EQ(frame.GetAttack(before), nullptr);

    Attack* next = frame.CreateAttack();
    ASSERT_EQ(next, attack);
    // Live slots have even versions and free ones odd: 2 before, 3 while free, 4 now. The old
    // reference still says 2 and so finds nothing.
    EXPECT_EQ(next->_ref._version, before._version + 2);
    EXPECT_EQ(next->Fields.faceDir, 0);
    EXPECT_EQ(frame.GetAttack(before), nullptr);
}

TEST_F(FrameTest, VisitsTheNewestFirstAndNobodyWhoIsAboutToGo) {
    Attack* a = frame.CreateAttack();
    Attack* b = frame.CreateAttack();
    frame.CreateAttack();
    EXPECT_THAT(Slots(), ElementsAre(2, 1, 0));
    b->Fields.faceDir = 3;
    Tick([&](Frame&) {
        // Destroyed twice, yet the end is heard just once below. Until the tick is over the attack
        // is only hidden: visits and GetEntity pass it over, but its fields can still be read
        // through the pointer.
        frame.DestroyAttack(b);
        frame.DestroyAttack(b);
        EXPECT_THAT(Slots(), ElementsAre(2, 0));
        EXPECT_EQ(frame.GetEntity(b->_ref), nullptr);
        EXPECT_EQ(b->Fields.faceDir, 3);
        for (Attack& attack : frame.GetAllAttacks())
            if (&attack == a) frame.CreateAttack();  // comes in front of those still to be visited
    });
    // The end is told after all systems have run, not at the call of DestroyAttack.
    EXPECT_THAT(heard, ElementsAre("Second runs", "an attack of 3 ends"));
    frame.CreateAttack();
    // The new attack takes slot 1, freed by the tick, instead of a fifth one, and stands at the
    // front as the newest. Slot 3 is the one made during the visit.
    EXPECT_THAT(Slots(), ElementsAre(1, 3, 2, 0));
}

TEST_F(FrameTest, ListsTheCharactersByTheirPlaceInTheRoom) {
    for (int32_t roomIndex : {2, 0, 1, 0}) frame.CreateCharacter()->CharacterInfo.GeneralInfo.RoomIndex = roomIndex;
    std::vector<int> slots;
    for (EntityRefCharacter character : frame.AllCharactersOrderedByRoomIndex()) slots.push_back(character._index);
    EXPECT_THAT(slots, ElementsAre(3, 1, 2, 0));  // of two in one place the newer first
}

TEST_F(FrameTest, FreesWhatWasDestroyedBeforeTheFirstTick) {
    // The item from First's OnInit is freed within Start, so the next one gets slot 0 again.
    // OnInit reaches Sleeper although it is disabled, but OnEnabled doesn't.
    frame.Start();
    EXPECT_EQ(frame.CreateItem()->_ref._index, 0);
    EXPECT_THAT(heard, ElementsAre("First starts", "Sleeper starts"));
}

TEST_F(FrameTest, SignalsReachEnabledSystemsInTheirOrder) {
    frame.Signals.OnCharacterDeath(EntityRefCharacter::None());
    EXPECT_THAT(heard, ElementsAre("First hears a death", "Second hears a death"));

    heard.clear();
    frame.SystemEnable<Sleeper>();
    // Enabling it again changes nothing: it wakes once.
    frame.SystemEnable<Sleeper>();
    frame.Global().GameStarted = true;  // now the first one switches the second off
    // Second comes after First and misses this signal already, while Sleeper behind it still hears
    // it.
    frame.Signals.OnCharacterDeath(EntityRefCharacter::None());
    EXPECT_THAT(heard, ElementsAre("Sleeper wakes", "First hears a death", "Sleeper hears a death"));
}

TEST_F(FrameTest, AFaultInOneSystemLeavesTheOthersRunning) {
    LogCapture log;
    // Index 99 lies outside the attacks. The fault ends First's Update and is logged with the
    // frame's number, and Second still gets its turn.
    Tick([](Frame& broken) { broken.GetAttack({99, 2}); });
    EXPECT_THAT(heard, ElementsAre("Second runs"));
    EXPECT_THAT(log.text, testing::HasSubstr("Frame 1: "));
}

TEST_F(FrameTest, ReferencesOfOneTypeRefuseOthers) {
    // A reference to nothing has no type to conflict with and converts to any of them.
    EXPECT_EQ(EntityRefCharacter(EntityRef::None()), EntityRefCharacter::None());
    EntityRef attack = frame.CreateAttack()->_ref;
    EXPECT_EQ(EntityRefAttack(attack), EntityRefAttack(0, 2));
    EXPECT_THAT([&] { [[maybe_unused]] EntityRefItem item = attack; },
        testing::ThrowsMessage<std::invalid_argument>(
            "entity_ref can't be converted to EntityRefItem, it has type Attack"));
}

struct PlayerDataTest : FrameTest {
    static std::vector<uint8_t> Record(const std::string& name, int32_t actor) {
        RuntimePlayer player;
        player.PlayerConfig.UserName = name;
        return player.ToPayload(actor);
    }
    // Fills the input of seat 0 alone, the seat that Name asks for.
    void Send(std::vector<uint8_t> payload, SimInputFlags flags = SimInputFlags::None) {
        frame.Simulate({0, {{flags, {}, std::move(payload)}}}, true);
    }
    std::string Name() {
        const RuntimePlayer* player = frame.GetPlayerData(SimPlayerRef::FromSeat(0));
        return player ? player->PlayerConfig.UserName : "nobody";
    }
};

TEST_F(PlayerDataTest, TheLastReadableRecordOfAPlayerHolds) {
    EXPECT_EQ(Name(), "nobody");
    Send(Record("Ann", 7));
    EXPECT_EQ(Name(), "Ann");
    Send(Record("Bea", 7));
    EXPECT_EQ(Name(), "Bea");

    LogCapture log;
    std::vector<uint8_t> torn = Record("Cleo", 7);
    // Keeps the first 8 and the last 12 bytes, so the payload still has its end but the record in
    // front of it is cut short.
    torn.erase(torn.begin() + 8, torn.end() - 12);
    Send(torn);
    Send({1, 2});
    EXPECT_EQ(Name(), "Bea");
    // The record itself is readable, but the flag makes the payload a command, so it never gets to
    // SetPlayerData.
    Send(Record("Dora", 7), SimInputFlags::Command);
    EXPECT_EQ(Name(), "Bea");
}

TEST_F(PlayerDataTest, BotsKeepTheirConfigurationByNumber) {
    PlayerConfig config;
    EXPECT_EQ(frame.AddPlayerConfigData(config), 1);
    config.UserName = "Bot";
    EXPECT_EQ(frame.AddPlayerConfigData(config), 2);
    Character& character = *frame.CreateCharacter();
    EXPECT_EQ(frame.GetPlayerConfig(character).UserName, "");
    // The character has no player, so its configuration is looked up by this number: 2 is the one
    // named Bot.
    character.Fields.PlayerConfigId = 2;
    EXPECT_EQ(frame.GetPlayerConfig(character).UserName, "Bot");
}

}  // namespace
}  // namespace vorlan::sim
