#pragma once

#include "match/view/CharacterPreviewController.h"
#include "match/view/PlayerIcon.h"
#include "menu/account/PlayerProfileFriendWrapperManager.h"
#include "menu/account/PlayerProfileInventoryManager.h"
#include "menu/account/PlayerProfileSeasonManager.h"
#include "ui/MenuScreen.h"
#include "ui/Poster.h"

#include <map>
#include <string>
#include <vector>

namespace vorlan {

struct PlayerInfoFields {
    Ref<PlayerIcon> playerIcon;
    Ref<Label> primaryLegend;
    Ref<CharacterPreviewController> characterPreview;
    Ref<Poster> poster;  // behind his fighter, in that one's colours
    Ref<VorlanButton> editPlayerNameButton;

    void Update(const accounts::PlayerProfileModel& profile, const PlayerTitleDataProfile& record, bool isLocalPlayer);
    void UpdateCharacterIcon(const PlayerTitleDataProfile& record);
};
VORLAN_DESCRIBE(PlayerInfoFields, (), (playerIcon, primaryLegend, characterPreview, poster, editPlayerNameButton))

struct PlayerStatsFields {
    Ref<Label> playerBattlePointsText;
    Ref<Label> battlesText;
    Ref<Label> winsText;
    Ref<Label> killsText;
    Ref<Label> damageDoneText;

    void Update(const accounts::PlayerProfileModel& profile, const PlayerTitleDataStatisticsValues& values);
};
VORLAN_DESCRIBE(PlayerStatsFields, (), (playerBattlePointsText, battlesText, winsText, killsText, damageDoneText))

// What everybody may know of a player: his fighters, his seasons, his fights.
class PlayerProfileManager : public DebuggableComponent {
public:
    static PlayerProfileManager* Instance();  // also before its screen was ever opened

    std::vector<std::string> keys;  // of the data that is asked for
    Ref<MenuScreen> content;
    Ref<SceneObject> credentialsToggle;  // only on the player's own
    Ref<SceneObject> errorPopup;
    Ref<SceneObject> loadingOverlay;
    Ref<PlayerProfileFriendWrapperManager> friendWrapperManager;
    PlayerInfoFields playerInfoFields;
    Ref<PlayerProfileSeasonManager> playerSeasons;
    PlayerStatsFields playerStatsFields;
    Ref<PlayerProfileInventoryManager> inventoryManager;

    void Show(std::string id);  // an empty one is the player's own
    void ShowOwn() { Show(""); }
    void OnScreenEnabled();  // also when a popup above it has closed
    bool IsLocalPlayerProfile() const;

private:
    void GetUserData(const accounts::PlayerProfileModel& profile);
    Routine CRFill(accounts::PlayerProfileModel profile, accounts::UserData userData);
    void ShowError(const std::string& id, const accounts::Error& error);

    std::string playerId;        // whose profile is shown; answers for others come too late
    bool isLocalPlayer = false;  // it was his own when it opened; he may have changed his account since
    bool asksAgain = false;      // once it is open: the answer has failed, or has come while something else was
    RoutineHandle filling;
};

}  // namespace vorlan
