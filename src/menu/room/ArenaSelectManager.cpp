/*
 * Shows a tile for each arena that is enabled, marks the chosen one, and stores and announces what
 * is pressed. The tiles are made once, on the first opening; later openings renew their texts and
 * the mark. A tile's object bears the arena's name, and marking, labelling and LookedAt all go by
 * it.
 */
#include "menu/room/ArenaSelectManager.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"
#include "ui/ScreenAbstract.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ArenaSelectManager, Component, (debug, wrapper, arenaButton), ())

std::string ArenaSelectManager::PlayersPrefsArena() {
    // Before the first choice the default arena stands in.
    return Preferences::Current().GetString(PLAYER_PREFS_ARENA, VorlanManager::Instance()->defaultArena);
}

Listeners<const ArenaConfig&>& ArenaSelectManager::ArenaSelected() {
    // Made at the first use and shared by all, so listeners can be added before any such screen
    // exists.
    static Listeners<const ArenaConfig&> listeners;
    return listeners;
}

// Where the player's room will fight, else what he has taken last.
static std::string ChosenArena() {
    const auto ofRoom = PhotonExtensionMethods::GetArena(PhotonExtensionMethods::Realtime().CurrentRoom());
    if (!ofRoom) return ArenaSelectManager::PlayersPrefsArena();
    // A room with a random arena marks the tile for random, not the arena that its properties
    // name.
    return ofRoom->IsRandom ? VorlanManager::Instance()->randomArenaConfig.name : ofRoom->Arena;
}

static std::string NameOf(const std::string& arena) {
    return ToUpper(LocalizationManager::GetLocalizedValueWithPrefix("menu.room.arenas", arena, arena));
}

void ArenaSelectManager::OnEnable() {
    const VorlanManager& root = *VorlanManager::Instance();
    if (createdArenas.empty()) {
        for (const ArenaConfig& arena : root.arenas)
            if (arena.enabled) CreateArenaButton(arena);
        // The tile for random is made last, after the real arenas.
        if (root.randomArenaConfig.enabled) CreateArenaButton(root.randomArenaConfig);
    }
    // The texts are written at each opening, not when the tile is made, so they follow a change of
    // language.
    for (const Ref<VorlanToggle>& tile : createdArenas)
        tile->Object().Find("Text")->GetComponent<Label>()->text = NameOf(tile->Object().name);
    Mark(ChosenArena());
    for (const Ref<VorlanToggle>& tile : createdArenas)
        if (tile->isOn) Object().GetComponent<EventSelector>()->BeginWith(*tile);
}

void ArenaSelectManager::Mark(const std::string& arena) {
    // Upper and lower case don't matter. A name without a tile, such as that of a disabled arena,
    // leaves nothing marked.
    for (const Ref<VorlanToggle>& tile : createdArenas)
        tile->SetIsOn(EqualsIgnoreCase(tile->Object().name, arena), false);
}

std::string ArenaSelectManager::LookedAt() const {
    const EventSystem& events = EventSystem::Current();
    // The random tile doesn't count as looked at. While the pointer is on it, the search goes on
    // to the marked tile, which may itself be the random one. With nothing marked either, the
    // result is empty.
    const auto isLookedAt = [&](const Ref<VorlanToggle>& tile) {
        const bool isSelected = events.ShowsSelection() && events.Selected() == tile.Get();
        const bool isRandom = VorlanManager::Instance()->GetArenaConfig(tile->Object().name)->IsRandom();
        return !isRandom && (isSelected || tile->State() == SelectableState::Highlighted);
    };
    auto tile = std::ranges::find_if(createdArenas, isLookedAt);
    if (tile == createdArenas.end())
        tile = std::ranges::find_if(createdArenas, [](const Ref<VorlanToggle>& each) { return each->isOn; });
    return tile == createdArenas.end() ? "" : (*tile)->Object().name;
}

void ArenaSelectManager::CreateArenaButton(const ArenaConfig& arena) {
    SceneObject& tile = Instantiate(*arenaButton, wrapper.Get());
    tile.name = arena.name;
    tile.SetActive(true);
    tile.Find("Frame/Picture")->GetComponent<Image>()->sprite = arena.preview;
    auto* toggle = tile.GetComponent<VorlanToggle>();
    createdArenas.emplace_back(toggle);
    // A press takes it, also when it is marked already.
    choices.push_back(toggle->onValueChanged.Add(
        [this, name = arena.name](bool) { OnArenaSelected(*VorlanManager::Instance()->GetArenaConfig(name)); }));
}

void ArenaSelectManager::OnArenaSelected(const ArenaConfig& arena) {
    // Stored before the listeners are told, so one who reads PlayersPrefsArena finds the new
    // arena. The screen closes last, after the mark has moved.
    Preferences::Current().SetString(PLAYER_PREFS_ARENA, arena.name);
    ArenaSelected().Call(arena);
    Mark(arena.name);
    if (auto* screen = Object().GetComponent<ScreenAbstract>()) screen->OnBackClicked();
}

}  // namespace vorlan
