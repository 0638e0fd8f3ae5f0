#pragma once

#include "services/accounts/MatchRecords.h"
#include "services/accounts/Transaction.h"

// The fighters that players own, with their levels and talents.
namespace vorlan::accounts {

struct OwnedCharacter {
    std::string Id;
    std::string Type;  // its item in the catalogue
    CharacterTitleDataLevel Level;
    CharacterTitleDataTalentTree Tree;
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
