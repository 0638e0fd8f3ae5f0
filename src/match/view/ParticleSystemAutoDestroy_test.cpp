/*
 * Steps an engine in frames of 0.01 seconds and measures how long an effect with half-second
 * particles stays active. Its end is the way back into the pool, so one effect can be run several
 * times.
 */
#include "match/view/ParticleSystemAutoDestroy.h"

#include "engine/objects/Engine.h"
#include "match/view/Pools.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

class ParticleSystemAutoDestroyTest : public testing::Test {
protected:
    ParticleSystemAutoDestroyTest() {
        effect.SetActive(false);  // until it has been set up
        particles.layers.resize(1);
        particles.layers[0].life = {0.5f, 0.5f};
        end.paricleSystems = {particles};
    }
    // Until the effect has gone back to its pool.
    float SecondsToLive() {
        // Once pooled, it hangs below an inactive group and has to be taken out before it can run
        // again.
        effect.SetParent(nullptr);
        effect.SetActive(true);
        // The limit of 1000 frames turns an effect that never ends into a result of 10 seconds.
        int frames = 0;
        while (effect.IsActive() && frames < 1000) engine.Step(0.01f), ++frames;
        return float(frames) * 0.01f;
    }

    Engine engine;
    PoolManager& pools = NewObject("Pools").AddComponent<PoolManager>();
    SceneObject& effect = NewObject("Spark");
    PoolElement& element = effect.AddComponent<PoolElement>();
    ParticleSystem& particles = effect.AddComponent<ParticleSystem>();
    ParticleSystemAutoDestroy& end = effect.AddComponent<ParticleSystemAutoDestroy>();
};

TEST_F(ParticleSystemAutoDestroyTest, EndsWithItsParticlesEachTimeItIsTaken) {
    EXPECT_NEAR(SecondsToLive(), 0.5f, 0.05f);
    // This also takes the element out. PoolObject passes over one that it still holds, so the
    // second run would otherwise never be deactivated.
    EXPECT_EQ(pools.GetPooledObject(element.PoolName(), false), &element);
    EXPECT_NEAR(SecondsToLive(), 0.5f, 0.05f);
}

TEST_F(ParticleSystemAutoDestroyTest, ChecksAfterItsDelay) {
    end.delayFrames = 20;
    end.delaySeconds = 0.7f;
    // 20 frames of 0.01 seconds and then 0.7 seconds make 0.9; the particles are over by then.
    EXPECT_NEAR(SecondsToLive(), 0.9f, 0.05f);
}

TEST_F(ParticleSystemAutoDestroyTest, ATimeLimitLetsTheLastSecondFade) {
    end.disableAfter = 3;
    EXPECT_NEAR(SecondsToLive(), 4, 0.05f);
}

TEST_F(ParticleSystemAutoDestroyTest, AResetEndsWhateverStillPlays) {
    particles.loops = true;
    end.forceStop = true;
    EXPECT_LT(SecondsToLive(), 0.05f);
    EXPECT_FALSE(end.forceStop);
}

}  // namespace
}  // namespace vorlan
