/*
 * Keeps the player's characters in a map by type and finds them under the newer or the older form
 * of their name. SetCharacters replaces the map with a full list but carries over the wrappers of
 * those who are still the same, while AddCharacter puts in one and tells the listeners. The
 * wrappers are shared, so whoever holds one sees what is read into it later.
 */
#include "player/account/PlayFabAccountCharacters.h"

#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

static constexpr std::string_view NewPrefix = "character.", OldPrefix = "char-";

static std::string WithPrefix(std::string_view type, std::string_view from, std::string_view to) {
    // From "char-" to "character.", "char-thor" becomes "character.thor"; a type without the first
    // prefix comes back unchanged.
    return type.starts_with(from) ? std::string(to) + std::string(type.substr(from.size())) : std::string(type);
}

std::string NewCharacterType(std::string_view type) { return WithPrefix(type, OldPrefix, NewPrefix); }

const PlayFabAccountCharacters::Characters& PlayFabAccountCharacters::GetCharacters() const {
    static const Characters none;
    return characters ? *characters : none;
}

bool PlayFabAccountCharacters::ContainsCharacter(std::string_view itemId) const {
    return !characters || characters->contains(itemId) ||
           characters->contains(WithPrefix(itemId, NewPrefix, OldPrefix));
}

PlayFabAccountCharacters::Character PlayFabAccountCharacters::GetCharacter(std::string_view itemId) const {
    const Characters& all = GetCharacters();
    auto found = all.find(itemId);
    // A search for "character.thor" goes on to "char-thor", but not the other way round.
    if (found == all.end()) found = all.find(WithPrefix(itemId, NewPrefix, OldPrefix));
    // The empty wrapper isn't put into the map, so what is written to it doesn't reach the
    // player's characters.
    return found == all.end() ? std::make_shared<CharacterResultWrapper>() : found->second;
}

void PlayFabAccountCharacters::SetCharacters(std::vector<accounts::CharacterResult> all) {
    // Sorted by id, so that which one of a type is kept doesn't depend on the order in which the
    // service lists them.
    std::ranges::sort(all, {}, &accounts::CharacterResult::CharacterId);
    Characters listed;
    for (const accounts::CharacterResult& character : all) {
        if (listed.contains(character.CharacterType)) continue;
        Character known = GetCharacter(character.CharacterType);
        // Another id means another character of the same type, and what was read of the former one
        // mustn't pass to him.
        if (known->CharacterResult && known->CharacterResult->CharacterId != character.CharacterId)
            known = std::make_shared<CharacterResultWrapper>();
        known->CharacterResult = character;
        listed.emplace(character.CharacterType, std::move(known));
    }
    characters = std::move(listed);
}

PlayFabAccountCharacters::Character PlayFabAccountCharacters::AddCharacter(const accounts::CharacterResult& character) {
    if (!characters) characters.emplace();
    const auto [known, isNew] = characters->try_emplace(character.CharacterType);
    if (!isNew) return known->second;
    // try_emplace has left a null pointer under the type; it is filled here, before the listeners
    // get to see the map.
    const Character added = known->second = std::make_shared<CharacterResultWrapper>();
    added->CharacterResult = character;
    if (PlayFabManager* backend = PlayFabManager::Instance()) backend->OnUserCharactersRetrieved.Call(*this);
    return added;
}

}  // namespace vorlan
