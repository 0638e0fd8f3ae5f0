/*
 * Checks the blackboard from layout to use: offsets worked out at loading, separate values for
 * each bot, every value type, parameters that read from it, and its trip through a serialized
 * frame. A test adds a board and its initial values, starts the arena with enough memory, and only
 * then adds bots, since AddBot looks up the loaded assets. Nodes run through Act and Decide, and
 * the results are read back with AIBlackboard::Get.
 */
#include "sim/bots/AIBlackboard.h"
#include "sim/bots/AIConfig.h"
#include "sim/bots/BotArena.h"

#include <tuple>

namespace vorlan::sim {
namespace {

using testing::HasSubstr;
using ValueType = AIBlackboardValueType;

class AIBlackboardTest : public BotArena {
protected:
    // The returned reference stays usable after Start, which hands over the owning pointers and
    // leaves the asset where it is. Offsets are filled in only once Start has run.
    AIBlackboard& AddBoard(std::vector<std::pair<ValueType, std::string>> entries) {
        AIBlackboard& board = Add<AIBlackboard>("Board");
        for (auto& [type, key] : entries) board.Entries.push_back({.Type = type, .Key = key});
        return board;
    }
    // The sizes are the room for one bot and go into the context before Start builds the frame
    // from it. They must cover the board's DataSize and ByteSize.
    void StartWith(int32_t dataSize, int32_t byteSize) {
        context->BlackboardDataSize = dataSize;
        context->BlackboardByteSize = byteSize;
        Start();
    }
    // Memory comes first, as Initialise writes into it straight away. The assets named Values and
    // Board must have been added before the start.
    Character& AddBot() {
        Character& bot = AddFighter(0, 0);
        frame->BotMemory().CreateBlackboardMemory(bot);
        SimAssetDB::Find<AIBlackboardInitializer>("Values")->Initialise(*frame, bot);
        return bot;
    }
    AIBlackboardInitializer& AddValues() {
        AIBlackboardInitializer& values = Add<AIBlackboardInitializer>("Values");
        values.Blackboard = "Board";
        return values;
    }
};

// The Boolean and the Byte take 0 and 1 in the byte area. In the data area the Integer fills 0 to
// 4, the FP is pushed from 4 to 8, and the EntityRef starts at 16 and ends at 28.
TEST_F(AIBlackboardTest, LaysValuesOutByTheirWidth) {
    const AIBlackboard& board = AddBoard({{ValueType::Boolean, "a"}, {ValueType::Integer, "b"}, {ValueType::FP, "c"},
        {ValueType::Byte, "d"}, {ValueType::EntityRef, "e"}});
    Start();
    std::vector<int32_t> offsets;
    for (const AIBlackboardEntry& entry : board.Entries) offsets.push_back(entry.Offset);
    EXPECT_THAT(offsets, testing::ElementsAre(0, 0, 8, 1, 16));
    EXPECT_EQ(board.ByteSize, 2);
    EXPECT_EQ(board.DataSize, 28);
}

TEST_F(AIBlackboardTest, EveryBotHasValuesOfItsOwn) {
    AddBoard({{ValueType::Integer, "PickupCount"}, {ValueType::FP, "Courage"}, {ValueType::Boolean, "IsAngry"}});
    AddValues().InitialValues = {{"PickupCount", {.asInteger = 3}}, {"Nothing", {}}, {"Courage", {.asFP = 0.5_fp}}};
    StartWith(16, 1);
    // The capture has to exist before the bots do, because the warning about the unknown key comes
    // from Initialise.
    LogCapture log;
    Character &one = AddBot(), &other = AddBot();
    EXPECT_THAT(log.text, HasSubstr("Blackboard Board does not have an entry with a key called 'Nothing'"));
    EXPECT_EQ(AIBlackboard::Get<Fixed>(*frame, one, "Courage"), 0.5_fp);

    // No Key is given, so this relies on the node's default key being PickupCount: 3 + 4 = 7 for
    // this bot, while the other keeps 3.
    Act(one, "IncreaseBlackboardInt", R"({"IncrementAmount": 4})");
    Act(one, "SetBlackboardBoolean", R"({"Key": "IsAngry", "Value": true})");
    EXPECT_EQ(AIBlackboard::Get<int32_t>(*frame, one, "PickupCount"), 7);
    EXPECT_EQ(AIBlackboard::Get<int32_t>(*frame, other, "PickupCount"), 3);
    EXPECT_FALSE(AIBlackboard::Get<bool>(*frame, other, "IsAngry"));
    EXPECT_TRUE(Decide(one, "CheckBlackboardInt", R"({"DesiredValue": 6})"));
    EXPECT_FALSE(Decide(other, "CheckBlackboardInt", R"({"DesiredValue": 6})"));
    EXPECT_FALSE(Decide(one, "CheckBlackboardInt", R"({"Comparison": "None"})"));

    Act(one, "SetBlackboardInt", R"({"Key": "Nothing"})");  // a key that the board lacks
    EXPECT_EQ(AIBlackboard::Get<int32_t>(*frame, one, "Nothing"), 0);
}

TEST_F(AIBlackboardTest, KeepsValuesOfEveryTypeApart) {
    AIBlackboard& board = AddBoard({});
    // Each entry is named after its type, so the visitor below can derive the key from the value
    // alone. The loop needs the enumerators to be contiguous and EntityRef to stay the last.
    for (int32_t type = 0; type <= int32_t(ValueType::EntityRef); ++type)
        board.Entries.push_back({.Type = ValueType(type), .Key = std::string(EnumName(ValueType(type)))});
    AddValues();
    // The data area needs 68 bytes: Integer at 0, FP at 8, Vector2 at 16, Vector3 at 32 and
    // EntityRef at 56. 72 leaves a little over.
    StartWith(72, 2);
    Character& bot = AddBot();
    const auto each = [](const auto& visit) {
        std::apply(
            [&](const auto&... values) {
                (visit(EnumName(AIBlackboardTypeOf<std::decay_t<decltype(values)>>()), values), ...);
            },
            std::tuple(true, uint8_t(200), int32_t(-5), Fixed(1.5_fp), FixedVector2(1, 2), FixedVector3{3, 4, 5},
                EntityRef{1, 2, {}}));
    };
    // All values are written before any is read, so an overlap between two entries would show up
    // as a wrong value below.
    each([&](std::string_view key, const auto& value) { AIBlackboard::Set(*frame, bot, key, value); });
    each([&](std::string_view key, const auto& value) {
        EXPECT_EQ(AIBlackboard::Get<std::decay_t<decltype(value)>>(*frame, bot, key), value) << key;
    });
}

TEST_F(AIBlackboardTest, ParametersComeFromTheNodeTheDifficultyOrTheBoard) {
    AddBoard({{ValueType::Integer, "Number"}});
    AddValues().InitialValues = {{"Number", {.asInteger = 5}}};
    // Two pairs share the key to show that the first one counts: 6 is expected, not the second's
    // 0. Type can stay None, as Resolve picks the field by its own T.
    AIConfig::KeyValuePair first{.Key = "Number"}, second{.Key = "Number"};
    first.Value.Integer = 6;
    Add<AIConfig>("EasyValues").KeyValuePairs = {first, second};
    StartWith(8, 0);
    Character& bot = AddBot();
    bot.HFSMAgent.Config_.Set(SimAssetDB::Find<AIConfig>("EasyValues"));

    auto resolve = [&](AIParamSource source, std::string key) {
        AIParamInt number = 7;
        number.Source = source;
        number.Key = std::move(key);
        return number.Resolve(*frame, bot);
    };
    EXPECT_EQ(resolve(AIParamSource::Value, "Number"), 7);
    EXPECT_EQ(resolve(AIParamSource::Config, "Number"), 6);
    EXPECT_EQ(resolve(AIParamSource::Config, "Nothing"), 7);
    EXPECT_EQ(resolve(AIParamSource::Blackboard, "Number"), 5);
    // None gives zero when there is a key, but an empty key is checked before the source and gives
    // the default 7.
    EXPECT_EQ(resolve(AIParamSource::None, "Number"), 0);
    EXPECT_EQ(resolve(AIParamSource::None, ""), 7);
}

TEST_F(AIBlackboardTest, TravelsWithTheFrame) {
    AddBoard({{ValueType::Integer, "PickupCount"}});
    AddValues();
    StartWith(8, 0);
    Character& bot = AddBot();
    Act(bot, "SetBlackboardInt", R"({"Key": "PickupCount", "Value": 9})");

    // The second frame shares only the context. Reading 9 there needs both the bot's link to its
    // board and its memory to have come through the bytes.
    Frame joiner(context);
    ASSERT_TRUE(joiner.Deserialize(frame->Serialize()));
    EXPECT_EQ(AIBlackboard::Get<int32_t>(joiner, *joiner.GetCharacter(bot.EntityRef()), "PickupCount"), 9);
}

}  // namespace
}  // namespace vorlan::sim
