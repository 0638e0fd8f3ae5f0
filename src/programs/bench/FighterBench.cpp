/*
 * Times three questions that menus put to a fighter's configuration, with an account filled by
 * hand instead of by a service. The setup stores the level and sculpture tables, opens the assets
 * and catalogue, and makes the managers; then it gives the account four fully raised fighters.
 * Only the questions lie within the timed loop.
 */
#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"
#include "services/accounts/ServiceContent.h"

#include <benchmark/benchmark.h>

// What it costs that menus ask about fighters all the time: whether they are the player's, what he may still claim, and
// what they bring into a match.
namespace vorlan {
namespace {

// Swallows every call and never has an answer, so no reply can change the account while it is
// measured.
struct Silence : accounts::AccountsTransport {
    void Send(accounts::CallMessage) override {}
    std::optional<accounts::AnswerMessage> Receive() override { return std::nullopt; }
};

}  // namespace

static void FighterQuestions(benchmark::State& state) {
    constexpr int Fighters = 13;
    const accounts::ServiceContent service(VORLAN_CONTENT "/services");
    Engine engine;
    WriteCopy("CHARACTER_LEVEL_CONFIG", service.For(BuildEnvironment::Production).Levels);
    WriteCopy("CHARACTER_SCULPTURE_CONFIG", service.For(BuildEnvironment::Production).Sculptures);
    engine.assets.Open(VORLAN_CONTENT);
    StoreManager::catalogData = CatalogData::CreateCatalog(service.Catalog);
    // Set before the account manager is made, so that it finds this transport whenever it opens
    // its service.
    PlayFabManager::OpenService = [] { return std::make_unique<Silence>(); };
    NewObject("Vorlan").AddComponent<VorlanManager>();
    PlayFabManager& session = NewObject("Account").AddComponent<PlayFabManager>();

    std::vector<const CharacterConfig*> fighters;
    for (const char* name : {"spartacus", "thor", "anubis", "cupid"}) {
        const auto* fighter = engine.assets.Load<CharacterConfig>(std::string("characters/") + name);
        fighters.push_back(fighter);
        CharacterTitleData& data =
            session.Account.CharacterInfo().AddCharacter({name, name, fighter->itemId})->TitleData;
        // Replaces the whole record, so this has to come before the talents are claimed, or they
        // would be lost.
        data = {.dataRetrieved = true, .CharacterLevel = {{.Level = 50, .Stars = 5}}};
        // Claims each node again until the call returns true; the setup ends only if every node
        // gets there.
        for (const TalentTreeNodeDrawer* node : fighter->CharacterAssetConfig()->talentTree->AllNodes())
            while (!data.TalentTree.ClaimNode(*node)) {}
    }
    for (auto _ : state) {
        for (int i = 0; i < Fighters; ++i) {
            // Thirteen rounds over four fighters ask the first one four times and the others three
            // times each.
            const CharacterConfig& fighter = *fighters[size_t(i) % fighters.size()];
            benchmark::DoNotOptimize(fighter.Unlocked());
            benchmark::DoNotOptimize(fighter.TalentTreeTokensLeft());
            benchmark::DoNotOptimize(fighter.GetPlayerAttributes(false));
        }
    }
}
BENCHMARK(FighterQuestions)->Unit(benchmark::kMillisecond);
}  // namespace vorlan
