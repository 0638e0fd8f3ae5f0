/*
 * Checks ShareText on a desktop and on a phone, each without and with a share sheet, by looking at
 * the clipboard and at what the sheet received.
 */
#include "app/VorlanManager.h"

#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(VorlanManagerTest, TextsForOthersAreCopiedWhereTheSystemCantSendThem) {
    Engine engine;
    const auto& root = NewObject("Vorlan").AddComponent<VorlanManager>();
    Platform& device = Platform::Current();
    std::string sent;
    // The desktop goes first, while nothing has been sent yet. After the phone's turn the text
    // would still be there and break the desktop's expectation.
    for (const bool isPhone : {false, true}) {
        device.isMobile = isPhone;
        device.shareSheet = nullptr;
        SetClipboardText("");
        root.ShareText("4827 1930", "Ada", true);
        EXPECT_EQ(ClipboardText(), "4827 1930");
        device.shareSheet = [&](const std::string& title, const std::string& text) { sent = title + " " + text; };
        SetClipboardText("");
        root.ShareText("4827 1930", "Ada", true);
        EXPECT_EQ(ClipboardText(), isPhone ? "" : "4827 1930");
        EXPECT_EQ(sent, isPhone ? "Ada 4827 1930" : "");
    }
}

}  // namespace
}  // namespace vorlan
