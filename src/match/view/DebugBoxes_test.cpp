/*
 * Checks in played matches whose boxes are seen and whether they fit the simulated bodies. One
 * test names a single fighter to be debugged; the other switches the boxes on midway and measures
 * those of attacks as they come.
 */
#include "app/DebugConfiguration.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/EntityTemplateViewUpdaterVorlan.h"
#include "match/view/MatchSceneTest.h"
#include "match/view/SimToView.h"

namespace vorlan {
namespace {

struct DebuggedFighterTest : MatchSceneTest {
    DebuggedFighterTest() : MatchSceneTest({.Players = {"Thor"}, .Bots = {"Spartacus"}, .Debug = "Spartacus"}, 300) {}
};

TEST_F(DebuggedFighterTest, HisBodyAloneIsSeen) {
    for (const auto* fighter : FindAll<CharacterEventHandler>())
        EXPECT_EQ(fighter->Object().Find("DebugBox")->IsActive(), !fighter->IsLocalPlayer());
}

TEST_F(MatchSceneTest, DevelopersSeeTheBoxesOfBodiesAndBlows) {
    auto boxOf = [](const SceneObject& view) { return view.Find("DebugBox"); };
    auto fits = [](const SceneObject& box, const sim::Entity& entity) {
        const glm::vec2 size = 2.0f * ToView(entity.DynamicBody.Shape.BoxExtents);
        // The box has to sit exactly on its parent; only its size is given a small tolerance.
        const bool isInPlace = box.transform.Position() == box.Parent()->transform.Position();
        return isInPlace && glm::distance(glm::vec2(box.transform.LocalScale()), size) < 0.001f;
    };
    const auto& updater = *FindFirst<EntityTemplateViewUpdaterVorlan>();
    const sim::Character& player = *GameManager::GetLocalPlayer();
    const SceneObject* body = boxOf(updater.GetTemplate(player.EntityRef())->Object());
    EXPECT_FALSE(body->IsActive());

    // The match already runs: the body's box must follow within one step, and attacks that start
    // from now on get theirs.
    DebugConfiguration::DebugAttackBoxes.Set(true);
    Step(1);
    EXPECT_TRUE(body->IsActive());
    EXPECT_TRUE(fits(*body, *GameManager::GetLocalPlayer()));
    int blows = 0;
    // Gives up after 1800 steps. Each step in which a box is measured counts, so an attack seen
    // for five steps adds five.
    for (int i = 0; i < 60 * 30 && blows < 20; ++i) {
        Step(1);
        for (const sim::Attack& attack : GameManager::CurrentFrame()->GetAllAttacks()) {
            const auto* view = updater.GetTemplate(attack.EntityRef());
            const SceneObject* box = view ? boxOf(view->Object()) : nullptr;
            // A disabled attack's box is scaled to zero and would never fit its body.
            if (!box || !box->IsActive() || attack.Fields.phase == sim::AttackPhase::disabled) continue;
            EXPECT_TRUE(fits(*box, attack));
            ++blows;
        }
    }
    EXPECT_GE(blows, 20);
}

}  // namespace
}  // namespace vorlan
