/*
 * Runs the application root, a single component that outlives scene changes and is reached through
 * a static pointer. OnCreate claims that pointer; OnStart then applies the stored quality and
 * starts a routine that waits for a first controller. The look-ups search lists held on the object
 * and fall back to a default or null. What the player chooses goes to the preferences, so it is
 * still there at the next start, while facts about the device come from the engine's current
 * Platform.
 */
#include "app/VorlanManager.h"

#include "app/AssetBundleConfig.h"
#include "app/AssetBundleManager.h"
#include "app/AudioManager.h"
#include "app/BackendSession.h"
#include "app/LocalizationManager.h"
#include "app/ServiceWatch.h"
#include "app/StoredFlag.h"
#include "app/Text.h"
#include "app/UsernameManager.h"
#include "base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/SoundBank.h"
#include "sim/kernel/KernelJson.h"  // how links stand in files

#include <algorithm>
#include <limits>

namespace vorlan {

VORLAN_COMPONENT(VorlanManager, Component,
    (toastWrappers, updatePopup, noInternetPopup, unknownErrorPopup, otherContentPopup, putOutPopup, onlyWebPopup,
        MenuConfig, unreadMessageCheckTime, defaultIconSprite, botPlayerIconSprite, playerIconConfig,
        characterLockedColor, cinematicMode, iosAppId, defaultRegion, photonGameVersion, SystemLogger, GameData,
        DeterministicConfig, ItemConfiguration, Items, KnockbackConfiguration, defaultGameMode, gameModes, gameTypes,
        versusGameMode, defaultBotDifficulty, trainingBotDifficulty, enabledBotDifficulties, teamConfiguration,
        defaultArena, randomArenaConfig, arenas, debugConfig, characterConfig),
    ())

static constexpr StoredFlag UsesController{VorlanManager::CONTROLLER_SUPPORT_PREF_KEY};
static constexpr StoredFlag PlaysAcrossPlatforms{VorlanManager::CROSS_PLATFORM_ENABLED, true};

// A second instance, such as one from loading the first scene again, destroys its own object and
// returns before it can touch the shared pointer or be kept across scenes.
void VorlanManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = *this;
    KeepAcrossScenes(Object());
}

void VorlanManager::OnStart() {
    Sound::Current().listenerVolume = 1;
    lowMemory = Devices::Current().LowMemory.Add([] { LogWarning("Running low on memory! Cleaning!"); });
    const int quality = Preferences::Current().GetInt(QUALITY_LEVEL_PREFS, int(QualityLevel::High));
    // The stored number is clamped before the cast, so that a value outside the levels can't
    // become an invalid enum: -1 turns into 0, and anything above High turns into High.
    vorlan::Platform::Current().qualityLevel = QualityLevel(std::clamp(quality, 0, int(QualityLevel::High)));
    StartRoutine(CRWelcomeController());
}

// Who has nothing but a controller couldn't switch it on.
Routine VorlanManager::CRWelcomeController() {
    co_await Until([] { return !Devices::Current().Controllers().empty(); });
    // Only a missing key switches the support on. A player who has already chosen, on or off,
    // keeps his choice when a controller appears.
    if (!Preferences::Current().HasKey(CONTROLLER_SUPPORT_PREF_KEY)) UpdateControllerSupport(true);
}

// The random arena is tried first and ignores case, while the others must match exactly. The
// pointer leads into this object's own data, so a change to the list of arenas can leave it
// dangling.
const ArenaConfig* VorlanManager::GetArenaConfig(std::string_view name) const {
    if (EqualsIgnoreCase(name, randomArenaConfig.name)) return &randomArenaConfig;
    auto found = std::ranges::find(arenas, name, &ArenaConfig::name);
    return found == arenas.end() ? nullptr : &*found;
}

std::vector<BotDifficultyMenuConfig> VorlanManager::RoomBotDifficulties() const {
    std::vector<BotDifficultyMenuConfig> offered;
    // The member itself serves as the condition. The copies keep the order of the menu.
    std::ranges::copy_if(
        enabledBotDifficulties, std::back_inserter(offered), &BotDifficultyMenuConfig::SelectableInRoom);
    return offered;
}

