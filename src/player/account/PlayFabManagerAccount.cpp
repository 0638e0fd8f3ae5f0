/*
 * Fills the shared Account with what the service knows about the logged-in player, and sends
 * names, language, tags, challenges and events back. Account info and profile are read one after
 * the other and then set off the statistics, friends and title data; the inventory waits for the
 * catalogue, and the fighters wait for the inventory. Answers come later through callbacks, so
 * many of them compare the player id they began with to the current one and drop what belongs to
 * somebody else. Challenges depend on both inventory and title data, so each of the two paths
 * tries to load them.
 */
#include "app/LocalizationManager.h"
#include "app/TutorialProgress.h"
#include "app/Version.h"
#include "app/VorlanManager.h"
#include "engine/objects/FrameTime.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

void PlayFabManager::UpdateAccount() {
    LoadAccountInfo(true);
    UpdateBelongings();
}

// The second read starts inside the answer to the first, so AccountInfo and PlayerProfile are
// replaced together and nobody sees a new one beside an old one. The flag is handed on to
// UpdateLeaderboard, where it decides whether missing statistics are created.
void PlayFabManager::LoadAccountInfo(bool updateLeaderboard) {
    // Copied once, so that both reads ask about the same player even if Account changes in
    // between.
    const std::string player = Account.PlayFabId;
    CountRankedPlayers();
    Read("the Player account info using PlayFabId: " + player, accounts::GetAccountInfoRequest{player},
        [=, this](const accounts::GetAccountInfoResult& info) {
            Read("the profile", accounts::GetPlayerProfileRequest{player},
                [=, this](const accounts::GetPlayerProfileResult& profile) {
                    Account.AccountInfo = info.AccountInfo;
                    Account.PlayerProfile = profile.PlayerProfile;
                    // Has to follow the assignment of PlayerProfile, which it dereferences to find
                    // the display name.
                    SyncPlayerName();
                    UpdateLeaderboard(updateLeaderboard);
                    RefreshFriendList();
                    UpdatePlayerTitleData();
                    // Listeners can count on AccountInfo and PlayerProfile here. Statistics,
                    // friends and title data have been asked for, but need not have arrived.
                    OnAccountInfoRetrieved.Call();
                });
        });
}

// The name that the service knows wins. It has heard of the one that was chosen last, or it wouldn't have answered.
void PlayFabManager::SyncPlayerName() {
    VorlanManager* root = VorlanManager::Instance();
    if (!root) return;
    const std::string& known = Account.PlayerProfile->DisplayName;
    // A known name is only shown; returning here keeps it from being sent back to the service.
    if (!known.empty()) return root->ShowPlayerName(known);
    root->NameByChance();
    if (!VorlanManager::PlayerName().empty()) UpdatePlayfabPlayerName(VorlanManager::PlayerName());
}

// Leaves Account.PlayerProfile as it is, so the new name appears there only once the profile is
// read again. A refusal is reported as a message and the caller hears nothing of it.
void PlayFabManager::UpdatePlayfabPlayerName(const std::string& playerName) {
    client->Call(
        accounts::UpdateUserTitleDisplayNameRequest{playerName}, {},
        [](const accounts::Error& error) {
            SetMessage("The name can't be changed: " + error.GenerateErrorReport(), true);
        },
        accounts::Delivery::Kept());
}

// Takes the key used in the languages map and sends that entry's isoCode; a key that isn't in the
// map is ignored. The single handle languageUpdate means that a later call takes the place of an
// earlier one, whereas AddTags collects its handles.
void PlayFabManager::UpdatePlayerLanguage(const std::string& language) {
    const auto& languages = LocalizationManager::Instance()->languages;
    const auto found = languages.find(language);
    if (found == languages.end()) return;
    // The code is copied now, but AccountInfo is read when the callback runs, because it may not
    // be there before the log-in is complete.
    languageUpdate = AttachOnFullyLoggedIn([this, code = found->second.isoCode] {
        client->Call(
            accounts::SetProfileLanguageRequest{Account.AccountInfo->TitleInfo.TitlePlayerAccount, code},
            [this](const auto&) { Log("Successfully updated the language of the player"); },
            [](const accounts::Error& error) {
                SetMessage("Error while updating the Players Profile language: " + error.GenerateErrorReport(), true);
            });
    });
}

