/*
 * Loads the HUD into an engine without a running match and drives its parts by hand. Most tests
 * call a part's own methods with chosen values, step the engine until layout and fading have
 * caught up, and compare texts, colours or corners on the screen. Tests that need a camera,
 * fighters or the rewards of a match add or load them themselves. Corner 0 of a rectangle is its
 * lower left one and corner 2 its upper right one.
 */
#include "engine/drawing/Camera.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"
#include "engine/platform/Platform.h"
#include "hud/HudController.h"
#include "hud/KeyHints.h"
#include "hud/MatchClock.h"
#include "hud/MatchEnding.h"
#include "hud/OwnFighter.h"
#include "hud/PauseMenu.h"
#include "hud/SessionInfo.h"
#include "hud/TargetIndicator.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/view/CameraController.h"
#include "match/view/CameraTarget.h"
#include "player/store/StoreManager.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/PlayerConfig.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/TimeGameType.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

class HudTest : public testing::Test {
protected:
    HudTest() {
        engine.assets.Open(VORLAN_CONTENT);
        // HudController sets its instance when it is created, so the scene has to be there before
        // a test asks for it.
        engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [{"template": "hud/Hud"}]})")));
        engine.Step();
    }
    void ExpectPlace(const SceneObject& icon, glm::vec2 place, float degrees) {
        EXPECT_NEAR(icon.transform.Position().x, place.x, 0.5f);
        EXPECT_NEAR(icon.transform.Position().y, place.y, 0.5f);
        const float turn = icon.transform.LocalEuler().z - degrees;
        // The remainder makes turns equal that differ by a full circle: 180 against an expected
        // -180 gives 360, and so 0.
        EXPECT_NEAR(std::remainder(turn, 360.0f), 0, 0.5f);
    }

    Engine engine;
};

TEST_F(HudTest, HandsOutEmptyCardsAndShowsWhatTheyAreTold) {
    HudController& hud = *HudController::Instance();
    // A place outside of the list gives no card instead of failing, below it as well as beyond it.
    EXPECT_EQ(hud.DeliverPortrait(-1, 0), nullptr);
    EXPECT_EQ(hud.DeliverPortrait(99, 0), nullptr);
    PortraitView* card = hud.DeliverPortrait(1, 1);
    ASSERT_TRUE(card);
    EXPECT_TRUE(card->Object().IsActiveInHierarchy());

    card->SetDamage(12.2f);
    // Damage is rounded up, so 12.2 reads as 13.
    EXPECT_EQ(card->damageText->text, "13");
    auto lifes = [&] {
        engine.Step();
        int count = 0;
        for (const auto* icon : card->lifesWrapper->GetComponentsInChildren<Graphic>())
            count += icon->colour == card->teamConfig.inGameStocksColor;
        return count;
    };
    card->SetLives(3, 3);
    EXPECT_EQ(lifes(), 3);
    card->SetLives(1, 3);
    EXPECT_EQ(lifes(), 1);
    // Delivering a card again empties its lives, although nobody has called SetLives.
    hud.DeliverPortrait(1, 0);  // the next match
    EXPECT_EQ(lifes(), 0);

    card->SetGameOver(true);
    EXPECT_FALSE(card->damage->IsActive());
    EXPECT_EQ(card->portrait->colour, card->onGameOverColor);
}

TEST_F(HudTest, DamageIsReadBesideAnyNumberOfLivesAndKnockouts) {
    // Takes the outermost edge of all graphics within the parts, as these may reach beyond their
    // wrapper: the leftmost for corner 0, the rightmost for corner 2.
    const auto edgeOf = [](const SceneObject& parts, int corner) {
        std::vector<float> edges;
        for (const auto* part : parts.GetComponentsInChildren<Graphic>())
            edges.push_back(part->Object().GetRectangle()->WorldCorners()[size_t(corner)].x);
        return corner == 0 ? std::ranges::min(edges) : std::ranges::max(edges);
    };
    for (const int count : {1, 3, 5, 8})
        for (const bool isTime : {false, true}) {
            PortraitView& card = *HudController::Instance()->DeliverPortrait(0, 0);
            if (isTime) card.SetKnockouts(count);
            else card.SetLives(count, count);
            card.SetDamage(188);
            card.SpecialAbilityEnabled(true);
            for (int i = 0; i < 30; ++i) engine.Step();  // until it rests
            // Both the damage and the charge must end before the first life or knockout begins,
            // however many of these there are.
            for (const auto& beside : {card.damage, card.specialCharge})
                EXPECT_LE(edgeOf(*beside, 2), edgeOf(*card.lifesWrapper, 0)) << count;
        }
}