// A difficulty that exists but isn't selectable in rooms counts as not found when the filter is
// on, so the caller gets the default for it, just as for an unknown guid.
sim::BotDifficultyConfigurationLink VorlanManager::GetBotDifficulty(
    std::string_view guid, bool filterOnlyInRoom) const {
    for (const BotDifficultyMenuConfig& each : enabledBotDifficulties) {
        const bool isOffered = each.SelectableInRoom || !filterOnlyInRoom;
        if (isOffered && each.BotDifficulty.Guid == guid) return each.BotDifficulty;
    }
    return defaultBotDifficulty;
}

// The check for an empty list also keeps the modulo from dividing by zero. Negative ids count as
// 0; with four looks, team 5 gets the one at index 1.
TeamConfiguration VorlanManager::TeamConfigurationOf(int teamId) {
    if (!instance || instance->teamConfiguration.empty()) return {};
    return instance->teamConfiguration[size_t(std::max(teamId, 0)) % instance->teamConfiguration.size()];
}

// The first entry whose range holds the total wins, with both ends included, so the order of the
// list decides where ranges overlap. An entry from 500 to 0 has no end of its own and takes a
// total of 700.
Sprite* VorlanManager::GetPlayerIconSprite(uint32_t totalPurchaseValue) const {
    for (const PlayerIconConfig& each : playerIconConfig) {
        // The comparison is made in 64 bits. Set directly against the unsigned total, a signed
        // bound would be converted, and -1 would become 4294967295.
        const int64_t value = totalPurchaseValue;
        const int64_t end = each.maxValue == 0 ? std::numeric_limits<int32_t>::max() : each.maxValue;
        if (value >= each.minValue && value <= end) return each.sprite.Get();
    }
    return nullptr;
}

void VorlanManager::SetPlayerIconSprite(Image* image, uint32_t totalPurchaseValue) const {
    if (!image) return;
    image->sprite = GetPlayerIconSprite(totalPurchaseValue);
    // Without a matching border the whole object is hidden rather than drawn blank, and a later
    // call that finds one shows it again.
    image->Object().SetActive(bool(image->sprite));
}

// Content has revisions of its own within a version of the game.
static std::string WithRevision(const std::string& version) {
    const AssetBundleManager* content = AssetBundleManager::Instance();
    if (!BackendSession::Current() || !content) return version;
    if (AssetBundleManager::LoadFromStreamingAssets() || content->SkipRetrieval())
        return Format("{0}.{1}", {version, content->streamingAssetsRevisionVersion});
    const std::optional<AssetBundleConfig> cached = AssetBundleConfig::Cached();
    const AssetBundleRevision* revision = cached ? cached->Revision() : nullptr;
    return revision ? Format("{0}.{1}", {version, revision->RevisionNumber}) : version;
}

std::string VorlanManager::GameVersion() { return WithRevision(vorlan::Platform::Current().version); }
std::string VorlanManager::PhotonGameVersion() const { return WithRevision(photonGameVersion); }

// Whatever can't be decided counts as up to date: no session, no known newest version, or a text
// that isn't a version. That way a missing answer doesn't send the player to an update.
bool VorlanManager::IsOnNewestVersion() {
    const BackendSession* session = BackendSession::Current();
    const std::string newest = session ? session->PlayFabGameVersion().value_or("") : "";
    if (newest.empty()) return true;
    const Version own = ReadVersion(vorlan::Platform::Current().version), theirs = ReadVersion(newest);
    if (own.empty() || theirs.empty()) {
        LogError("\"{0}\" and \"{1}\" can't be compared as versions", vorlan::Platform::Current().version, newest);
        return true;
    }
    // Parts compare as numbers from left to right, so 1.10 is newer than 1.9, which a comparison
    // of the texts would get the wrong way round.
    return own >= theirs;
}

std::string VorlanManager::PlatformName() {
    const std::string& system = vorlan::Platform::Current().name;
    if (system == "Android") return "Android";
    if (system == "iOS") return "IOS";
    if (system == "Linux" || system == "Windows" || system == "Mac OS X") return "PC";
    return "";
}

app::Platform VorlanManager::Platform() {
    const vorlan::Platform& device = vorlan::Platform::Current();
    return device.isMobile ? app::Platform::Mobile : device.isConsole ? app::Platform::Console : app::Platform::Desktop;
}

