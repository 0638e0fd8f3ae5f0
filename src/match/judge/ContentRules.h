#pragma once

#include "services/accounts/RankedConfig.h"
#include "services/rooms/MatchRules.h"
#include "sim/frame/FighterGrowth.h"
#include "sim/rules/Matchmaking.h"

#include <deque>
#include <random>

namespace vorlan {

// Makes the matches of strangers, and tells what players may bring into any, out of the simulation's assets.
class ContentRules : public MatchRules {
public:
    // The rules of ranked matches may be learned later than this begins.
    explicit ContentRules(std::function<const RankedConfig&()> ranked, unsigned seed = std::random_device()())
        : ranked(std::move(ranked)), random(seed) {}

    sim::SimIdentity Identity() const override { return sim::SimIdentity::Own(); }
    Correction CorrectionFor(
        const MatchOffer& match, accounts::MatchRecord owner, const std::string& fighterId) const override;
    std::vector<uint8_t> StandInFor(const MatchOffer& match, const Contestant& player) const override;
    PropertyTable OpenRoom(bool isRanked) override;
    double TotalCountdown() const override;
    double SecondsUntilBots(const Contestant& first) override;
    PreparedMatch Prepare(const Room& room, const std::vector<Contestant>& players) override;

private:
    // Bots are about as good as this player.
    sim::PlayerConfig MakeBot(int place, const RankedConfigBotConfig& bracket, const sim::PlayerConfig& player);
    std::string DrawNewName();

    const std::function<const RankedConfig&()> ranked;
    std::mt19937 random;
    std::deque<std::string> lastNames;  // of bots, without their numbers
};

}  // namespace vorlan
