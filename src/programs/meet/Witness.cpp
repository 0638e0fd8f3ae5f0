/*
 * Checks, each time a client looks, that its screen holds nothing impossible or unfair. Look goes
 * by the scene: in the menu it examines the room in which the player waits, otherwise the fighters
 * and the reward of the running match. Each check ends in Complain, and the complaint stays for as
 * long as the witness lives.
 */
#include "programs/meet/Witness.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/SimRunner.h"
#include "menu/room/RoomManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <set>

namespace vorlan {

using namespace PhotonExtensionMethods;

void Witness::Complain(bool isWrong, const char* what) {
    // Later findings are dropped, since they may just follow from the first.
    if (isWrong && complaint.empty()) complaint = what;
}

void Witness::Look(float seconds) {
    if (VorlanManager::Instance()->InMenuScene()) return LookAtRoom(seconds);
    const std::string& room = MatchManager::Instance()->roomName;
    // Noted ahead of the early returns below, so that a room counts as fought in even when this
    // look goes no further. The check of the reward relies on it.
    if (GameManager::GetLocalPlayer()) foughtIn = room;
    const GameManager* match = GameManager::Instance();
    if (!match || !GameManager::SimRunning() || !MatchManager::Instance()->IsAnActualMatch()) return;
    if (MatchManager::Instance()->IsMatchMaking()) return;  // what he fought while he waited still stands there
    LookAtFighters(*GameManager::CurrentFrame());
    Complain(match->isRewardPending && foughtIn != room, "is paid for a match that he didn't fight");
}

// Bots never look like anybody else.
void Witness::LookAtFighters(const sim::Frame& frame) {
    // A place or a team that is already in its set can't be inserted again, which is how sharing
    // shows. Looks may repeat, so they are counted.
    std::set<int> places, teams;
    std::multiset<std::string> looks;
    auto lookOf = [&](const sim::Character& character) {
        const sim::PlayerConfig& config = frame.GetPlayerConfig(character);
        const std::optional<int> skin = config.SkinIndex;
        return config.Character +
               (skin ? " in skin " + std::to_string(*skin) : " in colours " + std::to_string(config.ColorPaletteIndex));
    };
    // Neither a fighter's second self nor whom he has just turned into has a place of his own.
    auto isFighter = [](const sim::Character& character) {
        return !character.CreatureInfo.IsCreature && character.CharacterInfo.DestroyOnFrame <= 0;
    };
    for (const sim::Character& character : frame.GetAllCharacters()) {
        if (!isFighter(character)) continue;
        Complain(!places.insert(character.CharacterInfo.GeneralInfo.RoomIndex).second, "shares a place");
        const bool isAlone = teams.insert(character.Fields.TeamId).second;
        Complain(!isAlone && MatchManager::IsMatchManagerControlledRoom(), "has somebody in his team");
        looks.insert(lookOf(character));
    }
    // Whoever was there when the match was made may have left since.
    const int expected = SimRunner::Default()->Parameters().SessionConfig.PlayerCount +
                         int(frame.RuntimeConfig().GameConfig.Bots.size());
    Complain(expected < GetMaxPlayablePlayers(Realtime().CurrentRoom()) && MatchManager::IsMatchManagerControlledRoom(),
        "fights with a place left free");
    // A second pass, because the looks must be complete before they are counted. The fighter's own
    // is among them, so a double shows as more than one.
    for (const sim::Character& character : frame.GetAllCharacters()) {
        if (!isFighter(character)) continue;
        const bool isBot = character.Fields.Player.IsNone();  // and not in place of a player who has left
        // Logged while there is no complaint yet, so the list isn't repeated at each look.
        if (isBot && looks.count(lookOf(character)) > 1 && complaint.empty())
            for (const std::string& look : looks) LogInfo("fights {0}", look);
        Complain(isBot && looks.count(lookOf(character)) > 1, "fights a bot that looks like somebody else");
    }
}

// Whoever waits for friends can be found by them.
void Witness::LookAtRoom(float seconds) {
    const RoomManager* manager = RoomManager::Instance();
    const Room* room = Realtime().CurrentRoom();
    // Just the room's master is asked, and not once the match has started or the room is full,
    // when nobody needs to find it.
    const bool isWaiting = manager && room && manager->CurrentRoom().IsInside() && Realtime().IsMasterClient() &&
                           !MatchManager::LocalGame() && !IsStarted(room) && !manager->CurrentRoom().IsFull();
    const bool isHidden = isWaiting && (!room->Open || !room->Visible || IsPrivate(*room));
    // A look at the menu that finds the room in order starts the count anew: two spells of two
    // seconds with such a look between them are no trouble, one of more than three is.
    hiddenFor = isHidden ? hiddenFor + seconds : 0;
    Complain(hiddenFor > 3, "waits in a room that nobody finds");
}

}  // namespace vorlan
