/*
 * Tests the asset database together with the JSON reader, the type registry and asset packs. Forge
 * makes an asset as a loader would, creating it by type name and filling it from JSON; the tests
 * then pass such assets to Init or to a pack and look at what comes back. Database and registry
 * are shared by the whole process, so the fixture registers the types before a test and empties
 * the database after it.
 */
#include "sim/kernel/AssetPack.h"
#include "sim/kernel/SimAssetTypes.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vorlan::sim {
namespace {

struct Sword : SimAsset {
    Fixed Length = 1;
    AssetLink<Sword> Twin;
    SimLayerMask Cuts{};
    // Not in the description below, so it is neither read from JSON nor packed. It records what
    // the link gave at the time of Loaded.
    const Sword* twinAtLoading = nullptr;

    void Loaded() override { twinAtLoading = Twin.Instance(); }
};
VORLAN_DESCRIBE(Sword, (SimAsset), (Length, Twin, Cuts))

struct Shield : SimAsset {};
VORLAN_DESCRIBE(Shield, (SimAsset), ())

std::unique_ptr<SimAsset> Forge(std::string_view type, std::string guid, std::string json) {
    auto asset = SimAssetTypes::Find(type)->Create();
    asset->Guid = std::move(guid);
    JsonDocument document = ParseJson("smithy.json", std::move(json));
    // Makes a misspelt key an error instead of a field that silently keeps its default.
    document.RefuseUnknownKeys = true;
    SimAssetTypes::Find(type)->ReadFields(JsonPlace(document), *asset);
    return asset;
}

class SimAssetDBTest : public testing::Test {
protected:
    void SetUp() override {
        // Registering again replaces the entry, which also undoes the other form of Sword that the
        // pack test leaves behind.
        SimAssetTypes::Add<Sword>("Sword");
        SimAssetTypes::Add<Shield>("Shield");
    }
    void TearDown() override { SimAssetDB::Dispose(); }
};

TEST_F(SimAssetDBTest, NumbersAssetsByGuidAndFindsTheirLinks) {
    std::vector<std::unique_ptr<SimAsset>> assets;
    assets.push_back(Forge("Sword", "short", R"({"Length": 0.15, "Twin": "long", "Cuts": ["Ground"]})"));
    assets.push_back(Forge("Shield", "round", "{}"));
    assets.push_back(Forge("Sword", "long", R"({"Twin": "short"})"));
    // Sorted by GUID the numbers are long 1, round 2 and short 3, whatever the order above.
    SimAssetDB::Init(std::move(assets));

    const Sword* longSword = SimAssetDB::Find<Sword>(1);
    ASSERT_NE(longSword, nullptr);
    EXPECT_EQ(longSword->Guid, "long");
    // "long" is loaded before "short", so this holds only if links are resolved before the first
    // Loaded.
    EXPECT_EQ(longSword->twinAtLoading, SimAssetDB::Find<Sword>("short"));
    // 0.15 * 65536 is 9830.4, and the fraction is dropped.
    EXPECT_EQ(longSword->twinAtLoading->Length, Fixed::FromRaw(9830));
    EXPECT_EQ(longSword->twinAtLoading->Cuts.Mask, 256);

    EXPECT_EQ(AssetRef<Sword>(2).Asset(), nullptr) << "a shield is no sword";
    EXPECT_EQ(AssetRef<Sword>(-1).Asset(), nullptr);
    EXPECT_EQ(AssetRef<Sword>(99).Asset(), nullptr);

    AssetLink<Sword> kept = longSword;
    // The link now keeps a pointer to an asset that Dispose destroys. The changed generation makes
    // Instance search the empty database instead of returning that pointer.
    kept.Resolve();
    SimAssetDB::Dispose();
    EXPECT_EQ(kept.Instance(), nullptr);
}

TEST_F(SimAssetDBTest, NamesFileLineAndKeyOfWhatIsWrong) {
    struct Case {
        const char* json;
        const char* message;
    };
    // The cases cover a wrong type, an element inside an array and an unknown key. Blank lines and
    // comments count as lines, and the brace inside the comment must not confuse the reader.
    for (Case c : {Case{"{\n \"Length\": \"long\"}", "smithy.json:2: Length: expected a number"},
             {"{\"Length\": 1,\n\n \"Cuts\": [\"Ground\",\n \"Butter\"]}", "smithy.json:4: Cuts[1]: unknown layer"},
             {"{\n// a comment, { and all\n \"Sharp\": true}", "smithy.json:3: Sharp: unknown key"}}) {
        try {
            Forge("Sword", "bad", c.json);
            ADD_FAILURE() << "accepted " << c.json;
        } catch (const JsonError& error) { EXPECT_STREQ(error.what(), c.message); }
    }
}

TEST_F(SimAssetDBTest, PacksAssetsAndRefusesPacksThatAreDamagedOrOfAnotherBuild) {
    std::vector<std::unique_ptr<SimAsset>> assets;
    assets.push_back(Forge("Sword", "short", R"({"Length": 0.15, "Twin": "long"})"));
    assets.push_back(Forge("Shield", "round", "{}"));
    std::vector<uint8_t> bytes = WriteAssetPack(assets);
    std::ranges::reverse(assets);
    // The pack must not depend on the order in which the assets were gathered.
    EXPECT_EQ(WriteAssetPack(assets), bytes);

    SimAssetDB::Init(ReadAssetPack(bytes));
    ASSERT_EQ(SimAssetDB::Count(), 2);
    EXPECT_EQ(SimAssetDB::Find<Sword>("short")->Length, Fixed::FromRaw(9830));
    // No asset "long" is in this pack. The link finds nothing but keeps its GUID.
    EXPECT_EQ(SimAssetDB::Find<Sword>("short")->Twin.Guid, "long");

    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(ReadAssetPack(std::span(bytes).first(length)), std::runtime_error);
    // Registers Sword with only the fields of SimAsset, which gives it another Shape than the one
    // it had when the pack was written.
    SimAssetTypes::Add<Sword, SimAsset>("Sword");  // as before swords had a length
    EXPECT_THROW(ReadAssetPack(bytes), std::runtime_error);
}

}  // namespace
}  // namespace vorlan::sim
