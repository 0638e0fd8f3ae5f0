/*
 * Loads the content folder, packs it, and checks the pack before writing it. Faults are gathered
 * in one string, from logged errors as well as from the checks, so that a designer sees them
 * together.
 */
#include "base/CommandLine.h"
#include "base/Files.h"
#include "base/Log.h"
#include "sim/content/Content.h"
#include "sim/content/ContentChecks.h"
#include "sim/kernel/AssetPack.h"

#include <cstdio>

using namespace vorlan;
using namespace vorlan::sim;

static constexpr const char* Help =
    R"(pack CONTENT_FOLDER FILE   compiles what designers write into the file that the game loads

Content that would break a match is refused.
)";

int main(int count, char** arguments) try {
    const std::vector<std::string> files = CommandLine(Help).Read(count, arguments, 2, 2);
    std::string faults;
    SetLogSink([&](LogLevel level, std::string_view message) {  // what can't be loaded can't be played
        if (level >= LogLevel::Error) faults.append(message).append("\n");
    });
    // The pack is read back, so that the checks judge what the game will load and not its source.
    std::vector<uint8_t> pack = WriteAssetPack(LoadContent(files[0]));
    SimAssetDB::Init(ReadAssetPack(pack));
    faults += FindFaults();
    // Faults of matches are sought in content that has no others.
    if (faults.empty()) faults = FindMatchFaults();
    if (!faults.empty()) throw std::invalid_argument(faults);
    // Writing comes last, so refused content leaves an earlier file as it was.
    if (!WriteFile(files[1], pack)) throw std::runtime_error(files[1] + " cannot be written.");
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
