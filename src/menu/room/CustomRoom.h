#pragma once

#include "base/Budget.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/RoomClient.h"

namespace vorlan {

// Who sits in a place of a custom room.
struct RoomPlayer {
    int32_t roomIndex = 0;
    int32_t teamId = 0;
    int32_t player = 0;  // his number in the room, 0 for a bot
    bool isReady = false;
    int32_t colorPaletteIndex = 0;  // others than he has asked for if somebody looks the same
    sim::NullableInt skinIndex;
    RoomCharacterRequest characterRequest;  // without a character as long as none is chosen

    bool IsAI() const { return player == 0; }
    bool HasCharacter() const { return !characterRequest.Character.empty(); }
};
VORLAN_DESCRIBE(RoomPlayer, (), (roomIndex, teamId, player, isReady, colorPaletteIndex, skinIndex, characterRequest))

// A room in which friends set up a match: who sits where, as what, and under which rules. Everybody works that out of the
// room's table and those of its members, so all see the same. The master alone gives out places, settles fighters and
// changes the rules; others ask by writing their own tables.
class CustomRoom final : RoomCallbacks {
public:
    explicit CustomRoom(RoomClient& client);
    void Update(double seconds);  // once a frame

    int maxAllowedPlayers = 4;
    int onCreateDefaultPlayers = 2;  // places that are open in a new room
    double totalCountdown = 3;

    bool IsInside() const;  // a custom room
    Listeners<> Changed;

    const std::map<int, RoomPlayer>& Players() const { return players; }  // by place
    const RoomPlayer* Find(int place) const;
    const RoomPlayer* LocalPlayer() const;  // none for those who watch
    const RoomProperties& Settings() const { return settings; }
    bool IsOpen(int place) const;
    std::vector<int> FreePlaces() const;        // open and empty
    std::vector<int> PlacesForFriends() const;  // who come next, in this order
    bool IsFull() const { return FreePlaces().empty(); }
    bool CanChange(const RoomPlayer& player) const;  // the local player's choice, or the master's
    bool IsHost() const;                             // it is the local player's room, whoever leads it just now

    // The master's. Nothing happens for others.
    void ChangeSettings(const std::function<void(RoomProperties&)>& change);
    void ChangeGameType(GameTypes gameType);
    void AddBot(int place, RoomCharacterRequest request);
    void RemoveBot(int place);
    void ExpectFriends(int count);  // who are on their way
    void OpenPlace(int place);
    void ClosePlace(int place);
    void Kick(int place);  // by its host alone

    // For the local player or, by the master, a bot.
    void SelectCharacter(int place, const RoomCharacterRequest& request, sim::NullableInt skinIndex);
    void ChangeTeamId(int place, int teamId);
    int TeamAt(int place) const;                      // of whoever sits there, or will
    std::vector<int> PossibleTeams(int place) const;  // so that at least two are left
    bool MayChangeTeam(int place) const;              // for all against all nobody joins one

    bool HasOpponent() const;  // the local player
    bool MayBeReady() const;
    void SetReady(bool isReady);
    bool IsCounting() const { return countdown.has_value(); }
    double SecondsLeft() const { return countdown.value_or(0); }
    bool HasBegun() const;  // the match, for sure

private:
    void OnJoinedRoom() override;
    void OnLeftRoom() override;
    void OnPhotonPlayerConnected(const RoomMember&) override { Refresh(); }
    void OnPhotonPlayerDisconnected(const RoomMember&) override { Refresh(); }
    void OnMasterClientSwitched(const RoomMember&) override { Refresh(); }
    void OnPhotonCustomRoomPropertiesChanged(const PropertyTable&) override { Refresh(); }
    void OnPhotonPlayerPropertiesChanged(const RoomMember&, const PropertyTable&) override { Refresh(); }

    void Refresh();
    void TakeSettings();
    void OpenFirstPlaces(RoomProperties& rules) const;
    bool IsSettingUp() const;
    void SeatEverybody();
    void DressApart();
    std::optional<RoomPlayer> SeatOf(const RoomMember& member) const;
    RoomPlayer SeatOf(const RoomAISpot& spot) const;

    void AnswerGuests();
    void LeadRoom();
    bool HasSeat(const RoomMember& member) const;
    void GiveSeat(const RoomMember& member);
    const RoomMember& WhoWatchesFor(const RoomMember& member) const;
    bool MakeRoom();
    bool DismissBot();
    void SettleCharacter(const RoomMember& member);
    void SitDown();
    void ShowToOthers();
    void TellOccupants();
    int PeopleSitting() const;
    void Publish();
    void AskAgain();
    bool EverybodyIsReady() const;
    void CountDown(double seconds);
    void BeginMatch();

    RoomClient& client;
    Subscription news;
    std::map<int, RoomPlayer> players;
    RoomProperties settings;
    bool hasUnpublished = false;  // changes of the master's settings
    std::string wantedCharacter;  // what the local player asked for last
    std::optional<double> countdown;
    double time = 0;           // that has passed here
    bool hasToAnswer = false;  // guests, as their master
    Budget answers{4, 4};
};

}  // namespace vorlan
