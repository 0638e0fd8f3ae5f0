/*
 * Plays matches against bots by holding a key that walks the player over the edge, and checks what
 * follows: watching on, results, leaving and a rematch. The tests step the engine until a
 * condition holds or a limit is reached, and then look at the objects of the HUD. The limits keep
 * a condition that never comes from hanging the run.
 */
#include "engine/drawing/Camera.h"
#include "hud/MatchEnding.h"
#include "hud/MatchExit.h"
#include "hud/OutNotice.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/view/ArenaManager.h"
#include "match/view/MatchSceneTest.h"
#include "ui/VorlanButton.h"

namespace vorlan {
namespace {

class BotsAlone : public MatchSceneTest {
protected:
    BotsAlone() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy", "Anubis:easy"}}, 60) {}
};

TEST_F(BotsAlone, AreWatchedUntilThePlayerWantsToKnowHowItEnds) {
    // Gives the engine's seconds that passed until the condition held. If it never did, the result
    // is at least the longest time, which is why the callers compare with less than that.
    auto secondsUntil = [&](float longest, auto condition) {
        float seconds = 0;
        for (; seconds < longest && !condition(); seconds += engine.time.delta) engine.Step();
        return seconds;
    };
    const OutNotice& out = *FindFirst<OutNotice>();
    const MatchEnding& ending = *FindFirst<MatchEnding>();
    auto isOut = [&] { return out.toResults->IsActive(); };
    auto areResultsShown = [&] { return ending.endGameController->Object().IsActive(); };
    auto matchTime = [] { return GameManager::MatchTime().ToFloat(); };

    SetKey(SDL_SCANCODE_A, true);  // over the edge, again and again
    ASSERT_LT(secondsUntil(60, isOut), 60);
    const float outAt = matchTime();
    // For up to 3 seconds the match's clock has to advance as far as the engine's, so the rest
    // isn't sped up before the player asks for it.
    const float watched = secondsUntil(3, areResultsShown);
    EXPECT_NEAR(matchTime() - outAt, watched, 0.2f) << "at its own pace";
    EXPECT_FALSE(out.cover->Object().IsActive());

    Press(SDL_SCANCODE_RETURN);
    EXPECT_TRUE(out.cover->Object().IsActive());
    // Of three fighters he fell first, which makes him third.
    EXPECT_TRUE(out.place->text.ends_with("3")) << out.place->text;
    EXPECT_LT(secondsUntil(30, areResultsShown), 6);
}

TEST_F(BotsAlone, AreLeftForGoodByWhoeverGivesUp) {
    FrameSetup& memory = *FrameSetup::Instance();
    for (const auto& [played, isKept] : {std::pair{"den", false}, {"with bots", true}}) {
        // Set anew in each round, since giving up in "den", the remembered room, makes the data
        // invalid. Giving up in a room of another name must leave it alone.
        memory.FrameData() = {.LastRoom = "den", .LastClientId = "his", .RoomType = RoomTypes::QuickMatch};
        MatchManager::Instance()->roomName = played;
        FindAll<MatchExit>(true).at(0)->OnGiveUpClick();
        EXPECT_EQ(memory.FrameData().IsValid(), isKept) << played;
    }
}

TEST_F(BotsAlone, AreLeftForAFriendOnlyByWhoeverSaysSo) {
    MatchExit& exit = *FindAll<MatchExit>(true).at(0);
    int visits = 0;
    bool isFriendThere = true;
    auto ask = [&] {
        exit.Object().SetActive(true);
        exit.LeaveTo([&] { ++visits; }, "", [&] { return isFriendThere; });
        Step(1);
    };
    auto answer = [&](const std::string& button) {
        // Each answer needs a question of its own, so the window is opened again first.
        ask();
        exit.question->Find("Panel/Buttons/" + button)->GetComponent<VorlanButton>()->Click();
    };

    // The condition is false from the start here, so the window has to close by itself; with a
    // friend there it must still be asking after as many steps.
    isFriendThere = false;
    ask();
    Step(60);
    EXPECT_FALSE(exit.Object().IsActive()) << "there is nowhere to go";
    isFriendThere = true;
    ask();
    Step(60);
    EXPECT_TRUE(exit.question->IsActiveInHierarchy());

    answer("Leave");
    EXPECT_EQ(visits, 1);
    answer("Stay");
    exit.OnGiveUpClick();  // once he is out, and straight to the menu
    // Neither staying nor giving up may call the visit that was handed over with the question.
    EXPECT_EQ(visits, 1);
}

class LastFall : public MatchSceneTest {
protected:
    LastFall() : MatchSceneTest({.Players = {"Spartacus"}, .Bots = {"Thor:easy"}}, 60) {}
};

TEST_F(LastFall, IsNoKnockoutWhenNobodyHasStruck) {
    const MatchEnding& ending = *FindFirst<MatchEnding>();
    SetKey(SDL_SCANCODE_A, true);
    for (int i = 0; i < 60 * 60 && !ending.knockout->Object().IsActive(); ++i) Step(1);
    // The test makes sense only if nobody has scored: he walked off by himself, so the text must
    // speak of a fall.
    for (const sim::Character& fighter : GameManager::CurrentFrame()->GetAllCharacters())
        ASSERT_EQ(fighter.CharacterInfo.GeneralInfo.TotalKills, 0);
    EXPECT_EQ(ending.knockoutText->key, "match.fallen");
    // The key moves him to the left, so the word belongs in the left half of the screen.
    EXPECT_LT(ending.knockout->Object().transform.Position().x, float(engine.screen.width) / 2) << "where he fell";

    const glm::vec3 place = Camera::Main()->Object().transform.Position();
    Step(60);
    EXPECT_LT(glm::length(Camera::Main()->Object().transform.Position() - place), 3) << "it follows nobody any more";
    for (int i = 0; i < 120 && !ending.endGameController->Object().IsActive(); ++i) Step(1);
    // Once the results are there, the camera has its fixed place for the end of a game.
    EXPECT_EQ(Camera::Main()->Object().transform.LocalPosition(), ArenaManager::Instance()->onGameEndedCameraPosition);
    EXPECT_FALSE(ending.knockout->Object().IsActive()) << "it would speak of him";
}

// His friends would wait for whoever presses once too often.
TEST_F(LastFall, IsFollowedByARematchThatNobodyLeavesByAccident) {
    const EndGamePopupController& end = *FindFirst<MatchEnding>()->endGameController;
    const auto hasResults = [&] { return end.continueButton->IsActiveAndEnabled(); };
    SetKey(SDL_SCANCODE_A, true);
    for (int i = 0; i < 60 * 90 && !hasResults(); ++i) Step(1);
    // The key is let go before the rematch, so that he doesn't walk off again.
    SetKey(SDL_SCANCODE_A, false);
    Step(60);
    end.rematchTimer->rematchButton->Click();
    // After the rematch is chosen, Return must no longer leave the match; the simulation then has
    // up to 1800 steps to start again.
    Press(SDL_SCANCODE_RETURN);
    EXPECT_FALSE(MatchManager::Instance()->IsLeaving());
    for (int i = 0; i < 60 * 30 && !GameManager::SimRunning(); ++i) Step(1);
    EXPECT_TRUE(GameManager::SimRunning());
}

}  // namespace
}  // namespace vorlan
