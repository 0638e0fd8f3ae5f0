/*
 * Tests two components that authors may add to the fighters' pages, a button for gear and the list
 * of three powers, inside a menu that is read from JSON. The fixture waits until the account is
 * quiet and then builds the menu from templates and a few objects of its own. The tests press
 * buttons or change the fighter's record, and read the result from the inventory or from the
 * objects on the page. InventoryUIManager comes with the menu, so the menu must stand before a
 * test asks for it.
 */
#include "app/AssetBundleManager.h"
#include "engine/objects/SceneFile.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/InventoryUIManager.h"
#include "menu/fighters/spare/CharacterInventoryEmpowerment.h"
#include "menu/fighters/spare/InventoryGearItemUI.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

// The shipped page of a fighter, and what else authors may put there.
struct SpareFightersTest : accounts::AccountsFixture {
    // The game takes the line, so the line is declared first: it is built before the game and goes
    // after it.
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    SceneObject* menu = nullptr;

    SpareFightersTest() {
        PlayFabManager::Instance()->Object().AddComponent<AssetBundleManager>();
        game.WaitUntilQuiet();
        // Powers starts inactive, so its OnEnable first runs when a test opens it. Wings links an
        // item, and Bare links none but names the slot Back, which gives one button to put on and
        // one to take off.
        menu = &game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"},
            {"type": "MenuManager", "sharedScreenManager": "Frame", "mainMenu": "Home", "managers": ["Characters"]}
        ], "children": [
            {"name": "Home", "components": [{"type": "Rectangle"}, {"type": "CanvasGroup"}, {"type": "MenuScreen"}]},
            {"template": "menu/Characters", "components": [
                {"type": "InventoryUIManager", "characterInventoryWrapper": "Fighter"}]},
            {"template": "menu/Fighter", "components": [
                {"type": "CharacterInventory", "characterPreview": "Stage/Place", "upgradeScreen": "LevelUp"}]},
            {"template": "menu/LevelUp", "components": [
                {"type": "CharacterUpgradeScreen", "characterPreviewController": "Stage/Place"}]},
            {"template": "ui/Frame"}, {"template": "menu/Stage"},
            {"name": "Wings", "components": [{"type": "Rectangle"},
                {"type": "InventoryGearItemUI", "linkedCatalogItem": "gear.back.wings", "disableGearImage": "Wings/Nothing"},
                {"type": "VorlanButton", "onClick": [{"object": "Wings", "call": "OnSelectGear"}]}
            ], "children": [{"name": "Nothing", "components": [{"type": "Rectangle"}]}]},
            {"name": "Bare", "components": [{"type": "Rectangle"}, {"type": "InventoryGearItemUI", "gearType": "Back"},
                {"type": "VorlanButton", "onClick": [{"object": "Bare", "call": "OnSelectGear"}]}]},
            {"name": "Powers", "active": false, "components": [{"type": "Rectangle", "sizeDelta": [100, 100]},
                {"type": "ScrollView", "content": "Powers/List", "horizontal": false}, {"type": "ScrollRectExtended"},
                {"type": "CharacterInventoryEmpowerments", "scrollRect": "Powers", "attackEmpowerment": "Powers/List/Attack",
                    "agilityEmpowerment": "Powers/List/Agility", "defenceEmpowerment": "Powers/List/Defence",
                    "empowermentDisabledColor": "#808080"}
            ], "children": [{"name": "List", "components": [{"type": "Rectangle", "sizeDelta": [100, 300]}], "children": [
                {"name": "Attack", "components": [{"type": "Rectangle"}, {"type": "Label"},
                    {"type": "CharacterInventoryEmpowerment", "empowermentText": "Attack", "animator": "Attack/New"}
                ], "children": [{"name": "New", "active": false}]},
                {"name": "Agility", "components": [{"type": "Rectangle"}, {"type": "Label"},
                    {"type": "CharacterInventoryEmpowerment", "empowermentText": "Agility", "animator": "Agility/New"}
                ], "children": [{"name": "New", "active": false}]},
                {"name": "Defence", "components": [{"type": "Rectangle"}, {"type": "Label"},
                    {"type": "CharacterInventoryEmpowerment", "empowermentText": "Defence", "animator": "Defence/New"}
                ], "children": [{"name": "New", "active": false}]}]}]}]})")),
            nullptr);
        game.Step(10);
    }
    // The press runs the onClick list from the JSON, so it also checks that OnSelectGear can be
    // called by its name.
    void Press(const char* name) {
        menu->Find(name)->GetComponent<VorlanButton>()->InvokeOnClick();
        game.Step(5);
    }
    static std::string WornBehind() { return InventoryManager::Instance()->SelectedCharacterGear().BackItemId; }
    const SceneObject& Power(const std::string& group) const { return *menu->Find("Powers/List/" + group); }
};