// Without updateInventoryItems only the balance is stored, which is all a payment needs. With it,
// the callback hears true after the items are stored as well, or when a newer answer has overtaken
// this one.
void PlayFabManager::GetUserInventory(std::function<void(bool)> callback, bool updateInventoryItems) {
    const std::string player = Account.PlayFabId;
    // Every outcome passes through here. A failure is tried again only if the same player is still
    // there: if A asked and B has logged in since, the callback gets false and nothing is repeated
    // for A.
    auto finish = [=, this](bool success) {
        if (!success && Account.PlayFabId == player) ReadAgainLater("the inventory", [this] { UpdateBelongings(); });
        if (callback) callback(success);
    };
    client->Call(
        accounts::GetUserInventoryRequest{},
        [=, this](const accounts::GetUserInventoryResult& result) {
            if (Account.PlayFabId != player) return finish(false);
            // Stored before the catalogue is asked for, so the balance is up to date even if the
            // catalogue can't be read.
            Account.Balance = result.VirtualCurrency;
            if (!updateInventoryItems) return finish(true);
            // Counts answers, not requests. If answers 1 and 2 both wait for the catalogue, the
            // counter stands at 2, so the first finds 1 != 2 and leaves the items alone; it still
            // reports true, as newer ones are on their way or already stored.
            const int number = ++inventoriesRetrieved;
            UpdateCatalog(
                [=, this](bool hasCatalog) {
                    if (!hasCatalog || Account.PlayFabId != player) return finish(false);
                    if (number != inventoriesRetrieved) return finish(true);  // a newer one didn't wait that long
                    Account.Inventory().SetInventory(result.Inventory);
                    Account.StoreInventory();
                    // Must be set before LoadActiveChallenges, which gives up at once without it.
                    Account.InventoryRetrieved = true;
                    OnInventoryRetrievedFromServer.Call();
                    LoadActiveChallenges();
                    finish(true);
                },
                false);
        },
        [=](const accounts::Error& error) {
            SetMessage("Unable to retrieve the User inventory: " + error.Message, true);
            finish(false);
        });
}

// With a catalogue at hand and no force, the callback runs before this method returns, so callers
// can't rely on it coming later. A failure leaves catalogRetrieved and the catalogue as they were:
// a first attempt is simply repeated by the next call, and a forced one keeps the old data.
void PlayFabManager::UpdateCatalog(std::function<void(bool)> callback, bool force) {
    if (!force && catalogRetrieved) {
        if (callback) callback(true);
        return;
    }
    client->Call(
        accounts::GetCatalogItemsRequest{catalogVersion},
        [this, callback](const accounts::GetCatalogItemsResult& result) {
            catalogRetrieved = true;
            StoreManager::catalogData = CatalogData::CreateCatalog(result.Catalog);
            if (callback) callback(true);
        },
        [callback](const accounts::Error& error) {
            SetMessage("Unable to retrieve the catalog: " + error.GenerateErrorReport(), true);
            if (callback) callback(false);
        });
}

// Fighters

void PlayFabManager::GetUsersCharacters(bool syncCharactersWithInventory, std::function<void(bool)> callback) {
    GetUserInventory(
        [=, this](bool success) {
            // The fighters are listed even if the inventory failed, but then without syncing,
            // which would compare them with outdated items. The failure travels along as
            // hasInventory.
            auto list = [=, this] { ListCharacters(callback, success); };
            if (syncCharactersWithInventory && success) characterSyncer.StartSyncing(list);
            else list();
        },
        true);
}

// The flag hasInventory changes nothing about the reading; it is only what the callback hears
// after the list has arrived. So a good list after a failed inventory still ends in false.
void PlayFabManager::ListCharacters(std::function<void(bool)> callback, bool hasInventory) {
    auto finish = [callback](bool success) {
        if (callback) callback(success);
    };
    const std::string player = Account.PlayFabId;
    client->Call(
        accounts::GetAllUsersCharactersRequest{player},
        [=, this](const accounts::GetAllUsersCharactersResult& result) {
            if (Account.PlayFabId != player) return finish(false);
            // The list has to be set first, since the steps below work from CharacterInfo.
            // Listeners are called before the data of the single fighters has been asked for.
            Account.CharacterInfo().SetCharacters(result.Characters);
            Account.StoreCharacters();
            OnUserCharactersRetrieved.Call(Account.CharacterInfo());
            GrantDefaultCharacterWhenNoCharactersFound();
            LoadCharactersData();
            finish(hasInventory);
        },
        [=, this](const accounts::Error& error) {
            SetMessage("Unable to retrieve the characters: " + error.GenerateErrorReport(), true);
            // The retry gets no callback, because finish(false) tells the caller right below and
            // he shouldn't hear a second result.
            if (Account.PlayFabId == player) ReadAgainLater("the characters", [this] { ListCharacters({}, true); });
            finish(false);
        });
}

// Starts over: every listed fighter counts as missing again, until LoadCharacterData strikes him
// off one by one.
void PlayFabManager::LoadCharactersData() {
    Account.CharactersToLoad = Account.CharacterInfo().GetCharacters();
    for (const auto& [type, character] : PlayFabAccountCharacters::Characters(*Account.CharactersToLoad))
        LoadCharacterData(character);
}

