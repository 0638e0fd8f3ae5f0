/*
 * Has a fighter use a bomb in a running match and steps the scene until the simulation has dropped
 * it. The flashes are counted from the view on the way, and the blast is looked for in the scene
 * once the item is gone.
 */
#include "match/view/Fuse.h"

#include "engine/drawing/Particles.h"
#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"
#include "sim/combat/Items.h"
#include "sim/tuning/ItemSpec.h"

namespace vorlan {
namespace {

TEST_F(MatchSceneTest, ABombFlashesAndItsBlastIsSeenAfterItHasGone) {
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::Item& bomb = *frame.CreateItem();
    const auto* spec = sim::SimAssetDB::Find<sim::ItemSpec>("Bomb");
    bomb.Fields = {.ItemSpec_ = spec, .DestroyConditions = spec->DestroyConditions};
    bomb.Template.Asset = sim::SimAssetDB::Find<sim::SimTemplateAsset>(spec->Template);
    sim::Character& holder = *frame.GetAllCharacters().begin();
    bomb.Fields.LinkedCharacter = sim::EntityRefCharacter(holder.EntityRef());
    sim::Use(frame, bomb, holder);
    const sim::EntityRef ref = bomb.EntityRef();

    int flashes = 0;
    for (bool wasLit = false; frame.GetItem(ref); Step(1)) {
        // Looked up anew in each frame, because the item may not have a view yet.
        const Fuse* fuse = FindFirst<Fuse>();
        const bool isLit = fuse && fuse->model->flash.a > 0;
        // Counts only the change from dark to lit, so a flash that lasts several frames adds one.
        flashes += isLit && !wasLit;
        wasLit = isLit;
    }
    // The last 0.8 seconds alone hold about six: two at intervals of 0.2 and four at 0.1.
    EXPECT_GT(flashes, 4);
    Step(10);
    const SceneObject* blast = engine.ActiveScene().Find("Blast(Clone)");
    ASSERT_TRUE(blast);
    EXPECT_TRUE(blast->GetComponent<ParticleSystem>()->IsPlaying());
}

}  // namespace
}  // namespace vorlan
