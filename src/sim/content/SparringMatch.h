#pragma once

#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"

#include <functional>
#include <string_view>

namespace vorlan::sim {

// Two fighters whose buttons somebody presses tick by tick. The second one only stands there unless he says otherwise.
class SparringMatch {
public:
    void Begin(const std::string& one, const std::string& other, const std::string& arena = "ruin");
    void Start();  // anew, with what `setup` says now

    void Play(const Input& one, const Input& other = {});
    void Play(int ticks, const Input& one, const Input& other = {});
    int TicksUntil(const std::function<bool()>& condition, const Input& input);

    Character& Of(int seat);
    double X(int seat = 0) { return Of(seat).Transform2D.Position.X.ToDouble(); }
    double Damage(int seat) { return Of(seat).CharacterInfo.GeneralInfo.TotalDamage.ToDouble(); }
    bool Stands() { return Of(0).CollisionInfo.below; }
    std::string_view State(int seat = 0);  // none in the tick in which he became somebody else

    // Somebody at rest and unhurt, where the middle of his body is.
    void Place(int seat, FixedVector2 position, int faceDir);

    static Input Press(FixedVector2 stick, SimButton Input::* button = nullptr);

    // To try one thing after another from the same moment.
    std::unique_ptr<Frame> Remember() const;
    void GoBackTo(const Frame& moment) { frame->CopyFrom(moment); }

    MatchSetup setup;
    std::unique_ptr<Frame> frame;

private:
    SimTimeline::FrameMaker makeFrame;
};

}  // namespace vorlan::sim
