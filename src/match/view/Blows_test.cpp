#include "app/EngineDB.h"
#include "engine/drawing/Model.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStateManager.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan {
namespace {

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
            const float strike = float(FirstStrikingTick(*attack) + 1) * Tick;
            ModelPose first = model->RestPose(), later = first;
            clip->Sample(strike, first);
            clip->Sample(strike + 3 * Tick, later);
            for (const char* joint : {"ArmL", "ArmR"}) {
                const auto arm = size_t(model->FindJoint(joint));
                const float same = std::abs(glm::dot(first[arm].rotation, later[arm].rotation));
                EXPECT_LT(glm::degrees(2 * std::acos(std::min(same, 1.0f))), Furthest)
                    << name << ", " << state.StateName << ", " << joint;
            }
            ++blows;
        }
    }
    EXPECT_GT(blows, 100);
}

}  // namespace
}  // namespace vorlan
