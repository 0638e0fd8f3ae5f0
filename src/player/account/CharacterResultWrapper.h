#pragma once

#include "player/fighters/CharacterTitleDataLevel.h"
#include "player/talents/CharacterTitleDataTalentTree.h"
#include "services/accounts/Error.h"
#include "services/accounts/Records.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace vorlan::accounts {
struct CharacterLevelUpResult;
}

namespace vorlan {

class CharacterConfig;

enum class PlayFabResultType { Remote, Local, Error };  // where an answer's data came from

// What became of a change that only the service can make. Without any answer nobody knows it yet.
enum class ChangeOutcome { Made, Refused, Unknown };

// What the service keeps about a player's fighter, under two keys.
struct CharacterTitleData {
    static constexpr const char* CHARACTER_LEVEL = "CharacterLevel";
    static constexpr const char* TALENT_TREE = "TalentTree";

    bool dataRetrieved = false;  // read from the service, not from the device
    CharacterTitleDataLevel CharacterLevel;
    CharacterTitleDataTalentTree TalentTree;
    std::string CharacterId;

    static CharacterTitleData FromCharacterDataResult(const accounts::GetCharacterDataResult& result);

    std::map<std::string, std::string> ToRawData() const;
    // Uploads both keys. Without `force`, data that never came from the service stays here and nobody is called back. The
    // service refuses what would undo something that isn't known here: what it had said is `before`.
    void UpdateProfileData(std::function<void()> success, std::function<void(const accounts::Error&)> error,
        bool force = false, const std::map<std::string, std::string>& before = {}) const;

    int GetTotalTalentTreeTokensEarned(CatalogItemLevel levelType) const;
    int GetTokensLeft(CatalogItemLevel levelType) const;  // never below 0
};
VORLAN_DESCRIBE(CharacterTitleData, (), (dataRetrieved, CharacterLevel, TalentTree, CharacterId))

struct CharacterStatistics {
    std::map<std::string, int> Statistics;

    int GetStatistic(const std::string& name) const;  // one below 0 reads as 0
    int GlobalStatistic() const;                      // the fighter's rating
    void SetGlobalStatistic(int value);
};
VORLAN_DESCRIBE(CharacterStatistics, (), (Statistics))

// A fighter that the player owns. Without `CharacterResult` it stands for one he doesn't.
class CharacterResultWrapper : public std::enable_shared_from_this<CharacterResultWrapper> {
public:
    std::optional<accounts::CharacterResult> CharacterResult;
    CharacterStatistics Statistics;
    CharacterTitleData TitleData;
    std::optional<uint32_t> DataVersion;  // of the newest data known

    vorlan::CharacterConfig* CharacterConfig() const;
    // The service's data once it has come or when `onlyRemoteData`, else what the device remembers.
    const CharacterTitleData& GetCharacterTitleData(bool onlyRemoteData) const;

    // Unless forced, answers from the device before everything about the player is known.
    void GetCharacterData(std::function<void(PlayFabResultType)> callback, bool force);
    // After a change whose answer was lost: the service may have made it all the same.
    void ReadAgain(std::function<void(bool isKnown)> callback);
    void UpdateLocalCharacterTitleData(const accounts::GetCharacterDataResult& result);
    // What he learns by a match counts at once, and the service hears of it as soon as it can.
    // Nobody learns from too many matches on one day. `hear` is told how much of it the service has refused.
    void Learn(int experience, std::function<void(int refused)> hear = {});
    // Only the service can make these changes. Whoever asks again after `Unknown` pays once.
    void Apply(CharacterTitleDataTalentTree talents, std::function<void(ChangeOutcome)> callback);
    void ResetTalents(std::function<void(ChangeOutcome)> callback);
    void LevelUp(std::function<void(ChangeOutcome, const accounts::CharacterLevelUpResult&)> callback);
    void InvokeOnCharacterDataRetrievedCallback();

private:
    std::string PlayerPrefsTitleDataKey() const;
    std::string PlayerPrefsStatisticsKey() const;
    void ReadCopies(const std::function<void(PlayFabResultType)>& callback);
    void FindOut(
        const accounts::Error& error, std::function<bool()> isMade, std::function<void(ChangeOutcome)> callback);
    template <class Result, class Request>
    void Buy(const std::string& function, const std::string& doing, const Request& request,
        std::function<bool()> isMade, std::function<void(ChangeOutcome, const Result&)> callback);

    struct Purchase {
        std::string RequestId;
        std::function<bool()> IsMade;  // as far as this record says
    };
    std::map<std::string, Purchase> unanswered;            // by the service's functions
    mutable std::optional<CharacterTitleData> remembered;  // the device's copy, read once
};

}  // namespace vorlan
