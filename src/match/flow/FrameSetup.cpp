/*
 * Keeps the record of the last match in the preferences and passes snapshots of the simulation
 * between room members in chunks. Whoever asks is put into `waiting`, and OnFrame answers once a
 * match runs here or has ended. On the asking side the chunks gather in `receiving` until the last
 * one completes `snapshot`. Leaving the room drops both the open questions and the expected
 * answer.
 */
#include "match/flow/FrameSetup.h"

#include "engine/objects/AuthoredType.h"
#include "engine/platform/StoredRecord.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/account/PlayFabAccount.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(FrameSetup, DebuggableComponent, (), ())

using PhotonExtensionMethods::Realtime;

static constexpr const char* PreferencesKey = "FrameData";
static constexpr size_t MostBytes = 8 << 20;  // of a snapshot

bool FrameSetupData::IsValid() const {
    return RoomType != RoomTypes::None && !IsSpectator && !LastRoom.empty() && !LastClientId.empty() &&
           PlayerId == PlayFabAccount::LastPlayer();
}

void FrameSetup::OnCreate() {
    InstanceComponent::OnCreate();
    // A second instance doesn't listen, or it would answer the same question again.
    if (Instance() == this) roomNews = Realtime().Add(*this);
}

FrameSetupData& FrameSetup::FrameData() {
    if (!frameData) frameData = ReadCopy<FrameSetupData>(PreferencesKey).value_or(FrameSetupData());
    return *frameData;
}

void FrameSetup::SaveFrameData() {
    WriteCopy(PreferencesKey, FrameData());
    Preferences::Current().SaveThisFrame();  // the game may end without a word
}

void FrameSetup::ResetFrameData() {
    // Without a room the record counts as reset already, which spares another write.
    if (FrameData().LastRoom.empty()) return;
    frameData = FrameSetupData();
    SaveFrameData();
}

// The service answers in this player's own name. If it doesn't know the frame, it asks whoever does.
void FrameSetup::GetCurrentSnapshot() {
    // The old snapshot goes first, so that nobody takes it for the answer to this question.
    snapshot.reset();
    receiving = {};
    isOnItsWay = true;
    Realtime().Rpc(SnapshotChunk::AskCall, Realtime().LocalPlayer().ActorNumber, {});
}

void FrameSetup::OnLeftRoom() {
    waiting.clear();
    isOnItsWay = false;
}

void FrameSetup::OnPhotonPlayerDisconnected(const RoomMember& player) { std::erase(waiting, player.ActorNumber); }

void FrameSetup::OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) {
    // Asking twice before the answer still brings one snapshot. Chunks count while one is
    // expected, and those that come after the end are ignored.
    if (name == SnapshotChunk::AskCall && std::ranges::find(waiting, caller.ActorNumber) == waiting.end())
        waiting.push_back(caller.ActorNumber);
    if (name == SnapshotChunk::Call && isOnItsWay) ReceiveSnap(arguments);
}

void FrameSetup::OnFrame() {
    const MatchManager* match = MatchManager::Instance();
    const bool isMatchOn = match && (match->GameRunning() || match->HasEnded());  // who comes now sees how it ended
    if (waiting.empty() || !isMatchOn || !GameManager::SimRunning()) return;
    for (const int actor : std::exchange(waiting, {})) SendSnapshot(actor);
}

void FrameSetup::SendSnapshot(int actor) {
    const sim::SimFrameBase& frame = GameManager::Game()->Verified();
    for (std::vector<uint8_t>& message : ToMessages({frame.Number, frame.Serialize()}))
        Realtime().Rpc(SnapshotChunk::Call, actor, std::move(message));
}

void FrameSetup::SendLoadedSnapshots(const sim::SimSnapshot& moment) {
    const MatchOffer* running = Realtime().OfferedMatch();
    if (!running) return;
    MatchOffer offer = *running;
    offer.Start = ToMessages(moment);
    Realtime().OfferMatch(offer);
}

// Parts of two frames never mix.
void FrameSetup::ReceiveSnap(std::span<const uint8_t> message) {
    const std::optional<SnapshotChunk> chunk = ReadSnapshotChunk(message);
    if (!chunk) return;
    // After three chunks of tick 100, one of tick 160 throws them away and starts anew.
    if (chunk->Tick != receiving.Tick) receiving = {chunk->Tick, {}};
    receiving.Data.insert(receiving.Data.end(), chunk->Data.begin(), chunk->Data.end());
    const bool isWhole = receiving.Data.size() == size_t(chunk->TotalSize);
    // Collecting stops at the last chunk, at the announced size or at 8 << 20 = 8388608 bytes. The
    // snapshot is taken if the last chunk also makes it whole; otherwise the parts are dropped and
    // the wait ends without one.
    if (!chunk->Last && !isWhole && receiving.Data.size() < MostBytes) return;
    if (chunk->Last && isWhole) snapshot = std::move(receiving);
    else vorlan::LogWarning("A snapshot came in pieces that don't fit.");
    receiving = {};
    isOnItsWay = false;
}

}  // namespace vorlan
