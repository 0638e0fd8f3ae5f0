/*
 * Has coins credited by cloud scripts and keeps the offset from which the server's time is worked
 * out. Plain payments take the new total from the answer, while the daily gift reads the balance
 * again and needs the server's time to know which day it is.
 */
#include "engine/objects/FrameTime.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

// The balance that the service tells counts, unless somebody else is here by then.
static auto OnPaid(const char* currency) {
    return
        [currency, player = PlayFabAccount::Instance().PlayFabId](const accounts::IncrementCoinsRequestResult& result) {
            PlayFabAccount& account = PlayFabAccount::Instance();
            if (result.Success && account.PlayFabId == player) account.UpdateBalance(currency, result.TotalAmount);
        };
}

void PlayFabManager::IncrementSilverCoins(int amount) {
    PlayFabCloudScriptManager::Instance()->IncrementSilverCoins({amount}, OnPaid(accounts::SilverCoins));
}

void PlayFabManager::IncrementVorlanCoins(int amount) {
    PlayFabCloudScriptManager::Instance()->IncrementVorlanCoins({amount}, OnPaid(accounts::VorlanCoins));
}

void PlayFabManager::TakeGiftOfTheDay(int amount) {
    // Rounding down to the day gives 08:00 and 23:00 the same text, so two attempts on one day by
    // one player carry the same delivery key. The player id keeps accounts on one device apart.
    const std::string day = FormatTime(std::chrono::floor<std::chrono::days>(ServerTime()));
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::IncrementCoinsRequestResult>(
        "IncrementVorlanCoins", accounts::IncrementCoinsRequest{amount},
        [this](const auto&) { GetUserInventory({}, false); }, {},
        accounts::Delivery::Kept("gift " + day + " " + Account.PlayFabId));
}

void PlayFabManager::GetServerTime(bool force) {
    // Force asks again although the time is known, but never starts a second request beside a
    // running one.
    if (retrievingServerTime || (ServerTimeRetrieved() && !force)) return;
    Log("Getting ServerTime!");
    retrievingServerTime = true;
    PlayFabCloudScriptManager::Instance()->GetServerTime(
        {},
        [this](const accounts::GetServerTimeResult& result) {
            retrievingServerTime = false;
            // Only the difference is stored. If the server says 12:00:05 at 12:00:00 here, it is 5
            // seconds, and at 12:01:00 ServerTime gives 12:01:05.
            serverTimeAhead = result.Time - Time().Utc();
            OnReadOnlyDataUpdated.Call(Account.ReadOnlyTitleData);  // some of it counts down
        },
        [this, force](const accounts::Error& error) {
            // Must be cleared before the retry, which would otherwise return at its first line.
            retrievingServerTime = false;
            SetMessage("Error while getting the server time: " + error.GenerateErrorReport(), true);
            ReadAgainLater("the server time", [this, force] { GetServerTime(force); });
        });
}

UtcTime PlayFabManager::ServerTime() const {
    // Until the first answer the offset counts as zero, so this is the device's own clock.
    return Time().Utc() + serverTimeAhead.value_or(std::chrono::milliseconds(0));
}

}  // namespace vorlan
