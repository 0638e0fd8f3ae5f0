/*
 * Checks that a key which can't be read at one start is used again at the next, and that the start
 * in between still gets an identifier.
 */
#include "player/account/DeviceIdentity.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(DeviceIdentity, OutlivesAStartAtWhichItCantBeRead) {
    const LogCapture log;
    const TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.Path, disk = folder / "disk";
    // Nothing is at the link's target yet.
    std::filesystem::create_symlink(disk / "device.key", folder / "device.key");
    const std::string meanwhile = DeviceUniqueIdentifier(folder);
    ASSERT_TRUE(WriteFile(disk / "device.key", "the player's own"));  // it is there again
    EXPECT_NE(meanwhile, "");
    EXPECT_EQ(DeviceUniqueIdentifier(folder), "the player's own");
}

}  // namespace
}  // namespace vorlan
