/*
 * Fills a game type's localized texts with numbers from its rules. The text key is built from the
 * type's name, while two helpers find lives and minutes by testing for the concrete rule type, so
 * a type that is neither kind gives 0 for both.
 */
#include "app/AbstractGameTypeAsset.h"

#include "app/EngineDB.h"
#include "app/LocalizationManager.h"
#include "sim/rules/LifeGameType.h"
#include "sim/rules/TimeGameType.h"

namespace vorlan {

[[maybe_unused]] static const bool holdsGameTypes = EngineDB::UseHolder<sim::AbstractGameType, AbstractGameTypeAsset>();

AbstractGameTypeAsset::AbstractGameTypeAsset(const sim::AbstractGameType& type) : SimAssetHolder(type), type(type) {}

static int LivesOf(const sim::AbstractGameType& type) {
    const auto* lives = dynamic_cast<const sim::LifeGameType*>(&type);
    return lives ? lives->Lifes : 0;
}

// At the longest
static int MinutesOf(const sim::AbstractGameType& type) {
    if (const auto* lives = dynamic_cast<const sim::LifeGameType*>(&type)) return (lives->TotalTime / 60).ToInt();
    const auto* timed = dynamic_cast<const sim::TimeGameType*>(&type);
    return timed ? (timed->Time / 60).ToInt() : 0;
}

std::string AbstractGameTypeAsset::Text(std::string_view key) const {
    // The order of the two numbers matters, as the texts address them by position: lives first,
    // then minutes.
    return LocalizationManager::FormatLocalizedValue(
        Format("menu.room.gamemodes.{0}.{1}", {type.Name, key}), {LivesOf(type), MinutesOf(type)});
}

}  // namespace vorlan
