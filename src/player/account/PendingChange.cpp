/*
 * Keeps an unconfirmed amount in the preferences as three entries: the amount under the key
 * itself, its owner and its request id under the same key with a suffix. The amount's entry
 * decides whether there is a change to load. Store overwrites the three together, Load hands them
 * back to the player they belong to, and Delete removes them once the request ids agree.
 */
#include "player/account/PendingChange.h"

#include "engine/platform/Preferences.h"
#include "player/account/PlayFabAccount.h"
#include "services/accounts/AccountsClient.h"

namespace vorlan {

static std::string OwnerKey(const std::string& key) { return key + ".Owner"; }
static std::string RequestKey(const std::string& key) { return key + ".Request"; }

PendingChange::PendingChange(int amount)
    : Amount(amount), RequestId(accounts::AccountsClient::NewRequestId()), Owner(PlayFabAccount::LastPlayer()) {}

std::optional<PendingChange> PendingChange::Load(const std::string& key) {
    const Preferences& preferences = Preferences::Current();
    if (!preferences.HasKey(key)) return std::nullopt;
    // The constructor makes up a new request id, which the stored one replaces on the next line;
    // the owner it sets is the last player, whom the check below compares with.
    PendingChange change(preferences.GetInt(key));
    change.RequestId = preferences.GetString(RequestKey(key));
    const std::string owner = preferences.GetString(OwnerKey(key));  // none when it was earned before the first log-in
    if (!owner.empty() && owner != change.Owner) return std::nullopt;
    return change;
}

void PendingChange::Store(const std::string& key) const {
    Preferences& preferences = Preferences::Current();
    preferences.SetInt(key, Amount);
    preferences.SetString(OwnerKey(key), Owner);
    preferences.SetString(RequestKey(key), RequestId);
}

void PendingChange::Delete(const std::string& key) const {
    Preferences& preferences = Preferences::Current();
    // An answer to an earlier request may arrive after a later change was stored under the same
    // key; that one has another id and stays.
    if (preferences.GetString(RequestKey(key)) != RequestId) return;
    for (const std::string& each : {key, OwnerKey(key), RequestKey(key)}) preferences.DeleteKey(each);
}

}  // namespace vorlan
