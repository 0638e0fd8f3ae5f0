/*
 * Plays matches in the arena scene and checks what a player sees of them: views, names, cards,
 * camera, notices, results and music. The tests on the match fixture step a local match and read
 * the current frame, or write into it to bring about a situation that would be rare in play.
 * Several of them set a new request and call PlayNext first, then step until the fight is under
 * way. The tests of the pool and the camera at the end need no match and build their objects in a
 * bare engine.
 */
#include "app/VorlanManager.h"
#include "base/Files.h"
#include "hud/EndGamePopupController.h"
#include "hud/FightersBehind.h"
#include "hud/HudController.h"
#include "hud/MatchEnding.h"
#include "hud/PlayerEventHandler.h"
#include "hud/ReturnNotice.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimRunner.h"
#include "match/view/ArenaManager.h"
#include "match/view/CameraController.h"
#include "match/view/EntityTemplateViewUpdaterVorlan.h"
#include "match/view/MatchSceneTest.h"
#include "match/view/Pools.h"
#include "match/view/SimToView.h"
#include "services/rooms/RoomKeys.h"
#include "sim/character/CreatureData.h"
#include "sim/character/Transformation.h"
#include "sim/tuning/CharacterStateData.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

TEST_F(MatchSceneTest, EveryEntityWithALookHasOneViewWhereItIs) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    auto& updater = *FindFirst<EntityTemplateViewUpdaterVorlan>();
    // Counts for each entity how many frames in a row its view has been too far from its simulated
    // place.
    std::map<int, int> framesBehind;
    for (int i = 0; i < 600; ++i) {
        Step(1);
        const sim::Frame& frame = *GameManager::CurrentFrame();
        size_t count = 0;
        for (const sim::Character& character : frame.GetAllCharacters()) {
            auto* view = updater.GetTemplate(character.EntityRef());
            ASSERT_TRUE(view);
            ++count;
            const glm::vec3 way = view->Object().transform.Position() - PositionOf(character.Transform2D);
            const auto& before = static_cast<const sim::Frame&>(GameManager::Game()->PredictedPrevious());
            const sim::Character* earlier = before.GetCharacter(character.EntityRef());
            // A fighter missing from the frame before is compared with himself, so his step is
            // zero and just the fixed 0.3 is allowed.
            const glm::vec3 step =
                PositionOf(character.Transform2D) - PositionOf((earlier ? *earlier : character).Transform2D);
            // A fast fighter may trail further: with a step of 0.5 the limit is 0.3 + 2 * 0.5 =
            // 1.3 units.
            const bool isBehind = glm::length(way) > 0.3f + 2 * glm::length(step);
            int& late = framesBehind[character.EntityRef()._index];
            // One frame close enough sets the count back, so short delays don't add up over the
            // match.
            late = isBehind ? late + 1 : 0;
            EXPECT_LE(late, 11);  // a way of up to three units in one tick melts away, longer ones are shown at once
            EXPECT_FALSE(view->Object().GetComponentInChildren<ModelRenderer>(true)->pose.empty());
        }
        // Attacks and items may lack a view and then don't count, while every character must have
        // one.
        for (const sim::Attack& attack : frame.GetAllAttacks())
            count += updater.GetTemplate(attack.EntityRef()) != nullptr;
        for (const sim::Item& item : frame.GetAllItems()) count += updater.GetTemplate(item.EntityRef()) != nullptr;
        // The roots in the scene must match the views found, so a view left over from a vanished
        // entity shows up here.
        EXPECT_EQ(FindAll<EntityTemplateRootVorlan>().size(), count);
    }
    SimRunner::ShutdownAll(true);
    Step(1);
    EXPECT_TRUE(FindAll<EntityTemplateRootVorlan>().empty());
}

TEST_F(MatchSceneTest, TheDeadVanishUntilTheyComeBack) {
    ASSERT_TRUE(GameManager::SimRunning()) << log.text;
    auto isShown = [](const PlayerEventHandler& handler) {
        return handler.Object().Find("Size/Avatar")->IsActiveInHierarchy();
    };
    Ref<PlayerEventHandler> dead;
    // Two minutes at 60 steps a second. The loop ends with the first fighter found dead.
    for (int i = 0; i < 60 * 120 && !dead; ++i) {
        Step(1);
        for (auto* handler : FindAll<PlayerEventHandler>())
            if (handler->Character() && handler->Character()->CharacterInfo.GeneralInfo.IsDead) dead = handler;
    }
    ASSERT_TRUE(dead) << "nobody died in two minutes";
    EXPECT_FALSE(isShown(*dead));
    const auto& targets = CameraController::Instance()->Targets();
    // The camera must not go on framing a place where nobody is seen.
    EXPECT_EQ(std::ranges::count(targets, Ref(dead->Object())), 0);
    for (int i = 0; i < 60 * 10 && dead && dead->Character()->CharacterInfo.GeneralInfo.IsDead; ++i) Step(1);
    // Leaves the view two frames to follow the simulation before it is checked.
    Step(2);
    ASSERT_TRUE(dead);
    EXPECT_TRUE(isShown(*dead));
}