TEST_F(HudTest, RowOfCardsAlwaysFitsOnTheScreen) {
    HudController& hud = *HudController::Instance();
    for (glm::ivec2 size : {glm::ivec2(1280, 720), {1024, 768}, {2400, 1080}}) {
        engine.screen = {size.x, size.y};
        // The row grows from one card to eight, and its outer edges are checked after each, as a
        // new card may shift those before it.
        for (int place = 0; place < 8; ++place) {
            hud.DeliverPortrait(place, place);
            for (int i = 0; i < 3; ++i) engine.Step();
            EXPECT_GE(hud.GetPortrait(0)->Object().GetRectangle()->WorldCorners()[0].x, 0) << size.x << " " << place;
            EXPECT_LE(hud.GetPortrait(place)->Object().GetRectangle()->WorldCorners()[2].x, float(size.x));
        }
        // The next size has to begin with a single card again.
        hud.HideAll();
    }
}

TEST_F(HudTest, OnPhonesCardsLeaveTheMiddleToJumpers) {
    Platform::Current().isMobile = true;
    // The HUD is loaded again because a component may ask for the platform when it is created, as
    // GivesWay does. The one from the fixture was made before the change.
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [{"template": "hud/Hud"}]})")));
    HudController& hud = *HudController::Instance();
    for (int place = 0; place < 4; ++place) hud.DeliverPortrait(place, place);
    for (glm::ivec2 size : {glm::ivec2(1280, 720), {1024, 768}, {2400, 1080}}) {
        engine.screen = {size.x, size.y};
        for (int i = 0; i < 3; ++i) engine.Step();
        const float pause = FindFirst<PauseMenu>()->pauseButton->Object().GetRectangle()->WorldCorners()[0].x;
        // The lower edge of the last card on each side, left and right, starting at the top of the
        // screen. Each card must lie below the one before it on its side.
        float lowest[2] = {float(size.y), float(size.y)};
        for (int place = 0; place < 4; ++place) {
            const auto corners = hud.GetPortrait(place)->Object().GetRectangle()->WorldCorners();
            // The first two cards belong to the left and the other two to the right. On a screen
            // 1280 wide, the left ones end by 448 and the right ones begin at 832 or later, before
            // the pause button.
            const bool isRight = place >= 2;
            EXPECT_GE(corners[0].x, isRight ? float(size.x) * 0.65f : 0) << size.x << " " << place;
            EXPECT_LE(corners[2].x, isRight ? pause : float(size.x) * 0.35f) << size.x << " " << place;
            EXPECT_LE(corners[2].y, lowest[isRight]) << size.x << " " << place;
            lowest[isRight] = corners[0].y;
        }
    }
}

TEST_F(HudTest, SaysWhichPowerWorksBesideTheName) {
    PortraitView& card = *HudController::Instance()->DeliverPortrait(0, 0);
    // Defence is left at 0, which makes it the power that has not been unlocked.
    card.SetPowers({.Attack = 2, .Defence = 0, .Agility = 1});
    card.SetPlayerName("Ada");
    const auto powers = [&] {
        engine.Step();
        // Checked with every reading, so that no power takes the place of the name.
        EXPECT_TRUE(card.playerName->Object().IsActiveInHierarchy());
        std::string shown;
        for (const Label* label : card.empowermentsWrapper->GetComponentsInChildren<Label>())
            shown += label->text + " ";
        return shown;
    };
    EXPECT_EQ(powers(), "");
    card.PlayEmpowermentShowAnimation(sim::TalentTreeGroupType::Defence);  // not unlocked
    EXPECT_EQ(powers(), "");
    card.PlayEmpowermentShowAnimation(sim::TalentTreeGroupType::Attack);
    // No translation is loaded here, so the label shows the key itself in capitals.
    EXPECT_EQ(powers(), "MATCH.POWERS.ATTACK ");
    card.PlayEmpowermentHideAnimation(sim::TalentTreeGroupType::Attack);
    EXPECT_EQ(powers(), "");
    card.PlayEmpowermentShowAnimation(sim::TalentTreeGroupType::Agility);
    // New powers also end the display of one that was still at work.
    card.SetPowers({});  // the next match
    EXPECT_EQ(powers(), "");
}

