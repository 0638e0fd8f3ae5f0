/*
 * Checks the fighters' animations against the simulation's attack data, using the shipped content.
 * Both tests go through every fighter's states and sample a clip at the moment its attack first
 * strikes. One asks that the arms have nearly come to rest by then, the other that a quick blow
 * reaches clearly beyond the guard.
 */
#include "app/EngineDB.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace vorlan {
namespace {

// The attack strikes once it has been created and its first box has begun, so the later of the two
// ticks counts: 3 and 5 give 5. It needs at least one box, as at(0) throws on an empty list.
int FirstStrikingTick(const sim::AttackData& attack) {
    return std::max(attack.General.CreateOnFrame, int(attack.AttackBox.at(0).FrameData.StartFrame));
}

// A hit freezes both for some ticks, and everybody sees by what.
TEST(BlowsTest, ArmsAreWhereTheyStrikeWhenTheyDo) {
    constexpr float Tick = 1 / 60.0f, Furthest = 30;  // degrees that an arm still turns after the first tick
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    EngineDB::Init();
    int blows = 0;
    for (const auto* fighter : sim::SimAssetDB::FindAll<sim::PlayerData>()) {
        const std::string name(EnumName(fighter->Template));
        const auto* model = AssetLibrary::Current().Load<Model>("models/fighters/" + name);
        ASSERT_TRUE(model) << name;
        for (const sim::CharacterStateDataLink& link : fighter->StateManager.Instance()->States) {
            const sim::CharacterStateData& state = *link.Instance();
            const sim::AttackData* attack = state.AttackData.Instance();
            const ModelClip* clip = model->FindClip(state.AnimationData.clipName);
            if (!attack || attack->AttackBox.empty() || attack->IsReflector() || !clip) continue;
            // One tick is added before turning ticks into seconds: a first striking tick of 5 is
            // sampled at 6/60, or 0.1 s.
            const float strike = float(FirstStrikingTick(*attack) + 1) * Tick;
            ModelPose first = model->RestPose(), later = first;
            clip->Sample(strike, first);
            clip->Sample(strike + 3 * Tick, later);
            for (const char* joint : {"ArmL", "ArmR"}) {
                const auto arm = size_t(model->FindJoint(joint));
                // The dot product of two unit quaternions is the cosine of half the angle between
                // them. Its sign is dropped because q and -q are the same rotation. A value of
                // 0.97 means about 28 degrees and passes, 0.96 about 33 and fails.
                const float same = std::abs(glm::dot(first[arm].rotation, later[arm].rotation));
                // Rounding can lift the product slightly above 1, where acos would give NaN; hence
                // the min.
                EXPECT_LT(glm::degrees(2 * std::acos(std::min(same, 1.0f))), Furthest)
                    << name << ", " << state.StateName << ", " << joint;
            }
            ++blows;
        }
    }
    // The loop passes over many states, so without a count it would also succeed after checking
    // nothing.
    EXPECT_GT(blows, 100);
}

// How far ahead of himself the viewer sees his foremost hand.
float ReachOf(const ModelRenderer& fighter) {
    return std::max(fighter.JointToWorld("HandL")[3].x, fighter.JointToWorld("HandR")[3].x);
}

TEST(BlowsTest, QuickBlowsReachFurtherThanTheGuard) {
    constexpr float Tick = 1 / 60.0f, Further = 0.2f;
    const std::set<std::string> quick = {"Jab1", "Jab2"};
    Engine engine;
    engine.assets.Open(VORLAN_CONTENT);
    EngineDB::Init();
    auto& shown = NewObject("Fighter").AddComponent<ModelRenderer>();
    // Turns the reach along the world's x axis, the only one that ReachOf measures.
    shown.Object().transform.SetRotation(Transform::FromEuler({0, 90, 0}));
    shown.turnsToViewer = 34;
    size_t blows = 0;
    for (const auto* fighter : sim::SimAssetDB::FindAll<sim::PlayerData>()) {
        const std::string name(EnumName(fighter->Template));
        shown.model = AssetLibrary::Current().Load<Model>("models/fighters/" + name);
        ASSERT_TRUE(shown.model) << name;
        for (const sim::CharacterStateDataLink& link : fighter->StateManager.Instance()->States) {
            const sim::CharacterStateData& state = *link.Instance();
            if (!quick.contains(std::string(state.StateName))) continue;
            const ModelClip& clip = *shown.model->FindClip(state.AnimationData.clipName);
            shown.pose = shown.model->RestPose();
            clip.Sample(0, shown.pose);
            // The start of the same clip serves as the guard to compare with.
            const float ready = ReachOf(shown);
            clip.Sample(float(FirstStrikingTick(*state.AttackData.Instance()) + 1) * Tick, shown.pose);
            EXPECT_GT(ReachOf(shown), ready + Further) << name << ", " << state.StateName;
            ++blows;
        }
    }
    // Two blows for each of 13 fighters, 26 in all: a missing or renamed state shows up here, and
    // a new fighter changes the number.
    EXPECT_EQ(blows, 13 * quick.size());
}

}  // namespace
}  // namespace vorlan
