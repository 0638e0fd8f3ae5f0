#pragma once

#include "app/SimAssetHolder.h"
#include "engine/objects/Routine.h"

namespace vorlan {

namespace sim {
struct TutorialStepData;
}  // namespace sim

// A lesson of the tutorial, with the fighters that it brings on.
class TutorialStepDataAsset : public SimAssetHolder {
public:
    explicit TutorialStepDataAsset(const sim::TutorialStepData& step);

    Routine CRLoadCharacterAssets() const;  // before the match, so that nobody waits for them in it

private:
    const sim::TutorialStepData& step;
};

}  // namespace vorlan