TEST_F(MatchSceneTest, OnlyTheLivingAreSeenAndOnlyTheWinnerInTheEnd) {
    // Judges by the avatar in the hierarchy, as the handler itself stays findable while its
    // fighter is hidden.
    auto shown = [] {
        std::vector<PlayerEventHandler*> handlers;
        for (auto* handler : FindAll<PlayerEventHandler>())
            if (handler->Object().Find("Size/Avatar")->IsActiveInHierarchy()) handlers.push_back(handler);
        return handlers;
    };
    for (int i = 0; i < 60 * 300 && !FindFirst<EndGamePopupController>(); ++i) {
        Step(1);
        // From here on the rule of the ending holds, which is checked after the loop, so these
        // frames are passed over.
        if (GameManager::CurrentFrame()->Global().GameState.EndgameSent) continue;
        for (const auto* handler : shown()) EXPECT_FALSE(handler->Character()->CharacterInfo.GeneralInfo.IsDead) << i;
    }
    const auto* end = FindFirst<EndGamePopupController>();
    ASSERT_TRUE(end) << "nobody won in five minutes";
    // Gives the scene a second to set up the picture of the winner.
    Step(60);
    ASSERT_EQ(shown().size(), 1);
    const PlayerEventHandler& winner = *shown()[0];
    EXPECT_FALSE(winner.Character()->CharacterInfo.GeneralInfo.IsGameOver);
    constexpr float Breath = 0.03f;  // moves his middle by so much at most
    const glm::vec3 place = winner.Object().Find("Size/Avatar")->transform.Position();
    // His avatar has to stand where the results expect it, apart from the small movement of
    // breathing.
    EXPECT_LT(glm::distance(place, end->winnerPreview->transform.Position()), Breath);

    Step(200);  // then come the results, and who wants another match: bots always do
    // One row for each of the three fighters, and the spare rows stay hidden.
    EXPECT_EQ(std::ranges::count_if(end->portraits, [](const auto& row) { return row->Object().IsActive(); }), 3);
    const int seat = winner.Character()->CharacterInfo.GeneralInfo.RoomIndex;
    // A seat beyond the rows makes at() throw, which fails the test instead of reading past the
    // end.
    EXPECT_TRUE(end->portraits.at(size_t(seat))->winnerWrapper->IsActive()) << "in the row of his place in the room";
    const auto all = end->rematchWrapper->GetComponentsInChildren<RematchTextElement>();
    std::vector<bool> wishes;
    for (const auto* wish : all) wishes.push_back(wish->wantsToRematch->IsActive());
    // The player has asked for nothing yet, while both bots already wish for a rematch.
    EXPECT_EQ(wishes, (std::vector{false, true, true}));

    auto leave = [](int place) {
        GameManager::Instance()->PlayerLeftAfterMatch.Call({.Properties = {{PlayerKeys::RoomIndex, place}}});
    };
    // The same message means different things before and after the shutdown: place 1 leaves while
    // the match still stands, place 2 when it is gone.
    leave(1);
    SimRunner::ShutdownAll(true);
    leave(2);
    EXPECT_TRUE(all[1]->hasGoneOn->IsActive());
    EXPECT_FALSE(all[2]->hasGoneOn->IsActive()) << "he is on his way to the rematch";
}

// Looks at the border and the drawing order: the local fighter has a border and lies nearer than
// the others, until the phase says that the match is over.
TEST_F(MatchSceneTest, ThePlayersOwnFighterStandsOutUntilTheMatchIsDecided) {
    auto planeOf = [](const PlayerEventHandler& view) {
        return view.Object().GetComponentInChildren<DrawingPlane>(true);
    };
    const DrawingPlane* own = nullptr;
    for (const auto* view : FindAll<PlayerEventHandler>())
        if (view->IsLocalPlayer()) own = planeOf(*view);
    ASSERT_TRUE(own);
    EXPECT_GT(own->border.a, 0);
    // The own plane is known by now, so each of the others can be compared with it.
    for (const auto* view : FindAll<PlayerEventHandler>()) {
        if (view->IsLocalPlayer()) continue;
        EXPECT_EQ(planeOf(*view)->border.a, 0) << view->Object().name;
        EXPECT_LT(planeOf(*view)->nearness, own->nearness) << view->Object().name;
    }
    // The phase is written straight into the current frame. A step of zero seconds then lets the
    // views react without playing on.
    static_cast<sim::Frame&>(GameManager::Game()->Current()).Global().GameState.Phase = sim::GamePhase::GameOver;
    engine.Step(0);
    EXPECT_EQ(own->border.a, 0);
}