BuildEnvironment VorlanManager::Environment() {
    return vorlan::Platform::Current().isDevelopmentBuild ? BuildEnvironment::Development
                                                          : BuildEnvironment::Production;
}

bool VorlanManager::HasInternet() { return ServiceWatch::Current().HasWay(); }

double VorlanManager::Epoch() {
    constexpr auto YearOne = std::chrono::sys_days{std::chrono::year{1} / 1 / 1};
    // The present is about 6.4e13 milliseconds after year 1, far below 2^53, so a double still
    // holds whole milliseconds exactly.
    return std::chrono::duration<double, std::milli>(Engine::Current().time.Utc() - YearOne).count();
}

bool VorlanManager::InMenuScene() const {
    return EqualsIgnoreCase(Engine::Current().ActiveScene().name, MenuConfig.menuScene);
}

std::string VorlanManager::PlayerName() { return Preferences::Current().GetString(PLAYER_NAME_PREF_KEY); }

// The service may not have heard yet of one that was only proposed to him.
void VorlanManager::SetPlayerName(const std::string& name) {
    // This comes before the check for an unchanged name in ShowPlayerName, so the session is told
    // even if the name is already the stored one.
    if (BackendSession* session = BackendSession::Current()) session->UpdatePlayfabPlayerName(name);
    ShowPlayerName(name);
}

// An unchanged name neither writes nor notifies. The new one is stored before the listeners are
// called, so they can read it through PlayerName.
void VorlanManager::ShowPlayerName(const std::string& name) {
    if (name == PlayerName()) return;
    Preferences::Current().SetString(PLAYER_NAME_PREF_KEY, name);
    Preferences::Current().Save();
    OnPlayerNameChanged.Call();
}

// A name of nothing but spaces and tabs counts as none. The generated one goes through
// ShowPlayerName and not SetPlayerName, so it is stored and shown here without being sent to the
// session.
bool VorlanManager::NameByChance() {
    const UsernameManager* names = UsernameManager::Instance();
    const bool isNamed = PlayerName().find_first_not_of(" \t") != std::string::npos;
    if (isNamed || !names || !names->generateRandomName) return false;
    ShowPlayerName(names->GenerateRandomName(true, false));
    return true;
}

bool VorlanManager::CrossPlatformEnabled() { return PlaysAcrossPlatforms.Get(); }
void VorlanManager::SetCrossPlatformEnabled(bool value) { PlaysAcrossPlatforms.Set(value); }

void VorlanManager::UpdateQualitySettings(QualityLevel level) {
    vorlan::Platform::Current().qualityLevel = level;
    Preferences::Current().SetInt(QUALITY_LEVEL_PREFS, int(level));
}

// A location outside the array throws, while an empty slot drops the toast silently.
void VorlanManager::ShowToast(Toast toast, ToastLocation location) const {
    const Ref<ToastContainer>& container = toastWrappers.at(size_t(location));
    if (container) container->ShowMessage(std::move(toast));
}

void VorlanManager::ShowToast(
    const std::string& textOrKey, bool isTag, std::function<void()> onClick, ToastLocation location) const {
    if (!isTag) return ShowToast({.text = textOrKey, .onClick = std::move(onClick)}, location);
    // A key may name a text with a header or just a text.
    const std::string plain = LocalizationManager::GetLocalizedValue(textOrKey, textOrKey);
    // For the key "a.b" the text under "a.b.text" is asked for first, with the one under "a.b"
    // handed along as its substitute; the header stands under "a.b.header".
    ShowToast({LocalizationManager::GetLocalizedValue(textOrKey + ".text", plain),
                  LocalizationManager::GetLocalizedValue(textOrKey + ".header"), std::move(onClick)},
        location);
}

void VorlanManager::HideActiveCanvas() {
    if (activeCanvas) activeCanvas->SetActive(false);
}

void VorlanManager::ClearToasts() const {
    for (const Ref<ToastContainer>& container : toastWrappers)
        if (container) container->Clear();
}

void VorlanManager::CopyToClipboard(const std::string& text, bool showToast) const {
    SetClipboardText(text);
    if (showToast) ShowToast("toasts.general.copy_clipboard", true, {}, ToastLocation::Top);
}

