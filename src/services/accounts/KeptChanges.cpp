#include "services/accounts/KeptChanges.h"

#include <algorithm>

namespace vorlan::accounts {

void KeptChanges::Open(std::string lastPlayer, std::vector<KeptChange> stored, Store storeChanges) {
    player = std::move(lastPlayer);
    changes = std::move(stored);
    store = std::move(storeChanges);
}

void KeptChanges::BeginPlayer(const std::string& newPlayer) {
    player = newPlayer;
    if (player.empty()) return;
    bool isAnyNew = false;
    for (KeptChange& change : changes)
        if (change.Player.empty()) {
            change.Player = player;
            isAnyNew = true;
        }
    if (isAnyNew) store(changes);
}

void KeptChanges::Add(std::string requestId, std::string operation, std::string body) {
    changes.push_back({player, std::move(requestId), std::move(operation), std::move(body)});
    store(changes);
}

void KeptChanges::MarkSent(const std::string& requestId) {
    const auto change = std::ranges::find(changes, requestId, &KeptChange::RequestId);
    if (change == changes.end() || std::exchange(change->IsSent, true)) return;
    store(changes);
}

void KeptChanges::Forget(const std::string& requestId) {
    if (std::erase_if(changes, [&](const KeptChange& each) { return each.RequestId == requestId; })) store(changes);
}

std::optional<KeptChange> KeptChanges::TakeUnsent(const std::string& operation) {
    const auto found = std::ranges::find_if(changes,
        [&](const KeptChange& each) { return each.Player == player && each.Operation == operation && !each.IsSent; });
    if (found == changes.end()) return std::nullopt;
    KeptChange change = std::move(*found);
    changes.erase(found);
    return change;
}

std::vector<KeptChange> KeptChanges::OfPlayer() const {
    std::vector<KeptChange> own;
    std::ranges::copy_if(changes, std::back_inserter(own), [this](const auto& each) { return each.Player == player; });
    return own;
}

}  // namespace vorlan::accounts
