#pragma once

#include "player/account/CharacterResultWrapper.h"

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

private:
    std::optional<Characters> characters;
};

std::string NewCharacterType(std::string_view type);  // "char-thor" becomes "character.thor"

}  // namespace vorlan
