#pragma once

#include "app/DebuggableComponent.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace vorlan {

// What the shell asks the player's session with the accounts' service, which lies above it. `PlayFabManager` is one.
class BackendSession : public DebuggableComponent {
public:
    static BackendSession* Current() { return current.Get(); }  // none before the first scene that has one

    virtual bool ConnectedToInternet() const = 0;
    virtual bool LoggedIn() const = 0;
    virtual bool WaitsAsNewcomer() const = 0;  // for his account, since many have come from his network
    virtual bool CheckAccountBanned() = 0;     // and tells the player when he is
    virtual void ShowUnableToConnect() = 0;    // that the service can't be reached
    virtual bool HasTitleData() const = 0;
    virtual const std::string* TitleData(std::string_view key) const = 0;
    virtual std::optional<std::string> PlayFabGameVersion() const = 0;  // the newest one that players may have
    virtual void UpdatePlayfabPlayerName(const std::string& name) = 0;

    // Where a file of the content is, or an empty address when the service doesn't tell.
    virtual void GetContentDownloadUrl(
        const std::string& key, bool thruCDN, std::function<void(const std::string& address)> callback) = 0;

protected:
    static inline Ref<BackendSession> current;  // set by the one that stays
};

}  // namespace vorlan
