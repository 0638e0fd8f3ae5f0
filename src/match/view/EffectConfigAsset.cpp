#include "match/view/EffectConfigAsset.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

namespace vorlan {

VORLAN_ASSET(EffectConfigAsset, Asset, (particle, audio, material))

EffectConfigAsset* EffectConfigAsset::Of(std::string_view guid) {
    return Engine::Current().assets.Load<EffectConfigAsset>("views/Effects/" + std::string(guid));
}

}  // namespace vorlan
