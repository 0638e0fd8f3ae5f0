/*
 * Takes one frame with a bit of everything in it through bytes and copies and expects the same
 * state at the other end. Harmed versions of that frame must be refused without a trace in the
 * receiver. A last test, apart from the fixture, sends a long RuntimeConfig through its own byte
 * form.
 */
#include "sim/frame/Frame.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

struct FrameSerializationTest : testing::Test {
    static std::shared_ptr<SimFrameContext> Context() {
        auto context = std::make_shared<SimFrameContext>();
        context->BlackboardDataSize = 24;
        context->BlackboardByteSize = 3;
        return context;
    }
    // Leaves character slots 0 to 4 handed out. Slots 1 and 3 are destroyed and the tick frees
    // them, so the live list runs 4, 2, 0 and the free list 3, 1. The harms below are built on
    // these numbers.
    FrameSerializationTest() {
        for (int i = 0; i < 5; ++i) frame.CreateCharacter();
        frame.DestroyCharacter(frame.GetCharacter({1, 2}));
        frame.DestroyCharacter(frame.GetCharacter({3, 2}));
        frame.Simulate({}, true);
        frame.CreateAttack()->Fields.Velocity = {3, 4};
        frame.BotMemory().GetBytes()[0] = 9;
        frame.AddPlayerConfigData({});
        frame.RandomBoolean();
    }

    std::shared_ptr<SimFrameContext> context = Context();
    Frame frame{context};
    Frame other{context};
};

TEST_F(FrameSerializationTest, BytesAndCopiesCarryTheWholeState) {
    // Shows that the frames differ at first, without which the later equality would prove nothing.
    EXPECT_FALSE(other.HasSameState(frame));
    other.AddPlayerConfigData({});
    other.AddPlayerConfigData({});  // goes: what a snapshot brings takes the place of what was there
    ASSERT_TRUE(other.Deserialize(frame.Serialize()));
    EXPECT_TRUE(other.HasSameState(frame));
    EXPECT_EQ(other.CalculateChecksum(), frame.CalculateChecksum());
    EXPECT_EQ(other.Serialize(), frame.Serialize());

    Frame copy(context);
    for (int i = 0; i < 9; ++i) copy.CreateCharacter()->Fields.TeamId = i;  // more than there are in the other
    // The copy has handed out 9 character slots and the source 5, so 9 must be overwritten.
    // Afterwards both counts are 5, and a comparison up to Count no longer looks at slots 5 to 8;
    // leftovers there would show in the serialized bytes.
    copy.CopyFrom(frame);
    EXPECT_TRUE(copy.HasSameState(frame));
    EXPECT_EQ(copy.Serialize(), frame.Serialize());
    copy.BotMemory().GetData()[5] = 1;
    EXPECT_FALSE(copy.HasSameState(frame));
}

TEST_F(FrameSerializationTest, RefusesBytesThatWouldNotRunAndStaysAsItWas) {
    using Harm = void (*)(Entities&);
    // Each harm breaks one rule of a frame that is otherwise sound. Slot 20 is out of reach
    // because only 5 were handed out, and slot 9 must still be as it was made for the same reason.
    // With UsedPtr at 2, slot 4 drops out of the list, and slot 2 gives it away as its `_prev`
    // isn't -1.
    const std::pair<const char*, Harm> cases[] = {
        {"a loop among the live", [](Entities& e) { e.Characters[0]._next = 4; }},
        {"a loop among the free", [](Entities& e) { e.Characters[1]._next = 3; }},
        {"a live slot in no list", [](Entities& e) { e.Header<Character>().UsedPtr = 2; }},
        {"a way out of the slots", [](Entities& e) { e.Characters[0]._next = 20; }},
        {"a count beyond the slots", [](Entities& e) { e.Header<Attack>().Count = 65; }},
        {"a slot with the name of another", [](Entities& e) { e.Characters[2]._ref._index = 0; }},
        {"a live slot with the version of a free one", [](Entities& e) { ++e.Characters[2]._ref._version; }},
        {"a reference to a slot that isn't there",
            [](Entities& e) { e.Characters[2].Fields.HitByLastCharacter = {20, 2}; }},
        {"something where no entity ever was", [](Entities& e) { e.Characters[9].CustomAnimator.id = 1; }},
        {"an entity that never ends", [](Entities& e) { e.Characters[2]._flags = EntityFlags::DestroyPending; }},
    };
    std::vector<uint8_t> before = other.Serialize();
    for (auto [name, harm] : cases) {
        Frame harmed(context);
        // Every case starts from a fresh copy, so that harms don't add up and hide one another.
        harmed.CopyFrom(frame);
        harm(harmed.AllEntities());
        EXPECT_FALSE(other.Deserialize(harmed.Serialize())) << name;
    }
    std::vector<uint8_t> torn = frame.Serialize();
    torn.resize(torn.size() / 2);
    EXPECT_FALSE(other.Deserialize(torn));
    // No bytes give no blocks, which is fewer than the three required.
    EXPECT_FALSE(other.Deserialize({}));
    EXPECT_EQ(other.Serialize(), before);
}

TEST(RuntimeConfig, TravelsWholeHoweverLongItIs) {
    RuntimeConfig config;
    config.Seed = -5;
    config.MapConfig = "0d0f6a1e-5c0b-4f0e-9d3a-9b8f54f7a001";
    config.GameConfig.FriendlyFire = true;
    config.GameConfig.EnabledItems = {"bomb", "gun"};
    config.GameModeData.GameType = "lives";
    config.RecordingFlags = RecordingFlags::Default;
    for (int i = 0; i < 8; ++i) {
        PlayerConfig& bot = config.GameConfig.Bots.emplace_back();
        bot.SetCharacterData(Characters::Fenrir);
        bot.Modifiers.assign(3, "7c9e6679-7425-40de-944b-e07fc1f90ae7");
        bot.SkinIndex = std::optional(i);
        bot.BotConfig.InitialDamage = 30;
    }
    std::vector<uint8_t> bytes = config.ToByteArray();
    // Eight bots with three modifiers of 36 characters each make up 864 characters, a good part of
    // the length wanted here.
    EXPECT_GT(bytes.size(), 2048u);
    std::optional<RuntimeConfig> copy = RuntimeConfig::FromByteArray(bytes);
    ASSERT_TRUE(copy);
    // Equal bytes alone could hide a field that is lost in writing, hence the look at single
    // values below.
    EXPECT_EQ(copy->ToByteArray(), bytes);
    EXPECT_EQ(copy->GameConfig.Bots[7].CharactersAsEnum(), Characters::Fenrir);
    EXPECT_EQ(std::optional<int>(copy->GameConfig.Bots[7].SkinIndex), 7);
    EXPECT_EQ(copy->GameConfig.EnabledItems[1].Guid, "gun");

    // A single byte short is enough for a refusal.
    bytes.resize(bytes.size() - 1);
    EXPECT_FALSE(RuntimeConfig::FromByteArray(bytes));
}

}  // namespace
}  // namespace vorlan::sim