// Being mobile isn't enough, as the share sheet may be unset; calling it then would throw. The
// flag for the toast matters only when the text is copied.
void VorlanManager::ShareText(const std::string& text, const std::string& title, bool showToast) const {
    const vorlan::Platform& device = vorlan::Platform::Current();
    if (device.isMobile && device.shareSheet) device.shareSheet(title, text);
    else CopyToClipboard(text, showToast);
}

// Callers must expect a null pointer, which stands for an event that no bank knows. Other
// exceptions pass through.
std::shared_ptr<SoundEventInstance> VorlanManager::PlayAudio(std::string_view event, const Component* at) {
    try {
        return SoundBanks::Current().Play(event, at ? &at->Object() : nullptr);
    } catch (const UnknownSoundEvent& error) {
        LogWarning("{0}", error.what());
        return nullptr;
    }
}

void VorlanManager::PlayAudio(const AudioClip* clip, AudioTypes type) {
    if (clip) Sound::Current().Play(*clip, AudioManager::SourceVolume(type));
}

std::string VorlanManager::CamelCaseToWhiteSpaces(std::string_view text) {
    // The bounds checks let the loop look at i + 1 on the last letter, and let isLower(0) be asked
    // of an empty text.
    auto isUpper = [&](size_t i) { return i < text.size() && text[i] >= 'A' && text[i] <= 'Z'; };
    auto isLower = [&](size_t i) { return i < text.size() && text[i] >= 'a' && text[i] <= 'z'; };
    auto isLetter = [&](size_t i) { return isUpper(i) || isLower(i); };
    std::string spaced;
    for (size_t i = 0; i < text.size(); ++i) {
        // A capital starts a word after anything but a capital, or when a small letter follows it.
        // The second case splits a run of capitals before its last one: "HTTPServer" becomes "HTTP
        // Server".
        const bool beginsWord = i > 0 && isUpper(i) && (!isUpper(i - 1) || isLower(i + 1));
        // The first character after letters that isn't a letter gets a space too. In "Level2Boss"
        // this sets off the 2, and the rule for capitals then sets off the B.
        const bool endsLetters = i > 0 && isLetter(i - 1) && !isLetter(i);
        if (beginsWord || endsLetters) spaced += ' ';
        spaced += text[i];
    }
    // No space is ever put before the first character, so index 0 is still the first letter of the
    // text.
    if (isLower(0)) spaced[0] = char(spaced[0] - 'a' + 'A');
    return spaced;
}

bool VorlanManager::ControllerSupport() { return UsesController.Get(); }
void VorlanManager::UpdateControllerSupport(bool value) { UsesController.Set(value); }

// A plugged-in controller counts only while its support is switched on. The input map must be
// ready before the first player's joysticks are asked for.
bool VorlanManager::ControllerConnected() {
    InputMap& inputs = InputMap::Current();
    return ControllerSupport() && inputs.IsReady() && inputs.Player(0).JoystickCount() > 0;
}

bool VorlanManager::InputConnected() {
    InputMap& inputs = InputMap::Current();
    return ControllerConnected() || (inputs.IsReady() && inputs.Player(0).HasKeyboard());
}

bool VorlanManager::LastActionWasController() { return Devices::Current().LastUsed() == DeviceKind::Controller; }

// Exactly one of the two categories ends up enabled for every player, so a button can't both play
// and work a menu. Maps of other categories keep their state.
void VorlanManager::UpdateGamepadInputSettings(bool inGame) {
    InputMap& inputs = InputMap::Current();
    for (int i = 0; i < inputs.PlayerCount(); ++i) {
        for (JoystickMap& map : inputs.Player(i).joystickMaps)
            if (map.category == inputMapUICategoryId) map.enabled = !inGame;
            else if (map.category == inputMapDefaultCategoryId) map.enabled = inGame;
    }
}

// Looks at the first player only and is true when one of his menu maps is disabled, the state in
// which UpdateGamepadInputSettings(true) leaves them.
bool VorlanManager::AreControlsFighting() {
    return std::ranges::any_of(InputMap::Current().Player(0).joystickMaps,
        [](const JoystickMap& map) { return map.category == inputMapUICategoryId && !map.enabled; });
}

}  // namespace vorlan