// Whoever's line has hung sees both at once.
TEST_F(MatchSceneTest, ThePictureOfTheWinnerRestsAfterTheLastBlow) {
    static_cast<sim::Frame&>(GameManager::Game()->Current()).Global().GameState.Phase = sim::GamePhase::GameOver;
    CameraController& camera = *CameraController::Instance();
    // The strongest shake comes just before the winner is shown, so a shake that outlived the
    // change would move the camera off its place.
    camera.SetShakeIntensity(100);
    ArenaManager::Instance()->ShowWinner();
    engine.Step(0);
    // Compared exactly, since even a small remainder of the shake would be seen in a still
    // picture.
    EXPECT_EQ(camera.Object().transform.LocalPosition(), ArenaManager::Instance()->onGameEndedCameraPosition);
}

// A match of one player and one bot with long names that easily cover each other. The bot passes
// for a player unless a test says otherwise, and both fighters can be put anywhere.
class NamesTest : public MatchSceneTest {
protected:
    NamesTest() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus"}}, 300) {
        // The conditional picks the pointer to assign, so each view ends up in one of the two.
        for (auto* each : FindAll<PlayerEventHandler>()) (each->IsLocalPlayer() ? own : rival) = each;
        for (auto* each : {own, rival}) {
            each->playerConfig.UserName = "Wolfgang Amadeus";
            each->playerConfig.BotConfig.HideBotInformation = true;
        }
    }
    // Gives the fighter in the current frame to be changed, so that what a test writes there is
    // what the next step starts from.
    static sim::Character& FighterOf(const PlayerEventHandler& view) {
        auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
        return *frame.GetCharacter(view.Character()->EntityRef());
    }
    static const Label& NameOf(const PlayerEventHandler& view) {
        return *view.Object().GetComponentInChildren<CharacterHUDElement>()->playerName;
    }
    // Says how often the rival's name began to come or go.
    int HoldRivalAt(sim::FixedVector2 way) {
        // Counts the moments when the alpha starts to change after resting: 1, 0.8, 0.4, 0, 0 is
        // one turn, but 1, 0.8, 0.8, 0.4 is two. Flickering therefore shows as a higher number.
        int turns = 0;
        float before = NameOf(*rival).tint.a;
        bool wasMoving = false;
        // Both are put back before each of the 90 steps, since gravity and the bot would move them
        // away.
        for (int i = 0; i < 90; ++i) {
            FighterOf(*own).Transform2D.Position = {0, 1};
            FighterOf(*rival).Transform2D.Position = sim::FixedVector2{0, 1} + way;
            Step(1);
            const float alpha = NameOf(*rival).tint.a;
            const bool isMoving = alpha != before;
            turns += isMoving && !wasMoving;
            wasMoving = isMoving;
            before = alpha;
        }
        return turns;
    }

    PlayerEventHandler *own = nullptr, *rival = nullptr;
};

TEST_F(NamesTest, FadeOnceWhileTheyWouldLieOnSomebodyElse) {
    using sim::operator""_fp;
    // The cases build on each other: each begins with the alpha the one before has left, so the
    // second "far away" checks that a hidden name returns. The way is added to the player's place
    // at {0, 1}, so the last case puts the rival at a height of 6.
    const struct {
        const char* where;
        sim::FixedVector2 way;
        float alpha;
    } cases[] = {
        {"far away", {4, 0}, 1},
        {"beside him, name on name", {0.5_fp, 0}, 0},
        {"far away again", {4, 0}, 1},
        {"below him, name on his body", {0, -1.5_fp}, 0},
        {"above him", {0, 2}, 1},
        {"behind the clock", {0, 5}, 0},
    };
    for (const auto& [where, way, alpha] : cases) {
        // A name that already stands as it should doesn't turn at all, so zero is fine as well.
        EXPECT_LE(HoldRivalAt(way), 1) << where;
        EXPECT_EQ(NameOf(*rival).tint.a, alpha) << where;
        // The player's own name stays in full, whichever of the two covers the other.
        EXPECT_EQ(NameOf(*own).tint.a, 1) << where;
    }
}

// A bot has fought for him while his line was lost, and somebody's arrow lay on his name.
TEST_F(NamesTest, WhoeverComesBackInCloseCombatIsNamed) {
    using sim::operator""_fp;
    // Near enough that names and bodies overlap, which would hide a name that has no precedence.
    const sim::FixedVector2 closeBy{0, 0.3_fp};
    HoldRivalAt(closeBy);
    FighterOf(*own).CharacterInfo.CharacterBotInfo.IsBot = true;
    // Three frames without time show him as a bot while the rival still covers him.
    for (int i = 0; i < 3; ++i) engine.Step(0);
    HoldRivalAt(closeBy);
    EXPECT_EQ(NameOf(*own).tint.a, 1);
}

