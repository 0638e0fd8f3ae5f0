/*
 * Fills one fighter's row on the end screen from his character, his player config and the outcome
 * handed in. UpdatePortrait sets picture, name, damage, place and team colour itself and leaves
 * the score and the rating to two helpers. Kills and deaths appear as signs or as a number,
 * depending on the rules of the match, and the rating depends on whether he is known as a bot and
 * is the local player.
 */
#include "hud/EndGamePopupPortrait.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/CharacterPortrait.h"
#include "hud/PortraitView.h"
#include "match/flow/GameManager.h"
#include "sim/rules/LifeGameType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(EndGamePopupPortrait, Component,
    (portrait, playerIcon, localPlayerColor, winnerWrapper, lostWrapper, killsImages, deathImages, killsAmount,
        deathsAmount, killColor, deathColor, emptyColor, damageDone, damageRecieved, eloRatingWrapper, eloRating,
        botWrapper, colorAffectedImages, placeWrapper, place),
    ())

void EndGamePopupPortrait::UpdatePortrait(
    const sim::Character& character, std::optional<int> reached, bool hasWon, std::optional<int> eloDelta) {
    const sim::PlayerConfig& config = GameManager::CurrentFrame()->GetPlayerConfig(character);
    const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    if (portrait) portrait->sprite = PortraitOf(character, *GameManager::CurrentFrame());
    // Only a bot that is known as one gets the bot sign; for the others null is handed on in its
    // place.
    Sprite* sign = IsKnownAsBot(character, config) ? VorlanManager::Instance()->botPlayerIconSprite.Get() : nullptr;
    playerIcon->UpdateUsingConfig(sign, config.TotalValueToDate, NameOf(config), "");
    playerIcon->playerName->colour = GameManager::IsLocalPlayer(&character) ? localPlayerColor : glm::vec4(1);
    SetShown(winnerWrapper, hasWon);
    SetShown(lostWrapper, !hasWon);
    SetText(damageDone, InThousands(int(info.TotalDamageDone.ToInt())));
    SetText(damageRecieved, InThousands(int(info.TotalDamageRecieved.ToInt())));
    SetShown(placeWrapper, reached.has_value());
    if (reached) SetText(place, LocalizationManager::FormatLocalizedValue("match.end.place", {*reached}));
    ShowScore(character);
    ShowRating(character, eloDelta);
    const TeamConfiguration team = VorlanManager::TeamConfigurationOf(character.Fields.TeamId);
    for (const Ref<Graphic>& image : colorAffectedImages) Tint(*image, team.color);
}

// As many signs as there were lives, or one beside the number where they can't tell it: among several rivals somebody may
// strike out more than that.
static void ShowCount(
    const std::vector<Ref<Image>>& images, Label* number, int lives, int count, glm::vec4 lit, glm::vec4 dark) {
    // With three lives and two kills, three signs are shown and two of them lit. With four kills,
    // one lit sign stands beside the number 4. Zero lives stands for no usable limit and leads to
    // the number as well.
    const bool isCounted = lives == 0 || count > lives;
    const int shown = isCounted ? 1 : lives;
    for (int i = 0; i < int(images.size()); ++i) {
        images[size_t(i)]->Object().SetActive(i < shown);
        images[size_t(i)]->colour = i < count || isCounted ? lit : dark;
    }
    if (!number) return;
    number->Object().SetActive(isCounted);
    number->text = std::to_string(count);
}

void EndGamePopupPortrait::ShowScore(const sim::Character& character) {
    const sim::CharacterGeneralInfo& info = character.CharacterInfo.GeneralInfo;
    const auto* rules =
        dynamic_cast<const sim::LifeGameType*>(GameManager::CurrentFrame()->Global().GameState.GameType());
    // Signs are used only if the rules count lives and there are enough images for them: with five
    // images, seven lives become 0 and ShowCount turns to the number.
    const int lives = rules && rules->Lifes <= int(killsImages.size()) ? rules->Lifes : 0;
    ShowCount(killsImages, killsAmount.Get(), lives, info.TotalKills, killColor, emptyColor);
    ShowCount(deathImages, deathsAmount.Get(), lives, info.TotalDeaths, deathColor, emptyColor);
}

std::string EndGamePopupPortrait::GetEloRatingText(int rating, int eloDelta) {
    // The rating handed in is the one before the match. From 1200 and -15 come 1185 and "(-15)";
    // the minus belongs to the number, so only the plus has to be written, also for a change of 0.
    return Format(eloDelta < 0 ? "{0} ({1})" : "{0} (+{1})", {InThousands(rating + eloDelta), eloDelta});
}

// Bots that are known as such have none.
void EndGamePopupPortrait::ShowRating(const sim::Character& character, std::optional<int> eloDelta) {
    const sim::PlayerConfig& config = GameManager::CurrentFrame()->GetPlayerConfig(character);
    const bool hasRating = !IsKnownAsBot(character, config);
    SetShown(eloRatingWrapper, hasRating);
    SetShown(botWrapper, !hasRating);
    if (!hasRating || !eloRating) return;
    // The change belongs to the local player, so others keep the rating from their config.
    const bool isRated = eloDelta && GameManager::IsLocalPlayer(&character);
    const int change = isRated ? *eloDelta : 0;
    // If the match is rated but has no RatingChange, even the local player sees just the new
    // rating, in white and without brackets.
    const bool isOwn = isRated && GameManager::Instance()->gameEndData.RatingChange();
    eloRating->text = isOwn ? GetEloRatingText(config.EloRating, change) : InThousands(config.EloRating + change);
    constexpr glm::vec4 Won{0.486f, 0.941f, 0.643f, 1}, Lost{1, 0.604f, 0.561f, 1}, Same{1, 0.875f, 0.369f, 1};
    eloRating->colour = !isOwn ? glm::vec4(1) : change > 0 ? Won : change < 0 ? Lost : Same;
}

}  // namespace vorlan
