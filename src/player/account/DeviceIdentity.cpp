/*
 * Reads the device's identifier from a file in the data folder, or makes a new one and stores it
 * there. A file that can't be read is left as it is, so a later start finds the old identifier
 * again. If storing fails, the new one still serves this run and KeepDeviceIdentifier can try
 * again.
 */
#include "player/account/DeviceIdentity.h"

#include "base/Files.h"
#include "base/Log.h"
#include "services/accounts/AccountsClient.h"

namespace vorlan {

static constexpr const char* KeyFile = "device.key";

static bool Write(const std::filesystem::path& file, const std::string& identifier) {
    if (!WriteFile(file, identifier)) return false;
    std::error_code ignored;
    using std::filesystem::perms;
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write, ignored);
    return true;
}

bool KeepDeviceIdentifier(const std::filesystem::path& dataFolder, const std::string& identifier) {
    const std::filesystem::path file = dataFolder / KeyFile;
    std::error_code error;
    // symlink_status doesn't follow a link, so a link whose target is gone counts as there and
    // isn't overwritten.
    const bool isThere = symlink_status(file, error).type() != std::filesystem::file_type::not_found;
    return dataFolder.empty() || isThere || Write(file, identifier);
}

std::string DeviceUniqueIdentifier(const std::filesystem::path& dataFolder) {
    const std::filesystem::path file = dataFolder / KeyFile;
    const std::string made = accounts::AccountsClient::NewRequestId();
    if (dataFolder.empty()) return made;  // for this run alone
    try {
        // An empty file counts as none, so a new identifier is written into it.
        if (const auto known = ReadTextFileIfThere(file); known && !known->empty()) return *known;
    } catch (const std::exception& error) {
        LogError("Another account serves for this run: {0}", error.what());
        return made;
    }
    if (!Write(file, made)) LogError("The device's key can't be kept yet. Its account would be lost with this run");
    return made;
}

}  // namespace vorlan
