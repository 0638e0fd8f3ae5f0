/*
 * Plays a match tick by tick in a frame of its own and tells its latest checksum and its end.
 * JudgeMatch reads the configuration and builds a MatchJudge, which starts afresh or from the
 * snapshot in the offer. PlayOn may then be called with one portion of ticks after another, in
 * order, as the frame and the findings last between calls.
 */
#include "match/judge/MatchJudge.h"

#include "sim/content/SystemSetup.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/Frame.h"

#include <stdexcept>

namespace vorlan {
namespace {

class MatchJudge : public JudgedMatch {
public:
    MatchJudge(const sim::RuntimeConfig& config, const MatchOffer& offer)
        : checksumInterval(offer.Session.ChecksumInterval),
          frame(sim::SystemSetup::CreateFrameContext(config, offer.Session)) {
        if (offer.Start.empty()) {
            frame.Start();
        } else {
            const std::optional<sim::SimSnapshot> start = ReadSnapshot(offer.Start);
            if (!start || !frame.Deserialize(start->Data))
                throw std::invalid_argument("It can't go on from its frame.");
            // The tick travels beside the serialized data, as Frame() writes it, and so is set
            // separately.
            frame.Number = start->Tick;
        }
    }

    Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
        const sim::GameState& state = frame.Global().GameState;
        for (const sim::SimTickInput& tick : ticks) {  // also after the end, which some still look at
            frame.Simulate(tick, true);
            frame.Reset();
            // With an interval of 60, ticks 60, 120 and so on replace the checksum before.
            if (tick.Tick % checksumInterval == 0) known.Checksum = {tick.Tick, frame.CalculateChecksum()};
            // The end is noted once, at the first tick after which the game no longer plays.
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
    return std::make_unique<MatchJudge>(*config, offer);
}

}  // namespace vorlan
