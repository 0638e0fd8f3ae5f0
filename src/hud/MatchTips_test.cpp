/*
 * Plays short matches frame by frame and compares what the tips' plate says with what the player
 * can do at that moment. The first test asks FindItemAtHand about a bare frame; the others load a
 * match, place items and fighters by hand, press keys and read the plate. How often something has
 * been met is kept in Preferences, so some tests set those counts first or look at them
 * afterwards. The matches run with items switched off, so that a tip can be traced to the item
 * that a test has added.
 */
#include "hud/MatchTips.h"

#include "engine/platform/Preferences.h"
#include "hud/FightersBehind.h"
#include "hud/GivesWay.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"
#include "sim/character/CreatureData.h"
#include "sim/character/FighterArena.h"
#include "sim/combat/Items.h"
#include "sim/tuning/ItemSpec.h"
#include "ui/ToastWrapper.h"

namespace vorlan {
namespace {

using MatchTipsTest = sim::FighterArena;

TEST_F(MatchTipsTest, SpeakOfWhatThePlayerCanReachOrUse) {
    Start();
    sim::Character& player = AddFighter(0, 0);
    player.CollisionInfo.below = true;
    sim::Item& item = *frame->CreateItem();
    item.DynamicBody.Initialise(sim::SimShapeConfig::Box({1, 1}), 1);
    item.Transform2D.Position = {4, 0};
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
    item.Transform2D.Position = {1, 0};
    EXPECT_EQ(FindItemAtHand(*frame, player).item, &item);
    EXPECT_FALSE(FindItemAtHand(*frame, player).isHeld);

    // Being held takes both the link from the player and the state Hold. Further down the link
    // stays and the state alone changes, which is enough for the item to be no longer at hand.
    player.CharacterItemInfo.LinkedHoldingItem = item.EntityRef();
    item.Fields.State = sim::ItemState::Hold;
    EXPECT_TRUE(FindItemAtHand(*frame, player).item);
    EXPECT_TRUE(FindItemAtHand(*frame, player).isHeld);
    item.Fields.State = sim::ItemState::Activated;  // as a heart is at once
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
}

class ItemTipsTest : public MatchSceneTest {
protected:
    // The damage gives a heart something to heal: at 0 no tip speaks of one.
    ItemTipsTest() : MatchSceneTest({.Players = {"Thor", "Spartacus"}, .Items = false}, 700) {
        Player().CharacterInfo.GeneralInfo.TotalDamage = 20;
    }

