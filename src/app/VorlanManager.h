#pragma once

#include "app/ArenaConfig.h"
#include "app/AudioTypes.h"
#include "app/DebugConfiguration.h"
#include "app/MenuConfiguration.h"
#include "app/TeamConfiguration.h"
#include "app/ToastContainer.h"
#include "base/Listeners.h"
#include "engine/objects/SceneEvent.h"
#include "services/accounts/EnvironmentConfig.h"
#include "sim/frame/Characters.h"
#include "sim/kernel/SimSessionConfig.h"
#include "sim/records/References.h"

#include <array>
#include <string>
#include <vector>

namespace vorlan {

class CharacterConfig;
class Image;
class SoundEventInstance;
enum class QualityLevel;

namespace app {
// What the device is to the game.
enum class Platform { Unknown, Desktop, Mobile, Console };
VORLAN_DESCRIBE_ENUM(Platform, Unknown, Desktop, Mobile, Console)
}  // namespace app

struct BotDifficultyMenuConfig {
    sim::BotDifficultyConfigurationLink BotDifficulty;
    bool SelectableInRoom = true;
    Ref<Sprite> icon;
};
VORLAN_DESCRIBE(BotDifficultyMenuConfig, (), (BotDifficulty, SelectableInRoom, icon))

// The border around a player's icon for what he has spent in all.
struct PlayerIconConfig {
    int minValue = 0;
    int maxValue = 0;  // 0 for no end
    Ref<Sprite> sprite;
};
VORLAN_DESCRIBE(PlayerIconConfig, (), (minValue, maxValue, sprite))

// The application root: what the whole game is set up with, on an object of the first scene that lives on in all others.
class VorlanManager : public Component {
public:
    static constexpr const char* QUALITY_LEVEL_PREFS = "QualityLvl";
    static constexpr const char* PLAYER_NAME_PREF_KEY = "PlayerName";
    static constexpr const char* CONTROLLER_SUPPORT_PREF_KEY = "ControllerSupport";
    static constexpr const char* CROSS_PLATFORM_ENABLED = "CrossPlatform";

    static VorlanManager* Instance() { return instance.Get(); }

    static inline bool onlineMode = false;        // the game is played with others over the network
    static inline bool IsPaused = false;          // the pause menu of a match is open
    static inline Ref<SceneObject> activeCanvas;  // the last one that came up with a SetActiveCanvas
    static void HideActiveCanvas();

    // Messages and popups. What the popups are made of belongs to the rooms above.
    std::array<Ref<ToastContainer>, 2> toastWrappers;  // by ToastLocation
    SceneEvent<> updatePopup;                          // bound to what tells that the game is too old
    Ref<SceneObject> noInternetPopup;
    Ref<SceneObject> unknownErrorPopup;
    Ref<SceneObject> otherContentPopup;
    Ref<SceneObject> putOutPopup;
    Ref<SceneObject> onlyWebPopup;
    bool showRatingBox = false;  // is due the next time the menu is open; likewise the next one
    bool showStorePopup = false;

    // Menus
    MenuConfiguration MenuConfig;
    float unreadMessageCheckTime = 1;
    Ref<Sprite> defaultIconSprite;
    Ref<Sprite> botPlayerIconSprite;
    std::vector<PlayerIconConfig> playerIconConfig;
    bool FirstSession = false;  // this player has only just begun

    glm::vec4 characterLockedColor{0.66f, 0.66f, 0.74f, 1};  // dims fighters who are yet to be won

    // For filming: no HUD, the match camera flies by the keyboard, and an arena opens as soon as it is chosen.
    bool cinematicMode = false;

    // Online
    std::string iosAppId;
    std::string defaultRegion;
    std::string photonGameVersion;

    // Controllers
    static constexpr int inputMapDefaultCategoryId = 0;  // of the bindings in a match
    static constexpr int inputMapUICategoryId = 1;

    // Matches
    sim::SystemLoggerLink SystemLogger;
    sim::GameDataLink GameData;
    sim::SimSessionConfig DeterministicConfig;
    sim::ItemConfigurationLink ItemConfiguration;
    std::vector<sim::ItemSpecLink> Items;  // that a room can switch on and off
    sim::KnockbackConfigurationLink KnockbackConfiguration;
    sim::AbstractGameTypeLink defaultGameMode;
    std::vector<sim::AbstractGameTypeLink> gameModes;
    std::array<Ref<AudioClip>, 2> gameTypes;  // what the announcer calls, by GameTypes
    sim::AbstractGameModeLink versusGameMode;
    sim::BotDifficultyConfigurationLink defaultBotDifficulty;
    sim::BotDifficultyConfigurationLink trainingBotDifficulty;
    std::vector<BotDifficultyMenuConfig> enabledBotDifficulties;  // in the order of the menu
    std::vector<TeamConfiguration> teamConfiguration;             // by team, in some views by player
    std::string defaultArena;                                     // its name
    ArenaConfig randomArenaConfig;
    std::vector<ArenaConfig> arenas;
    DebugConfiguration debugConfig;

