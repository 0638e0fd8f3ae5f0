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
        : checksumInterval(session.ChecksumInterval), frame(sim::SystemSetup::CreateFrameContext(config, session)) {
        frame.Start();
    }

    Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
        const sim::GameState& state = frame.Global().GameState;
        for (const sim::SimTickInput& tick : ticks) {  // also after the end, which some still look at
            frame.Simulate(tick, true);
            frame.Reset();
            if (tick.Tick % checksumInterval == 0) known.Checksum = {tick.Tick, frame.CalculateChecksum()};
            if (known.End || state.IsPlaying()) continue;
            known.End = {tick.Tick, state.GameType()->GetWinningTeam(frame).TeamId};
        }
        return known;
    }

    sim::SimSnapshot Frame() const override { return {frame.Number, frame.Serialize()}; }

private:
    const int32_t checksumInterval;
    sim::Frame frame;
    Judgement known;
};

}  // namespace

std::unique_ptr<JudgedMatch> JudgeMatch(const MatchOffer& offer) {
    const auto config = sim::RuntimeConfig::FromByteArray(offer.RuntimeConfig);
    if (!config) throw std::invalid_argument("Its configuration can't be read.");
    return std::make_unique<MatchJudge>(*config, offer.Session);
}

}  // namespace vorlan
