#pragma once

#include "player/account/CharacterResultWrapper.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// The player's fighters by type, which is an item of the catalogue: "character.thor", or in its older form "char-thor".
class PlayFabAccountCharacters {
public:
    using Character = std::shared_ptr<CharacterResultWrapper>;
    using Characters = std::map<std::string, Character, std::less<>>;

    const Characters& GetCharacters() const;                // none before they have come
    bool ContainsCharacter(std::string_view itemId) const;  // also while nobody knows yet
    Character GetCharacter(std::string_view itemId) const;  // an empty one of its own when he hasn't got it

    // One who was there before keeps what was read of him. Of several of a type the first id counts.
    void SetCharacters(std::vector<accounts::CharacterResult> all);
    Character AddCharacter(const accounts::CharacterResult& character);  // the one he has already, or a new one

    // A fighter who was just granted: adds him with his first level and uploads that.
    void CreateCharacterAndTitleData(const std::string& characterId, const std::string& characterType,
        std::function<void()> success, std::function<void(const accounts::Error&)> error);

private:
    std::optional<Characters> characters;
};

std::string NewCharacterType(std::string_view type);  // "char-thor" becomes "character.thor"

}  // namespace vorlan