TEST_F(HudTest, ShowsTheClockWhenItMatters) {
    MatchClock& clock = *FindFirst<MatchClock>();
    clock.timeToChangeText = 10;
    using sim::operator""_fp;
    sim::LifeGameType lifes;
    // A match for lives shows its clock only for the last 30 seconds, so it is hidden at 30.5 and
    // appears at 30.
    lifes.ShowTimerFrom = 30;
    const sim::TimeGameType time;
    const struct {
        const sim::AbstractGameType& type;
        bool isInfinite;
        sim::Fixed timeLeft;
        const char* text;  // none while the clock is hidden
        bool isLate;
    } cases[] = {
        {time, false, 125.9_fp, "02:05", false},
        {time, true, 125, "", false},
        {lifes, false, 30.5_fp, "", false},
        {lifes, false, 30, "00:30", false},
        {time, false, 10.5_fp, "00:10", false},
        {lifes, false, 10, "00:10", true},
        {time, false, 0, "00:00", true},
    };
    sim::GameState state{};
    state.Phase = sim::GamePhase::Gameplay;
    for (const auto& [type, isInfinite, timeLeft, text, isLate] : cases) {
        state.TimeLeft = timeLeft;
        clock.ShowTimer(state, type, isInfinite);
        // A hidden clock may keep an old text, so it is read as empty.
        EXPECT_EQ(clock.timer->IsActive() ? clock.timerText->text : "", text);
        EXPECT_EQ(clock.timerText->colour == clock.timeToChangeColor, isLate) << text;
    }
    state.Phase = sim::GamePhase::GameOver;
    // Time may be left when a match ends early, but the clock must not go back to it.
    state.TimeLeft = 60;
    clock.ShowTimer(state, time, false);
    EXPECT_EQ(clock.timerText->text, "00:00");
}

// A rematch adds to what hasn't been shown yet.
TEST_F(HudTest, ShowsEachKindOfChestThatWasWon) {
    StoreManager::catalogData = CatalogData::CreateCatalog({{.ItemId = "blue"}, {.ItemId = "wooden"}});
    EndGameRewardsPopup& rewards = *FindFirst<MatchEnding>()->endGameController->rewardsPopup;
    // Two kinds are counted, not four chests: the wooden ones share a place, and what the
    // catalogue doesn't know is left out.
    EXPECT_EQ(
        rewards.ShowChests({{.ItemId = "wooden"}, {.ItemId = "blue"}, {.ItemId = "wooden"}, {.ItemId = "unknown"}}), 2);
    std::vector<std::string> counts;
    for (const SceneObject* place : rewards.chestRewardWrapper->Object().Parent()->Children())
        if (const SceneObject* count = place->IsActive() ? place->Find("Count") : nullptr)
            counts.push_back(count->GetComponent<Label>()->text);
    // A single chest bears no number. The blue one comes first, as in the catalogue, although a
    // wooden one was won before it.
    EXPECT_EQ(counts, (std::vector<std::string>{"", "×2"}));
    // The catalogue is shared by the whole program, so it must not be left to the tests that
    // follow.
    StoreManager::catalogData = {};
}

