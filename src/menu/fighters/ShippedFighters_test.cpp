/*
 * Checks shipped content by loading it and comparing its parts. The fixture fills one list of
 * fighters from their configs, and each test walks through it, setting the configs against the
 * match's files, the services' catalogue and title data, or the models and views. Most of what is
 * compared is joined by a fighter's name, which is also a part of the paths, or by an item id. The
 * last two tests go further and put fighters on a stage.
 */
#include "app/AssetBundleManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"
#include "match/view/CharacterColorPaletteController.h"
#include "match/view/CharacterPreviewController.h"
#include "player/catalogue/CatalogItemCustomData.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/GearController.h"
#include "services/accounts/Rules.h"
#include "services/accounts/ServiceContent.h"
#include "sim/content/Content.h"
#include "sim/kernel/KernelJson.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>

// Whether all that a fighter is made of in the menus fits together, and with what the match has of him.
namespace vorlan {
namespace {

const std::filesystem::path Content = VORLAN_CONTENT;

struct ShippedFighters : testing::Test {
    Engine engine;
    std::vector<CharacterConfig*> fighters;

    ShippedFighters() {
        engine.assets.Open(Content);
        // Has to be there before the loading, whose errors it collects. A broken config would
        // otherwise just be absent from the list.
        const LogCapture log;
        fighters = engine.assets.LoadAll<CharacterConfig>("characters");
        EXPECT_EQ(log.errors, "") << "who can't be loaded isn't looked at";
        // The tests look for files and assets under each fighter's name, so the random choice has
        // to leave the list first.
        std::erase_if(fighters, [](const CharacterConfig* fighter) { return fighter->IsRandom(); });
        // With an empty list the loops of the tests would pass without having looked at anything.
        EXPECT_GT(fighters.size(), 10u);
    }
    static JsonDocument Read(const std::string& file) {
        return ParseJson(file, ReadTextFile((Content / file).string()).value());
    }
};

// The match gets only their numbers.
TEST_F(ShippedFighters, WearTheSameLooksInMenusAndMatches) {
    for (const CharacterConfig* fighter : fighters) {
        const std::string name(EnumName(fighter->characterName));
        const auto* view = engine.assets.Load<Template>("views/Characters/" + name + "/" + name);
        const auto* assets = engine.assets.Load<CharacterAssetConfig>("characters/" + name + "/look");
        ASSERT_TRUE(view && assets && assets->characterPreview.Get()) << name;
        const auto* worn = view->object->GetComponent<CharacterColorPaletteController>();
        std::vector<Ref<Palette>> offered;
        for (const CharacterColorPalettes& palette : assets->configUI.colorPalettes)
            offered.push_back(palette.materials.Get());
        // The order counts as well. With two palettes swapped both lists would hold the same
        // colours, but number 1 would be one of them in the menu and another in the match.
        EXPECT_TRUE(worn && worn->colorPalettes == offered) << name << " has other colours in a match";

        const JsonDocument file = Read("fighters/" + ToLower(name) + ".json");
        // Both lists are in lower case, so capitals make no difference, while order and length do.
        // A match file without skins leaves its list empty, and then the menu may not have any
        // either.
        std::vector<std::string> inMatch, inMenu;
        if (const auto* skins = file.Root.as_object().if_contains("skins"))
            for (const auto& skin : skins->as_array()) inMatch.push_back(ToLower(skin.at("look").as_string()));
        for (const CharacterSkinConfig& skin : fighter->skins) {
            inMenu.push_back(ToLower(skin.name));
            EXPECT_TRUE(skin.GetSkinAssetConfig(fighter->characterName)->preview.Get()) << name << ", " << skin.name;
        }
        EXPECT_EQ(inMatch, inMenu) << name;
    }
}

// What his page calls his strengths is clear in a match, too. Small changes of a fighter leave them as they are.
TEST_F(ShippedFighters, HaveTheStrengthsInMatchesThatTheirPagesTell) {
    // Takes whole numbers as well as fractions; as_double would throw for a plain 5.
    const auto number = [](const boost::json::value& value) { return value.to_number<double>(); };
    // For each strength, what the page tells of a fighter beside what his match file amounts to.
    std::map<std::string, std::vector<std::pair<int, double>>> groups;
    for (const CharacterConfig* fighter : fighters) {
        const JsonDocument file = Read("fighters/" + ToLower(EnumName(fighter->characterName)) + ".json");
        const boost::json::value &match = file.Root, &movement = match.at("movement");
        double heavy = 0, count = 0;
        for (const auto& state : match.at("states").as_array()) {
            const auto* attack = state.as_object().if_contains("attack");
            const auto* damage = attack ? attack->as_object().if_contains("damage") : nullptr;
            // Counts the states whose name starts with "Heavy" and whose attack has a damage.
            // Their mean is the measure, so that 12 and 18 make 15 and nobody seems stronger just
            // for having more of them.
            if (!damage || !state.at("name").as_string().starts_with("Heavy")) continue;
            heavy += number(*damage);
            ++count;
        }
        // Without such a state the mean would be 0 / 0, which can't be compared with anything.
        ASSERT_GT(count, 0) << EnumName(fighter->characterName);
        const auto& told = fighter->strengths;
        groups["Attack"].emplace_back(told.at("Attack"), heavy / count);
        // Sums like this one have no scale in common with the strengths that are told. That does
        // no harm, for only their order within a group is compared.
        groups["Agility"].emplace_back(
            told.at("Agility"), number(movement.at("GroundSpeed")) + number(movement.at("AirSpeed")));
        groups["Defence"].emplace_back(
            told.at("Defence"), number(match.at("weight")) + number(match.at("shield").at("Strength")));
    }
    // Compares all pairs of a group in both directions, but demands an order only from two steps
    // on: a told 5 has to measure more than a 3, but not more than a 4. With such a distance equal
    // measures fail, too.
    for (const auto& [group, all] : groups)
        for (const auto& [strength, measured] : all)
            for (const auto& [other, otherMeasured] : all)
                if (strength > other + 1) EXPECT_GT(measured, otherMeasured) << group << ", " << strength;
}

TEST_F(ShippedFighters, HaveSculpturesThatBringThemAndTheirStars) {
    const JsonDocument catalogue = Read("services/catalogue.service.json");
    // Holds the whole catalogue by item id, since a fighter's own item and his sculpture are both
    // looked up in it.
    std::map<std::string, CatalogItemCustomData> sold;
    for (const auto& item : catalogue.Root.at("Items").as_array())
        ReadJson(JsonPlace({.Name = "item", .Root = item.at("CustomData")}),
            sold[std::string(item.at("ItemId").as_string())]);
    for (const CharacterConfig* fighter : fighters) {
        const std::string sculpture = fighter->SculptureItemId();
        // An id that the catalogue lacks gets an entry with default data here, so what is missing
        // shows as a difference and not as an exception. First the fighter's item has to name the
        // same sculpture as his config, then that id has to be sold as a sculpture.
        EXPECT_EQ(sold[fighter->itemId].SculptureItemId, sculpture);
        EXPECT_EQ(sold[sculpture].ItemType(), CatalogItemType::Sculpture) << sculpture;
    }
}

TEST_F(ShippedFighters, HaveAPlaceForTheGearThatIsMeantForThemAndForNoOther) {
    const JsonDocument catalogue = Read("services/catalogue.service.json");
    for (const auto& item : catalogue.Root.at("Items").as_array()) {
        CatalogItemCustomData data;
        ReadJson(JsonPlace({.Name = "item", .Root = item.at("CustomData")}), data);
        const CatalogItemType type = data.ItemType();
        // Only these three types are looked at, because the template of each has to carry a
        // GearController with places on the fighters.
        if (type != CatalogItemType::Head && type != CatalogItemType::Weapon && type != CatalogItemType::Back) continue;
        const std::string id(item.at("ItemId").as_string()), look(item.at("ItemClass").as_string());
        const auto* gear = engine.assets.Load<Template>(look);
        const auto* places = gear ? gear->object->GetComponent<GearController>() : nullptr;
        ASSERT_TRUE(places) << id;
        for (const CharacterConfig* fighter : fighters) {
            const bool isMeant = data.Characters.find(EnumName(fighter->characterName)) != std::string::npos ||
                                 data.Characters == CatalogItemCustomData::ALL_CHARACTERS;
            // The bool counts as 1 or 0. Gear that is meant for a fighter needs exactly one place
            // on him, so a second entry fails like a missing one, and for anybody else there may
            // be none.
            EXPECT_EQ(
                std::ranges::count(places->positionData, fighter->characterName, &GearPositionData::character), isMeant)
                << id << " on " << EnumName(fighter->characterName);
        }
    }
}

// Whoever has come all the way can claim everything, and nothing is left over.
TEST_F(ShippedFighters, NeedAsManyTokensAsTheyCanEarn) {
    const JsonDocument title = Read("services/title.service.json");
    accounts::CharacterLevelUpConfiguration levels;
    accounts::CharacterSculpturesConfiguration stars;
    ReadJson(JsonPlace({.Name = "levels", .Root = title.Root.at("CHARACTER_LEVEL_CONFIG")}), levels);
    ReadJson(JsonPlace({.Name = "stars", .Root = title.Root.at("CHARACTER_SCULPTURE_CONFIG")}), stars);
    for (const CharacterConfig* fighter : fighters) {
        const auto* assets = engine.assets.Load<CharacterAssetConfig>(
            "characters/" + std::string(EnumName(fighter->characterName)) + "/look");
        int needed = 0;
        for (const TalentTreeNodeDrawer* node : assets->talentTree->AllNodes()) needed += node->TokensRequired();
        // Which prices apply depends on the fighter's characterLevel, so the stars to be had can
        // differ between fighters.
        const auto* steps = accounts::GetSculptureConfig(stars, fighter->characterLevel);
        ASSERT_TRUE(steps);
        // The end of the way: the highest level asked for here, and one star for each price, so
        // five prices make five stars.
        const accounts::CharacterTitleDataLevel all{.Level = 50, .Stars = int32_t(steps->Prices.size())};
        EXPECT_EQ(needed,
            accounts::TalentTreePointsFromLevel(all, levels) + accounts::TalentTreePointsFromStars(all, *steps));
        // Finds perks that are filed under a talent without a node in the tree. The sum above
        // can't notice them, as it only goes through the nodes.
        for (const auto& [talent, perks] : assets->perks)
            EXPECT_TRUE(assets->talentTree->FindNode(talent)) << "no talent brings " << perks.front().Guid;
    }
}

// The service tells what a fighter is worth without his menus.
TEST_F(ShippedFighters, GrowInMatchesAsInTheirMenus) {
    // The database is static and not a part of the fixture, so this test fills it from the same
    // folder as the configs and disposes of it after the loop.
    sim::SimAssetDB::Init(sim::LoadContent(Content));
    for (const CharacterConfig* fighter : fighters) {
        const std::string name(EnumName(fighter->characterName));
        const auto* growth = sim::SimAssetDB::Find<sim::FighterGrowth>(name + "Growth");
        ASSERT_TRUE(growth) << name;
        // Comparing the written JSON saves a comparison field by field, and a failure shows both
        // texts.
        EXPECT_EQ(WriteJson(*growth), WriteJson(fighter->Growth())) << name;
    }
    sim::SimAssetDB::Dispose();
}

// How steeply a camera there looks up to the highest point of a model, at any moment of a clip.
static float SteepestOf(const ModelRenderer& shown, const ModelClip& clip, glm::vec3 eye) {
    // Starting from 0, a model that stays below the camera's height counts as level; only what
    // rises above it matters.
    float steepest = 0;
    for (const ModelPose& moment : clip.poses) {
        const std::vector<glm::mat4> places = shown.model->JointPlaces(moment);
        for (const ModelVertex& vertex : shown.model->vertices) {
            // Takes each vertex as fixed to its first joint, without any blending between joints.
            const size_t joint = vertex.joints[0];
            // Read from the right: fromModel brings the vertex into the space of its joint, and
            // the joint's place at this moment brings it back into the model, moved by the pose.
            const glm::vec4 inModel =
                places[joint] * shown.model->joints[joint].fromModel * glm::vec4(vertex.position, 1);
            const glm::vec3 seen = glm::vec3(shown.ModelToWorld() * inModel) - eye;
            // Height over distance is the tangent of the angle: 1 up at 4 away gives 0.25. It
            // takes the model to be in front of the eye along z, for the camera's own rotation
            // isn't considered.
            steepest = std::max(steepest, seen.y / seen.z);
        }
    }
    return steepest;
}

TEST_F(ShippedFighters, FitIntoThePicturesOfMenusWithWhateverTheyRaise) {
    const SceneObject& camera = *engine.assets.Load<Template>("menu/Stage")->object->Find("Camera");
    // Half of the field of view lies above the middle of the picture. It is made a tangent to be
    // comparable with the slopes: 60 degrees would give tan 30, about 0.58.
    const float border = std::tan(glm::radians(camera.GetComponent<Camera>()->fieldOfView / 2));
    for (const CharacterConfig* fighter : fighters) {
        const std::string name(EnumName(fighter->characterName));
        SceneObject& shown = Instantiate(*engine.assets.Load<Template>("looks/" + name)->object);
        // Turned as a preview is by default, because the turn decides how near a raised hand comes
        // to the camera, and a nearer one is seen more steeply.
        shown.transform.SetLocalEuler(CharacterPreview().rotation);
        const auto& renderer = *shown.GetComponent<ModelRenderer>();
        const auto* clips = engine.assets.Load<Model>("models/fighters/" + name);
        for (const char* clip : {"Idle", "Victory", "Sulk", "Jab2", "Jab3"})
            EXPECT_LT(SteepestOf(renderer, *clips->FindClip(clip), camera.transform.LocalPosition()), border)
                << name << ", " << clip;
    }
}

// Somebody holds a key and runs through all of them.
TEST_F(ShippedFighters, LeaveTheStageToWhomeverIsAskedForLast) {
    SceneObject& game = NewObject("Game");
    game.AddComponent<VorlanManager>().characterConfig.assign(fighters.begin(), fighters.end());
    game.AddComponent<AssetBundleManager>();
    SceneObject& turn = NewObject("Turn");
    SceneObject& place = NewObject("Place", &turn);
    auto& preview = turn.AddComponent<CharacterPreviewController>();
    preview.characterWrapper = &place;
    for (const CharacterConfig* fighter : fighters) {
        preview.UpdateCharacter({.characters = {fighter->characterName}}, 0);
        // A single step between two requests leaves little time for one fighter before the next is
        // asked for.
        engine.Step();
    }
    // Gives whatever is still under way the time to end, so that an earlier fighter who arrives
    // late would be noticed.
    for (int i = 0; i < 60; ++i) engine.Step();
    EXPECT_EQ(preview.CurrentConfig(), fighters.back());
    // One object for the fighter and one for each of his sub characters, so two of those make
    // three. More would be left over from somebody before him.
    EXPECT_EQ(place.Children().size(), 1 + fighters.back()->subCharacterConfig.size());
}

}  // namespace
}  // namespace vorlan
