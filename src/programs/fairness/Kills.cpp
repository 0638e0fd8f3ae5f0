#include "Kills.h"

#include "Moves.h"

#include "sim/character/Holds.h"
#include "sim/content/SparringMatch.h"
#include "sim/kernel/FixedMath.h"

#include <algorithm>

using namespace vorlan::sim;

namespace {

constexpr Fixed HalfBody = 0.95_fp;

class KillTest {
public:
    KillTest(const std::string& fighter, const std::string& arena) {
        match.Begin(fighter, "Spartacus", arena);
        match.Play(90, {});
        edge = EdgeOf(*match.frame);
        start = match.Remember();
    }

    int FromMiddle(const Move& move) {
        return From([&](int damage) { return Kills(move, damage, {0, 0}, 1); });
    }
    int AtEdge(const Move& move) {
        const FixedVector2 out = edge - FixedVector2{2, 0}, in = edge - FixedVector2{0.8_fp, 0};
        return std::min(From([&](int damage) { return Kills(move, damage, out, 1); }),
            From([&](int damage) { return Kills(move, damage, in, -1); }));
    }

private:
    template <class Does>
    static int From(Does doesKill) {
        if (!doesKill(KillDamage::Never)) return KillDamage::Never;
        int lives = -1, dies = KillDamage::Never;
        while (dies - lives > 1) {
            const int damage = (lives + dies) / 2;
            (doesKill(damage) ? dies : lives) = damage;
        }
        return dies;
    }

    // Whoever is struck stands where the blow is, whatever its reach and way.
    void MeetBlow() {
        const Character& attacker = match.Of(0);
        for (const Attack& attack : match.frame->GetAllAttacks()) {
            if (attack.Fields.Source != EntityRefCharacter(attacker.EntityRef()) || !attack.DynamicBody.IsActive())
                continue;
            FixedVector2 place = attack.Transform2D.Position;
            place.Y = FixedMath::Max(place.Y, attacker.Transform2D.Position.Y);
            match.Of(1).Transform2D.Position = place;
            match.Of(1).CharacterInfo.GeneralInfo.Velocity = {0, 0};
            return;
        }
    }

    bool Kills(const Move& move, int damage, FixedVector2 ground, int faceDir) {
        match.GoBackTo(*start);
        const Fixed height = HalfBody + (move.FromAir ? 1.2_fp : Fixed(0));
        match.Place(0, {ground.X, ground.Y + height}, faceDir);
        match.Place(1, {ground.X - 3 * faceDir, ground.Y + HalfBody}, faceDir);
        const auto isHit = [&] {
            const CharacterInfo& info = match.Of(1).CharacterInfo;
            return info.GeneralInfo.TotalDamage > damage || info.IsInPrimary();
        };
        match.Of(1).CharacterInfo.GeneralInfo.TotalDamage = damage;
        Character target = match.Of(1);
        int tick = 0;
        for (; tick < 140 && !isHit(); ++tick) {
            target.Transform2D.Position.X = match.Of(0).Transform2D.Position.X + faceDir;
            Character self = match.Of(0);
            if (move.FromAir) self.CollisionInfo.below = false;
            match.Play(Chase(self, target, move, 2, tick));
            MeetBlow();
        }
        return isHit() && Dies(move, faceDir, tick);
    }

    bool Dies(const Move& move, int faceDir, int tick) {
        for (const int end = tick + 400; tick < end; ++tick) {
            const Character& struck = match.Of(1);
            if (struck.CharacterInfo.GeneralInfo.IsDead) return true;
            const bool isFree = !struck.CharacterInfo.IsInPrimary();
            if (isFree && struck.CollisionInfo.below && !IsGrabbing(match.Of(0))) return false;
            Character target = struck;
            target.Transform2D.Position.X = match.Of(0).Transform2D.Position.X + faceDir;
            const Input go = IsGrabbing(match.Of(0)) ? Chase(match.Of(0), target, move, 2, tick) : Input{};
            match.Play(go, isFree ? ComeBack(struck, tick) : Input{});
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
        }
    }
    return kills;
}
