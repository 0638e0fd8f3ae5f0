#pragma once

#include "app/InstanceComponent.h"
#include "services/accounts/AccountsClient.h"
#include "services/accounts/ServerFunctions.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// The player's chests on their way to him, one after another. The service opens each once and tells what was in it as often
// as it is asked, so that a lost answer is asked for again. What it tells waits until he can see it: a match may have begun.
class ChestsToOpen : public InstanceComponent<ChestsToOpen> {
public:
    struct Chest {
        accounts::ItemInstance Instance;
        bool IsInSlot = false;  // of Home
        std::string RequestId = accounts::AccountsClient::NewRequestId();
        std::optional<accounts::OpenContainerResult> Content{};  // once it is open
        bool IsLate = false;  // the player was told that there is no answer yet, and does something else now
    };

    void OpenFromSlot(const accounts::ItemInstance& chest);
    void OpenOthers();  // that lie in no slot: bought, or part of a pack
    void OpenNext();

    bool Contains(const std::string& itemInstanceId) const;
    bool HasNext() const { return !chests.empty() && !chests.front().IsLate; }
    const Chest* Opened() const { return !chests.empty() && chests.front().Content ? &chests.front() : nullptr; }
    void ForgetFirst();  // the player has seen all that was in it, or it can't be opened

private:
    void OnStart() override;
    Routine CROpenBought();
    void Add(const accounts::ItemInstance& instance, bool isInSlot);
    void AddOthers();
    void ShowThemHere();
    void Ask();
    void OnAnswer(const accounts::OpenContainerInSlotResult& result);
    void HideCoins();
    void OnNoAnswer();
    void OnRefused(const std::string& reason);
    Routine CRAskAgain();

    std::vector<Chest> chests;  // the device remembers the first one once it is asked for
    std::string askedFor;       // the request that has no answer yet
    std::vector<Subscription> subscriptions;
};
VORLAN_DESCRIBE(ChestsToOpen::Chest, (), (Instance, IsInSlot, RequestId))

}  // namespace vorlan
