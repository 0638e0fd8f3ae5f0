/*
 * Searches the configured fighters in two ways. FindCharacter gives the first match and also looks
 * at sub-characters and disabled fighters, so that a known name or id can still be resolved.
 * AllCharacters collects only enabled fighters of the top level, and the random picks draw from
 * its lists. Before the application root exists, the first finds nothing and the second gives an
 * empty list.
 */
#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "player/account/PlayFabAccountCharacters.h"
#include "player/fighters/CharacterConfig.h"

#include <algorithm>

// The look-ups of the application root that concern fighters.
namespace vorlan {

// The first fighter in the catalogue's order that `fits`, those who belong to another right after him.
template <class Condition>
static CharacterConfig* FindCharacter(Condition fits) {
    if (!VorlanManager::Instance()) return nullptr;
    for (const Ref<Asset>& entry : VorlanManager::Instance()->characterConfig) {
        // The list holds plain assets; empty entries and those of another type are passed over.
        auto* config = dynamic_cast<CharacterConfig*>(entry.Get());
        if (!config) continue;
        if (fits(*config)) return config;
        for (const Ref<CharacterConfig>& sub : config->subCharacterConfig)
            if (sub && fits(*sub)) return sub.Get();
    }
    return nullptr;
}

template <class Condition>
static std::vector<CharacterConfig*> AllCharacters(Condition fits) {
    std::vector<CharacterConfig*> all;
    if (!VorlanManager::Instance()) return all;
    for (const Ref<Asset>& entry : VorlanManager::Instance()->characterConfig) {
        auto* config = dynamic_cast<CharacterConfig*>(entry.Get());
        if (config && config->enabled && fits(*config)) all.push_back(config);
    }
    return all;
}

CharacterConfig* VorlanManager::GetCharacterConfig(sim::Characters name) {
    CharacterConfig* found = FindCharacter([&](const CharacterConfig& config) { return config.characterName == name; });
    // A fighter who isn't in the list is loaded by the path that belongs to his name, which the
    // look-ups by id don't do.
    return found ? found
                 : AssetBundleManager::LoadAsset<CharacterConfig>(AssetBundleManager::GetCharacterAssetPath(name));
}

CharacterConfig* VorlanManager::GetCharacterConfigUsingItemId(std::string_view itemId) {
    // The id is converted first, and only the converted form is compared.
    const std::string id = NewCharacterType(itemId);
    return FindCharacter([&](const CharacterConfig& config) { return config.itemId == id; });
}

CharacterConfig* VorlanManager::GetCharacterConfigUsingCharacterInstanceId(std::string_view characterId) {
    return FindCharacter([&](const CharacterConfig& config) {
        const auto character = config.CharacterInstance();
        // A fighter without a CharacterResult matches no id.
        return character->CharacterResult && character->CharacterResult->CharacterId == characterId;
    });
}

std::vector<CharacterConfig*> VorlanManager::EnabledCharacters() {
    // The entry that stands for a random choice is left out here, so a random pick can't land on
    // it again.
    return AllCharacters([](const CharacterConfig& config) { return !config.IsRandom(); });
}

std::vector<CharacterConfig*> VorlanManager::EnabledRandomIncludedCharacters() {
    return AllCharacters([](const CharacterConfig&) { return true; });
}

std::vector<CharacterConfig*> VorlanManager::UnlockedCharacters() {
    return AllCharacters([](const CharacterConfig& config) { return !config.IsRandom() && config.Unlocked(); });
}

CharacterConfig* VorlanManager::AllRandomCharacterConfig() { return GetRandomElement(EnabledCharacters()); }
CharacterConfig* VorlanManager::UnlockedRandomCharacterConfig() { return GetRandomElement(UnlockedCharacters()); }
// Needs at least one enabled fighter who isn't random.
sim::Characters VorlanManager::AllRandomCharacter() { return AllRandomCharacterConfig()->characterName; }
// Needs at least one unlocked fighter who isn't random.
sim::Characters VorlanManager::UnlockedRandomCharacter() { return UnlockedRandomCharacterConfig()->characterName; }

}  // namespace vorlan
