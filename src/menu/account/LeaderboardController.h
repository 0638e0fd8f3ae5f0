#pragma once

#include "menu/account/LeaderboardRecord.h"
#include "services/rooms/Room.h"
#include "ui/VorlanToggle.h"

namespace vorlan {

enum class LeaderboardTypes { None, Local, Global };

// The best players of the world, or of the region that the player is connected to, and always the player himself.
class LeaderboardController : public DebuggableComponent {
public:
    Ref<SceneObject> loadMask;
    Ref<SceneObject> errorLoadingLeaderboard;
    Ref<SceneObject> nobody;  // has a place yet
    Ref<VorlanToggle> globalButton;
    Ref<VorlanToggle> localButton;
    Ref<Label> localButtonText;
    Ref<SceneObject> leaderboard;         // the rows are put below it
    Ref<LeaderboardRecord> playerRecord;  // the player's own
    Ref<SceneObject> gap;                 // between the last row and the player's own, when others stand there
    Ref<SceneObject> leaderboardRecord;   // what a row is copied from

    void OnGlobalToggle(bool isOn);
    void OnLocalToggle(bool isOn);

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnShowGlobalLeaderboard();
    void OnShowLocalLeaderboard();
    void GetLeaderboard(const std::string& name);
    void GetPlayerStatistic(const std::string& name);
    void ShowRows(const std::string& name, const accounts::GetLeaderboardResult& result);
    void ShowGap();
    void ShowError(const accounts::Error& error);
    Routine CRLoadAgain(std::string name);

    LeaderboardTypes selectedLeaderboard = LeaderboardTypes::None;
    CloudRegionCode shownRegion = CloudRegionCode::none;
    std::string loadingLeaderboard;          // the only one whose answer counts
    std::string shownLeaderboard;            // whose rows there are
    std::optional<int> lastPlace, ownPlace;  // from 0; none before their answers have come
};

}  // namespace vorlan
