#pragma once

#include "base/Describe.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>

namespace vorlan {

// How much work the game's pictures may be.
enum class QualityLevel { Low, Medium, High };
VORLAN_DESCRIBE_ENUM(QualityLevel, Low, Medium, High)

// The device and system that the game runs on. Whoever starts the game may set the fields: a test can play a phone.
struct Platform {
    Platform();
    static Platform& Current();
    void Imitate(std::string system);  // as far as the game asks

    std::string name;  // "Linux", "Windows", "Android", "iOS"
    bool isMobile = false;
    bool isConsole = false;
    bool isDevelopmentBuild = false;
    std::string version = "1.0.0";         // of the game
    std::string language = "en";           // of the system, two letters
    std::filesystem::path dataFolder;      // for what the game keeps
    std::filesystem::path contentFolder;   // what it came with
    std::filesystem::path simulationPack;  // the assets of its matches, beside the program
    std::chrono::seconds clockAhead{0};    // of the real time: journeys can't wait for tomorrow
    int targetFrameRate = -1;              // -1 leaves it to the platform
    QualityLevel qualityLevel = QualityLevel::High;
    // Lets the player send a text to somebody by any other program. None where the system has nothing for that.
    std::function<void(const std::string& title, const std::string& text)> shareSheet;
};

// Some interface beside the machine's own is up and has an address. That doesn't say where it leads.
bool HasNetworkInterface();

// Without a window system the clipboard still holds what was put there.
std::string ClipboardText();
void SetClipboardText(const std::string& text);
bool OpenUrl(const std::string& url);  // only web addresses and pages of the phones' stores

}  // namespace vorlan
