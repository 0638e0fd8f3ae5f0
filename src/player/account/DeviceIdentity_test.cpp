#include "player/account/DeviceIdentity.h"

#include "base/Files.h"
#include "base/Log.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(DeviceIdentity, OutlivesAStartAtWhichItCantBeRead) {
    const LogCapture log;
    const auto folder = std::filesystem::temp_directory_path() / "vorlan device", disk = folder / "disk";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::filesystem::create_symlink(disk / "device.key", folder / "device.key");
    const std::string meanwhile = DeviceUniqueIdentifier(folder);
    ASSERT_TRUE(WriteFile(disk / "device.key", "the player's own"));  // it is there again
    EXPECT_NE(meanwhile, "");
    EXPECT_EQ(DeviceUniqueIdentifier(folder), "the player's own");
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace vorlan
