/*
 * Keeps one character's progress and statistics in step with the accounts service and with copies
 * on the device. GetCharacterData fetches the title data, then the statistics, and falls back to
 * the copies. Changes go out through Learn, Apply and Buy, and end in a new read wherever the
 * outcome is in doubt. TitleData, its DataVersion and the purchases in unanswered are shared by
 * all of them. The callbacks hold the wrapper through shared_from_this, so it must be owned by a
 * shared_ptr.
 */
#include "player/account/CharacterResultWrapper.h"

#include "app/VorlanManager.h"
#include "engine/platform/Preferences.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/account/StoredText.h"

#include <algorithm>

namespace vorlan {

// Sets dataRetrieved, the sign that the data came from the service. UpdateProfileData, unless
// forced, and Apply send nothing without it.
CharacterTitleData CharacterTitleData::FromCharacterDataResult(const accounts::GetCharacterDataResult& result) {
    return {.dataRetrieved = true,
        .CharacterLevel =
            ReadText(result.Data, CHARACTER_LEVEL, CharacterTitleDataLevel{accounts::DefaultCharacterLevel}),
        .TalentTree = ReadText<CharacterTitleDataTalentTree>(result.Data, TALENT_TREE),
        .CharacterId = result.CharacterId};
}

std::map<std::string, std::string> CharacterTitleData::ToRawData() const {
    return {{TALENT_TREE, ToJsonText(TalentTree)}, {CHARACTER_LEVEL, ToJsonText(CharacterLevel)}};
}

// Without retrieved data and without force it returns silently and calls neither callback, so
// whoever waits for one has to check first, as Apply does. Either callback may be empty.
void CharacterTitleData::UpdateProfileData(std::function<void()> success,
    std::function<void(const accounts::Error&)> error, bool force,
    const std::map<std::string, std::string>& before) const {
    if (!dataRetrieved && !force) return;
    PlayFabManager::Client().Call(
        accounts::UpdateCharacterDataRequest{CharacterId, ToRawData(), accounts::UserDataPermission::Public, before},
        [success](const auto&) {
            PlayFabManager::SetMessage("Successfully updated the Characters Data!", false);
            if (success) success();
        },
        [error](const accounts::Error& failure) {
            PlayFabManager::SetMessage(
                "Error while updating the Players User Data: " + failure.GenerateErrorReport(), true);
            if (error) error(failure);
        });
}

int CharacterTitleData::GetTotalTalentTreeTokensEarned(CatalogItemLevel levelType) const {
    return CharacterLevel.TotalTalentTreePointsFromLevel() +
           CharacterLevel.GetTotalTalentTreePointsFromStars(levelType);
}

// Never negative: with 5 tokens earned and 7 used it gives 0.
int CharacterTitleData::GetTokensLeft(CatalogItemLevel levelType) const {
    return std::max(0, GetTotalTalentTreeTokensEarned(levelType) - TalentTree.ClaimedNodesTokensUsed());
}

// A statistic that is missing or below zero counts as 0.
int CharacterStatistics::GetStatistic(const std::string& name) const {
    const auto found = Statistics.find(name);
    return found == Statistics.end() ? 0 : std::max(0, found->second);
}

int CharacterStatistics::GlobalStatistic() const { return GetStatistic(PlayFabManager::Instance()->globalLeaderboard); }

// Changes the value in memory only; nothing is sent or stored here.
void CharacterStatistics::SetGlobalStatistic(int value) {
    Statistics.insert_or_assign(PlayFabManager::Instance()->globalLeaderboard, value);
}

vorlan::CharacterConfig* CharacterResultWrapper::CharacterConfig() const {
    return CharacterResult ? VorlanManager::GetCharacterConfigUsingItemId(CharacterResult->CharacterType) : nullptr;
}

std::string CharacterResultWrapper::PlayerPrefsTitleDataKey() const {
    return "VZ-Char-Data-" + (CharacterResult ? CharacterResult->CharacterId : "");
}
std::string CharacterResultWrapper::PlayerPrefsStatisticsKey() const {
    return "VZ-Char-Statistics-" + (CharacterResult ? CharacterResult->CharacterId : "");
}

// Prefers what the service said, then the copy on the device, which is read once and kept in
// remembered. The copy has dataRetrieved cleared, so that it isn't taken for the service's word.
// The returned reference may point into remembered, which ends with the next reset.
const CharacterTitleData& CharacterResultWrapper::GetCharacterTitleData(bool onlyRemoteData) const {
    if (TitleData.dataRetrieved || onlyRemoteData || !CharacterResult) return TitleData;
    if (!remembered) {
        remembered = ReadCopy<CharacterTitleData>(PlayerPrefsTitleDataKey()).value_or(CharacterTitleData());
        remembered->dataRetrieved = false;
    }
    return *remembered;
}

// With version 7 at hand, an answer of version 6 is dropped and another of 7 is taken.
void CharacterResultWrapper::UpdateLocalCharacterTitleData(const accounts::GetCharacterDataResult& result) {
    if (TitleData.dataRetrieved && result.DataVersion < DataVersion) return;  // overtaken by a newer answer
    TitleData = CharacterTitleData::FromCharacterDataResult(result);
    DataVersion = result.DataVersion;
    // Must follow the change of TitleData, which the checks look at. A purchase that turns out to
    // be made is forgotten, so the next one gets an id of its own.
    std::erase_if(unanswered, [](const auto& each) { return each.second.IsMade(); });
    WriteCopy(PlayerPrefsTitleDataKey(), TitleData);
    remembered.reset();
}

// Shows the gain at once and asks the service afterwards. The following read tells what really
// counts: if 530 was expected in total and the service has 510, hear gets 20. It isn't called when
// nothing was refused or the read failed. CharacterResult must be there.
void CharacterResultWrapper::Learn(int experience, std::function<void(int refused)> hear) {
    // A copy and not a reference, since TitleData is changed and remembered is reset below, while
    // the old values are still needed for the request.
    const CharacterTitleData before = GetCharacterTitleData(false);
    TitleData = before;
    CharacterTitleDataLevel& level = TitleData.CharacterLevel;
    // Experience in the level stops at what the level requires, but the total goes on: 90 of 100
    // plus 30 gives 100, and the total still grows by 30.
    level.CurrentExperience = std::min(level.ExperienceRequired(), level.CurrentExperience + experience);
    level.TotalExperience += experience;
    WriteCopy(PlayerPrefsTitleDataKey(), TitleData);
    remembered.reset();
    PlayFabManager::Client().Call(
        accounts::UpdateCharacterDataRequest{CharacterResult->CharacterId, TitleData.ToRawData(),
            accounts::UserDataPermission::Public, before.ToRawData()},
        [self = shared_from_this(), hear = std::move(hear), expected = level.TotalExperience](const auto&) {
            self->GetCharacterData(
                [=](PlayFabResultType result) {
                    const int refused = expected - self->TitleData.CharacterLevel.TotalExperience;
                    if (result == PlayFabResultType::Remote && refused > 0 && hear) hear(refused);
                },
                true);
        },
        [self = shared_from_this()](const accounts::Error& error) {
            PlayFabManager::SetMessage("A fighter can't learn: " + error.GenerateErrorReport(), true);
            self->GetCharacterData([](PlayFabResultType) {}, true);
        },
        accounts::Delivery::Kept());
}

// Works on a copy, so TitleData keeps the old talents until the service has agreed. After an error
// the claims are compared with a new read, as the change may have been made and only its answer
// lost.
void CharacterResultWrapper::Apply(CharacterTitleDataTalentTree talents, std::function<void(ChangeOutcome)> callback) {
    if (!TitleData.dataRetrieved) return callback(ChangeOutcome::Refused);
    CharacterTitleData changed = TitleData;
    changed.TalentTree = talents;
    changed.UpdateProfileData(
        [self = shared_from_this(), talents, callback] {
            self->TitleData.TalentTree = talents;
            WriteCopy(self->PlayerPrefsTitleDataKey(), self->TitleData);
            self->InvokeOnCharacterDataRetrievedCallback();
            callback(ChangeOutcome::Made);
            self->GetCharacterData([](PlayFabResultType) {}, true);  // it has a new version
        },
        [self = shared_from_this(), talents, callback](const accounts::Error& error) {
            self->FindOut(error, [=] { return self->TitleData.TalentTree.HasSameClaims(talents); }, callback);
        },
        false, TitleData.ToRawData());
}

// Finds the outcome of a change after an error. If the new state shows the change, it is Made,
// whatever the error was. Otherwise it is Refused when the service did refuse or the read
// succeeded, and Unknown when neither the request nor the read got through.
void CharacterResultWrapper::FindOut(
    const accounts::Error& error, std::function<bool()> isMade, std::function<void(ChangeOutcome)> callback) {
    using enum accounts::ErrorCode;
    const bool isRefused = error.Code != Unavailable && error.Code != NotLoggedIn;
    ReadAgain([=](bool isKnown) {
        callback(isMade()               ? ChangeOutcome::Made
                 : isRefused || isKnown ? ChangeOutcome::Refused
                                        : ChangeOutcome::Unknown);
    });
}

// Until somebody knows what became of a purchase, asking for it again means the same one.
template <class Result, class Request>
void CharacterResultWrapper::Buy(const std::string& function, const std::string& doing, const Request& request,
    std::function<bool()> isMade, std::function<void(ChangeOutcome, const Result&)> callback) {
    // An entry that is already there keeps its id and check, and isNew is false. The function's
    // name is the key, so a character has one open purchase of each kind.
    const auto [purchase, isNew] =
        unanswered.try_emplace(function, Purchase{accounts::AccountsClient::NewRequestId(), isMade});
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<Result>(
        function, request,
        [=, self = shared_from_this()](const Result& result) {
            // Erased before anything else, so that a repeated Buy below draws a new id.
            self->unanswered.erase(function);
            // The answer from back then may be a refusal, or tell of less than the player has seen since.
            const bool isNews = result.Success && result.CharacterData.DataVersion > request.IfChangedFromDataVersion;
            // The old request is settled but brought nothing new, so the purchase is now asked for
            // in earnest. That call finds no entry and has isNew set, so it doesn't repeat itself
            // again. For a request made from version 7, an answer with version 7 is no news.
            if (!isNew && !isNews) return self->Buy(function, doing, request, isMade, callback);
            if (result.Success) {
                self->UpdateLocalCharacterTitleData(result.CharacterData);
                self->InvokeOnCharacterDataRetrievedCallback();
                return callback(ChangeOutcome::Made, result);
            }
            LogError("Error while processing result: {0}, Message: {1}", EnumName(result.ErrorDetail), result.Message);
            // Another device may have done it, or spent the coins.
            PlayFabManager::Instance()->UpdateBelongings([=](bool) { callback(ChangeOutcome::Refused, result); });
        },
        [=, self = shared_from_this()](const accounts::Error& error) {
            LogError("Error while {0}: {1}", doing, error.Message);
            // The entry stays in unanswered unless the read shows the purchase as made, so another
            // try sends the same id.
            self->FindOut(error, isMade, [=](ChangeOutcome outcome) { callback(outcome, {}); });
        },
        purchase->second.RequestId);
}

// The check captures plain this, because it is stored in the wrapper's own unanswered; a
// shared_ptr there would keep the wrapper alive through itself. It runs only while the wrapper
// exists.
void CharacterResultWrapper::ResetTalents(std::function<void(ChangeOutcome)> callback) {
    Buy<accounts::ResetTalentTreeResult>(
        "ResetTalentTree", "resetting talent tree",
        accounts::ResetTalentTreeRequest{CharacterResult->CharacterId, DataVersion},
        [this] { return !TitleData.TalentTree.HasAnyClaimedNode(); },
        [callback](ChangeOutcome outcome, const auto&) { callback(outcome); });
}

void CharacterResultWrapper::LevelUp(
    std::function<void(ChangeOutcome, const accounts::CharacterLevelUpResult&)> callback) {
    // Taken now, as TitleData may change before the answer: from level 4 the request names 5, and
    // any level above 4 counts as made.
    const int before = TitleData.CharacterLevel.Level;
    Buy<accounts::CharacterLevelUpResult>(
        "CharacterLevelUp", "leveling up",
        accounts::CharacterLevelUpRequest{{}, CharacterResult->CharacterId, DataVersion, before + 1},
        [this, before] { return TitleData.CharacterLevel.Level > before; }, std::move(callback));
}

void CharacterResultWrapper::InvokeOnCharacterDataRetrievedCallback() {
    PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Call(*this);
}

// Calls back once on each path, with the source of the data: Remote after both reads, otherwise
// Local or Error. Without force and before the login is complete, it is content with the copy. If
// only the statistics fail, the new title data stays and the result is Local.
void CharacterResultWrapper::GetCharacterData(std::function<void(PlayFabResultType)> callback, bool force) {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    if (!CharacterResult) return callback(PlayFabResultType::Error);
    if (!force && !backend.FullyLoggedIn()) {
        TitleData = GetCharacterTitleData(false);
        return callback(PlayFabResultType::Local);
    }
    auto onError = [self = shared_from_this(), callback](const accounts::Error&) { self->ReadCopies(callback); };
    PlayFabManager::Client().Call(
        accounts::GetCharacterDataRequest{CharacterResult->CharacterId, backend.Account.PlayFabId},
        [self = shared_from_this(), player = backend.Account.PlayFabId, callback, onError](
            const accounts::GetCharacterDataResult& result) {
            self->UpdateLocalCharacterTitleData(result);
            PlayFabManager::Client().Call(
                accounts::GetCharacterStatisticsRequest{self->CharacterResult->CharacterId},
                [self, player, callback](const accounts::GetCharacterStatisticsResult& statistics) {
                    self->Statistics.Statistics = statistics.CharacterStatistics;
                    WriteCopy(self->PlayerPrefsStatisticsKey(), self->Statistics);
                    // Another player may have logged in while the answers were on their way. Then
                    // the listeners hear nothing, but the caller still gets its callback.
                    if (PlayFabAccount::Instance().PlayFabId == player) self->InvokeOnCharacterDataRetrievedCallback();
                    callback(PlayFabResultType::Remote);
                },
                onError);
        },
        onError);
}

// What can't be read now is read later.
void CharacterResultWrapper::ReadAgain(std::function<void(bool isKnown)> callback) {
    // Forced, since a copy on the device can't tell what became of a change.
    GetCharacterData(
        [callback = std::move(callback)](PlayFabResultType source) {
            const bool isKnown = source == PlayFabResultType::Remote;
            if (!isKnown) PlayFabManager::Instance()->UpdateBelongings();
            callback(isKnown);
        },
        true);
}

// After a read that failed. What the service said before still counts.
void CharacterResultWrapper::ReadCopies(const std::function<void(PlayFabResultType)>& callback) {
    // Title data from the service is newer than any copy or equal to it, so it stays, and the
    // statistics with it.
    if (TitleData.dataRetrieved) return callback(PlayFabResultType::Local);
    TitleData = GetCharacterTitleData(false);
    Statistics = ReadCopy<CharacterStatistics>(PlayerPrefsStatisticsKey()).value_or(CharacterStatistics());
    // Without a stored copy TitleData holds mere defaults, which is reported as an Error.
    const bool hasCopy = Preferences::Current().HasKey(PlayerPrefsTitleDataKey());
    callback(hasCopy ? PlayFabResultType::Local : PlayFabResultType::Error);
}

}  // namespace vorlan
