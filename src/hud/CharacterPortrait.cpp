/*
 * Finds the picture that shows a fighter as he looks in the match, and decides whether he is
 * openly called a bot.
 */
#include "hud/CharacterPortrait.h"

#include "engine/objects/AssetLibrary.h"
#include "match/flow/GameManager.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/rules/Matchmaking.h"
#include "sim/tuning/CharacterSkinData.h"

#include <algorithm>

namespace vorlan {

// Pictures are named after the fighter and his skin or palette: "portraits/thor_king", "portraits/thor_1". Like palettes
// they begin again at the first.
Sprite* PortraitOf(const sim::Character& character, const sim::Frame& frame) {
    const auto find = [name = "portraits/" + character.Fields.CharacterData()->TemplateString() + "_"](
                          const std::string& look) { return AssetLibrary::Current().Load<Sprite>(name + look); };
    // A skin goes before the palette, whose number isn't looked at then.
    if (const sim::CharacterSkinData* skin = character.Fields.CharacterSkinData()) return find(skin->TemplateSkin);
    // Counts up from 1 and stops at the first gap: with 1, 2 and 4 there, two are found.
    std::vector<Sprite*> pictures;
    while (Sprite* picture = find(std::to_string(pictures.size() + 1))) pictures.push_back(picture);
    // With three pictures, colours 4 give index 1, which is "_2". Negative colours count as 0.
    return pictures.empty() ? nullptr
                            : pictures[size_t(std::max(sim::ColoursOf(frame, character), 0)) % pictures.size()];
}

bool IsKnownAsBot(const sim::Character& character, const sim::PlayerConfig& config) {
    return character.CharacterInfo.CharacterBotInfo.IsBot && !config.BotConfig.HideBotInformation &&
           !GameManager::IsPlayerHere(character);
}

}  // namespace vorlan
