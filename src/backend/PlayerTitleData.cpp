#include "backend/PlayerTitleData.h"

#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"

namespace vorlan {

PlayerTitleData::StatisticsValues PlayerTitleData::StatisticsValues::CreateFromCharacter(
    const sim::Character* character) {
    if (!character) return {};
    const auto& info = character->CharacterInfo.GeneralInfo;
    const sim::CharacterData* data = character->Fields.CharacterData();
    return {.kills = info.TotalKills,
        .deaths = info.TotalDeaths,
        .totalDamage = info.TotalDamageDone.ToFloat(),
        .totalDamageRecieved = info.TotalDamageRecieved.ToFloat(),
        .CharacterChosen = data ? data->TemplateAsCharacters() : sim::Characters::Random};
}

}  // namespace vorlan
