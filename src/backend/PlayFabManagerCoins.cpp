/*
 * Adds coins through the server and keeps each change stored until an answer arrives. When the
 * player is logged in the change is sent at once; otherwise, or after an error, one routine per
 * kind of coin waits and sends the stored change. The server's clock is kept here too, as a
 * difference from the local one.
 */
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/FrameTime.h"

namespace vorlan {

void PlayFabManager::IncrementCoins(Coins& coins, int amount, std::function<void()> success) {
    const PendingChange change(amount);
    if (FullyLoggedIn()) return SendCoins(coins, change, std::move(success));
    change.Store(coins.key);
    SendPendingCoins(coins);
}

// The callbacks hold coins by reference, so it must live until the answer.
void PlayFabManager::SendCoins(Coins& coins, const PendingChange& change, std::function<void()> success) {
    if (!PendingChange::Load(coins.key)) change.Store(coins.key);  // in case the game ends before the answer comes
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::IncrementCoinsRequestResult>(
        coins.function, accounts::IncrementCoinsRequest{change.Amount},
        [=, this, &coins](const accounts::IncrementCoinsRequestResult& result) {
            // Any answer settles the change, even a refusal, so it isn't sent again. The balance
            // is touched only if the same player is still logged in.
            change.Delete(coins.key);
            if (!result.Success || Account.PlayFabId != change.Owner) return;
            Account.UpdateBalance(coins.currency, result.TotalAmount);
            if (success) success();
        },
        [=, this, &coins](const accounts::Error& error) {
            SetMessage("Error while incrementing coins: " + error.GenerateErrorReport(), true);
            change.Store(coins.key);
            SendPendingCoins(coins);
        },
        change.RequestId);
}

void PlayFabManager::SendPendingCoins(Coins& coins) {
    if (!coins.retry.IsRunning()) coins.retry = StartRoutine(CRSendPendingCoins(coins));
}

Routine PlayFabManager::CRSendPendingCoins(Coins& coins) {
    if (FullyLoggedIn()) co_await Seconds(poolingRate);  // it has just failed
    co_await Until([this] { return FullyLoggedIn(); });
    // Only the change is stored, so a later sending has no success callback to run.
    if (const auto change = PendingChange::Load(coins.key)) SendCoins(coins, *change, {});
}

void PlayFabManager::GetServerTime(bool force) {
    // Forcing renews a time that is already known, but doesn't start a second request beside a
    // running one.
    if (retrievingServerTime || (ServerTimeRetrieved() && !force)) return;
    Log("Getting ServerTime!");
    retrievingServerTime = true;
    PlayFabCloudScriptManager::Instance()->GetServerTime(
        {},
        [this](const accounts::GetServerTimeResult& result) {
            retrievingServerTime = false;
            // If the server says 10:00:05 at 10:00:00 here, 5 seconds are kept and added to each
            // later reading of the local clock.
            serverTimeAhead = result.Time - Time().Utc();
        },
        [this](const accounts::Error& error) {
            retrievingServerTime = false;
            SetMessage("Error while getting the server time: " + error.GenerateErrorReport(), true);
        });
}

UtcTime PlayFabManager::ServerTime() const {
    return Time().Utc() + serverTimeAhead.value_or(std::chrono::milliseconds(0));
}

}  // namespace vorlan