TEST_F(NamesTest, OnlyThoseKnownAsBotsBearTheirSign) {
    // Returns null for a hidden icon, whatever sprite it still holds.
    const auto signOf = [](const PlayerEventHandler& view) {
        const Image& icon = *view.Object().GetComponentInChildren<CharacterHUDElement>()->icon;
        return icon.IsActiveAndEnabled() ? icon.sprite.Get() : nullptr;
    };
    Step(1);
    EXPECT_EQ(signOf(*rival), nullptr) << "he passes for a player";
    // The same bot is now known as one, and nothing else has changed.
    rival->playerConfig.BotConfig.HideBotInformation = false;
    Step(1);
    EXPECT_EQ(signOf(*own), nullptr);
    ASSERT_TRUE(signOf(*rival));
    EXPECT_EQ(signOf(*rival), VorlanManager::Instance()->botPlayerIconSprite.Get());
    // The simulation steers the player's fighter as a bot, and even with nothing to hide the sign
    // must stay away.
    FighterOf(*own).CharacterInfo.CharacterBotInfo.IsBot = true;
    own->playerConfig.BotConfig.HideBotInformation = false;
    engine.Step(0);
    EXPECT_EQ(signOf(*own), nullptr) << "it only stands in for him while his line hangs";
}

TEST_F(NamesTest, BordersTellWhatSomebodyHasPaidWhereContentHasAny) {
    VorlanManager& root = *VorlanManager::Instance();
    // One range with both ends included; the sprite is just a picture that is at hand.
    root.playerIconConfig = {{.minValue = 100, .maxValue = 499, .sprite = root.botPlayerIconSprite}};
    CharacterHUDElement& tag = *own->Object().GetComponentInChildren<CharacterHUDElement>();
    // The test hangs its own image on the tag, so the check doesn't depend on the content having
    // one.
    tag.border = NewObject("Border").AddComponent<Image>();
    // Tries both ends and their neighbours: 99 and 500 lie outside, 100 and 499 inside.
    for (const uint32_t paid : {99u, 100u, 499u, 500u}) {
        tag.UpdateUsingConfig(nullptr, paid, "Ada", "");
        EXPECT_EQ(tag.border->Object().IsActive(), paid == 100 || paid == 499) << paid;
    }
}

TEST_F(NamesTest, ArrowsAreThoseOfTheCardWhereItHasAny) {
    CharacterHUD& hud = *own->Object().GetComponent<CharacterHUD>();
    const TargetIndicator& beyond = *own->Object().GetComponent<TargetIndicator>();
    // The arrow is made by hand and given to the tag before the first update, so both updates
    // write to the same image.
    SceneObject& sign = NewObject("Arrow");
    sign.AddComponent<Rectangle>();
    auto& arrow = sign.AddComponent<Image>();
    own->Object().GetComponentInChildren<CharacterHUDElement>()->arrow = arrow;
    hud.UpdateHud(*own->Character(), "Ada", false);
    // As long as the card has no picture, the arrow gets none, and the sign beyond the screen
    // falls back to the one of the HUD.
    EXPECT_FALSE(arrow.sprite);
    EXPECT_EQ(beyond.TargetIconOffScreen.Get(), hud.targetIndicatorSprite.Get());
    // Gives the card a picture and keeps the same one for comparison; which picture it is doesn't
    // matter.
    const Ref<Sprite> picture = hud.playerPortraitView->arrowImage = VorlanManager::Instance()->botPlayerIconSprite;
    hud.UpdateHud(*own->Character(), "Ada", false);
    EXPECT_EQ(arrow.sprite.Get(), picture.Get());
    EXPECT_EQ(beyond.TargetIconOffScreen.Get(), picture.Get());
}

TEST_F(MatchSceneTest, WhoeverComesBackSeesLostLivesToo) {
    CharacterHUD& hud = *FindFirst<PlayerEventHandler>()->Object().GetComponent<CharacterHUD>();
    PortraitView& card = *hud.playerPortraitView;
    // A copy, so the lost lives are seen by the HUD alone and the match goes on unchanged.
    sim::Character fighter = *FindFirst<PlayerEventHandler>()->Character();
    const int atStart = fighter.CharacterInfo.GeneralInfo.Lifes;
    // With a single life at the start there would be no lost one to look for.
    ASSERT_GT(atStart, 1);
    // Empties the row as if the card had never seen the fighter with his full lives.
    card.EmptyLives();
    engine.Step(0);
    fighter.CharacterInfo.GeneralInfo.Lifes = 1;
    hud.UpdateHud(fighter, "Ben", false);
    const auto lives = card.lifesWrapper->GetComponentsInChildren<Graphic>();
    // Lost lives keep their sign: whoever began with three and has one left sees three, of which
    // one is lit.
    EXPECT_EQ(int(lives.size()), atStart);
    const auto isLit = [&](const Graphic* life) { return life->colour == card.teamConfig.inGameStocksColor; };
    EXPECT_EQ(std::ranges::count_if(lives, isLit), 1);
}

