/*
 * Lets 200 accounts with a hidden skill play ranked matches on an account service of their own,
 * and measures after each season how closely their ratings follow that skill. The service works
 * out the ratings; this code only decides who meets whom and who wins. MeasureSeasons keeps one
 * Ladder for all seasons, so later ones build on what BeginSeason leaves. Skills, pairs and
 * winners are drawn from one generator with a fixed seed.
 */
#include "programs/economy/Seasons.h"

#include "services/accounts/ServicePlayer.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace vorlan {
namespace {

using namespace accounts;
using namespace std::chrono_literals;

// An even number, so that PlayRound leaves nobody over: 100 matches a round.
constexpr int Players = 200;

// The service isn't told the skill. Both ratings are copies of what it says, as fresh as the last
// LookAtRatings.
struct Rival {
    ServicePlayer Player;
    std::string Fighter;
    double Skill = 0;  // a lead of 400 wins ten matches of eleven
    int Rating = 0, RatingForSearch = 0;
};

class Ladder {
public:
    explicit Ladder(const std::filesystem::path& folder)
        : accounts({.Database = (folder / "accounts.sqlite").string(), .Content = VORLAN_CONTENT "/services"}, clock) {
        std::normal_distribution<double> skills(0, 300);
        for (int i = 0; i < Players; ++i) {
            const std::string name = "ranked rival " + std::to_string(i);
            Rival rival{.Player = ServicePlayer::LogIn(accounts, name, name), .Skill = skills(random)};
            rival.Fighter = rival.Player
                                .Function<GrantCharacterFromTutorialResult>("GrantCharacterFromTutorial",
                                    GrantCharacterFromTutorialRequest{{}, "character.thor", "main"})
                                .GrantedCharacter.CharacterId;
            rivals.push_back(std::move(rival));
        }
    }

    double PlaySeason(int matches) {
        for (int round = 0; round < matches; ++round) PlayRound();
        // PlayRound reads the ratings before its matches, so the results of the last round are
        // fetched here.
        LookAtRatings();
        return Agreement();
    }
    void BeginSeason() { accounts.BeginSeason(); }

private:
    void LookAtRatings() {
        for (Rival& rival : rivals) {
            const MatchRecord record = accounts.RecordOf(rival.Player.Id);
            rival.Rating = record.Rating;
            rival.RatingForSearch = CalculateMatchMakingRating(record.Rating, record.Fighters.at(0).Rating);
        }
    }

    // Everybody meets whoever comes next to him, as the search for opponents has it.
    void PlayRound() {
        LookAtRatings();
        // Mixes those with equal ratings, who could otherwise meet the same neighbour round after
        // round.
        std::ranges::shuffle(rivals, random);
        std::ranges::sort(rivals, {}, &Rival::RatingForSearch);
        std::vector<std::string> running;
        for (size_t i = 0; i + 1 < rivals.size(); i += 2) {
            running.push_back(AccountsClient::NewRequestId());
            accounts.Begin(running.back(),
                {{rivals[i].Player.Id, rivals[i].Fighter, 0}, {rivals[i + 1].Player.Id, rivals[i + 1].Fighter, 1}});
        }
        // All matches of the round have begun by now, so they run side by side and last three
        // minutes each.
        clock.Advance(3min);
        for (size_t match = 0; match < running.size(); ++match) {
            // Match 5 was begun with rivals 10 and 11. This holds only as long as nothing reorders
            // rivals between the two loops.
            const Rival &one = rivals[2 * match], &other = rivals[2 * match + 1];
            // With equal skill this is 0.5; with a lead of 400 it is 1 / (1 + 0.1), about 0.91.
            const double chance = 1 / (1 + std::pow(10, (other.Skill - one.Skill) / 400));
            const int winner = std::bernoulli_distribution(chance)(random) ? 0 : 1;
            accounts.End(running[match], {one.Player.Id, other.Player.Id}, winner);
        }
    }

    // The correlation of both.
    double Agreement() const {
        double skill = 0, rating = 0, skills = 0, ratings = 0, both = 0;
        for (const Rival& rival : rivals) {
            skill += rival.Skill / Players;
            rating += double(rival.Rating) / Players;
        }
        for (const Rival& rival : rivals) {
            // Somebody above both averages adds to both, and so does somebody below both. The
            // ratings have to differ somewhere, or the divisor is 0.
            const double better = rival.Skill - skill, higher = rival.Rating - rating;
            skills += better * better;
            ratings += higher * higher;
            both += better * higher;
        }
        return both / std::sqrt(skills * ratings);
    }

    std::mt19937 random{1};
    // Declared before accounts, whose constructor is given it.
    Clock clock;
    Accounts accounts;
    std::vector<Rival> rivals;
};

}  // namespace

std::vector<double> MeasureSeasons(int seasons, int matches, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    Ladder ladder(folder);
    std::vector<double> agreements;
    for (int season = 0; season < seasons; ++season) {
        if (season > 0) ladder.BeginSeason();
        agreements.push_back(ladder.PlaySeason(matches));
    }
    return agreements;
}

}  // namespace vorlan
