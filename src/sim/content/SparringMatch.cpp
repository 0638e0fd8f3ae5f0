/*
 * Plays a match of two seats directly on its frame: the setup yields a frame maker, Start brings a
 * new frame to the gameplay phase with empty input, and each Play simulates one tick more. The
 * other methods read or change that one current frame, so Begin or Start has to come before them.
 */
#include "sim/content/SparringMatch.h"

#include "sim/frame/PlayerInput.h"
#include "sim/tuning/CharacterStateData.h"

#include <stdexcept>

namespace vorlan::sim {

static std::unique_ptr<Frame> MakeFrame(const SimTimeline::FrameMaker& maker) {
    std::unique_ptr<SimFrameBase> made = maker();
    // The cast is unchecked, so the maker has to build a Frame.
    return std::unique_ptr<Frame>(static_cast<Frame*>(made.release()));
}

void SparringMatch::Begin(const std::string& one, const std::string& other, const std::string& arena) {
    setup = PrepareMatch({.Arena = arena, .Mode = "time", .Players = {one, other}, .Items = false});
    Start();
}

void SparringMatch::Start() {
    makeFrame = setup.FrameMaker();
    frame = MakeFrame(makeFrame);
    frame->Start();
    while (frame->Global().GameState.Phase != GamePhase::Gameplay) Play({});
}

void SparringMatch::Play(const Input& one, const Input& other) {
    const int tick = frame->Number + 1;
    SimTickInput all{.Tick = tick, .Seats = {{.Input = WriteInput(one)}, {.Input = WriteInput(other)}}};
    // The players' payloads go in with the first tick alone, which the loop in Start plays.
    if (tick == 1)
        for (int seat : {0, 1}) all.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
    frame->Simulate(all, true);
    frame->Reset();
}

void SparringMatch::Play(int ticks, const Input& one, const Input& other) {
    for (int i = 0; i < ticks; ++i) Play(one, other);
}

int SparringMatch::TicksUntil(const std::function<bool()>& condition, const Input& input) {
    int ticks = 0;
    // The condition is asked before each tick, so 0 means that it held already. It isn't asked
    // after the last tick, so 600 can also mean that this tick fulfilled it.
    for (; ticks < 600 && !condition(); ++ticks) Play(input);
    return ticks;
}

Character& SparringMatch::Of(int seat) {
    // Somebody marked for destruction is passed over, so that whoever follows him in the seat is
    // found.
    for (Character& character : frame->GetAllCharacters())
        if (character.Fields.Player.Seat() == seat && character.CharacterInfo.DestroyOnFrame == 0) return character;
    throw std::logic_error("the seat has no fighter");
}

std::string_view SparringMatch::State(int seat) {
    const CharacterStateData* state = Of(seat).CharacterState.CurrentState();
    return state ? std::string_view(state->StateName) : "";
}

void SparringMatch::Place(int seat, FixedVector2 position, int faceDir) {
    Character& fighter = Of(seat);
    fighter.Transform2D.Position = position;
    fighter.CollisionInfo.faceDir = faceDir;
    fighter.CharacterInfo.GeneralInfo.Velocity = {0, 0};
    fighter.CharacterInfo.GeneralInfo.TotalDamage = 0;
}

Input SparringMatch::Press(FixedVector2 stick, SimButton Input::* button) {
    Input input{};
    input.Directional = stick;
    if (button) input.*button = true;
    return input;
}

std::unique_ptr<Frame> SparringMatch::Remember() const {
    // A frame of its own, so that playing on leaves the moment as it was.
    std::unique_ptr<Frame> moment = MakeFrame(makeFrame);
    moment->CopyFrom(*frame);
    return moment;
}

}  // namespace vorlan::sim
