/*
 * Shows the player's two balances, lets the numbers glide towards what he has and sends a trail
 * for what he wins. OnFrame passes each currency to Update. After a log-in CRBeginToCount holds
 * trails and gliding back for a second, so a balance that has just been loaded simply appears.
 */
#include "menu/store/AccountCurrencyInfoController.h"

#include "app/Numbers.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(AccountCurrencyInfoController, Component,
    (debug, vorlanGemsBalance, goldCoinsBalance, vorlanGemsTrail, goldCoinsTrail), ())

void AccountCurrencyInfoController::OnFrame() {
    if (WaitsForAccount) return;
    Update(accounts::VorlanCoins, vorlanGems, vorlanGemsBalance, vorlanGemsTrail);
    Update(accounts::SilverCoins, goldCoins, goldCoinsBalance, goldCoinsTrail);
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    if (countsFor != player && !beginning.IsRunning() && PlayFabManager::Instance()->FullyLoggedIn())
        beginning = StartRoutine(CRBeginToCount(player));
}

void AccountCurrencyInfoController::Update(const std::string& currency, Balance& balance, const Ref<Label>& label,
    const Ref<TrailTweenToTarget>& trail) const {
    if (!PlayFabAccount::Instance().Balance) {  // on its way, which isn't the same as nothing
        balance.counted = -1;
        if (label) label->text = "-";
        return;
    }
    // With 500 owned and 100 still to be told, 400 is shown. The 100 count as won once the entry
    // is cleared.
    const int now = PlayFabAccount::Instance().BalanceOf(currency) - StillToBeTold[currency];
    const int won = balance.known < 0 ? 0 : now - balance.known;
    balance.known = now;
    const bool isCounted = countsFor == PlayFabAccount::Instance().PlayFabId;
    if (won > 0 && trail && isCounted) trail->Show(won);
    // At 60 frames a second this covers about 11% of the gap per frame: from 100 towards 200 the
    // first step lands near 111.
    const float part = isCounted && balance.counted >= 0 ? 1 - std::exp(-7 * Time().unscaledDelta) : 1;
    balance.counted = glm::mix(balance.counted, float(now), part);
    if (std::abs(balance.counted - float(now)) < 1) balance.counted = float(now);
    if (label) label->text = InThousands(int(balance.counted));
}

// Takes the id by value, since the account may change during the wait.
Routine AccountCurrencyInfoController::CRBeginToCount(std::string player) {
    co_await Seconds(1);
    countsFor = player;
}

}  // namespace vorlan
