/*
 * Looks for the worst chain of blows by trying moves from remembered moments of one sparring
 * match. FindCombo asks Search for the worst chain under each stick direction and returns the
 * mildest of these. Worst goes deeper blow by blow, and Try plays a single follow-up. They share
 * that match and leave it wherever they stopped, so each attempt has to go back to its moment
 * first.
 */
#include "Combos.h"

#include "Moves.h"

#include "sim/content/SparringMatch.h"
#include "sim/kernel/FixedMath.h"

#include <algorithm>
#include <set>

using namespace vorlan::sim;

namespace {

// A moment after a hit, from which the next one may follow.
struct Node {
    std::unique_ptr<Frame> Moment;
    Combo Done;
    std::string Last{};  // the state that hit
    Fixed Reach{};       // from where
};

class Search {
public:
    explicit Search(const ComboStart& from) : damage(from.Damage) {
        match.Begin(from.Fighter, from.Victim);
        match.Play(90, {});
        // At the edge the victim stands 0.6 inside it and the attacker 1.8, with 1.2 between them
        // as in the middle.
        const Fixed middle = from.AtEdge ? EdgeOf(*match.frame).X - 1.2_fp : Fixed(0);
        match.Place(0, {middle - 0.6_fp, 0.95_fp}, 1);
        match.Place(1, {middle + 0.6_fp, 0.95_fp}, -1);
        match.Of(1).CharacterInfo.GeneralInfo.TotalDamage = damage;
        match.Play(5, {});
        start = match.Remember();
    }

    Combo Worst(FixedVector2 stick, const std::string& first) {
        held = stick;
        Combo worst;
        std::vector<Node> nodes;
        nodes.push_back({Copy(*start), {}});
        for (int depth = 0; depth < 6 && !nodes.empty(); ++depth) {
            std::vector<Node> next;
            for (const Node& node : nodes)
                for (const Move& move : AllMoves)
                    if (depth > 0 || first.empty() || move.Name == first)
                        for (Fixed reach : {Fixed(1), 1.7_fp, 2.5_fp}) Try(node, move, reach, next);
            // Compared before the thinning, so that no chain found is missed. A killing one beats
            // any that doesn't kill, whatever the damage.
            for (const Node& node : next)
                if (std::pair(node.Done.Kills, node.Done.Damage) > std::pair(worst.Kills, worst.Damage))
                    worst = node.Done;
            KeepBestOfEachBlow(next);
            nodes = std::move(next);
        }
        return worst;
    }

private:
    // A light blow leads further than a heavy one, and so does one from near: the most damage isn't enough to go by.
    static void KeepBestOfEachBlow(std::vector<Node>& nodes) {
        // The sort must come first, since the first node of each state and reach stays: of 20 and
        // 14 damage by the same blow from 1.7, the 20 is kept.
        std::ranges::sort(nodes, std::greater(), [](const Node& node) { return node.Done.Damage; });
        std::set<std::pair<std::string, Fixed>> seen;
        std::erase_if(nodes, [&](const Node& node) { return !seen.insert({node.Last, node.Reach}).second; });
    }

    std::unique_ptr<Frame> Copy(const Frame& moment) {
        match.GoBackTo(moment);
        return match.Remember();
    }

    // Somebody who may act for so long has left.
    static constexpr int TicksToLeave = 2;
    static bool IsHelpless(const Character& fighter) {
        const CharacterInfo& info = fighter.CharacterInfo;
        return info.IsInPrimary() || info.StunnedInfo.IsStunned() || info.FreezeFrameData.IsFreezing() ||
               info.ActiveState == CharacterStateType::Dizzy;
    }

    // Adds a node if the move hits within 90 ticks. The first blow may take its time against a
    // victim who gives no input, but a later one must land before he has been free for two ticks
    // in a row.
    void Try(const Node& node, const Move& move, Fixed reach, std::vector<Node>& next) {
        match.GoBackTo(*node.Moment);
        const bool isFirst = node.Done.Damage == 0;
        const double before = match.Damage(1);
        int freeFor = 0;
        for (int tick = 0; tick < 90; ++tick) {
            const bool isUntouched = isFirst && !IsHelpless(match.Of(1));
            match.Play(
                Chase(match.Of(0), match.Of(1), move, reach, tick), isUntouched ? Input{} : Input{.Directional = held});
            const Character& struck = match.Of(1);
            if (struck.CharacterInfo.GeneralInfo.IsDead) return;
            if (match.Damage(1) > before) {
                // Remembered before Dies plays on, or the next blow would start from the end of
                // the flight.
                Node& found = next.emplace_back(match.Remember(), node.Done, std::string(match.State(0)), reach);
                found.Done.Damage = match.Damage(1) - damage;
                found.Done.Moves += (isFirst ? "" : ", ") + found.Last;
                found.Done.Kills = Dies();
                return;
            }
            freeFor = IsHelpless(struck) ? 0 : freeFor + 1;
            if (freeFor >= TicksToLeave && !isFirst) return;
        }
    }

    // Plays on without another blow: the victim holds his stick until he is free, then steers
    // back. Landing while free means that he lives, and so does lasting 300 ticks.
    bool Dies() {
        for (int tick = 0; tick < 300; ++tick) {
            const Character& struck = match.Of(1);
            if (struck.CharacterInfo.GeneralInfo.IsDead) return true;
            const bool isFree = !struck.CharacterInfo.IsInPrimary();
            if (isFree && struck.CollisionInfo.below) return false;
            match.Play({}, isFree ? ComeBack(struck, tick) : Input{.Directional = held});
        }
        return false;
    }

    SparringMatch match;
    std::unique_ptr<Frame> start;
    int damage;
    FixedVector2 held{};
};

}  // namespace

Combo FindCombo(const ComboStart& start) {
    Search search(start);
    // Worse than any real chain, so the first direction replaces it. Kills are compared first: 60
    // damage without death is milder than 30 with it.
    Combo best{.Damage = 1e9, .Moves = "", .Kills = true};
    for (FixedVector2 stick : {FixedVector2{0, 0}, {1, 0}, {-1, 0}, {0, 1}}) {
        const Combo combo = search.Worst(stick, start.First);
        if (std::pair(combo.Kills, combo.Damage) < std::pair(best.Kills, best.Damage)) best = combo;
    }
    return best;
}
