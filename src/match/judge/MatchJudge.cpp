#include "match/judge/MatchJudge.h"

#include "sim/content/SystemSetup.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/Frame.h"

#include <stdexcept>

namespace vorlan {
namespace {

class MatchJudge : public JudgedMatch {
public:
    MatchJudge(const sim::RuntimeConfig& config, const sim::SimSessionConfig& session)
        : frame(sim::SystemSetup::CreateFrameContext(config, session)) {
        frame.Start();
    }

    std::optional<MatchEnd> PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
        const sim::GameState& state = frame.Global().GameState;
        for (auto tick = ticks.begin(); tick != ticks.end() && !end; ++tick) {
            frame.Simulate(*tick, true);
            frame.Reset();
            if (!state.IsPlaying()) end = {tick->Tick, state.GameType()->GetWinningTeam(frame).TeamId};
        }
        return end;
    }

private:
    sim::Frame frame;
    std::optional<MatchEnd> end;
};

}  // namespace

std::unique_ptr<JudgedMatch> JudgeMatch(const MatchOffer& offer) {
    const auto config = sim::RuntimeConfig::FromByteArray(offer.RuntimeConfig);
    if (!config) throw std::invalid_argument("Its configuration can't be read.");
    return std::make_unique<MatchJudge>(*config, offer.Session);
}

}  // namespace vorlan
