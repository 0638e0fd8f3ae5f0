/*
 * Decides where accounts and rooms are served from. UseServices tells the rooms and the watch the
 * address and leaves PlayFabManager a factory: accounts over HTTP when there is an address,
 * embedded ones when it is empty.
 */
#include "programs/game/Services.h"

#include "app/ServiceWatch.h"
#include "engine/platform/Platform.h"
#include "match/flow/MatchManager.h"
#include "match/judge/ContentRules.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/EmbeddedAccounts.h"
#include "services/accounts/HttpAccounts.h"

namespace vorlan {

static Clock ownClock;  // of the services inside the game

void LetTimePass(std::chrono::seconds time) {
    Platform::Current().clockAhead += time;
    ownClock.Advance(time);
}

void UseServices(const std::string& server) {
    RealtimeServices::Server = server;
    ServiceWatch::Current().Follow(server);
    RealtimeServices::MakeRules = [] { return std::make_unique<ContentRules>(MatchManager::Ranked); };
    if (!server.empty()) {
        // The address is captured as a copy, because the factory may be called after this
        // function's argument is gone.
        PlayFabManager::OpenService = [server] { return std::make_unique<accounts::HttpAccounts>(server); };
        return;
    }
    // The folders are read when the service opens, so that the data folder may still be chosen
    // after this call.
    PlayFabManager::OpenService = [] {
        const Platform& platform = Platform::Current();
        return std::make_unique<accounts::EmbeddedAccounts>(
            accounts::AccountsSettings{.Database = (platform.dataFolder / "accounts.sqlite").string(),
                .Content = platform.contentFolder / "services",
                .IsForOnePlayer = true},
            ownClock);
    };
}

}  // namespace vorlan
