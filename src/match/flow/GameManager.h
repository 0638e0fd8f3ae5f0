#pragma once

#include "base/MayBeGone.h"
#include "engine/objects/Component.h"
#include "match/flow/GameEndData.h"
#include "match/flow/RankedResult.h"
#include "player/account/PlayerTitleData.h"
#include "services/rooms/RoomClient.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimGame.h"

#include <map>
#include <string>

namespace vorlan {

class CharacterEventHandler;
namespace AnalyticsManager {
enum class MatchTypes;
}

struct CharacterOrder {
    bool operator()(sim::EntityRefCharacter a, sim::EntityRefCharacter b) const {
        return std::pair(a._index, a._version) < std::pair(b._index, b._version);
    }
};

// The running match as the scene around it sees it, and what outlives its single frames. It never changes the
// simulation.
class GameManager : public Component, RoomCallbacks {
public:
    static GameManager* Instance() { return instance.Get(); }

    static bool SimRunning() { return Game(); }
    // None when no match runs. Frames are gone with the next tick: keep references to entities, not pointers.
    static MayBeGone<sim::SimGame> Game();
    static MayBeGone<const sim::Frame> CurrentFrame();

    // Those below need a running match, and throw without one.
    static const sim::RuntimeConfig& CurrentRuntimeConfig() { return CurrentFrame()->RuntimeConfig(); }
    static sim::GameTypes CurrentGameType();

    static float TimeLeft();  // in seconds
    static float EndgameTimeLeft();
    static sim::Fixed MatchTime();  // played so far
    int SecondsFought() const;      // by the player: who is out, or has the rest decided unseen, gains nothing by it

    static const sim::Character* GetLocalPlayer();  // the first one who is played at this device, if any
    // Also while his line hangs and a bot stands in for him.
    static bool IsLocalPlayer(const sim::Character* character);
    static bool AllLocalCharactersDead();
    // A bot may stand in for somebody whose line is slow: he comes back as long as he is in the room.
    static bool IsPlayerHere(const sim::Character& character);
    static bool AreOthersFighting();  // people, not just bots

    GameEndData gameEndData;             // of this match, or none yet
    std::optional<int> secondsUntilOut;  // once the player is
    bool gameEnded = false;              // until the next one starts
    bool isRewardPending = false;        // the accounts' service hasn't told yet what the match brings
    int matchNumber = 0;                 // of those that have begun here: rewards may come late
    std::map<sim::EntityRefCharacter, Ref<CharacterEventHandler>, CharacterOrder> Characters;  // their views

    void ForgetLastMatch();  // when the next one begins

    // The local player's match in numbers, as they were when first asked for or when noted last.
    const PlayerTitleData::StatisticsValues& StatisticsValues();
    void CreateStatisticValues();

    static AnalyticsManager::MatchTypes GetMatchType();
    void SendPreMatchEvent() const;
    void SendAfterMatchEvent() const;

    std::optional<RankedResult> rankedResult;          // none until the ratings are known
    std::map<int, RankedRoomScore> endGameTeamResult;  // what both teams say of the end
    static void UpdateTeamWin(int teamId, bool hasWon);
    void CloseRoom(const std::string& rematchRoom) const;  // after the match, by the room's master

    static bool HasRivals(const sim::RuntimeConfig& config);  // somebody is left for another match
    static bool HasRivals(const sim::RuntimeConfig& config, const Room* room);
    // Begins the next match when all who are still here have asked for it.
    void CheckForRematch();
    Listeners<> Ended;          // the end is to be shown
    Listeners<> RatingUpdated;  // the result of a ranked match is known
    Listeners<> RematchStarting;
    // Of those who have fought, since watchers have no place among them.
    Listeners<const RoomMember&> RematchWanted;
    Listeners<const RoomMember&> PlayerLeftAfterMatch;  // or looks at his rewards and then will

    void LeaveMatch(bool isHisWish = true);  // to the menu; else he has lost his line

private:
    void OnCreate() override;
    void OnStart() override;

    void OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) override;
    void OnPhotonPlayerPropertiesChanged(const RoomMember& player, const PropertyTable& changed) override;
    void OnPhotonPlayerDisconnected(const RoomMember& player) override;
    void OnMasterClientSwitched(const RoomMember& master) override;
    void OnConnectionFail() override;

    static inline Ref<GameManager> instance;

    std::optional<PlayerTitleData::StatisticsValues> statisticValues;
    Subscription roomNews;
};

}  // namespace vorlan
