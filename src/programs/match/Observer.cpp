/*
 * Counts what fighters do in a match and adds it to a Tally that the caller owns and may use for
 * many matches. Update compares each fighter with what was remembered of it a tick ago, which
 * gives rests, new states and runs. The On... methods add hits, damage, pick-ups, kills and deaths
 * as they are reported. A kill and the death that follows it are two events, linked through
 * lastKilled so that the death counts once. Creatures that belong to somebody are left out of most
 * counts, by way of IsCalled.
 */
#include "programs/match/Observer.h"

#include "sim/character/CharacterData.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>
#include <numeric>

using namespace vorlan::sim;

int Tally::TotalHits() const {
    return std::accumulate(Hits.begin(), Hits.end(), 0, [](int sum, const auto& entry) { return sum + entry.second; });
}

int Tally::TotalDeaths() const {
    return std::accumulate(
        Fighters.begin(), Fighters.end(), 0, [](int sum, const auto& entry) { return sum + entry.second.Deaths; });
}

// Serves as the key of Tally::Fighters, so two fighters of the same name share one entry.
std::string NameOf(const Frame& frame, const Character& character) {
    const std::string& name = frame.GetPlayerConfig(character).UserName;
    return name.empty() ? character.Fields.CharacterData()->Guid : name;
}

// Has a side effect: an owner seen once marks the character for good, even if the owner is gone at
// a later call. The version keeps a newcomer in the same slot from inheriting the mark.
bool Observer::IsCalled(const Character& character) {
    const std::pair self{character.EntityRef()._index, character.EntityRef()._version};
    if (!character.CreatureInfo.Owner.IsNone()) called.insert(self);
    return called.contains(self);
}

void Observer::Update(Frame& frame) {
    if (frame.Global().GameState.Phase != GamePhase::Gameplay) return;
    for (const Character& character : frame.GetAllCharacters()) {
        if (IsCalled(character)) continue;
        EntityRef ref = character.EntityRef();
        Past& past = pasts[{ref._index, ref._version}];
        const TeamData& team = frame.Global().GameState.Teams[size_t(character.Fields.TeamId)];
        bool hasOpponent = std::ranges::any_of(team.Opponents, [&](EntityRefCharacter ref) {
            const Character* opponent = frame.GetCharacter(ref);
            return opponent && !opponent->CharacterInfo.GeneralInfo.IsDead;
        });
        // The resting place stays put during a rest, so small steps add up: after three of 0.1 in
        // one direction the distance is 0.3, more than a quarter, and the rest starts anew.
        bool isResting = hasOpponent && !character.CharacterInfo.GeneralInfo.IsDead &&
                         FixedVector2::Distance(past.RestingPlace, character.Transform2D.Position) < Fixed(1) / 4;
        if (!isResting) {
            past.RestingPlace = character.Transform2D.Position;
            past.RestsSince = frame.Number;
        }
        Tally::Fighter& fighter = tally.Fighters[NameOf(frame, character)];
        fighter.LongestRest = std::max(fighter.LongestRest, frame.Number - past.RestsSince);
        CountStates(character, past, fighter);
        CountRuns(character, past, fighter);
    }
}

void Observer::CountStates(const Character& character, Past& past, Tally::Fighter& fighter) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // The exchange stores the new state even when the method returns here, so a block held for 50
    // ticks counts once.
    if (std::exchange(past.State, state) == state || !state) return;
    fighter.Shields += state->StateType == CharacterStateType::Block;
    fighter.Dodges += state->IsDodge();
    fighter.Ledges += state->StateType == CharacterStateType::Hang;
}

void Observer::CountRuns(const Character& character, Past& past, Tally::Fighter& fighter) {
    // The old X is replaced on each call, running or not, so that the way is that of a single
    // tick.
    const Fixed way =
        FixedMath::Abs(character.Transform2D.Position.X - std::exchange(past.X, character.Transform2D.Position.X));
    const CharacterStateData* state = character.CharacterState.CurrentState();
    const bool isRunning = state && state->StateType == CharacterStateType::Walk && character.CollisionInfo.below &&
                           !character.CharacterInfo.FreezeFrameData.IsFreezing();
    fighter.Runs += isRunning;
    fighter.RunsInVain += isRunning && way < 0.01_fp;
}

void Observer::OnItemPickup(Frame& frame, EntityRefItem, EntityRefCharacter ref) {
    if (const Character* character = frame.GetCharacter(ref)) ++tally.Fighters[NameOf(frame, *character)].Items;
}

void Observer::OnHit(Frame& frame, AttackInfo info, Character& defender, Attack& attack) {
    const Character* attacker = frame.GetCharacter(attack.Fields.Source);
    // An attacker that can no longer be found does not stop the hit from counting.
    if (IsCalled(defender) || (attacker && IsCalled(*attacker))) return;
    if (const AttackData* data = attack.Fields.AttackData()) ++tally.Hits[data->Guid];
    tally.Fighters[NameOf(frame, defender)].DamageTaken += info.Damage.ToDouble();
}

// Heard before the death that it belongs to.
void Observer::OnCharacterKill(Frame& frame, EntityRefCharacter killerRef, EntityRefCharacter killedRef) {
    const Character *killer = frame.GetCharacter(killerRef), *killed = frame.GetCharacter(killedRef);
    // Returning before lastKilled is set leaves the death to OnCharacterDeath, which then counts
    // it as a fall.
    if (!killer || !killed || IsCalled(*killed)) return;
    lastKilled = killedRef;
    ++tally.Fighters[NameOf(frame, *killer)].Kills;
    ++tally.Fighters[NameOf(frame, *killed)].Deaths;
    tally.KnockoutDamage.push_back(killed->CharacterInfo.GeneralInfo.TotalDamage.ToDouble());
}

void Observer::OnCharacterDeath(Frame& frame, EntityRefCharacter ref) {
    const Character* character = frame.GetCharacter(ref);
    // After a kill the reference matches and the death, already counted, is skipped. The exchange
    // clears it, so the same fighter's next death without a killer counts as a fall.
    if (!character || IsCalled(*character) || std::exchange(lastKilled, EntityRefCharacter::None()) == ref) return;
    ++tally.Fighters[NameOf(frame, *character)].Deaths;
    ++tally.Fighters[NameOf(frame, *character)].Falls;
}
