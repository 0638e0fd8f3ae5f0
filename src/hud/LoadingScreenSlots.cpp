/*
 * Fills the row of posters that is seen before a match. On creation the row subscribes to the
 * start of the loading screen, and each start sorts the participants into teams, chooses a place
 * and a turn for every team and hands the members one after another to the next free slot, which
 * then writes names, rating, level and powers. Slots left over are switched off. A slot that goes
 * out empties its preview, so the next match starts without the old fighter.
 */
#include "hud/LoadingScreenSlots.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/CharacterPortrait.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <map>

namespace vorlan {

VORLAN_COMPONENT(LoadingScreenSlot, Component,
    (characterPreview, poster, fighter, ground, divider, playerName, characterName, eloRatingWrapper, divisionImage,
        eloRating, levelWrapper, level, attack, agility, defence, localPlayerColor),
    ())
VORLAN_COMPONENT(LoadingScreenSlots, Component,
    (slots, versusImage, previewOffsets, rotationOfCharacterPreviewsLeftToRight,
        rotationOfCharacterPreviewsRightToLeft),
    ())

static void Paint(Plate& plate, int teamId) {
    // The upper colour goes a quarter of the way to white and the lower one is darkened: a channel
    // of 0.2 becomes 0.4 above and 0.144 below. Both are opaque.
    const glm::vec3 colour = VorlanManager::TeamConfigurationOf(teamId).color;
    plate.colour = glm::vec4(glm::mix(colour, glm::vec3(1), 0.25f), 1);
    plate.bottomColour = glm::vec4(colour * 0.72f, 1);
}

// A slot serves match after match, so labels are written and parts shown or hidden anew on each
// call, whatever the last participant left there.
void LoadingScreenSlot::Show(const PlayerConfigLoadingScreen& participant, bool withLevel, float rotation) {
    const sim::PlayerConfig& config = participant.PlayerConfig;
    const CharacterConfig* character = PhotonExtensionMethods::GetCharacterConfig(config);
    // Without a configuration for the fighter, the bare name from the player's configuration
    // stands in.
    const std::string fighter =
        character ? character->NameInLook(config.ColorPaletteIndex, config.SkinIndex) : config.Character;
    characterPreview->UpdateCharacterUsingPlayerConfig(config, 0);
    // The sign turns round here: a rotation of 5 stands as -5 degrees, and -115 as 115.
    characterPreview->Object().transform.SetLocalEuler({0, -rotation, 0});
    Paint(*ground, config.TeamId);
    SetText(playerName, ToUpper(NameOf(config)));
    playerName->colour = participant.IsLocalPlayer ? localPlayerColor : glm::vec4(1);
    // A bot has his fighter's name, which already stands above.
    SetText(characterName, participant.IsPlayer ? fighter : LocalizationManager::GetLocalizedValue("menu.room.bot"));
    // The rating of a bot is still written below, but its wrapper is hidden.
    SetShown(eloRatingWrapper, participant.IsPlayer);
    SetText(eloRating, InThousands(config.EloRating));
    const PlayFabManager* backend = PlayFabManager::Instance();
    // Without a backend or a division for this rating, the image keeps the sprite it had.
    const LeaderboardDivision* division = backend ? backend->GetDivision(config.EloRating, -1) : nullptr;
    if (division && divisionImage) divisionImage->sprite = division->icon;
    // A level of zero stays hidden even where levels count, and so does a power of zero below.
    SetShown(levelWrapper, withLevel && config.CharacterLevel > 0);
    SetText(level, std::to_string(config.CharacterLevel));
    SetShown(attack, withLevel && config.Empowerments.Attack > 0);
    SetShown(agility, withLevel && config.Empowerments.Agility > 0);
    SetShown(defence, withLevel && config.Empowerments.Defence > 0);
}

// The next match has another fighter here, who takes a moment to come.
void LoadingScreenSlot::OnDisable() {
    if (characterPreview) characterPreview->ResetPreview();
}

// In a duel both keep the same distance from the star between them on every screen, so that it hides nobody's face. On
// narrow posters, which lean to the right, whoever looks to the left has to step back from the border.
static void Place(Rectangle& fighter, bool isInDuel, bool looksLeft, float offset) {
    // Both anchors get the same x, so the offset counts from one line: the middle of the poster,
    // or in a duel the edge towards the rival, which is the left one for whoever looks left.
    fighter.anchorMin.x = fighter.anchorMax.x = !isInDuel ? 0.5f : looksLeft ? 0 : 1;
    fighter.anchoredPosition.x = offset;
}

// Sizes other than one and two get the list for three, which can be shorter than the team. The
// caller therefore compares its index with the length.
const std::vector<float>& LoadingScreenPreviewOffsetInfo::GetCorrectConfig(size_t totalPlayersInTeam) const {
    return totalPlayersInTeam == 2 ? TwoPlayersInTeam : totalPlayersInTeam == 1 ? OnePlayerInTeam : ThreePlayersInTeam;
}

// Four is also the answer for a single participant and for more than four.
const LoadingScreenPreviewOffsetTeamInfo& LoadingScreenPreviewOffset::GetCorrectConfig(size_t players) const {
    return players == 3 ? ThreePlayers : players == 2 ? TwoPlayers : FourPlayers;
}

// On narrow posters it lies below the faces. `share` is how much of the screen the first team has.
static void PlaceStar(Rectangle& star, bool isDuel, float share) {
    // With one fighter against two the share is 1/3, so the star stands on the border after the
    // first poster.
    star.anchorMin.x = star.anchorMax.x = share;
    star.anchoredPosition = isDuel ? glm::vec3(5, 25, 0) : glm::vec3(-25, -105, 0);
    star.Object().transform.SetLocalScale(glm::vec3(isDuel ? 1 : 0.6f));
}

void LoadingScreenSlots::OnCreate() {
    started = LoadingScreenManager::Instance()->Started.Add([this](const auto& participants, const auto& match) {
        // Whoever joins a match that has begun hears of its rules later.
        const sim::PlayerAttributesConfiguration* rules =
            match.GameData.Instance() ? match.AttributesConfiguration() : nullptr;
        ShowLoadingItems(participants, rules && rules->ShowLevelsOnLoadingScreen);
    });
}

void LoadingScreenSlots::ShowLoadingItems(const std::vector<PlayerConfigLoadingScreen>& participants, bool withLevels) {
    // There must be at least one participant: front() needs him, and so does the step back to the
    // last used slot at the end.
    const int first = participants.front().PlayerConfig.TeamId;
    // False sorts before true, so the team of the first participant leads and the others follow by
    // number: with team 2 first, the order is 2, 0, 1. The pointers lead into the caller's list
    // and are used within this call alone.
    std::map<std::pair<bool, int>, std::vector<const PlayerConfigLoadingScreen*>> teams;
    for (const PlayerConfigLoadingScreen& each : participants)
        teams[{each.PlayerConfig.TeamId != first, each.PlayerConfig.TeamId}].push_back(&each);
    const bool isDuel = participants.size() == 2;
    SetShown(versusImage, teams.size() == 2);
    PlaceStar(*versusImage, isDuel, float(teams.begin()->second.size()) / float(participants.size()));
    const LoadingScreenPreviewOffsetTeamInfo& places = previewOffsets.GetCorrectConfig(participants.size());
    size_t used = 0;
    for (const auto& [team, members] : teams) {
        // With three or more teams nobody looks left, and every team but the first takes the
        // middle offsets.
        const bool looksLeft = teams.size() == 2 && team.first;
        const LoadingScreenPreviewOffsetInfo& place = looksLeft    ? places.OffsetRightTeam
                                                      : team.first ? places.OffsetMiddleTeam
                                                                   : places.OffsetLeftTeam;
        const std::vector<float>& offsets = place.GetCorrectConfig(members.size());
        const float turned =
            team.first ? rotationOfCharacterPreviewsRightToLeft : rotationOfCharacterPreviewsLeftToRight;
        // The index i starts again with each team, as offsets are listed per team, while the count
        // of used slots runs on across teams.
        for (size_t i = 0; i < members.size() && used < slots.size(); ++i) {  // there is no room for more
            slots[used]->Object().SetActive(true);
            SetShown(slots[used]->divider, used > 0);
            // This slot may have been the outermost one last time, so its margin goes before the
            // two outer ones get theirs below.
            slots[used]->poster->margin = {};
            Place(*slots[used]->fighter, isDuel, looksLeft, i < offsets.size() ? offsets[i] : 0);
            slots[used++]->Show(*members[i], withLevels, teams.size() == 2 ? turned : 0);
        }
    }
    constexpr float ToTheBorder = 400;  // posters lean, and beside them phones may have a notch
    slots.front()->poster->margin.x = slots[used - 1]->poster->margin.z = ToTheBorder;
    // Slots from a fuller match before would otherwise stay on with their old fighters.
    for (; used < slots.size(); ++used) slots[used]->Object().SetActive(false);
}

}  // namespace vorlan
