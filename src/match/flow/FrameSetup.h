#pragma once

#include "app/InstanceComponent.h"
#include "player/account/PlayerTitleDataStatistics.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/RoomCallbacks.h"
#include "services/rooms/SnapshotChunk.h"

namespace vorlan {

// The way back into the last match, as the device remembers it.
struct FrameSetupData {
    std::string PlayerId;  // whose it is: it waits while somebody else is logged in
    std::string LastRoom;
    std::string LastClientId;
    CloudRegionCode Region = CloudRegionCode::none;
    RoomTypes RoomType = RoomTypes::None;
    bool IsSpectator = false;
    std::optional<MatchStatistics> CountedLoss;  // for leaving it, which is given back to those who return
    int32_t EloDeltaGranted = 0;                 // what that has changed

    bool IsValid() const;
};
VORLAN_DESCRIBE(
    FrameSetupData, (), (PlayerId, LastRoom, LastClientId, Region, RoomType, IsSpectator, CountedLoss, EloDeltaGranted))

// Remembers the last match, and hands its current frame to those who come late or come back.
class FrameSetup : public InstanceComponent<FrameSetup>, RoomCallbacks {
public:
    FrameSetupData& FrameData();  // read from the preferences when first asked for
    void SaveFrameData();
    void ResetFrameData();  // there is nothing to come back to

    void GetCurrentSnapshot();                                                    // asks the room for it
    bool IsOnItsWay() const { return isOnItsWay; }                                // or else nobody has it
    const std::optional<sim::SimSnapshot>& Snapshot() const { return snapshot; }  // none until all of it is here
    // Everybody in the match goes on from there. For the host of a room of friends whose games are all development builds.
    static void SendLoadedSnapshots(const sim::SimSnapshot& moment);

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnLeftRoom() override;
    void OnPhotonPlayerDisconnected(const RoomMember& player) override;
    void OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) override;
    void ReceiveSnap(std::span<const uint8_t> message);
    static void SendSnapshot(int actor);

    std::optional<FrameSetupData> frameData;
    std::vector<int> waiting;  // members who have asked while no match ran here
    bool isOnItsWay = false;
    sim::SimSnapshot receiving;
    std::optional<sim::SimSnapshot> snapshot;
    Subscription roomNews;
};

}  // namespace vorlan
