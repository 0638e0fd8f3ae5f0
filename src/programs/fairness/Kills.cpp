/*
 * Finds the least damage at which each move kills, by playing the same short scene again and
 * again. A KillTest keeps one match and goes back to its remembered start before each trial, so
 * trials don't affect one another. From halves the range of damage, Kills lands the blow on a
 * target put in its way, and Dies plays on until he is dead or has landed. MeasureKills keeps the
 * lowest number over the arenas.
 */
#include "Kills.h"

#include "Moves.h"

#include "sim/character/Holds.h"
#include "sim/content/SparringMatch.h"
#include "sim/kernel/FixedMath.h"

#include <algorithm>

using namespace vorlan::sim;

namespace {

constexpr Fixed HalfBody = 0.95_fp, HalfWidth = 0.45_fp;

class KillTest {
public:
    KillTest(const std::string& fighter, const std::string& arena) {
        match.Begin(fighter, "Spartacus", arena);
        // Both stand idle for 90 ticks before the start is remembered, so this is played once and
        // not in each trial.
        match.Play(90, {});
        edge = EdgeOf(*match.frame);
        start = match.Remember();
    }

    int FromMiddle(const Move& move) { return From(move, {.Ground = {0, 0}}); }
    // Tries him two units from the edge facing out, and close to it facing in, so that blows which
    // send somebody backwards get their chance too. The lower number counts.
    int AtEdge(const Move& move) {
        return std::min(From(move, {.Ground = edge - FixedVector2{2, 0}}),
            From(move, {.Ground = edge - FixedVector2{0.8_fp, 0}, .FaceDir = -1}));
    }
    int AtClimber(const Move& move) {
        return From(move, {.Ground = edge + FixedVector2{HalfWidth, 0}, .IsAtClimber = true});
    }

private:
    struct Place {
        FixedVector2 Ground;
        int FaceDir = 1;
        bool IsAtClimber = false;
    };

    // Keeps lives at a damage that doesn't kill and dies at one that does, until they are
    // neighbours. It starts at -1 so that 0 can be found: -1 and 1 give 0, and if that kills, 0 is
    // returned. This needs a move that kills at some damage to kill at any greater one.
    int From(const Move& move, const Place& place) {
        if (!Kills(move, KillDamage::Never, place)) return KillDamage::Never;
        int lives = -1, dies = KillDamage::Never;
        while (dies - lives > 1) {
            const int damage = (lives + dies) / 2;
            (Kills(move, damage, place) ? dies : lives) = damage;
        }
        return dies;
    }

    // Whichever way he holds his stick while he flies
    bool Kills(const Move& move, int damage, const Place& place) {
        return std::ranges::all_of(std::initializer_list<FixedVector2>{{0, 0}, {-1, 0}, {1, 0}, {0, 1}, {0, -1}},
            [&](FixedVector2 stick) { return Kills(move, damage, place, stick); });
    }

    // Whoever is struck stands where the blow is, whatever its reach and way.
    void MeetBlow(const Place& where) {
        const Character& attacker = match.Of(0);
        for (const Attack& attack : match.frame->GetAllAttacks()) {
            if (attack.Fields.Source != EntityRefCharacter(attacker.EntityRef()) || !attack.DynamicBody.IsActive())
                continue;
            FixedVector2 place = attack.Transform2D.Position;
            // A climber is kept outside the edge, anybody else no lower than the attacker, or he
            // would be put inside the ground.
            if (where.IsAtClimber) place.X = FixedMath::Max(place.X, edge.X + HalfWidth);
            else place.Y = FixedMath::Max(place.Y, attacker.Transform2D.Position.Y);
            match.Of(1).Transform2D.Position = place;
            match.Of(1).CharacterInfo.GeneralInfo.Velocity = {0, 0};
            if (where.IsAtClimber) match.Of(1).CollisionInfo.edgeGrabTimer = 0;  // he has just let go
            return;
        }
    }

