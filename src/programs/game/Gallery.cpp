#include "programs/game/Gallery.h"

#include "sim/character/CharacterStateData.h"

#include <algorithm>

namespace vorlan {
namespace {

using sim::CharacterStateType;

std::function<bool(const sim::Frame&)> Anybody(std::function<bool(const sim::Character&)> holds) {
    return [holds](const sim::Frame& frame) -> bool {
        if (frame.Global().GameState.Phase != sim::GamePhase::Gameplay) return false;
        for (const sim::Character& character : frame.GetAllCharacters()) {
            if (holds(character)) return true;
        }
        return false;
    };
}

std::function<bool(const sim::Frame&)> InState(CharacterStateType type) {
    return Anybody([type](const sim::Character& character) {
        const sim::CharacterStateData* state = character.CharacterState.CurrentState();
        return state && state->StateType == type;
    });
}

std::function<bool(const sim::Frame&)> InPhase(sim::GamePhase phase) {
    return [phase](const sim::Frame& frame) { return frame.Global().GameState.Phase == phase; };
}

}  // namespace

Gallery::Gallery() {
    moments = {
        {"01_countdown", InPhase(sim::GamePhase::Countdown), -1, 60},
        {"02_run", InState(CharacterStateType::Walk), -1, 12},
        {"03_jump", InState(CharacterStateType::Jump), -1, 8},
        {"04_hit", Anybody([](const auto& character) { return character.CharacterInfo.IsInFlinch(); }), -1, 2},
        {"05_launch", Anybody([](const auto& character) { return character.CharacterInfo.IsInKnockbackFlying(); }), -1,
            5},
        {"06_shield", InState(CharacterStateType::Block), -1, 8},
        {"07_ledge", InState(CharacterStateType::Hang), -1, 6},
        {"08_knock_out",
            Anybody([](const auto& character) { return bool(character.CharacterInfo.RespawnInfo.IsRespawning); }), -1,
            4},
        {"09_item", [](const sim::Frame& frame) { return frame.GetAllItems().begin() != frame.GetAllItems().end(); },
            -1, 40},
        {"10_end", InPhase(sim::GamePhase::GameOver), -1, 90},
    };
}

std::vector<std::string> Gallery::Take(const sim::Frame& frame) {
    std::vector<std::string> due;
    for (Moment& moment : moments) {
        if (moment.framesLeft < 0 && moment.isNow(frame)) moment.framesLeft = moment.delay;
        else if (moment.framesLeft > 0) --moment.framesLeft;
        if (moment.framesLeft == 0) due.push_back(moment.name);
    }
    std::erase_if(moments, [](const Moment& moment) { return moment.framesLeft == 0; });
    return due;
}

}  // namespace vorlan
