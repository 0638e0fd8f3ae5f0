#pragma once

#include "services/accounts/ServicePlayer.h"

#include <filesystem>

namespace vorlan {

// Somebody with more silver than he could ever spend, who buys chests.
class Collector {
public:
    Collector(const accounts::ServiceContent& content, const std::filesystem::path& folder);

    accounts::OpenContainerResult BuyChest(const accounts::StoreItem& chest);
    bool TryUnlock(const std::string& fighter);  // with his sculptures
    bool TryRaiseStar(const std::string& fighter);
    int Spent();  // in silver

private:
    Clock clock;
    accounts::Accounts accounts;
    accounts::ServicePlayer player;
    std::map<std::string, std::string> fighters;  // the ids of those that he has
};

int PriceOf(const accounts::StoreItem& item);  // in silver, or 0

}  // namespace vorlan
