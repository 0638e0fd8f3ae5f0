/*
 * Counts a player's matches twice, in the totals and in an entry for the fighter used, so a change
 * runs through both with the same numbers. A match comes in through IncrementStatistics;
 * CorrectResult and TakeBackLoss change later what was counted then, and need the same fighter to
 * find its entry. These three call SyncToNewStructure first, so that old counters are moved before
 * the new ones change.
 */
#include "player/account/PlayerTitleDataStatistics.h"

#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan {

MatchStatistics MatchStatistics::CreateFromCharacter(const sim::Character* character) {
    if (!character) return {};
    const auto& info = character->CharacterInfo.GeneralInfo;
    const sim::CharacterData* data = character->Fields.CharacterData();
    // Random also stands for a fighter whose data is missing; the match then counts under that
    // name.
    return {.kills = info.TotalKills,
        .deaths = info.TotalDeaths,
        .totalDamage = info.TotalDamageDone.ToFloat(),
        .totalDamageRecieved = info.TotalDamageRecieved.ToFloat(),
        .CharacterChosen = data ? data->TemplateAsCharacters() : sim::Characters::Random};
}

void PlayerTitleDataStatisticsValues::CountOnline(const MatchOutcome& outcome) {
    ++Online;
    if (outcome.isRanked) ++Ranked;
    // A match adds to one result at most; without any of the three flags it counts as played only.
    if (outcome.won) ++Won;
    else if (outcome.lost) ++Lost;
    else if (outcome.draw) ++Draw;
}

void PlayerTitleDataStatisticsValues::IncrementStatistics(const MatchOutcome& outcome, const MatchStatistics& match) {
    // Offline matches leave results alone, but their kills, deaths and damage below count like
    // those of online ones.
    if (outcome.isOffline) ++Offline;
    else CountOnline(outcome);
    Kills += match.kills;
    Deaths += match.deaths;
    DamageDone += match.totalDamage;
    DamageRecieved += match.totalDamageRecieved;
}

void PlayerTitleDataStatisticsValues::CorrectResult(const MatchOutcome& counted, const MatchOutcome& real) {
    if (counted.isOffline) return;
    // Adds the difference of the flags: a match counted as lost but really won gives Won + 1 and
    // Lost - 1, and equal flags give 0.
    Won += int(real.won) - int(counted.won);
    Lost += int(real.lost) - int(counted.lost);
    Draw += int(real.draw) - int(counted.draw);
}

void PlayerTitleDataStatisticsValues::TakeBackLoss(const MatchStatistics& match, bool isRanked) {
    const auto takeBack = [](auto& total, auto amount) {
        // Stops at 0, so 2 kills less 3 leave 0. The type is named because the totals are int or
        // float while the 0 is an int.
        total = std::max<std::decay_t<decltype(total)>>(total - amount, 0);
    };
    takeBack(Online, 1);
    takeBack(Lost, 1);
    if (isRanked) takeBack(Ranked, 1);
    takeBack(Kills, match.kills);
    takeBack(Deaths, match.deaths);
    takeBack(DamageDone, match.totalDamage);
    takeBack(DamageRecieved, match.totalDamageRecieved);
}

static void TakeOver(int& old, int& now) {
    // Moves a counter only where the new one is still 0, and empties the old one, so a second call
    // changes nothing: MP 12 and Online 0 become 0 and 12.
    if (old > 0 && now == 0) now = std::exchange(old, 0);
}

PlayerTitleDataStatisticsValues& PlayerTitleDataStatistics::SyncToNewStructure() {
    if (!Values) Values.emplace();
    TakeOver(MP, Values->Online);
    TakeOver(MW, Values->Won);
    TakeOver(ML, Values->Lost);
    TakeOver(MD, Values->Draw);
    TakeOver(RP, Values->Ranked);
    return *Values;
}

void PlayerTitleDataStatistics::IncrementStatistics(const MatchOutcome& outcome, const MatchStatistics& match) {
    SyncToNewStructure().IncrementStatistics(outcome, match);
    const std::string name(EnumName(match.CharacterChosen));
    auto found = std::ranges::find(CharacterValues, name, &PlayerTitleDataCharacterStatisticValues::Character);
    if (found == CharacterValues.end()) {
        // Adding can move the vector's storage, so the iterator must be the one that emplace
        // returns.
        found = CharacterValues.emplace(found);
        found->Character = name;
    }
    found->IncrementStatistics(outcome, match);
}

void PlayerTitleDataStatistics::CorrectResult(
    const MatchOutcome& counted, const MatchOutcome& real, sim::Characters character) {
    SyncToNewStructure().CorrectResult(counted, real);
    for (auto& values : CharacterValues)
        if (values.Character == EnumName(character)) values.CorrectResult(counted, real);
}

void PlayerTitleDataStatistics::TakeBackLoss(const MatchStatistics& match, bool isRanked) {
    SyncToNewStructure().TakeBackLoss(match, isRanked);
    for (auto& values : CharacterValues)
        if (values.Character == EnumName(match.CharacterChosen)) values.TakeBackLoss(match, isRanked);
}

sim::Characters PlayerTitleDataStatistics::PrimaryLegend() const {
    const PlayerTitleDataCharacterStatisticValues* most = nullptr;
    // With >= the later entry wins a tie: of 5, 7 and 7 matches the third is taken.
    for (const auto& values : CharacterValues)
        if (!most || values.Online >= most->Online) most = &values;
    return most ? sim::FindCharacters(most->Character).value_or(sim::Characters::Random) : sim::Characters::Random;
}

PlayerTitleDataCharacterStatisticValues PlayerTitleDataStatistics::GetCharacterValues(sim::Characters character) const {
    const std::string name(EnumName(character));
    const auto found = std::ranges::find(CharacterValues, name, &PlayerTitleDataCharacterStatisticValues::Character);
    // A copy either way; asking for a fighter without matches adds no entry.
    return found == CharacterValues.end() ? PlayerTitleDataCharacterStatisticValues{{}, name} : *found;
}

}  // namespace vorlan