// Some of them may have brought chests before the day's last one did.
TEST_F(HudTest, WhatRematchesHaveBroughtFitsBesideTheWordThatItIsEnoughForToday) {
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [{
        "components": [{"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MatchManager"}, {"type": "GameManager"}],
        "children": [{"template": "hud/Rewards"}]}]})")));
    StoreManager::catalogData = CatalogData::CreateCatalog({{.ItemId = "blue"}, {.ItemId = "wooden"}});
    MatchManager& match = *FindFirst<MatchManager>();
    // Silver, two kinds of chests and the word about the limit all come at once, which needs the
    // most room.
    match.newRewards = {
        .Silver = 90, .Chests = {{.ItemId = "wooden"}, {.ItemId = "blue"}}, .Limit = accounts::MatchRewardLimit::Bots};
    const auto& rewards = *match.Object().GetComponentInChildren<EndGameRewardsPopup>(true);
    match.Object().GetComponentInChildren<OwnFighter>(true)->Object().SetActive(false);  // he needs a stage
    // Shown only now, when the match already has its rewards and the fighter is switched off.
    rewards.Object().SetActive(true);
    for (int i = 0; i < 3; ++i) engine.Step();
    ASSERT_TRUE(rewards.enoughWrapper->IsActiveInHierarchy());
    for (const SceneObject* won : rewards.enoughWrapper->Parent()->Children()) {
        // Hidden places take no room, so their corners don't matter.
        if (!won->IsActive()) continue;
        EXPECT_GE(won->GetRectangle()->WorldCorners()[0].x, 360) << won->name << ", where the fighter stands";
        EXPECT_LE(won->GetRectangle()->WorldCorners()[2].x, 1280) << won->name;
    }
    StoreManager::catalogData = {};
}

TEST_F(HudTest, AveragesThePingOfTheLastSeconds) {
    SessionInfo& session = *FindFirst<SessionInfo>();
    const struct {
        int count, ping;
        float delta;
        const char* text;
    } cases[] = {
        {1, 40, 0, "40"},  // before any time has passed
        {89, 40, 1 / 30.0f, "40"}, {45, 61, 1 / 30.0f, "50"}, {45, 61, 1 / 30.0f, "61"},
        {1, 99, 10, "99"},  // after a long frame
    };
    for (const auto& [count, ping, delta, text] : cases) {
        for (int i = 0; i < count; ++i) session.ShowPing(ping, delta);
        EXPECT_EQ(session.pingText->text, text);
    }
}

TEST_F(HudTest, BlendsColoursWithinTheirRange) {
    auto& label = NewObject("Number").AddComponent<Label>();
    auto object = std::make_unique<SceneObject>("Colours");
    auto& changer = object->AddComponent<ColorChanger>();
    changer.linkedText = label;
    // The ranges are given out of order on purpose, the one up to 150 before the one up to 50.
    changer.colors = {{150, glm::vec4(0), glm::vec4(3)}, {50, glm::vec4(0), glm::vec4(1)}};
    engine.Adopt(std::move(object), nullptr);
    // The share is counted from 0, not from the end of the range before: 25 / 50 of 1 is 0.5, and
    // 100 / 150 of 3 is 2. Beyond the last range its final colour stays, so 200 gives 3.
    for (auto [value, colour] : {std::pair{0, 0.0f}, {25, 0.5f}, {100, 2.0f}, {200, 3.0f}}) {
        changer.UpdateColor(value);
        EXPECT_FLOAT_EQ(label.colour.r, colour) << value;
    }
}

TEST_F(HudTest, NamesTheKeysAsTheyAreBound) {
    std::string text;
    for (auto* hint :
        HudController::Instance()->Object().Find("Main/Keys")->GetComponentsInChildren<KeyHintElement>(true))
        text += hint->key->text + ": " + hint->meaning->text + "\n";
    // Only the first two hints are compared, so others may follow them. Two keys for one action
    // share a hint.
    EXPECT_TRUE(text.starts_with("A D: match.keys.run\nSpace: match.keys.jump\n")) << text;
}