    // Looked up anew at each call, as are the fighters below, so that no test works on a frame
    // that the match has left behind.
    sim::Frame& Frame() { return static_cast<sim::Frame&>(GameManager::Game()->Current()); }
    sim::Character& Player() { return *Frame().GetCharacter(GameManager::GetLocalPlayer()->EntityRef()); }
    sim::Character& Rival() {
        for (sim::Character& each : Frame().GetAllCharacters())
            if (each.EntityRef() != Player().EntityRef()) return each;
        throw std::runtime_error("he is alone");
    }
    // Fills in by hand what an item needs from its spec. The place counts from where the player
    // stands at the time of the call, and doesn't follow him. What comes back is a reference by
    // entity, to be looked up again after a step, since the item may be gone by then.
    sim::EntityRefItem AddItem(const char* name, sim::FixedVector2 fromPlayer) {
        sim::Item& item = *Frame().CreateItem();
        const auto* spec = sim::SimAssetDB::Find<sim::ItemSpec>(name);
        item.Fields = {.ItemSpec_ = spec,
            .DestroyConditions = spec->DestroyConditions,
            .DestroyFramesLeft = spec->DestroyDelayInFrames};
        item.DynamicBody.Initialise(spec->ShapeConfig.Physics, 1);
        item.DynamicBody.IsTrigger = true;
        item.Template.Asset = sim::SimAssetDB::Find<sim::SimTemplateAsset>(spec->Template);
        item.Transform2D.Position = Player().Transform2D.Position + fromPlayer;
        return sim::EntityRefItem(item.EntityRef());
    }
    sim::EntityRefItem AddHeart(sim::FixedVector2 fromPlayer) { return AddItem("Heart", fromPlayer); }
    // Steps three frames first, so that a change made just before can reach the plate; each call
    // thus moves the match on. A hidden plate reads as empty, whatever text it still holds.
    std::string Read() {
        Step(3);
        const LessonPlate& plate = *FindFirst<MatchTips>()->plate;
        return plate.Object().IsActive() ? plate.before->text : "";
    }
};

TEST_F(ItemTipsTest, SpeakOfWhatIsInViewToWhoeverCanFetchIt) {
    // Far above him, it stays in the match for the whole test without being spoken of.
    AddHeart({0, 30});
    EXPECT_EQ(Read(), "");
    Player().CharacterInfo.GeneralInfo.TotalDamage = 0;
    AddHeart({-2, 0});
    EXPECT_EQ(Read(), "") << "nothing to heal";
    Player().CharacterInfo.GeneralInfo.TotalDamage = 20;
    EXPECT_EQ(Read(), "GO AND PICK UP THE HEART WITH");
    Player().CharacterInfo.GeneralInfo.IsDead = true;
    EXPECT_EQ(Read(), "");
}

// Bombs lie at 0, 0.2, 0.4 and so on up to 1.4 from the player. At each distance the tip has to
// show exactly when the key then takes the bomb up.
TEST_F(ItemTipsTest, NameTheKeyThatTakesAnItemUpWhereItDoes) {
    int told = 0;
    for (int steps = 0; steps < 8; ++steps) {
        // Set back in each round, so that bombs taken in earlier rounds don't change what is told
        // in this one.
        Preferences::Current().SetInt("ItemsTaken-Bomb", 0);
        const sim::EntityRefItem bomb = AddItem("Bomb", {sim::Fixed(steps) / 5, 0});
        const bool isTold = Read() == "PICK UP THE BOMB:";
        Press(SDL_SCANCODE_J);
        EXPECT_EQ(isTold, Player().CharacterItemInfo.IsHoldingItem()) << "at " << steps / 5.0f;
        told += isTold;
        Step(90);
        // A bomb that is still there would otherwise lie beside the next one and blur its
        // distance.
        if (sim::Item* item = Frame().GetItem(bomb)) sim::Destroy(Frame(), *item);
        Step(3);
    }
    // Both outcomes must have come up among the eight, or the comparison above would also hold for
    // a tip that shows at no distance or at each.
    EXPECT_GT(told, 2);
    EXPECT_LT(told, 8);
}

TEST_F(ItemTipsTest, LetWhoeverRunsOrJumpsThroughAHeartReadWhatToPressThere) {
    for (const bool jumps : {false, true}) {
        // Both rounds start from the same count, whatever the first has added to it.
        Preferences::Current().SetInt("match.items.Heart.seen", 2);
        Player().Transform2D.Position.X = -6;
        const sim::EntityRefItem heart = AddHeart({2, jumps ? 1 : 0});
        SetKey(SDL_SCANCODE_D, true);
        if (jumps) Press(SDL_SCANCODE_SPACE);
        Step(40);
        SetKey(SDL_SCANCODE_D, false);
        int read = 0;
        // Each reading takes three frames, so the loop covers 360 of them. More than 40 hits mean
        // that the text has stood for at least 41 * 3 = 123 frames, though not necessarily in one
        // go.
        for (int i = 0; i < 120; ++i) read += Read() == "GO AND PICK UP THE HEART WITH";
        EXPECT_GT(read, 40) << (jumps ? "jumped" : "ran");
        sim::Destroy(Frame(), *Frame().GetItem(heart));
    }
}

TEST_F(ItemTipsTest, ShowOnPhonesTheSignThatTheButtonBears) {
    Platform::Current().isMobile = true;
    const LessonPlate& plate = *FindFirst<MatchTips>()->plate;
    const InputControlManager& controls = *InputControlManager::Instance();
    AddHeart({-2, 0});
    EXPECT_EQ(Read(), "GO AND PICK UP THE HEART WITH");
    EXPECT_TRUE(plate.icon->Object().IsActive());
    EXPECT_EQ(plate.icon->sprite, controls.normalAttackSprite);
    // A heart right at the player goes before the one two units away: the text turns from fetching
    // to using, and the sign on the plate with it.
    AddHeart({0, 0});
    EXPECT_EQ(Read(), "HEAL YOURSELF WITH THE HEART:");
    EXPECT_EQ(plate.icon->sprite, controls.itemUseSprite);
}

TEST_F(ItemTipsTest, AreNeverBelowMessages) {
    Press(SDL_SCANCODE_K);
    // Without a tip on the plate its corners would prove nothing, so the test ends here if there
    // is none.
    ASSERT_EQ(Read(), "MORE SPECIALS:");
    const auto tip = FindFirst<MatchTips>()->plate->Object().GetRectangle()->WorldCorners();
    const auto message = FindFirst<ToastPlace>()->Object().GetRectangle()->WorldCorners();
    // Corners 0 and 2 are the lower left and the upper right one. The message may lie wholly to
    // the right, to the left or below; that it lies above the tip is the case left out, and it
    // fails.
    EXPECT_TRUE(message[0].x >= tip[2].x || message[2].x <= tip[0].x || message[2].y <= tip[0].y);
}

// The count goes up once when the tip has had its time, and again when he uses another special.
// The same special once more, without a direction, leaves it at 1.
TEST_F(ItemTipsTest, SpeakOfOtherSpecialsNoMoreToWhoeverHasReadOfThemAndUsesOne) {
    const auto timesKnown = [] { return Preferences::Current().GetInt("match.moves.specials"); };
    Press(SDL_SCANCODE_K);
    EXPECT_EQ(Read(), "MORE SPECIALS:");
    Step(300);
    EXPECT_EQ(timesKnown(), 1);
    Press(SDL_SCANCODE_K);
    Step(60);
    EXPECT_EQ(timesKnown(), 1);
    SetKey(SDL_SCANCODE_S, true);
    Press(SDL_SCANCODE_K);
    SetKey(SDL_SCANCODE_S, false);
    EXPECT_EQ(timesKnown(), 2);
}

// Goes through the same two steps for the dodge and then for the grab: the tip appears when the
// move would help and counts 1 after its time, and doing the move makes it 2.
TEST_F(ItemTipsTest, TellOfAMoveWhenItHelpsUntilThePlayerDoesIt) {
    const auto timesKnown = [](const char* move) {
        return Preferences::Current().GetInt("match.moves." + std::string(move));
    };
    SetKey(SDL_SCANCODE_LSHIFT, true);
    EXPECT_EQ(Read(), "DODGE:");
    SetKey(SDL_SCANCODE_LSHIFT, false);
    Step(300);
    EXPECT_EQ(timesKnown("dodge"), 1);
    SetKey(SDL_SCANCODE_LSHIFT, true);
    SetKey(SDL_SCANCODE_D, true);
    Step(10);
    SetKey(SDL_SCANCODE_LSHIFT, false);
    SetKey(SDL_SCANCODE_D, false);
    EXPECT_EQ(timesKnown("dodge"), 2);

    // Puts the two one unit apart with the player facing his rival. It is called again before the
    // grab, as they may have moved in the 300 frames between.
    const auto meet = [&] {
        Player().Transform2D.Position.X = 0;
        Rival().Transform2D.Position.X = 1;
        Player().CollisionInfo.faceDir = 1;
    };
    // Long enough for the dodge to be over and the plate to be empty, so that the next text comes
    // from the meeting.
    Step(400);
    EXPECT_EQ(Read(), "");
    meet();
    EXPECT_EQ(Read(), "THROW THEM, SHIELD OR NOT:");
    Step(300);
    EXPECT_EQ(timesKnown("grab"), 1);
    meet();
    Press(SDL_SCANCODE_U);
    Step(30);
    EXPECT_EQ(timesKnown("grab"), 2);
}

TEST_F(ItemTipsTest, LeaveTheItemInSightThatTheySpeakOf) {
    const sim::EntityRefItem heart = AddHeart({-2, 0});
    const SceneObject& plate = FindFirst<MatchTips>()->plate->Object();
    int hiddenFor = 0, mostHidden = 0;
    for (int i = 0; i < 200; ++i) {
        // The division is one of whole numbers: the heart keeps two units to the left and stands
        // at heights 0, 1, 2 and 3 for 50 frames each. That is longer than the 30 allowed below,
        // so a plate that didn't move away would be found out.
        Frame().GetItem(heart)->Transform2D.Position = Player().Transform2D.Position + sim::FixedVector2{-2, i / 50};
        Step(1);
        const Ref<SceneObject> subject = plate.GetComponent<GivesWay>()->subject;
        const bool isHidden = plate.IsActive() && subject && IsBehind(*plate.GetRectangle(), *subject);
        // Counts frames in a row, and starts again from 0 as soon as the heart is in sight.
        hiddenFor = isHidden ? hiddenFor + 1 : 0;
        mostHidden = std::max(mostHidden, hiddenFor);
    }
    EXPECT_GT(mostHidden, 0) << "it never came there";
    EXPECT_LT(mostHidden, 30);
}

TEST_F(ItemTipsTest, SayHowMuchAHeartHasHealed) {
    Player().CharacterInfo.GeneralInfo.TotalDamage = 30;
    const sim::EntityRefItem heart = AddHeart({0, 0});
    Step(1);
    // The pickup is only signalled, with no key pressed. The number told is the whole damage of 30
    // set above.
    Frame().Signals.OnItemPickup(heart, sim::EntityRefCharacter(Player().EntityRef()));
    Step(20);
    EXPECT_EQ(Read(), "HEALED: -30%");
}

TEST_F(ItemTipsTest, TellADoubleFromItsFighter) {
    const auto* second = sim::SimAssetDB::Find<sim::CreatureData>("SecondWukong");
    ASSERT_TRUE(second->CreateCharacterFor(Frame(), Frame().GetPlayerConfig(Rival()), Rival()));
    EXPECT_EQ(Read(), "THE ONE WITHOUT AN ARROW IS ONLY A DOUBLE");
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
                each.Transform2D.Position = {
                    each.EntityRef() == GameManager::GetLocalPlayer()->EntityRef() ? -3 : 3, 1};
            }
            Step(1);
            const LessonPlate& plate = *FindFirst<MatchTips>()->plate;
            // A text that stands for many frames is taken down once, as it already ends what has
            // been read; it would be added again only after another one.
            if (!plate.Object().IsActive() || read.ends_with(plate.before->text + "\n")) continue;
            read += plate.before->text + "\n";
        }
        return read;
    }
};

// The three readings share one match and go from empty over half to full. At the end the bot's bar
// is full as well, but only the player's own is spoken of.
TEST_F(BarTipsTest, TellWhatFillsThemAndWhatFor) {
    EXPECT_EQ(ReadWithBarsAt(0), "");
    EXPECT_EQ(ReadWithBarsAt(sim::Fixed::FromFloat(0.5f)),
        "HITS ON FENRIR FILL HIS YELLOW BAR\nIMOOGI'S HITS FILL HIS YELLOW BAR\n");
    EXPECT_EQ(ReadWithBarsAt(1), "YELLOW BAR FULL: GO WILD WITH\n");
}

}  // namespace
}  // namespace vorlan
