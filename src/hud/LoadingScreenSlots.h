#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/objects/Rectangle.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// One fighter on the loading screen: himself on a poster in the colour of his team, and who steers him.
class LoadingScreenSlot : public Component {
public:
    Ref<CharacterPreviewController> characterPreview;
    Ref<Mask> poster;
    Ref<Rectangle> fighter;
    Ref<Plate> ground;
    Ref<SceneObject> divider;  // from the one before
    Ref<Label> playerName, characterName;
    Ref<SceneObject> eloRatingWrapper;  // bots that don't pass for players have none
    Ref<Image> divisionImage;
    Ref<Label> eloRating;
    Ref<SceneObject> levelWrapper;
    Ref<Label> level;
    Ref<SceneObject> attack, agility, defence;  // the powers he has
    glm::vec4 localPlayerColor{1};

    void Show(const PlayerConfigLoadingScreen& participant, bool withLevel, float rotation);

private:
    void OnDisable() override;
};

// Where fighters stand on their posters, each of his team: beside the middle, in a duel beside the border between both.
struct LoadingScreenPreviewOffsetInfo {
    std::vector<float> OnePlayerInTeam, TwoPlayersInTeam, ThreePlayersInTeam;
    const std::vector<float>& GetCorrectConfig(size_t totalPlayersInTeam) const;
};
VORLAN_DESCRIBE(LoadingScreenPreviewOffsetInfo, (), (OnePlayerInTeam, TwoPlayersInTeam, ThreePlayersInTeam))

// The right team is the second of two, who looks to the left.
struct LoadingScreenPreviewOffsetTeamInfo {
    LoadingScreenPreviewOffsetInfo OffsetLeftTeam, OffsetMiddleTeam, OffsetRightTeam;
};
VORLAN_DESCRIBE(LoadingScreenPreviewOffsetTeamInfo, (), (OffsetLeftTeam, OffsetMiddleTeam, OffsetRightTeam))

struct LoadingScreenPreviewOffset {
    LoadingScreenPreviewOffsetTeamInfo TwoPlayers, ThreePlayers, FourPlayers;
    const LoadingScreenPreviewOffsetTeamInfo& GetCorrectConfig(size_t players) const;
};
VORLAN_DESCRIBE(LoadingScreenPreviewOffset, (), (TwoPlayers, ThreePlayers, FourPlayers))

// Lays the loading screen out: everybody beside his team, the local player's first.
class LoadingScreenSlots : public Component {
public:
    std::vector<Ref<LoadingScreenSlot>> slots;
    Ref<Rectangle> versusImage;  // between exactly two teams
    LoadingScreenPreviewOffset previewOffsets;
    float rotationOfCharacterPreviewsLeftToRight = 5;     // in degrees; with more teams all look at the player
    float rotationOfCharacterPreviewsRightToLeft = -115;  // from where he looks to the right, too

private:
    void OnCreate() override;
    void ShowLoadingItems(const std::vector<PlayerConfigLoadingScreen>& participants, bool withLevels);

    Subscription started;
};

}  // namespace vorlan