TEST_F(HudTest, PointsToFightersBeyondTheEdgeOfTheScreen) {
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    // From here the camera sees the origin in the middle of the screen, at 640, 360.
    camera.Object().transform.SetPosition({0, 0, -20});
    SceneObject& fighter = NewObject("Fighter");
    auto& indicator = fighter.AddComponent<TargetIndicator>();
    indicator.edgeBuffer = 40;
    auto iconAt = [&](glm::vec3 position) -> const SceneObject& {
        fighter.transform.SetPosition(position);
        engine.Step();
        return *indicator.Icon();
    };
    EXPECT_FALSE(iconAt({1, 1, 0}).IsActive());
    EXPECT_TRUE(iconAt({30, 0, 0}).IsActive());
    // The icon stays 40 from the edge: 1280 - 40 = 1240 on the right and 720 - 40 = 680 at the
    // top. Unturned it points to the left, so the right needs half a turn.
    ExpectPlace(iconAt({30, 0, 0}), {1240, 360}, -180);
    ExpectPlace(iconAt({0, 30, 0}), {640, 680}, -90);
    ExpectPlace(iconAt({-30, 0, 0}), {40, 360}, 0);

    SceneObject& clock = *FindFirst<MatchClock>()->timer;
    // The clock is switched on by hand, so that an icon at the upper edge has something to avoid.
    clock.SetActive(true);
    EXPECT_FALSE(iconAt({1, 1, 0}).IsActive());
    // The position is the icon's middle, so half its size is added to get its upper edge.
    const float top = iconAt({0, 30, 0}).transform.Position().y + indicator.iconSize / 2;
    EXPECT_LE(top, clock.GetRectangle()->WorldCorners()[0].y) << "both are to be read";
    indicator.Hide();
    // The fighter is beyond the edge again, yet the icon must not come back after Hide.
    EXPECT_FALSE(iconAt({30, 0, 0}).IsActive());
}

TEST_F(HudTest, CardsAndThePingFadeWhileAFighterIsBehindThem) {
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    camera.Object().transform.SetPosition({0, 0, -20});
    auto& controller = camera.Object().AddComponent<CameraController>();
    controller.SetEnabled(false);  // it would follow
    SceneObject& fighter = NewObject("Fighter");
    controller.AddTarget(fighter);
    SceneObject& ring = NewObject("Ring");  // of a lesson, which hides nobody
    // The ring is behind the card all the time. If it counted as a fighter, the card would be
    // faded at height 0, too.
    ring.transform.SetPosition({0, -3.7f, 0});
    ring.AddComponent<CameraTarget>();
    const PortraitView& card = *HudController::Instance()->DeliverPortrait(0, 0);
    // The last pair returns to the first height, to see that the card comes back after it has
    // faded.
    for (auto [height, isFaded] : {std::pair{0.0f, false}, {-3.7f, true}, {0.0f, false}}) {
        fighter.transform.SetPosition({0, height, 0});
        for (int i = 0; i < 30; ++i) engine.Step();
        EXPECT_EQ(card.Object().GetComponent<CanvasGroup>()->alpha < 0.5f, isFaded) << height;
    }

    const SessionInfo& session = *FindFirst<SessionInfo>();
    session.pingWrapper->SetActive(true);
    session.pingText->text = "17";
    for (int i = 0; i < 30; ++i) engine.Step();
    const CanvasGroup& ping = *session.sessionInfo->GetComponent<CanvasGroup>();
    EXPECT_EQ(ping.alpha, 1);
    const auto corners = session.sessionInfo->GetRectangle()->WorldCorners();
    // Turns a point on the screen back into one of the scene: unit tells how many pixels one step
    // in the scene covers. At 50 pixels, a corner 500 to the right of the middle lies at 10.
    const glm::vec3 middle = camera.WorldToScreen({}), unit = camera.WorldToScreen({1, 1, 0}) - middle;
    fighter.transform.SetPosition({(corners[0].x - middle.x) / unit.x, (corners[0].y - middle.y) / unit.y, 0});
    for (int i = 0; i < 30; ++i) engine.Step();
    // Unlike a card, which has only to fall below 0.5, the ping must vanish completely.
    EXPECT_EQ(ping.alpha, 0) << "nobody loses sight of a fighter or his name for it";
}

}  // namespace
}  // namespace vorlan