void PlayFabManager::LoadCharacterData(const std::shared_ptr<CharacterResultWrapper>& character) {
    character->GetCharacterData(
        [=, this, player = Account.PlayFabId](PlayFabResultType result) {
            if (Account.PlayFabId != player) return;
            // Only Remote counts as done. Any other result leaves the fighter in CharactersToLoad
            // and asks again later, with a waiting time of its own and his CharacterId in the
            // label to tell the retries apart.
            if (result == PlayFabResultType::Remote) {
                // CharactersToLoad may be unset by now. The comparison is by pointer, so only this
                // very wrapper is removed, not another one for the same fighter.
                if (auto& missing = Account.CharactersToLoad)
                    std::erase_if(*missing, [&](const auto& each) { return each.second == character; });
            } else {
                ReadAgainLater(
                    "fighter " + character->CharacterResult->CharacterId, [=, this] { LoadCharacterData(character); },
                    &PlayFabManager::characterTitleDataRetrieveWaitTime);
            }
        },
        true);
}

void PlayFabManager::GrantDefaultCharacterWhenNoCharactersFound() {
    const InventoryManager* selection = InventoryManager::Instance();
    if (!selection || TutorialProgress::HasTutorialCharacterToBeGranted()) return;
    const std::vector<CharacterConfig*> unlocked = VorlanManager::UnlockedCharacters();
    // Grants only in the plain starting state: exactly one fighter is unlocked and he is the
    // default one. With two unlocked, or a single different one, nothing is given.
    if (unlocked.size() != 1 || unlocked.front()->characterName != selection->defaultCharacter) return;
    // A CharacterResult means that the service already has this fighter, so a second grant is
    // avoided.
    if (unlocked.front()->CharacterInstance()->CharacterResult) return;
    PlayFabCloudScriptManager::Instance()->GrantCharacterFromTutorial(
        {.ItemId = unlocked.front()->itemId, .CatalogVersion = catalogVersion},
        [this](const accounts::GrantCharacterFromTutorialResult& result) {
            // The grant isn't entered locally; the belongings are read again and bring the new
            // fighter along.
            if (result.Success) UpdateBelongings();
        });
}

// Colours that cost nothing are in no catalogue; they are shown as if they were.
static std::vector<std::shared_ptr<const CatalogItemInventoryWrapper>> GetFreeColorPalettes(sim::Characters character) {
    std::vector<std::shared_ptr<const CatalogItemInventoryWrapper>> items;
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    const CharacterAssetConfig* assets = config ? config->CharacterAssetConfig() : nullptr;
    if (!assets) return items;
    const std::string fighter = VorlanManager::CamelCaseToWhiteSpaces(EnumName(character));
    for (int i = 0; i < int(assets->configUI.colorPalettes.size()); ++i) {
        const CharacterColorPalettes& palette = assets->configUI.colorPalettes[size_t(i)];
        // Skipped palettes still count in the index. With three palettes, of which the second has
        // a linked item, the result holds the ids "0" and "2", shown as palettes 1 and 3. These
        // ids repeat for each fighter, so an id alone doesn't tell whose palette it is.
        if (palette.HasLinkedItem()) continue;
        const auto item =
            std::make_shared<CatalogItemInventoryWrapper>(accounts::CatalogItem{.ItemId = std::to_string(i),
                .DisplayName = Format("Color palette {0}", {i + 1}),
                .Description = Format("Color palette {0} for {1}", {i + 1, fighter})});
        // CustomData is empty at first and must exist before its fields are filled.
        item->CustomData.emplace();
        item->CustomData->Type = EnumName(CatalogItemType::ColorPalette);
        item->CustomData->Characters = EnumName(character);
        item->CustomData->ColorPaletteIndex = i;
        item->colorPalettePortrait = palette.portrait;
        items.push_back(item);
    }
    return items;
}

// Free palettes come first, then the owned items in inventory order. Items without CustomData have
// no type and are left out.
std::vector<std::shared_ptr<const CatalogItemInventoryWrapper>> PlayFabManager::GetInventoryGearItems(
    sim::Characters character, CatalogItemType type) const {
    std::vector<std::shared_ptr<const CatalogItemInventoryWrapper>> items;
    if (type == CatalogItemType::ColorPalette) items = GetFreeColorPalettes(character);
    for (const auto& item : Account.Inventory().InventoryAsList())
        if (item->CustomData && item->CustomData->ItemType() == type && item->CustomData->CanEquip(character))
            items.push_back(item);
    return items;
}

