/*
 * Collects the names of the views a match needs by walking the links between simulation assets,
 * starting from the configuration and from each fighter. The loading routine hands these names to
 * the asset library first, then loads the fighters and the lesson's steps one after another, and
 * at last the views themselves.
 */
#include "match/flow/MatchViews.h"

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "app/TutorialStepDataAsset.h"
#include "sim/character/CreatureData.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterEffectData.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/ItemSpec.h"

#include <set>

namespace vorlan {

namespace {

// Goes from asset to asset along their links.
class ViewSearch {
public:
    std::set<std::string> names;

    // Looks are left out when they are reached by a link, or a fighter would bring along all the
    // looks linked to him. The one he wears is added by the overload for fighters.
    void Add(const std::string& guid) {
        const sim::SimAsset* asset = sim::SimAssetDB::FindAsset(guid);
        const bool isLookOfSomebody = sim::AssetCast<sim::CharacterSkinData>(asset);
        if (asset && !isLookOfSomebody) Add(*asset);
    }

    void Add(const sim::PlayerConfig& fighter) {
        const sim::PlayerData* data = fighter.CharacterData.Instance();
        if (!data) return;  // the match is refused later
        Add(*data);
        const sim::CharacterSkinData* skin = sim::SkinOf(*data, fighter);
        if (!skin) return;
        // Goes straight to the overload for assets, past the filter for looks, so that the links
        // of the worn look are followed too.
        Add(*skin);
        AddTemplate(data->GetTemplate(skin));
    }

private:
    void Add(const sim::SimAsset& asset) {
        // Assets may link back to each other. Each is entered once, which ends such circles and
        // spares repeated work.
        if (!visited.insert(&asset).second) return;
        AddViewOf(asset);
        const sim::SimAssetType* type = sim::SimAssetTypes::Of(asset);
        if (type) type->VisitLinks(asset, [this](const std::string& guid) { Add(guid); });
    }

    void AddTemplate(const sim::SimAsset* look) {
        if (look) names.insert("views/" + look->Guid);
    }

    // Gives an asset's own view, if its type has one; the links are followed in any case. Effects
    // are named by their own guid, the others by the template they refer to.
    void AddViewOf(const sim::SimAsset& asset) {
        const auto addTemplate = [this](std::string_view name) { AddTemplate(sim::SimAssetDB::FindAsset(name)); };
        if (const auto* effect = sim::AssetCast<sim::EffectConfig>(&asset))
            names.insert("views/Effects/" + effect->Guid);
        else if (const auto* attack = sim::AssetCast<sim::AttackData>(&asset)) addTemplate(attack->General.Template);
        else if (const auto* item = sim::AssetCast<sim::ItemSpec>(&asset)) addTemplate(item->Template);
        else if (const auto* character = sim::AssetCast<sim::CharacterData>(&asset))
            AddTemplate(character->GetTemplate(nullptr));
        else if (const auto* way = sim::AssetCast<sim::TutorialStepWaypointData>(&asset))
            addTemplate(way->WaypointTemplate);
    }

    std::set<const sim::SimAsset*> visited;
};

}  // namespace

// The names come out sorted and without duplicates, as they are gathered in a set.
std::vector<std::string> ViewsOfMatch(const sim::RuntimeConfig& config, const std::vector<sim::PlayerConfig>& players) {
    ViewSearch search;
    // Links in the configuration don't tell which look a fighter wears, so bots and players are
    // gone through separately.
    sim::VisitLinks(config, [&](const auto& link) { search.Add(link.Guid); });
    for (const auto* fighters : {&config.GameConfig.Bots, &players})
        for (const sim::PlayerConfig& fighter : *fighters) search.Add(fighter);
    return {search.names.begin(), search.names.end()};
}

// Takes both arguments by value: the routine goes on after the call has returned, and it adds the
// bots to its own list of players.
Routine CRLoadMatchViews(sim::RuntimeConfig config, std::vector<sim::PlayerConfig> players) {
    const Ref<AssetBundleManager> content = AssetBundleManager::Instance();
    if (!content) co_return;  // an arena without the game around it
    const std::vector<std::string> views = ViewsOfMatch(config, players);
    AssetLibrary::Current().Prepare(views);  // all at once, as far as their bundles are open
    players.insert(players.end(), config.GameConfig.Bots.begin(), config.GameConfig.Bots.end());
    for (const sim::PlayerConfig& fighter : players) co_await content->CRLoadCharacter(fighter);
    // Without a lesson there is no tutorial asset, and this part is skipped.
    if (const sim::TutorialData* tutorial = config.GameConfig.Tutorial.Instance())
        for (const auto& step : tutorial->Steps)
            co_await EngineDB::FindAsset<TutorialStepDataAsset>(step.Instance())->CRLoadCharacterAssets();
    co_await content->CRLoadViews(views);
}

}  // namespace vorlan
