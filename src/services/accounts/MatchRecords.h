#pragma once

#include "services/accounts/PlayerRecords.h"

namespace vorlan::accounts {

// What a player may bring into a match. It says nothing about what he chooses of it.
struct MatchRecord {
    struct Fighter {
        std::string Id;
        std::string ItemId;  // his item in the catalogue
        CharacterTitleDataLevel Level;
        CharacterTitleDataTalentTree Talents;
        int32_t Rating = 0;                         // of the player with him
        std::vector<int32_t> Skins, ColorPalettes;  // beside his first look
    };
    int32_t Rating = 0;
    std::vector<Fighter> Fighters;
    std::vector<std::string> Items;  // by their ids
};

// The accounts, as the room service asks and tells them about those who fight. That may take a while.
class MatchRecords {
public:
    virtual ~MatchRecords() = default;
    virtual MatchRecord RecordOf(const std::string& playFabId) = 0;
    // He fights others in an unranked match, which pays once. How it ends is his game's to say.
    virtual void NoteMatch(const std::string& playFabId) = 0;
};

}  // namespace vorlan::accounts