// Goes through every store and compares no ids, so an item offered in two stores is listed twice.
// The result holds copies of the store entries.
std::vector<StoreItemWrapper> PlayFabManager::GetCatalogItemsByType(sim::Characters character, CatalogItemType type) {
    std::vector<StoreItemWrapper> offers;
    for (const auto& [id, store] : StoreManager::StoresData) {
        for (const StoreItemWrapper& item : store.StoreItems) {
            const auto& data = item.CatalogItem->CustomData;
            if (item.IsVisible() && data->ItemType() == type && data->CanEquip(character)) offers.push_back(item);
        }
    }
    return offers;
}

bool PlayFabManager::IsCharacter(std::string_view itemId) {
    const CharacterConfig* config = VorlanManager::GetCharacterConfigUsingItemId(itemId);
    // The lookup alone isn't enough: the config that it finds must carry exactly this id.
    return config && config->itemId == itemId;
}

// The player's own texts

void PlayFabManager::UpdatePlayerTitleData() {
    GetServerTime(true);  // somebody may have set that clock, and what it allows was refused
    const std::string player = Account.PlayFabId;
    Read("the Users PlayerTitleData", accounts::GetUserDataRequest{.PlayFabId = player},
        [this](const accounts::GetUserDataResult& result) {
            Account.TitleData.Update(result.Data);
            // Only a higher version is written back, so an older game on a second device doesn't
            // lower the stored one.
            if (ReadVersion(VorlanManager::GameVersion()) > ReadVersion(Account.TitleData.GameVersion)) {
                Account.TitleData.GameVersion = VorlanManager::GameVersion();
                Account.TitleData.UpdateUserData();
            }
            // Comes after Update, since the challenges need the title data. If the inventory isn't
            // there yet, this does nothing and GetUserInventory tries again.
            LoadActiveChallenges();
        });
    Read("the Users Read only PlayerTitleData", accounts::GetUserReadOnlyDataRequest{player},
        [this](const accounts::GetUserDataResult& result) { Account.ReadOnlyTitleData.Update(result.Data); });
}

// What can be earned by playing becomes the player's challenges, unless he has it already.
void PlayFabManager::LoadActiveChallenges() {
    // Inventory and title data arrive in no fixed order, so whichever comes last gets past this
    // line. It stands before the exchange, or an early attempt would use up the only one.
    if (!Account.InventoryRetrieved || !Account.TitleData.dataRetrieved || !clientTitleData) return;
    if (std::exchange(Account.ChallengesLoaded, true)) return;
    // A reference, so that the new entries land in Account.TitleData itself.
    PlayerActiveUnlockableContent& active = Account.TitleData.ActiveUnlockableContent;
    const size_t before = active.Content.size();
    for (const UnlockableItem& item : UnlockableContent().Content)
        if (!Account.Inventory().ContainsItem(item.ItemId) && !active.GetActiveChallenge(item.ItemId))
            active.Content.push_back({item});
    // Nothing is sent unless the loop added something: from 3 entries to 5 there is an update,
    // from 3 to 3 there is none.
    if (active.Content.size() > before) Account.TitleData.UpdatePlayFabChallenges();
}

void PlayFabManager::AddTags(std::vector<PlayFabPlayerTags> tags) {
    // The tags are moved into the callback because it can outlive this call, and the handle is
    // kept in subscriptions.
    subscriptions.push_back(AttachOnFullyLoggedIn([this, tags = std::move(tags)] { SendTags(tags); }));
}

// Builds two lists in step: enum names for the request, and tag texts for the local profile. Tags
// that the player has are left out of both, and if none remain there is no request.
void PlayFabManager::SendTags(const std::vector<PlayFabPlayerTags>& tags) {
    accounts::AddPlayerTagsRequest request;
    std::vector<accounts::TagModel> added;
    for (PlayFabPlayerTags tag : tags) {
        if (Account.HasTag(tag)) continue;
        request.Tags.emplace_back(EnumName(tag));
        added.push_back({TagText(tag)});
    }
    if (added.empty()) return;
    PlayFabCloudScriptManager::Instance()->AddPlayerTags(
        std::move(request), [this, added, player = Account.PlayFabId](const accounts::AddPlayerTagsRequestResult&) {
            // The local profile gets the tags only after the service has answered, and only if it
            // is still the same player's. That way it needn't be read again.
            if (Account.PlayFabId != player || !Account.PlayerProfile) return;
            std::ranges::copy(added, std::back_inserter(Account.PlayerProfile->Tags));
        });
}

// The caller chooses the delivery but isn't told of a failure, which only leaves a message.
void PlayFabManager::SendCustomEvent(const std::string& name, boost::json::value values, accounts::Delivery delivery) {
    const auto onError = [](const accounts::Error& error) {
        SetMessage("Error while sending an event: " + error.GenerateErrorReport(), true);
    };
    client->Call(accounts::WritePlayerEventRequest{name, std::move(values)}, {}, onError, std::move(delivery));
}

}  // namespace vorlan
