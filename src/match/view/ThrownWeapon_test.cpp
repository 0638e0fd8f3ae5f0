/*
 * Lets the local one of two Thors throw once in a running match, and compares two things after
 * each step: whether an attack of his exists in the frame, and whether his view hides the weapon's
 * joint.
 */
#include "engine/drawing/ModelRenderer.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "match/view/MatchSceneTest.h"

#include <utility>

namespace vorlan {
namespace {

class ThrownWeaponTest : public MatchSceneTest {
protected:
    ThrownWeaponTest() : MatchSceneTest({.Players = {"Thor", "Thor"}, .Items = false}, 400) {}

    static bool HasThrown(sim::EntityRefCharacter fighter) {
        for (const sim::Attack& attack : GameManager::CurrentFrame()->GetAllAttacks())
            if (attack.Fields.Source == fighter) return true;
        return false;
    }
};

TEST_F(ThrownWeaponTest, LeavesTheHandEmptyUntilItIsBack) {
    const sim::EntityRefCharacter player = GameManager::GetLocalPlayer()->EntityRef();
    const CharacterEventHandler& thor = *GameManager::Instance()->Characters.at(player);
    const auto& body = *thor.Object().GetComponentInChildren<ModelRenderer>(true);
    int throwsAndReturns = 0;
    bool hadThrown = false;
    Press(SDL_SCANCODE_K);
    for (int i = 0; i < 180; ++i) {
        Step(1);
        // The exchange stores the new state and gives back the old. The step of a change isn't
        // compared, which leaves the view one step to follow.
        const bool hasThrown = HasThrown(player), hasChanged = std::exchange(hadThrown, hasThrown) != hasThrown;
        throwsAndReturns += hasChanged;
        if (!hasChanged) EXPECT_EQ(body.hiddenJoints.contains(thor.weaponJoint), hasThrown);
    }
    // One change when the attack appears, one when it is gone.
    EXPECT_EQ(throwsAndReturns, 2);
}

}  // namespace
}  // namespace vorlan
