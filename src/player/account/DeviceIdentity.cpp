#include "player/account/DeviceIdentity.h"

#include "base/Files.h"
#include "base/Log.h"
#include "services/accounts/AccountsClient.h"

namespace vorlan {

std::string DeviceUniqueIdentifier(const std::filesystem::path& dataFolder) {
    const std::filesystem::path file = dataFolder / "device.key";
    const std::string made = accounts::AccountsClient::NewRequestId();
    if (dataFolder.empty()) return made;  // for this run alone
    try {
        if (const auto known = ReadTextFileIfThere(file); known && !known->empty()) return *known;
    } catch (const std::exception& error) {
        LogError("Another account serves for this run: {0}", error.what());
        return made;
    }
    if (!WriteFile(file, made)) LogError("The device's key can't be kept, so its account is lost with this run");
    std::error_code ignored;
    using std::filesystem::perms;
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write, ignored);
    return made;
}

}  // namespace vorlan
