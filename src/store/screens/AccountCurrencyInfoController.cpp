/*
 * Shows two balances and lets a gain fly in as a trail. OnFrame compares them with the last ones
 * shown, and does nothing while WaitsForAccount is set. A trail needs countsFor to match the
 * account, which CRBeginToCount sees to a second after the log-in is complete.
 */
#include "store/screens/AccountCurrencyInfoController.h"

#include "app/Numbers.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(AccountCurrencyInfoController, Component,
    (debug, vorlanGemsBalance, goldCoinsBalance, vorlanGemsTrail, goldCoinsTrail), ())

void AccountCurrencyInfoController::OnFrame() {
    if (WaitsForAccount) return;
    Update(accounts::VorlanCoins, oldVorlanGems, vorlanGemsBalance, vorlanGemsTrail);
    Update(accounts::SilverCoins, oldGoldCoins, goldCoinsBalance, goldCoinsTrail);
    const std::string& player = PlayFabAccount::Instance().PlayFabId;
    if (countsFor != player && !beginning.IsRunning() && PlayFabManager::Instance()->FullyLoggedIn())
        beginning = StartRoutine(CRBeginToCount(player));
}

void AccountCurrencyInfoController::Update(
    const std::string& currency, int& shown, const Ref<Label>& label, const Ref<TrailTweenToTarget>& trail) const {
    // Amounts in StillToBeTold are held back: of 500 with 200 untold, 300 is shown, and the 200
    // fly in once that entry drops to 0.
    const int balance = PlayFabAccount::Instance().BalanceOf(currency) - StillToBeTold[currency];
    if (balance == shown) return;
    if (balance > shown && trail && countsFor == PlayFabAccount::Instance().PlayFabId) trail->Show(balance - shown);
    shown = balance;
    if (label) label->text = InThousands(balance);
}

Routine AccountCurrencyInfoController::CRBeginToCount(std::string player) {
    co_await Seconds(1);
    countsFor = player;
}

}  // namespace vorlan
