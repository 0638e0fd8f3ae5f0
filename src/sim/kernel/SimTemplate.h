#pragma once

#include "sim/kernel/SimAssetDB.h"

namespace vorlan::sim {

// What an entity looks like. The simulation only hands the name on to the view.
struct SimTemplateAsset : SimAsset {};
VORLAN_DESCRIBE(SimTemplateAsset, (SimAsset), ())

struct SimTemplate {
    AssetRef<SimTemplateAsset> Asset;
};
VORLAN_DESCRIBE(SimTemplate, (), (Asset))

}  // namespace vorlan::sim
