#pragma once

#include "engine/canvas/Image.h"
#include "match/view/PlayerIcon.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

// A player's line in a list by rating. Every part is optional.
class LeaderboardRecord : public DebuggableComponent {
public:
    Ref<Image> background;
    Ref<Image> divisionImage;
    Ref<Label> positionText;
    Ref<Label> eloRating;
    Ref<PlayerIcon> playerIcon;
    std::vector<glm::vec4> placeColours;  // of the numbers of the first places

    // Whoever has left a region holds -1 there.
    static bool HasPlace(const accounts::PlayerLeaderboardEntry& entry) { return entry.StatValue >= 0; }

    void Initialise(const accounts::PlayerLeaderboardEntry& entry);
    // `position` counts from 0. Without `usePosition` the rating alone decides the division.
    virtual void Initialise(const std::string& recordId, int position, const std::string& displayName, int rating,
        bool isLocalPlayer, const accounts::PlayerProfileModel& profile, bool usePosition);
    virtual void OnRowClick();  // opens the player's profile

protected:
    std::string recordId;  // of the player
    const LeaderboardDivision* division = nullptr;
};

}  // namespace vorlan