    const ArenaConfig* GetArenaConfig(std::string_view name) const;
    std::vector<BotDifficultyMenuConfig> RoomBotDifficulties() const;
    sim::BotDifficultyConfigurationLink GetBotDifficulty(std::string_view guid, bool filterOnlyInRoom) const;
    static TeamConfiguration TeamConfigurationOf(int teamId);  // more teams than looks begin again at the first
    Sprite* GetPlayerIconSprite(uint32_t totalPurchaseValue) const;
    void SetPlayerIconSprite(Image* image, uint32_t totalPurchaseValue) const;

    // The fighters. Their records belong to the player's progression, which defines these look-ups; each gives none for
    // what it doesn't find.
    std::vector<Ref<Asset>> characterConfig;
    static CharacterConfig* GetCharacterConfig(sim::Characters name);
    static CharacterConfig* GetCharacterConfigUsingItemId(std::string_view itemId);
    static CharacterConfig* GetCharacterConfigUsingCharacterInstanceId(std::string_view characterId);
    static std::vector<CharacterConfig*> EnabledCharacters();
    static std::vector<CharacterConfig*> EnabledRandomIncludedCharacters();
    static std::vector<CharacterConfig*> UnlockedCharacters();
    static CharacterConfig* AllRandomCharacterConfig();
    static CharacterConfig* UnlockedRandomCharacterConfig();
    static sim::Characters AllRandomCharacter();
    static sim::Characters UnlockedRandomCharacter();

    // The build and the device
    static std::string GameVersion();
    std::string PhotonGameVersion() const;  // only players with the same one meet
    static bool IsOnNewestVersion();
    static std::string PlatformName();  // "PC", "IOS", "Android", else empty
    static app::Platform Platform();
    static BuildEnvironment Environment();
    static bool HasInternet();
    static double Epoch();  // milliseconds since year 1, to make names of rooms unique
    bool InMenuScene() const;

    // What the player has set
    static std::string PlayerName();
    void SetPlayerName(const std::string& name);   // as the player wants it
    void ShowPlayerName(const std::string& name);  // as the service tells it
    bool NameByChance();                           // who has no name yet; false if he has one
    Listeners<> OnPlayerNameChanged;
    static bool CrossPlatformEnabled();
    static void SetCrossPlatformEnabled(bool value);
    static void UpdateQualitySettings(QualityLevel level);

    static bool ControllerSupport();  // switched on in the settings
    static void UpdateControllerSupport(bool value);
    static bool ControllerConnected();
    static bool InputConnected();  // a controller that may be used, or a keyboard
    static bool LastActionWasController();
    // In a match the controllers' buttons play, elsewhere they work the menus.
    static void UpdateGamepadInputSettings(bool inGame);
    static bool AreControlsFighting();

    // Messages and sounds
    void ShowToast(Toast toast, ToastLocation location) const;
    void ShowToast(
        const std::string& textOrKey, bool isTag, std::function<void()> onClick, ToastLocation location) const;
    void ClearToasts() const;  // whatever they say has nothing to do with what comes now
    void ShowUpdatePopup() { updatePopup.Invoke(); }
    void CopyToClipboard(const std::string& text, bool showToast) const;
    // To somebody else, or where the system has no way for that into the clipboard.
    void ShareText(const std::string& text, const std::string& title, bool showToast) const;

    // Where the component is, and following it; else in the middle. None and a line in the log for an unknown event.
    static std::shared_ptr<SoundEventInstance> PlayAudio(std::string_view event, const Component* at = nullptr);
    static void PlayAudio(const AudioClip* clip, AudioTypes type);

    static std::string CamelCaseToWhiteSpaces(std::string_view text);  // "Level2Boss" becomes "Level 2 Boss"

private:
    void OnCreate() override;
    void OnStart() override;
    Routine CRWelcomeController();

    static inline Ref<VorlanManager> instance;

    Subscription lowMemory;
};

}  // namespace vorlan
