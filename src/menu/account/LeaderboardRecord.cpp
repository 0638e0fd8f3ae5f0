/*
 * Fills one row with a player's division, place, rating and icon, each only where the row has a
 * part for it. The shorter Initialise unpacks an entry of the service and hands it to the longer
 * one. The ID is kept so that a click can open that player's profile.
 */
#include "menu/account/LeaderboardRecord.h"

#include "app/Numbers.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/AuthoredType.h"
#include "menu/account/PlayerProfileManager.h"

namespace vorlan {

VORLAN_COMPONENT(LeaderboardRecord, Component,
    (debug, background, divisionImage, positionText, eloRating, playerIcon, placeColours), (OnRowClick))

void LeaderboardRecord::Initialise(const accounts::PlayerLeaderboardEntry& entry) {
    const bool isLocalPlayer = entry.PlayFabId == PlayFabAccount::Instance().PlayFabId;
    Initialise(entry.PlayFabId, entry.Position, entry.DisplayName, entry.StatValue, isLocalPlayer, entry.Profile, true);
}

void LeaderboardRecord::Initialise(const std::string& id, int position, const std::string& displayName, int rating,
    bool, const accounts::PlayerProfileModel& profile, bool usePosition) {
    recordId = id;
    const PlayFabManager& backend = *PlayFabManager::Instance();
    // The rating alone decides first. The place is asked for only if the next division up is one
    // by place, so somebody in first place with a low rating keeps the division of that rating.
    division = backend.GetDivision(rating, -1);
    // The first of a few players has yet to climb up to where places count.
    if (usePosition && division && backend.GetNextDivision(*division).first->isPosition)
        division = backend.GetDivision(rating, position + 1);
    if (divisionImage && division) divisionImage->sprite = division->icon;
    if (eloRating) eloRating->text = InThousands(rating);
    if (positionText) {
        // A rating below 0 means no place and gives a dash. With three colours, positions 0 to 2
        // are coloured and the rest are white; a negative position turns into a huge number here
        // and is white as well.
        const bool hasPlace = rating >= 0, hasColour = hasPlace && size_t(position) < placeColours.size();
        positionText->text = hasPlace ? InThousands(position + 1) : "–";
        positionText->colour = hasColour ? placeColours[size_t(position)] : glm::vec4(1);
    }
    if (playerIcon) {
        auto* avatar = AssetLibrary::Current().Load<Sprite>(profile.AvatarUrl);
        playerIcon->UpdateUsingConfig(avatar, profile.TotalValueToDateInUSD, displayName, recordId);
    }
}

void LeaderboardRecord::OnRowClick() { PlayerProfileManager::Instance()->Show(recordId); }

}  // namespace vorlan
