/*
 * Picks the frames of a match to be pictured by asking a condition of each moment still to come. A
 * moment waits until its condition holds, counts down its delay, is named once and then leaves the
 * list, which is empty when all are taken. Delays and pauses are counted in calls of Take, so it
 * should be called once for each frame.
 */
#include "programs/game/Gallery.h"

#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

namespace vorlan {
namespace {

using sim::CharacterStateType;

}  // namespace

static std::function<bool(const sim::Frame&)> Anybody(std::function<bool(const sim::Character&)> holds) {
    return [holds](const sim::Frame& frame) -> bool {
        // Fighters may be in a fitting state before or after the fight too, so other phases don't
        // count.
        if (frame.Global().GameState.Phase != sim::GamePhase::Gameplay) return false;
        for (const sim::Character& character : frame.GetAllCharacters())
            if (holds(character)) return true;
        return false;
    };
}

static std::function<bool(const sim::Frame&)> InState(CharacterStateType type, int ticks) {
    return Anybody([=](const sim::Character& character) {
        const sim::CharacterStateData* state = character.CharacterState.CurrentState();
        return state && state->StateType == type && character.CharacterState.FramesAlive >= ticks;
    });
}

static bool IsAtTheTopOfAJump(const sim::Character& character) {
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    const sim::Fixed rise = character.CharacterInfo.GeneralInfo.Velocity.Y;
    // Still rising, but slowly: a speed of 2 counts, while 0, 3 and falling don't.
    return state && state->StateType == CharacterStateType::Jump && rise > 0 && rise < 3;
}

static bool IsHurt(const sim::Character& character) {  // by more than a jab
    return character.CharacterInfo.IsInFlinch() && character.CharacterInfo.GeneralInfo.TotalDamage > 20;
}

static bool FliesFromABlow(const sim::Character& character) { return character.CharacterInfo.IsInKnockbackFlying(); }

static bool IsKnockedOut(const sim::Character& character) { return character.CharacterInfo.RespawnInfo.IsRespawning; }

static bool HasItems(const sim::Frame& frame) { return frame.GetAllItems().begin() != frame.GetAllItems().end(); }

static std::function<bool(const sim::Frame&)> InPhase(sim::GamePhase phase) {
    return [phase](const sim::Frame& frame) { return frame.Global().GameState.Phase == phase; };
}

Gallery::Gallery() {
    // Earlier entries win when several moments of the fight begin in one frame, since the first
    // sets the pause.
    moments = {
        {"01_countdown", InPhase(sim::GamePhase::Countdown), false, 60},
        {"02_run", InState(CharacterStateType::Walk, 20)},
        {"03_jump", Anybody(IsAtTheTopOfAJump)},
        {"04_hit", Anybody(IsHurt), true, 3},
        {"05_launch", Anybody(FliesFromABlow), true, 5},
        {"06_shield", InState(CharacterStateType::Block, 8)},
        {"07_ledge", InState(CharacterStateType::Hang, 6)},
        {"08_knock_out", Anybody(IsKnockedOut), false, 4},
        {"09_item", HasItems, true, 40},
        {"10_end", InPhase(sim::GamePhase::GameOver), false, 90},
    };
}

std::vector<std::string> Gallery::Take(const sim::Frame& frame) {
    constexpr int Pause = 60 * 5;
    // Counted down before the check, so a fight moment beginning at frame 100 keeps the next from
    // beginning until frame 400.
    pause = std::max(pause - 1, 0);
    std::vector<std::string> due;
    for (Moment& moment : moments) {
        // Once begun, a moment no longer asks its condition. With a delay of 3 it begins at frame
        // 100 and is due at 103; with 0 it is due at once.
        if (moment.framesLeft > 0) {
            --moment.framesLeft;
        } else if ((!moment.isOfTheFight || pause == 0) && moment.isNow(frame)) {
            moment.framesLeft = moment.delay;
            if (moment.isOfTheFight) pause = Pause;
        }
        if (moment.framesLeft == 0) due.push_back(moment.name);
    }
    // Must follow in the same call, or the moments at 0 would be named again.
    std::erase_if(moments, [](const Moment& moment) { return moment.framesLeft == 0; });
    return due;
}

}  // namespace vorlan
