#pragma once

#include "engine/objects/Component.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimGame.h"
#include "sim/rules/AbstractGameType.h"

#include <map>
#include <string>

namespace vorlan {

class CharacterEventHandler;

struct CharacterOrder {
    bool operator()(sim::EntityRefCharacter a, sim::EntityRefCharacter b) const {
        return std::pair(a._index, a._version) < std::pair(b._index, b._version);
    }
};

// The running match as the scene around it sees it. It never changes the simulation.
class GameManager : public Component {
public:
    static GameManager* Instance() { return instance.Get(); }

    static bool SimRunning() { return Game(); }
    static sim::SimGame* Game();  // none when no match runs
    // Those below need a running match. Frames are gone with the next tick: keep references to entities, not pointers.
    static sim::Frame* CurrentFrame();
    static const sim::RuntimeConfig& CurrentRuntimeConfig() { return CurrentFrame()->RuntimeConfig(); }
    static sim::GameTypes CurrentGameType();
    static bool IsInMatch() { return Instance(); }

    static float TimeLeft();  // in seconds
    static float EndgameTimeLeft();
    static sim::Fixed MatchTime();    // played so far
    static std::vector<int> Teams();  // that have characters

    static const sim::Character* GetLocalPlayer();  // the first one who is played at this device
    static bool IsLocalPlayer(const sim::Character* character);
    static bool AllLocalCharactersDead();
    static const sim::Character* GetPlayerByIndex(int roomIndex);
    static bool LocalPlayerHasWon(const sim::EventGameEnded& event);

    bool hasWon = false;     // the local player, in the match that just ended
    bool gameEnded = false;  // until the next one starts
    std::map<sim::EntityRefCharacter, Ref<CharacterEventHandler>, CharacterOrder> Characters;  // their views

    bool IsLeaving() const { return leaveRoutine.IsRunning(); }
    void LeaveMatch();  // to the menu
    void LeaveMatch(std::string sceneToGo);

private:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    Routine CRLeaveMatch(std::string sceneToGo);

    static inline Ref<GameManager> instance;

    RoutineHandle leaveRoutine;
};

}  // namespace vorlan
