#pragma once

#include "services/accounts/MatchRecords.h"
#include "services/accounts/Transaction.h"

// The fighters that players own, with their levels and talents.
namespace vorlan::accounts {

// A fighter's data, by the names that clients ask for.
inline constexpr const char* CharacterLevelKey = "CharacterLevel";
inline constexpr const char* TalentTreeKey = "TalentTree";

struct OwnedCharacter {
    std::string Id;
    std::string Type;  // its item in the catalogue, but for those of older accounts
    CharacterTitleDataLevel Level;
    CharacterTitleDataTalentTree Tree;

    std::string ItemId() const;
};

std::optional<OwnedCharacter> FindCharacter(Transaction& call, const std::string& id);  // of the player who calls
std::optional<OwnedCharacter> FindCharacterOfType(Transaction& call, const std::string& itemId);
OwnedCharacter AddCharacter(Transaction& call, const CatalogItem& item);
void Save(Transaction& call, const OwnedCharacter& character);

// Both keys are always in it: whoever reads it takes a missing one for a reset.
GetCharacterDataResult DataOf(Transaction& call, const std::string& id);

std::vector<CharacterResult> CharactersOf(Transaction& call, const std::string& player);

MatchRecord MatchRecordOf(Transaction& call);  // of the player who calls

}  // namespace vorlan::accounts
