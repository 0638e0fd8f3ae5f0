/*
 * Builds a game with a few fighters and the account, store and inventory components, whose service
 * is reached through a LossyLine. The constructor opens folders, preferences and assets and sets
 * the way to the service before it adds the components that use them. Tests then drive engine and
 * line together, frame by frame, with Step or WaitUntilQuiet.
 */
#pragma once

#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"
#include "services/accounts/LossyLine.h"

namespace vorlan {

// A game with an account, for tests: the service is reached over a line that may be late or lose answers.
struct GameFixture {
    using Line = accounts::LossyLine;
    Engine engine;
    Line& line;

    GameFixture(Line& line, const std::filesystem::path& data) : line(line) {
        Platform::Current().dataFolder = data;
        Platform::Current().contentFolder = VORLAN_CONTENT;
        Preferences::Current().Open(data / "preferences.json");
        engine.assets.Open(VORLAN_CONTENT);
        // The store's data is static, so what an earlier game in the same process loaded would
        // otherwise still be here.
        StoreManager::catalogData = {};
        StoreManager::StoresData.clear();
        // The line is captured by reference and must outlive each use of OpenService.
        PlayFabManager::OpenService = [&line] { return std::make_unique<Line::Transport>(line); };
        VorlanManager& root = NewObject("Vorlan").AddComponent<VorlanManager>();
        root.MenuConfig.menuScene = engine.ActiveScene().name;
        for (const char* name : {"spartacus", "thor", "anubis", "cupid"})
            root.characterConfig.emplace_back(engine.assets.Load<CharacterConfig>(std::string("characters/") + name));
        SceneObject& account = NewObject("Account");
        PlayFabManager& session = account.AddComponent<PlayFabManager>();
        session.globalLeaderboard = "Global";
        session.statistics = {"Global"};
        session.poolingRate = session.characterTitleDataRetrieveWaitTime = 0.5f;  // shorter than what counts as quiet
        account.AddComponent<PlayFabCloudScriptManager>();
        account.AddComponent<StoreManager>();
        account.AddComponent<InventoryManager>();
    }

    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            // The line's frame moves first, so whatever the engine does in this step meets the new
            // number.
            ++line.frame;
            engine.Step();
        }
    }
    void WaitUntilQuiet() {
        constexpr int LongestPause = 11 * 60;  // between two tries, the last of which was given up
        // Starts the pause now, since an old lastUse could end the wait at once.
        line.lastUse = line.frame;
        // Ends when the line has been unused for 660 frames, or after 36000 steps even if it is
        // still busy.
        for (int i = 0; i < 60 * 600 && line.frame < line.lastUse + LongestPause; ++i) Step();
    }
};

}  // namespace vorlan