TEST_F(SpareFightersTest, OneButtonPutsOnWhatThePlayerHasAndAnotherTakesItOff) {
    EXPECT_FALSE(menu->Find("Wings/Nothing")->IsActive());
    Press("Wings");
    EXPECT_EQ(WornBehind(), "") << "they aren't his yet";
    PlayFabAccountInventory& inventory = PlayFabAccount::Instance().Inventory();
    std::vector<accounts::ItemInstance> owned = inventory.ItemInstances;
    // The list is copied, extended and set as a whole, so what the account already had stays in
    // it.
    owned.push_back({.ItemId = "gear.back.wings", .ItemInstanceId = "found"});
    inventory.SetInventory(owned);
    Press("Wings");
    EXPECT_EQ(WornBehind(), "gear.back.wings");
    // Bare has no linked item, so its press sends null for the slot Back and the wings come off.
    Press("Bare");
    EXPECT_EQ(WornBehind(), "");
}

TEST_F(SpareFightersTest, ThePlayerIsLedToHisNewestPowerOnce) {
    CharacterConfig& fighter = *VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
    CharacterResultWrapper& record = *fighter.CharacterInstance();
    record.TitleData.CharacterLevel.Level = 60;
    InventoryUIManager::Instance()->ShowOwn(fighter);
    game.Step(60);
    TalentTreeManager& talents = *TalentTreeManager::Instance();
    const auto& nodes = fighter.CharacterAssetConfig()->talentTree->Defence.Nodes;
    // A claim may open a node that stands earlier in the list, so one pass may not do. With three
    // nodes that open from last to first, pass one claims the third, pass two the second and pass
    // three the first. The inner while claims a node again as long as it can take more.
    for (size_t i = 0; i < nodes.size(); ++i)
        for (const TalentTreeNodeDrawer& node : nodes)
            while (talents.Choice().GetStateType(node) == TalentTreeNodeStateType::CanClaim) talents.ClaimNode(node);
    menu->Find("Powers")->SetActive(true);
    // A power he lacks is tinted #808080, about 0.5 in each channel, so full white tells that he
    // has it.
    const auto isBright = [&](const char* group) { return Power(group).GetComponent<Label>()->colour == glm::vec4(1); };
    EXPECT_NE(Power("Defence").GetComponent<Label>()->text, "");
    EXPECT_FALSE(isBright("Defence")) << "before it is applied";
    EXPECT_FALSE(Power("Defence/New").IsActive());

    // Until now the claims were in Choice() alone. Copying them into the record and raising the
    // event plays the server's answer, while the powers are already open to hear it.
    record.TitleData.TalentTree = talents.Choice().Claimed();
    PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Call(record);
    EXPECT_TRUE(isBright("Defence"));
    EXPECT_FALSE(isBright("Attack"));
    EXPECT_TRUE(Power("Defence/New").IsActive());
    // The list is 300 high in a view of 100, which leaves 200 to scroll; 0.5 is the middle, with
    // 100 above the view and 100 below.
    EXPECT_NEAR(menu->Find("Powers")->GetComponent<ScrollView>()->NormalizedPosition().y, 0.5f, 0.01f);
    // Hidden first, then shown: the second opening must find no new power to celebrate.
    for (const bool isShown : {false, true}) menu->Find("Powers")->SetActive(isShown);
    EXPECT_FALSE(Power("Defence/New").IsActive()) << "he has seen it";
}

}  // namespace
}  // namespace vorlan
