#include "base/Files.h"
#include "base/Log.h"
#include "sim/content/Content.h"
#include "sim/content/ContentChecks.h"
#include "sim/kernel/AssetPack.h"

#include <cstdio>

using namespace vorlan;
using namespace vorlan::sim;

// Compiles what designers write into the file that the game loads. Content that would break a match is refused.
int main(int count, char** arguments) try {
    if (count != 3) {
        std::fprintf(stderr, "pack CONTENT_FOLDER FILE\n");
        return 2;
    }
    std::string faults;
    SetLogSink([&](LogLevel level, std::string_view message) {  // what can't be loaded can't be played
        if (level >= LogLevel::Error) faults.append(message).append("\n");
    });
    std::vector<uint8_t> pack = WriteAssetPack(LoadContent(arguments[1]));
    SimAssetDB::Init(ReadAssetPack(pack));
    faults += FindFaults();
    if (faults.empty()) faults = FindMatchFaults();
    if (!faults.empty()) throw std::invalid_argument(faults);
    if (!WriteFile(arguments[2], pack)) throw std::runtime_error(std::string(arguments[2]) + " cannot be written.");
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
