#include "hud/MatchTips.h"

#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"
#include "sim/character/CharacterData.h"
#include "sim/character/FighterArena.h"

namespace vorlan {
namespace {

using MatchTipsTest = sim::FighterArena;

TEST_F(MatchTipsTest, SpeakOfWhatThePlayerCanReachOrUse) {
    Start();
    sim::Character& player = AddFighter(0, 0);
    player.CollisionInfo.below = true;
    sim::Item& item = *frame->CreateItem();
    item.Transform2D.Position = {4, 0};
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
    item.Transform2D.Position = {1, 0};
    EXPECT_EQ(FindItemAtHand(*frame, player).item, &item);
    EXPECT_FALSE(FindItemAtHand(*frame, player).isHeld);

    player.CharacterItemInfo.LinkedHoldingItem = item.EntityRef();
    item.Fields.State = sim::ItemState::Hold;
    EXPECT_TRUE(FindItemAtHand(*frame, player).item);
    EXPECT_TRUE(FindItemAtHand(*frame, player).isHeld);
    item.Fields.State = sim::ItemState::Activated;  // as a heart is at once
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
}

class BarTipsTest : public MatchSceneTest {
protected:
    BarTipsTest() : MatchSceneTest({.Players = {"Fenrir"}, .Bots = {"Imoogi"}, .Items = false}, 400) {}

    // Everybody's bar, as a part of the full one.
    std::string ReadWithBarsAt(sim::Fixed part) {
        std::string read;
        for (int i = 0; i < 600; ++i) {
            auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
            for (sim::Character& each : frame.GetAllCharacters()) {
                const sim::Fixed full = each.Fields.CharacterData()->SpecialAbility.GatherValue;
                each.CharacterInfo.SpecialAbilityInfo.Value = full * part;
                each.CharacterInfo.GeneralInfo.TotalDamage = 0;
            }
            Step(1);
            const LessonPlate& plate = *FindFirst<MatchTips>()->plate;
            if (!plate.Object().IsActive() || read.ends_with(plate.before->text + "\n")) continue;
            read += plate.before->text + "\n";
        }
        return read;
    }
};

TEST_F(BarTipsTest, TellWhatFillsThemAndWhatFor) {
    EXPECT_EQ(ReadWithBarsAt(0), "");
    EXPECT_EQ(ReadWithBarsAt(sim::Fixed::FromFloat(0.5f)),
        "HITS ON FENRIR FILL HIS YELLOW BAR\nIMOOGI'S HITS FILL HIS YELLOW BAR\n");
    EXPECT_EQ(ReadWithBarsAt(1), "YELLOW BAR FULL: GO WILD WITH\n");
}

}  // namespace
}  // namespace vorlan
