/*
 * Copies two things from the menu's files into every Matchmaking asset: the session numbers and
 * the names of fighters that are switched off. The first come from the component of the app
 * template that has a session configuration, the second from the character files. A missing
 * template or folder leaves the asset as it was.
 */
#include "sim/content/MatchmakingCompiler.h"

#include "base/Files.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>

namespace vorlan::sim {

static void ReadSession(const std::filesystem::path& file, SimSessionConfig& session) {
    auto text = ReadTextFile(file);
    if (!text) return;
    const JsonDocument document = ParseJson(file.string(), std::move(*text));
    const JsonPlace root(document), components = root.At("components");
    for (size_t i = 0; i < components.Array().size(); ++i) {
        const JsonPlace component = components.At(i);
        const bool isRoot = component.At("type").Text() == "VorlanManager";
        if (!isRoot || !component.Has("DeterministicConfig")) continue;
        ReadJson(component.At("DeterministicConfig"), session);
        // Bad numbers fail here, at their place in the file, and not later when a match starts.
        if (!session.IsPlayable()) component.At("DeterministicConfig").Fail("no match can run by these numbers");
    }
}

static void ReadDisabledFighters(const std::filesystem::path& folder, std::vector<std::string>& disabled) {
    if (!std::filesystem::is_directory(folder)) return;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        auto text = entry.path().string().ends_with(".asset.json") ? ReadTextFile(entry.path()) : std::nullopt;
        if (!text) continue;
        const JsonDocument document = ParseJson(entry.path().string(), std::move(*text));
        const JsonPlace fighter(document);
        // A file that says nothing about it counts as enabled.
        bool isEnabled = true;
        if (fighter.Has("enabled")) ReadJson(fighter.At("enabled"), isEnabled);
        if (!isEnabled) disabled.emplace_back(std::string_view(fighter.At("characterName").Text()));
    }
    // A directory is listed in no fixed order; sorting gives the same result from the same files.
    std::ranges::sort(disabled);
}

void CompileMatchmaking(const std::filesystem::path& content, AssetList& assets) {
    for (const auto& asset : assets) {
        auto* matchmaking = dynamic_cast<Matchmaking*>(asset.get());
        if (!matchmaking) continue;
        ReadSession(content / "app" / "Vorlan.template.json", matchmaking->DeterministicConfig);
        ReadDisabledFighters(content / "characters", matchmaking->DisabledFighters);
    }
}

}  // namespace vorlan::sim
