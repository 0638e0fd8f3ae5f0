/*
 * Ties the simulation's tutorial steps to a holder that can load the fighters they need. The kind
 * of step decides where the fighters are listed.
 */
#include "app/TutorialStepDataAsset.h"

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "sim/frame/Frame.h"
#include "sim/rules/TutorialStepData.h"

namespace vorlan {

// Nobody reads the value; its initialisation registers the holder's type.
[[maybe_unused]] static const bool holdsSteps = EngineDB::UseHolder<sim::TutorialStepData, TutorialStepDataAsset>();

TutorialStepDataAsset::TutorialStepDataAsset(const sim::TutorialStepData& step) : SimAssetHolder(step), step(step) {}

Routine TutorialStepDataAsset::CRLoadCharacterAssets() const {
    // Steps of other kinds leave this empty, and the routine then ends without loading anything.
    // Otherwise the fighters are loaded one after another.
    std::vector<sim::PlayerConfig> fighters;
    if (const auto* choice = dynamic_cast<const sim::TutorialStepChooseCharacterData*>(&step))
        for (const auto& entry : choice->Characters) fighters.push_back(entry.PlayerConfig);
    else if (const auto* spawn = dynamic_cast<const sim::TutorialStepSpawnBotData*>(&step))
        for (const auto& entry : spawn->Characters) fighters.push_back(entry.CharacterInfo);
    for (const sim::PlayerConfig& fighter : fighters) co_await AssetBundleManager::Instance()->CRLoadCharacter(fighter);
}

}  // namespace vorlan
