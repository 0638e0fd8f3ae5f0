#include "app/AbstractGameTypeAsset.h"

#include "app/EngineDB.h"
#include "app/LocalizationManager.h"
#include "sim/frame/AbstractGameType.h"

namespace vorlan {

[[maybe_unused]] static const bool holdsGameTypes = EngineDB::UseHolder<sim::AbstractGameType, AbstractGameTypeAsset>();

AbstractGameTypeAsset::AbstractGameTypeAsset(const sim::AbstractGameType& type) : SimAssetHolder(type), type(type) {}

std::string AbstractGameTypeAsset::Text(std::string_view key) const {
    return LocalizationManager::GetLocalizedValue(Format("menu.room.gamemodes.{0}.{1}", {type.Name, key}));
}

}  // namespace vorlan
