#pragma once

#include "sim/content/ShippedContent.h"
#include "sim/frame/PlayerInput.h"
#include "sim/tuning/CharacterStateData.h"

#include <functional>

namespace vorlan::sim {

// Two fighters on the ruin whose buttons a test presses. The second one only stands there unless it says otherwise.
class Sparring : public ShippedContent {
protected:
    void Begin(const std::string& one, const std::string& other) {
        setup = PrepareMatch({.Mode = "time", .Players = {one, other}, .Items = false});
        frame = StartMatch(setup);
        while (frame->Global().GameState.Phase != GamePhase::Gameplay) Play({});
    }

    void Play(const Input& one, const Input& other = {}) {
        const int tick = frame->Number + 1;
        SimTickInput all{.Tick = tick, .Seats = {{.Input = WriteInput(one)}, {.Input = WriteInput(other)}}};
        if (tick == 1)
            for (int seat : {0, 1}) all.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
        frame->Simulate(all, true);
        frame->Reset();
    }
    void Play(int ticks, const Input& one, const Input& other = {}) {
        for (int i = 0; i < ticks; ++i) Play(one, other);
    }
    int TicksUntil(const std::function<bool()>& condition, const Input& input) {
        int ticks = 0;
        for (; ticks < 600 && !condition(); ++ticks) Play(input);
        return ticks;
    }

    Character& Of(int seat) {
        for (Character& character : frame->GetAllCharacters())
            if (character.Fields.Player.Seat() == seat && character.CharacterInfo.DestroyOnFrame == 0) return character;
        throw std::logic_error("the seat has no fighter");
    }
    double X(int seat = 0) { return Of(seat).Transform2D.Position.X.ToDouble(); }
    double Damage(int seat) { return Of(seat).CharacterInfo.GeneralInfo.TotalDamage.ToDouble(); }
    bool Stands() { return Of(0).CollisionInfo.below; }
    std::string_view State(int seat = 0) {  // none in the tick in which he became somebody else
        const CharacterStateData* state = Of(seat).CharacterState.CurrentState();
        return state ? std::string_view(state->StateName) : "";
    }

    // Both wait on the deck, facing each other.
    void Stand(double one, double other) {
        Play(90, {});  // until nobody flies any more
        for (int seat : {0, 1}) {
            Character& fighter = Of(seat);
            fighter.Transform2D.Position = {Fixed::FromFloat(float(seat == 0 ? one : other)), 0.95_fp};
            fighter.CollisionInfo.faceDir = seat == 0 ? 1 : -1;
            fighter.CharacterInfo.GeneralInfo.Velocity = {0, 0};
            fighter.CharacterInfo.GeneralInfo.TotalDamage = 0;
        }
        Play(20, {});
        ASSERT_EQ(State(), "Idle");
    }

    static Input Press(FixedVector2 stick, SimButton Input::* button = nullptr) {
        Input input{};
        input.Directional = stick;
        if (button) input.*button = true;
        return input;
    }

    MatchSetup setup;
    std::unique_ptr<Frame> frame;
};

}  // namespace vorlan::sim
