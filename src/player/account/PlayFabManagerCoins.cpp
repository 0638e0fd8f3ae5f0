#include "engine/objects/FrameTime.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

void PlayFabManager::IncrementCoins(Coins& coins, int amount, std::function<void()> success) {
    const PendingChange change(amount);
    if (!FullyLoggedIn()) {
        change.Store(coins.key);
        return SendPendingCoins(coins);
    }
    if (!PendingChange::Load(coins.key)) change.Store(coins.key);  // in case the game ends before the answer comes
    SendCoins(coins, change, [=, this, &coins](int balance) {
        Account.UpdateBalance(coins.currency, balance);
        if (success) success();
    });
}

void PlayFabManager::SendCoins(Coins& coins, const PendingChange& change, std::function<void(int balance)> onPaid) {
    PlayFabCloudScriptManager::Instance()->ExecuteCloudScript<accounts::IncrementCoinsRequestResult>(
        coins.function, accounts::IncrementCoinsRequest{change.Amount},
        [=, this, &coins](const accounts::IncrementCoinsRequestResult& result) {
            change.Delete(coins.key);
            if (result.Success && Account.PlayFabId == change.Owner) onPaid(result.TotalAmount);
        },
        [=, this, &coins](const accounts::Error& error) {
            SetMessage("Error while incrementing coins: " + error.GenerateErrorReport(), true);
            change.Store(coins.key);
            if (!coins.retry.IsRunning()) coins.retry = StartRoutine(CRSendPendingCoinsLater(coins));
        },
        change.RequestId);
}

void PlayFabManager::SendPendingCoins(Coins& coins) {
    coins.whenLoggedIn = AttachOnFullyLoggedIn([this, &coins] {
        const auto change = PendingChange::Load(coins.key);
        // The service may have answered that long ago, so the balance it tells may be an old one.
        if (change) SendCoins(coins, *change, [this](int) { GetUserInventory({}, false); });
    });
}

Routine PlayFabManager::CRSendPendingCoinsLater(Coins& coins) {
    co_await Seconds(poolingRate);
    SendPendingCoins(coins);
}

void PlayFabManager::GetServerTime(bool force) {
    if (retrievingServerTime || (ServerTimeRetrieved() && !force)) return;
    Log("Getting ServerTime!");
    retrievingServerTime = true;
    PlayFabCloudScriptManager::Instance()->GetServerTime(
        {},
        [this](const accounts::GetServerTimeResult& result) {
            retrievingServerTime = false;
            serverTimeAhead = result.Time - Time().Utc();
        },
        [this, force](const accounts::Error& error) {
            retrievingServerTime = false;
            SetMessage("Error while getting the server time: " + error.GenerateErrorReport(), true);
            ReadAgainLater("the server time", [this, force] { GetServerTime(force); });
        });
}

UtcTime PlayFabManager::ServerTime() const {
    return Time().Utc() + serverTimeAhead.value_or(std::chrono::milliseconds(0));
}

}  // namespace vorlan
