/*
 * Plays a match with two bots and looks in the painted canvas for the colours of the bots' lines.
 * Watch counts the frames' finds for hunting and for recovering bots; the first test expects
 * plenty of both, then none among strangers. The last test checks that the components are absent
 * from an ordinary match scene.
 */
#include "match/view/BotThoughts.h"

#include "match/flow/GameManager.h"
#include "match/view/InkTest.h"
#include "match/view/MatchSceneTest.h"
#include "match/view/SimToView.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/bots/BotTargets.h"

#include <algorithm>

namespace vorlan {
namespace {

struct BotThoughtsTest : MatchSceneTest {
    BotThoughtsTest() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus", "Anubis"}}) {
        // Set before the steps below, because the components ask for it just once, in OnCreate,
        // and would remove themselves.
        Platform::Current().isDevelopmentBuild = true;
        Step(300);
    }

    // Until both were seen often enough.
    void Watch(int seconds) {
        // Starts from zero, so each call's counts stand for that call alone.
        hunts = waysBack = 0;
        for (int i = 0; i < 60 * seconds && (hunts < 20 || waysBack < 20); ++i) {
            Step(1);
            pictures.Paint();
            const sim::Frame& frame = *GameManager::CurrentFrame();
            for (const sim::Character& bot : frame.GetAllCharacters()) {
                const sim::CharacterBotInfo& info = bot.CharacterInfo.CharacterBotInfo;
                // The line to the opponent ends at this point, so its red must be found there.
                if (info.Targets.HasOpponent())
                    hunts += HasInk(
                        pictures, {1, 0.2f, 0.15f, 1}, ToView(GetTargetPosition(frame, bot, sim::TargetType::None)));
                // Without calculated inputs the first entry would hold no planned way to look for.
                if (info.BotState == sim::CharacterBotState::Recovering && info.RecoveryInfo.TotalCalculatedInputs > 0)
                    waysBack += HasInk(pictures, {0.2f, 0.9f, 0.3f, 1},
                        ToView(info.RecoveryInfo.Inputs[0].CalculatedPositions.EndPosition));
            }
        }
    }

    int hunts = 0, waysBack = 0;
    CanvasPictures pictures;
};

TEST_F(BotThoughtsTest, DevelopersSeeWhomBotsAreAfterAndHowTheyComeBackButNeverAmongStrangers) {
    ShowBotThoughts.Set(true);
    Watch(60);
    EXPECT_GE(hunts, 20);
    EXPECT_GE(waysBack, 20);
    EXPECT_TRUE(std::ranges::any_of(FindAll<HFSMDebugComponent>(), [](const HFSMDebugComponent* bot) {
        return bot->HFSMGuid() == "BotGraph" && bot->EntityRef() != sim::EntityRef::None();
    }));

    RoomClient& room = PhotonExtensionMethods::Realtime();
    room.SetOfflineMode(true);
    room.CreateRoom("den", {.Properties = {{"C0", int(RoomTypes::CustomRoom)}}});
    Step(2);
    room.SetRoomProperties({{"C0", int(RoomTypes::QuickMatch)}});
    Step(2);
    Watch(20);
    // Neither count can be negative, so a sum of 0 means that both are 0. Watch ran its full 1200
    // steps for it, as nothing stopped it early.
    EXPECT_EQ(hunts + waysBack, 0);

    // In their rematch, too
    room.SetRoomProperties({{"C0", int(RoomTypes::CustomRoom)}});
    // The room is a custom one again and hides nothing by itself, so now the mark on each bot has
    // to do it alone.
    const sim::Frame& frame = *GameManager::CurrentFrame();
    for (const sim::Character& bot : frame.GetAllCharacters())
        const_cast<sim::PlayerConfig&>(frame.GetPlayerConfig(bot)).BotConfig.HideBotInformation = true;
    Watch(20);
    EXPECT_EQ(hunts + waysBack, 0);
}

TEST_F(MatchSceneTest, PlayersHaveNobodyWhoWatchesBots) {
    // Shows that a fighter is there; in an empty scene the three checks below would hold as well.
    EXPECT_NE(FindFirst<CharacterEventHandler>(), nullptr);
    EXPECT_EQ(FindFirst<HFSMDebugComponent>(), nullptr);
    EXPECT_EQ(FindFirst<CharacterAIController>(), nullptr);
    EXPECT_EQ(FindFirst<CharacterBotRecoveryDebug>(), nullptr);
}

}  // namespace
}  // namespace vorlan