TEST_F(MatchSceneTest, KeysAreNeverNamedAcrossAFighter) {
    // A new request with two players and no items, so that nothing else gets in the way of the
    // keys.
    LocalMatch::Request = {.Players = {"Thor", "Spartacus"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    const SceneObject& keys = *HudController::Instance()->Object().Find("Main/Keys");
    // A reference, so the loop reads the value of the moment and not that of the start.
    const float& alpha = keys.GetComponent<CanvasGroup>()->alpha;
    // Nobody stands there yet, so the keys must be seen in full first.
    EXPECT_EQ(alpha, 1);
    int hidden = 0;
    for (int i = 0; i < 60; ++i) {
        auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
        // Put back before each step, as he would fall on from there.
        frame.GetCharacter(GameManager::GetLocalPlayer()->EntityRef())->Transform2D.Position = {0, -7};
        Step(1);
        const bool isBehind = FightersBehind(*keys.GetRectangle()) > 0;
        // Counts the frames in a row in which a fighter is behind the keys; the first twelve are
        // left for fading out.
        hidden = isBehind ? hidden + 1 : 0;
        if (hidden > 12) EXPECT_EQ(alpha, 0) << i;
    }
    // Without this the test would pass even if the fighter never reached the keys and alpha was
    // never compared.
    EXPECT_GT(hidden, 12) << "he never came there";
}

TEST_F(MatchSceneTest, WhoIsKnockedAwayStaysInThePicture) {
    int inFlight = 0, unseen = 0;
    // Counts the frames of flight and, among them, those whose place lies outside 0 to 1 of the
    // viewport. The dead don't count, as nobody is meant to see them.
    const auto watch = [&](const sim::Character& character, const PlayerEventHandler& view) {
        if (character.CharacterInfo.GeneralInfo.IsDead || !character.CharacterInfo.IsInKnockbackFlying()) return;
        const glm::vec3 seen = Camera::Main()->WorldToViewport(view.Object().transform.Position());
        ++inFlight;
        unseen += seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1;
    };
    // Only bots fight here, so the pairs below differ in their fighters alone.
    LocalMatch::Request.Players.clear();
    for (const std::string fighter : {"Thor", "Anubis", "Cupid", "Fenrir"})
        for (const std::string rival : {"Spartacus", "Athena", "Raijin"}) {
            LocalMatch::Request.Bots = {fighter + ":hard", rival + ":hard"};
            FindFirst<LocalMatch>()->PlayNext();
            // A minute for each of the twelve pairs, 43200 steps in total.
            for (int i = 0; i < 60 * 60; ++i) {
                Step(1);
                for (const auto* view : FindAll<PlayerEventHandler>())
                    if (const sim::Character* character = view->Character()) watch(*character, *view);
            }
        }
    // Too few flights would make the share below a matter of chance.
    ASSERT_GT(inFlight, 1500);
    std::printf("%d of %d frames of flight out of the picture\n", unseen, inFlight);
    // A few frames may be lost to the camera's smoothing: of 2000 in flight, at most 199 may lie
    // outside.
    EXPECT_LT(unseen, inFlight / 10);
}

// A body is wider than its feet.
TEST_F(MatchSceneTest, NobodyIsSeenToStandOnAir) {
    LocalMatch::Request = {.Players = {"Thor", "Spartacus"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(400);
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Character& player = *frame.GetCharacter(GameManager::GetLocalPlayer()->EntityRef());
    const auto& colliders = frame.Map()->StaticColliders;
    // Takes the upper right corner of the first ground collider, which is the edge he will stand
    // on.
    const sim::FixedVector2 end =
        std::ranges::find(colliders, sim::SimLayer::Ground, &sim::SimStaticCollider::Layer)->Max;
    const sim::FixedVector2 half = player.DynamicBody.Shape.BoxExtents;
    // The others stand far behind him at first and then close by, as the place of his neighbours
    // must not change how he is drawn.
    for (const sim::Fixed behind : {sim::Fixed(4), sim::Fixed(1) / 2}) {
        // His box overlaps the edge by a twentieth of a unit and starts a twentieth above it, so
        // he lands on his last bit of ground with his middle already over the air.
        player.Transform2D.Position = end + sim::FixedVector2{half.X - sim::Fixed(1) / 20, half.Y + sim::Fixed(1) / 20};
        for (int i = 0; i < 60; ++i) {
            // The others are held in place before every step, or they would come to fight him.
            for (sim::Character& each : frame.GetAllCharacters())
                if (&each != &player) each.Transform2D.Position = end + sim::FixedVector2{-behind, half.Y};
            Step(1);
        }
        // The simulation has to agree that he stands, or the drawn place would be that of a
        // falling fighter.
        ASSERT_TRUE(player.CollisionInfo.below);
        // The drawn body has to be moved back to the edge, within 0.05, although the simulated
        // middle lies nearly half a body beyond it.
        for (const auto* view : FindAll<PlayerEventHandler>())
            if (view->IsLocalPlayer())
                EXPECT_LT(view->Object().Find("Size")->transform.Position().x, end.X.ToFloat() + 0.05f);
    }
}

TEST_F(MatchSceneTest, WhoHasLostALifeReadsWhoStruckHim) {
    LocalMatch::Request = {.Players = {"Thor", "Anubis"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    const ReturnNotice& notice = *FindFirst<ReturnNotice>();
    // Lets the player fall out of the arena, returns what the notice says and waits until he is
    // back, so that the next call begins with a living fighter.
    auto readAfterFall = [this, &notice](bool isStruck) {
        auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
        sim::Character& player = *frame.GetCharacter(GameManager::GetLocalPlayer()->EntityRef());
        // Cleared first, so that a blow from the fight before doesn't count as the cause.
        player.Fields.HitByLastCharacter = sim::EntityRefCharacter::None();
        for (const sim::Character& each : frame.GetAllCharacters())
            if (isStruck && frame.GetPlayerConfig(each).Character == "Anubis")
                player.Fields.HitByLastCharacter = each.EntityRef();
        player.Transform2D.Position = {0, -9};
        for (int i = 0; i < 300 && !notice.back->Object().IsActive(); ++i) Step(1);
        // Copied before the wait, since the label may change once he is back.
        const std::string read = notice.felledBy->text;
        for (int i = 0; i < 600 && GameManager::GetLocalPlayer()->CharacterInfo.GeneralInfo.IsDead; ++i) Step(1);
        return read;
    };
    EXPECT_EQ(readAfterFall(true), "HIT BY ANUBIS");
    EXPECT_EQ(readAfterFall(false), "YOU FELL");
}

// An owl is gone soon, and Imoogi another one.
TEST_F(MatchSceneTest, WhoStruckHimIsNamedThoughHeHasChangedOrHisCreatureIsGone) {
    LocalMatch::Request = {.Mode = "time", .Players = {"Thor"}, .Bots = {"Athena", "Imoogi"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    const ReturnNotice& notice = *FindFirst<ReturnNotice>();
    // Fetched anew at each use, because the current frame is a different one after a step.
    const auto frame = []() -> sim::Frame& { return static_cast<sim::Frame&>(GameManager::Game()->Current()); };
    const auto find = [&](const char* fighter) -> sim::Character& {
        for (sim::Character& each : frame().GetAllCharacters())
            if (frame().GetPlayerConfig(each).Character == fighter) return each;
        // A reference can't be empty, so a missing fighter ends the test with his name.
        throw std::runtime_error(fighter);
    };
    // Waits until the player lives, then puts him high above the ground, stunned and in flight,
    // with this striker as the last to have hit him. The two steps let the views take note of the
    // striker while he is still there.
    const auto strike = [&](const sim::Character& striker) {
        for (int i = 0; i < 600 && find("Thor").CharacterInfo.GeneralInfo.IsDead; ++i) Step(1);
        sim::Character& player = find("Thor");
        player.Transform2D.Position = {0, 12};
        player.CharacterInfo.StunnedInfo.StunnedFrames = 100;
        player.CharacterInfo.PrimaryAnimState = sim::PrimaryAnimState::KnockBackLoop;
        player.Fields.HitByLastCharacter = striker.EntityRef();
        Step(2);
    };
    const auto readAfterFall = [&] {
        find("Thor").Transform2D.Position = {0, -14};
        for (int i = 0; i < 300 && !notice.back->Object().IsActive(); ++i) Step(1);
        return notice.felledBy->text;
    };
    const auto* owl = sim::SimAssetDB::Find<sim::CreatureData>("Owl");
    // The same creature appears twice: once called by Athena, whose name is then read, and once on
    // its own.
    for (const bool isCalled : {true, false}) {
        sim::Character* creature = isCalled ? owl->CreateCharacterFor(frame(), {}, find("Athena"))
                                            : owl->CreateCharacter(frame(), {}, sim::CharacterRole::Extra);
        strike(*creature);
        // So much damage takes the creature out before the player falls, so the notice has to
        // remember who it was.
        creature->CharacterInfo.GeneralInfo.TotalDamage = 1000;
        Step(2);
        EXPECT_EQ(readAfterFall(), isCalled ? "HIT BY ATHENA" : "HIT BY A CREATURE");
    }

    sim::Character& imoogi = find("Imoogi");
    strike(imoogi);
    // Read once before the change, so that the later check shows that the name stays the same.
    EXPECT_EQ(readAfterFall(), "HIT BY IMOOGI");
    sim::CharacterStateTransformationInfo turn;
    turn.Character.Guid = "ImoogiDragonProperties";
    // The change is set for the frames from now on, counted from the age of his present state, so
    // that it can happen at once.
    turn.FrameData = {imoogi.CharacterState.FramesAlive, imoogi.CharacterState.FramesAlive + 2};
    ASSERT_TRUE(sim::CheckAndExecuteTransformation(frame(), turn, imoogi));
    Step(20);
    // The notice must still be open, or the text below would be a leftover nobody sees.
    ASSERT_TRUE(notice.back->Object().IsActive());
    EXPECT_EQ(notice.felledBy->text, "HIT BY IMOOGI");
}

// The room's host says where bots stand, and may say anything.
TEST_F(MatchSceneTest, ResultsHaveARowForABotWithoutAPlace) {
    sim::SimGame& match = *GameManager::Game();
    // Both the verified and the predicted frame are changed, so that neither brings the old values
    // back into the other.
    for (sim::SimFrameBase* each : {&match.Verified(), &match.Predicted()}) {
        auto& frame = static_cast<sim::Frame&>(*each);
        for (sim::Character& fighter : frame.GetAllCharacters())
            if (fighter.Fields.Player.IsNone()) fighter.CharacterInfo.GeneralInfo.RoomIndex = -1'000'000'000;
        // Ends the match without a fight, with the impossible places already set.
        frame.Global().GameState.ForceGameEnd = true;
    }
    // Ten seconds, enough for the ending to run through to the results.
    Step(600);
    const auto* end = FindFirst<EndGamePopupController>();
    ASSERT_TRUE(end);
    // All three fighters have a row, although two of them name a place that no row can have.
    EXPECT_EQ(std::ranges::count_if(end->portraits, [](const auto& row) { return row->Object().IsActive(); }), 3);
}

// Of two rivals with three lives he may strike out five.
TEST_F(MatchSceneTest, ResultsTellOfEveryKnockout) {
    // Reads the knockouts as a player would: from the number if one is shown, and otherwise by
    // counting the signs in the colour of a knockout.
    const auto read = [](int knockouts) {
        EndGamePopupPortrait& row = *FindFirst<MatchEnding>()->endGameController->portraits[0];
        // Works on a copy, so the match itself keeps its count.
        sim::Character fighter = *FindFirst<PlayerEventHandler>()->Character();
        fighter.CharacterInfo.GeneralInfo.TotalKills = knockouts;
        row.UpdatePortrait(fighter, std::nullopt, true, std::nullopt);
        if (row.killsAmount->Object().IsActive()) return std::stoi(row.killsAmount->text);
        return int(std::ranges::count_if(row.killsImages,
            [&](const auto& sign) { return sign->Object().IsActive() && sign->colour == row.killColor; }));
    };
    // From none to more than one rival has lives. Each round uses the same row, so signs of the
    // round before would be noticed.
    for (int knockouts : {0, 2, 3, 5}) EXPECT_EQ(read(knockouts), knockouts);
}

TEST_F(MatchSceneTest, MusicGivesWayToTheFanfareAndReturnsWithTheNextMatch) {
    // The banks are loaded by hand, and value() throws if a file can't be read.
    for (const char* bank : {"/sounds/game.bank.json", "/sounds/surroundings.bank.json"})
        SoundBanks::Current().Load(bank, ReadTextFile(VORLAN_CONTENT + std::string(bank)).value());
    const ArenaManager& arena = *ArenaManager::Instance();
    // The second round begins while the fanfare of the first is playing, and so shows that a new
    // match stops it and brings the music back.
    for (int match = 0; match < 2; ++match) {
        FindFirst<LocalMatch>()->PlayNext();
        Step(2);
        EXPECT_TRUE(arena.bankAudioManager->IsPlaying());
        EXPECT_FALSE(arena.bankEndGameAudioManager->IsPlaying());
        // Raised directly, as the sounds follow the event and no match has to be played to its
        // end.
        sim::EventGameEnded().Raise(nullptr);
        EXPECT_FALSE(arena.bankAudioManager->IsPlaying());
        EXPECT_TRUE(arena.bankEndGameAudioManager->IsPlaying());
    }
}

TEST(PoolManagerTest, CopiesComeBackAndAreHandedOutOnce) {
    Engine engine;
    auto& pools = NewObject("Pools").AddComponent<PoolManager>();
    auto& spark = NewObject("Spark").AddComponent<PoolElement>();
    spark.poolName = "Hit";
    // Asks for a copy at a fixed place each time and returns its address, so that copies can be
    // told apart.
    auto take = [&] { return &pools.GetPooledObject(spark, nullptr, {1, 2, 0}, {1, 0, 0, 0}, true); };
    PoolElement* first = take();
    EXPECT_EQ(first->PoolName(), "Spark-Hit");
    EXPECT_EQ(first->Object().transform.Position(), glm::vec3(1, 2, 0));
    // Given back twice on purpose: the pool may keep it once only, or the two requests below would
    // both get the same object.
    pools.PoolObject(*first);
    pools.PoolObject(*first);
    EXPECT_FALSE(first->Object().IsActive());
    // The first request gets the returned copy, and the second has to get another one, as the
    // first is in use again.
    EXPECT_EQ(take(), first);
    EXPECT_NE(take(), first);
}

// A camera without offset and with hardly any smoothing, so that a single step brings it to its
// goal and places can be compared with plain numbers.
class CameraControllerTest : public testing::Test {
protected:
    CameraControllerTest() {
        camera.positionSmoothTime = camera.zoomInSmoothTime = camera.zoomOutSmoothTime = 0.001f;
        camera.offset = {0, 0, 0};
        camera.staticFocusArea = {10, 6};
        camera.staticFocusAreaOffset = {0, 0};
    }
    // Removes the targets of the case before, adds new ones at z 0 and returns where the camera
    // stands after a tenth of a second.
    glm::vec3 PlaceFor(std::vector<glm::vec2> targets) {
        camera.RemoveAllTargets();
        for (glm::vec2 place : targets) {
            SceneObject& target = NewObject("target");
            target.transform.SetPosition(glm::vec3(place, 0));
            // Each target is added twice, since a second entry must change neither the centre nor
            // the distance.
            camera.AddTarget(target);
            camera.AddTarget(target);
        }
        engine.Step(0.1f);
        return camera.Object().transform.Position();
    }

    Engine engine;
    CameraController& camera = NewObject("Camera").AddComponent<CameraController>();
};

TEST_F(CameraControllerTest, FramesWhoeverIsThere) {
    // The distances follow one line: a spread of d puts the camera at -4.5 - 15.5 * d / 20, so 10
    // gives -12.25 and 20 gives -20. A height of 2 counts as 3.8. For targets at 0 and 20 the
    // centre would be 10, but it is held at 2.5.
    const struct {
        std::vector<glm::vec2> targets;
        glm::vec3 place;
    } cases[] = {
        {{}, {0, 0, -7.5f}}, {{{9, 2}}, {9, 2, -7.5f}},  // alone: not held back by the focus area
        {{{-5, 0}, {5, 0}}, {0, 0, -12.25f}},            // half of the way between the least and the most
        {{{-10, 0}, {10, 0}}, {0, 0, -20}},
        {{{0, 0}, {20, 0}}, {2.5f, 0, -20}},                     // the centre stays within, the distance counts in full
        {{{0, -1}, {0, 1}}, {0, 0, -4.5f - 15.5f * 3.8f / 20}},  // heights count more
    };
    for (const auto& each : cases) {
        glm::vec3 place = PlaceFor(each.targets);
        // Smoothing comes close to the goal without quite reaching it, hence the small tolerance.
        EXPECT_LT(glm::length(place - each.place), 0.01f) << each.targets.size() << ": " << place.x << " " << place.z;
    }
}

TEST_F(CameraControllerTest, TiltsOnFromWhereAnotherShotLeftIt) {
    // Stands for a shot that has left the camera tilted by 20 degrees.
    camera.Object().transform.SetLocalEuler({-20, 0, 0});
    engine.Step();
    // After one step it is still within a degree of that, so there is no jump.
    EXPECT_NEAR(camera.Object().transform.LocalEuler().x, -20, 1);
    // Four seconds, by which time the tilt has to be gone.
    for (int i = 0; i < 60 * 4; ++i) engine.Step();
    EXPECT_NEAR(camera.Object().transform.LocalEuler().x, 0, 0.1f);
}

TEST_F(CameraControllerTest, StrongerShakesReplaceWeakerOnes) {
    // A request of 100 reads as 2, and the weaker one after it changes nothing.
    camera.SetShakeIntensity(100);
    EXPECT_FLOAT_EQ(camera.ShakeIntensity(), 2);
    camera.SetShakeIntensity(1);
    EXPECT_FLOAT_EQ(camera.ShakeIntensity(), 2);
    // Half a second takes 0.5 off, so the shake fades by one each second.
    engine.Step(0.5f);
    EXPECT_FLOAT_EQ(camera.ShakeIntensity(), 1.5f);
    // Now 3 is more than the 1.5 that is left and takes over, reading as 0.06: a fiftieth of the
    // request, as 2 was of 100.
    camera.SetShakeIntensity(3);
    EXPECT_FLOAT_EQ(camera.ShakeIntensity(), 0.06f);
}

}  // namespace
}  // namespace vorlan
