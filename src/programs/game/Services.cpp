#include "programs/game/Services.h"

#include "backend/PlayFabManager.h"
#include "engine/platform/Platform.h"
#include "rooms/properties/RealtimeServices.h"
#include "services/accounts/EmbeddedAccounts.h"
#include "services/accounts/HttpAccounts.h"

namespace vorlan {

void UseServices(const std::string& server) {
    RealtimeServices::Server = server;
    if (!server.empty()) {
        PlayFabManager::OpenService = [server] { return std::make_unique<accounts::HttpAccounts>(server); };
        return;
    }
    PlayFabManager::OpenService = [] {
        static const Clock clock;
        const Platform& platform = Platform::Current();
        return std::make_unique<accounts::EmbeddedAccounts>(
            accounts::AccountsSettings{.Database = (platform.dataFolder / "accounts.sqlite").string(),
                .Content = platform.contentFolder / "services",
                .IsForOnePlayer = true},
            clock);
    };
}

}  // namespace vorlan