    bool Kills(const Move& move, int damage, const Place& place, FixedVector2 stick) {
        const auto& [ground, faceDir, isAtClimber] = place;
        match.GoBackTo(*start);
        const Fixed height = HalfBody + (move.FromAir ? 1.2_fp : Fixed(0));
        match.Place(0, {ground.X, ground.Y + height}, faceDir);
        // He starts three units behind the attacker, and MeetBlow brings him to the blow once it
        // is active.
        match.Place(1, {ground.X - 3 * faceDir, ground.Y + HalfBody}, faceDir);
        const auto isHit = [&] {
            const CharacterInfo& info = match.Of(1).CharacterInfo;
            return info.GeneralInfo.TotalDamage > damage || info.IsInPrimary();
        };
        if (isAtClimber) match.Of(0).CollisionInfo.edgeGrabTimer = 0;  // or he would catch the ledge himself
        match.Of(1).CharacterInfo.GeneralInfo.TotalDamage = damage;
        // Chase is shown this copy, kept one unit ahead, in place of the real one behind. So the
        // attacker has no reason to turn or run.
        Character target = match.Of(1);
        int tick = 0;
        for (; tick < 140 && !isHit(); ++tick) {
            target.Transform2D.Position.X = match.Of(0).Transform2D.Position.X + faceDir;
            Character self = match.Of(0);
            // Also just a copy: Chase takes him to be in the air from the first tick, while the
            // match itself is unchanged.
            if (move.FromAir) self.CollisionInfo.below = false;
            match.Play(Chase(self, target, move, 2, tick));
            MeetBlow(place);
        }
        // A move that hasn't struck within 140 ticks counts as one that doesn't kill.
        return isHit() && Dies(move, faceDir, tick, stick);
    }

    bool Dies(const Move& move, int faceDir, int tick, FixedVector2 held) {
        for (const int end = tick + 400; tick < end; ++tick) {
            const Character& struck = match.Of(1);
            if (struck.CharacterInfo.GeneralInfo.IsDead) return true;
            const bool isFree = !struck.CharacterInfo.IsInPrimary();
            // Landing saves him only once he can act and nobody holds him; during a grab the
            // attacker still has his throw to come.
            if (isFree && struck.CollisionInfo.below && !IsGrabbing(match.Of(0))) return false;
            Character target = struck;
            target.Transform2D.Position.X = match.Of(0).Transform2D.Position.X + faceDir;
            const Input go = IsGrabbing(match.Of(0)) ? Chase(match.Of(0), target, move, 2, tick) : Input{};
            // He holds the tested stick while he flies and then tries to get back, so a blow kills
            // only if he fails at that too.
            match.Play(go, isFree ? ComeBack(struck, tick) : Input{.Directional = held});
        }
        return false;
    }

    SparringMatch match;
    std::unique_ptr<Frame> start;
    FixedVector2 edge{};
};

}  // namespace

std::vector<KillDamage> MeasureKills(const std::string& fighter, const std::vector<std::string>& arenas) {
    std::vector<KillDamage> kills;
    for (const Move& move : AllMoves) kills.push_back({fighter, move.Name});
    for (const std::string& arena : arenas) {
        KillTest test(fighter, arena);
        for (size_t i = 0; i < AllMoves.size(); ++i) {
            kills[i].FromMiddle = std::min(kills[i].FromMiddle, test.FromMiddle(AllMoves[i]));
            kills[i].AtEdge = std::min(kills[i].AtEdge, test.AtEdge(AllMoves[i]));
            const bool isDownwards = AllMoves[i].FromAir && AllMoves[i].Stick.Y < 0;
            // Other moves aren't tried on climbers, and their AtClimber stays as it was made.
            if (isDownwards) kills[i].AtClimber = std::min(kills[i].AtClimber, test.AtClimber(AllMoves[i]));
        }
    }
    return kills;
}
