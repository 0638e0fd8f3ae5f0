/*
 * Keeps the moment a match has reached as a tick and the serialized frame in a .dat file of the
 * data folder, and starts a match from such a file. Saving and loading send the name through the
 * same filter before the disk is touched. Loading checks the right to do it, then the name, the
 * file and its content, and the running match stays as it is until all of that has passed. A
 * shared match gets the snapshot through FrameSetup, any other is started anew at this device.
 */
#include "match/flow/GameStateFileManager.h"

#include "base/Files.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/MatchManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/content/SystemSetup.h"
#include "sim/kernel/Serialize.h"

#include <optional>

namespace vorlan {

using PhotonExtensionMethods::Realtime;

VORLAN_COMPONENT(GameStateFileManager, Component, (fileName), (OnSaveClick, OnLoadClick))

// What the file holds.
struct GameStateWrapper {
    int32_t Tick = 0;  // cooldowns and the like end at a certain one
    std::vector<uint8_t> FrameData;
};
VORLAN_DESCRIBE(GameStateWrapper, (), (Tick, FrameData))

static std::optional<std::filesystem::path> FileOf(const std::string& name) {
    // Neither a dot nor a slash is among them, so a name can't lead out of the data folder:
    // "../whole" is refused, and so is "whole.dat", since the ending is added here.
    constexpr std::string_view Allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_";
    // An empty name has no wrong letter either, so it passes and becomes "save.dat".
    if (name.find_first_not_of(Allowed) == name.npos)
        return Platform::Current().dataFolder / ((name.empty() ? "save" : name) + ".dat");
    LogWarning("The name of a saved match has letters, digits, \"-\" and \"_\" only.");
    return {};
}

void GameStateFileManager::OnCreate() { Object().SetActive(Platform::Current().isDevelopmentBuild); }

void GameStateFileManager::SaveGameState(const std::string& name) {
    const SimRunner* runner = SimRunner::Default();
    const auto file = FileOf(name);
    // FileOf has already told of a bad name. Without a runner nothing is written and nothing is
    // logged.
    if (!runner || !file) return;
    const sim::SimFrameBase& frame = runner->Game()->Verified();
    if (WriteFile(*file, sim::ToBytes(GameStateWrapper{frame.Number, frame.Serialize()})))
        LogInfo("File saved on {0}", file->string());
    else LogError("{0} can't be written", file->string());
}

// The service refuses all others, too.
static bool LeadsFriends() { return Realtime().IsMasterClient() && !MatchManager::IsMatchManagerControlledRoom(); }

void GameStateFileManager::LoadGameState(const std::string& name) {
    const SimRunner* runner = SimRunner::Default();
    // The runner has to be tested first, since the other conditions read its parameters.
    if (!runner || runner->Parameters().Replay || (runner->Parameters().IsShared() && !LeadsFriends()))
        return LogWarning("Only who plays alone or hosts a room of friends can load a match.");
    const auto file = FileOf(name);
    if (!file) return;
    const auto bytes = ReadBinaryFile(*file);
    if (!bytes) return LogError("File not found");

    // The match that runs ends only when the other one can be played.
    SimStartParameters parameters = runner->Parameters();
    GameStateWrapper saved;
    // This frame is a probe. It is made from the configuration of the running match, so bytes that
    // don't fit this arena and these rules fail here, and it is then thrown away: what is passed
    // on are the bytes themselves.
    sim::Frame frame(sim::SystemSetup::CreateFrameContext(parameters.RuntimeConfig, parameters.SessionConfig));
    // The order matters: FromBytes fills the wrapper whose tick and data are looked at next.
    if (!sim::FromBytes(*bytes, saved) || saved.Tick < 0 || !frame.Deserialize(saved.FrameData))
        return LogWarning("Nothing Loaded!");
    if (parameters.IsShared()) return FrameSetup::SendLoadedSnapshots({saved.Tick, std::move(saved.FrameData)});
    parameters.Snapshot = {saved.Tick, std::move(saved.FrameData)};
    SimRunner::StartGame(std::move(parameters));
    LogInfo("Load {0} successfully!", file->stem().string());
}

}  // namespace vorlan
