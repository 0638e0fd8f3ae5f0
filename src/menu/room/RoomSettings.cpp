/*
 * Writes a room's rules into the widgets of its screen, turning values into localised texts,
 * sprites and looks. Update sets everything anew with each call and leaves the difficulty to
 * ShowDifficulty; the small Show helpers pass over an absent widget. Only lastGameType is kept
 * between calls, to announce a changed game type by voice. Forget must come before the first
 * Update for another room, or that room's type could be taken for a change.
 */
#include "menu/room/RoomSettings.h"

#include "app/AbstractGameTypeAsset.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "menu/room/RoomDifficultiesManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/frame/AbstractGameType.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

static void Show(const Ref<Label>& label, std::string text) {
    if (label) label->text = std::move(text);
}

static void Show(const Ref<ThemedEnabledIndicator>& indicator, bool isOn) {
    if (indicator) indicator->UpdateUsingTheme(isOn);
}

static std::string Text(std::string_view kind, std::string_view value) {
    // The kind "items" and the value "on" make the key menu.room.items.on.
    return LocalizationManager::GetLocalizedValue(Format("menu.room.{0}.{1}", {kind, value}), value);
}

void RoomSettings::ShowDifficulty(const sim::BotDifficultyConfigurationLink& difficulty, bool mayChange) {
    const VorlanManager& root = *VorlanManager::Instance();
    Show(difficultyText, RoomDifficultiesManager::NameOf(difficulty));
    // The picture is sought among all enabled difficulties, while the dropdown below lists those
    // of RoomBotDifficulties. Without a match the picture stays as it was.
    for (const BotDifficultyMenuConfig& each : root.enabledBotDifficulties)
        if (difficultyImage && each.BotDifficulty.Guid == difficulty.Guid) difficultyImage->sprite = each.icon;
    if (!difficultyDropdown) return;
    std::vector<DropdownOption> names;
    int current = 0;
    for (const BotDifficultyMenuConfig& each : root.RoomBotDifficulties()) {
        // Read before the push, so the size is the index of this very entry: with two names in the
        // list it is 2. A difficulty that isn't listed leaves 0, the first entry.
        if (each.BotDifficulty.Guid == difficulty.Guid) current = int(names.size());
        names.push_back({RoomDifficultiesManager::NameOf(each.BotDifficulty), each.icon});
    }
    difficultyDropdown->SetOptions(std::move(names));
    // Follows SetOptions because current is an index into the new list.
    difficultyDropdown->SetValue(current, false);
    // Update runs its loop over the selectables before this, so a dropdown that is among them too
    // ends with this stricter value.
    difficultyDropdown->interactable = mayChange && !GamePreferences::TrainingMode;
}

void RoomSettings::Update(const Room& room, const RoomProperties& properties, bool mayChange) {
    const VorlanManager& root = *VorlanManager::Instance();
    for (const auto& selectable : selectablesToDisableWhenNonMasterClient)
        if (selectable) selectable->interactable = mayChange;

    const ArenaRoomConfig chosen = GetArena(&room).value_or(ArenaRoomConfig());
    const ArenaConfig* arena = chosen.IsRandom ? &root.randomArenaConfig : root.GetArenaConfig(chosen.Arena);
    Show(arenaName, chosen.IsRandom ? "" : ToUpper(Text("arenas", chosen.Arena)));  // its picture says enough
    if (arenaBackground) {
        arenaBackground->sprite = arena ? arena->preview : nullptr;
        // Without a config or a preview the image is switched off rather than left on without a
        // sprite.
        arenaBackground->SetEnabled(bool(arenaBackground->sprite));
    }

    const bool isTraining = GamePreferences::TrainingMode;
    for (const Ref<SceneObject>& each : forMatches) each->SetActive(!isTraining);
    const std::string name =
        isTraining ? LocalizationManager::GetLocalizedValue("menu.mode.training") : GetRoomName(room);
    Show(roomName, ToUpper(name));
    // An update may arrive while the player is typing, and must not overwrite what he has written
    // so far.
    if (roomNameInput && !roomNameInput->IsTyping()) roomNameInput->SetText(name, false);
    SetShown(changeRoomNameButton, mayChange && !isTraining);

    ShowDifficulty(root.GetBotDifficulty(properties.BotDifficultyGuid, true), mayChange);
    for (const sim::AbstractGameTypeLink& mode : root.gameModes) {
        // A mode without an instance is skipped because the lines below dereference it. If no mode
        // matches, the text and both signs keep their last state.
        if (mode.Guid != properties.GameModeGuid || !mode.Instance()) continue;
        Show(gameModeText, AbstractGameTypeAsset(*mode).IconText());
        SetShown(forLives, mode->GetGameType() == sim::GameTypes::Lifes);
        SetShown(forTime, mode->GetGameType() == sim::GameTypes::Time);
    }
    Show(gameTypeText, ToTranslatedString(properties.GameType));
    Show(friendlyFireText, Text("friendly_fire", properties.FriendlyFire ? "on" : "off"));
    Show(rpgText, Text("levels", properties.RpgEnabled ? "on" : "off"));
    // Items have a record of their own among the room's properties; a room without one is shown
    // with the defaults of RoomItemSettings.
    const auto items = TryGetRecord<RoomItemSettings>(room.Properties, RoomKeys::Items).value_or(RoomItemSettings());
    Show(itemsText, Text("items", items.enabled ? "on" : "off"));
    Show(friendlyFireIndicator, properties.FriendlyFire);
    Show(rpgEnabledIndicator, properties.RpgEnabled);
    Show(itemsEnabledIndicator, items.enabled);
    if (itemsDeck) itemsDeck->look = mayChange ? "violet" : "plate";
    if (itemsDeck) itemsDeck->hasEdge = mayChange;
    if (onlineRoomIndicator) onlineRoomIndicator->look = VorlanManager::onlineMode ? "green" : "violet";
    Show(onlineRoomText, Text("online", VorlanManager::onlineMode ? "on" : "off"));

    // Compared before it is overwritten. The first call, or the first after Forget, has nothing to
    // compare with and stays silent.
    const bool hasNewGameType = lastGameType && *lastGameType != properties.GameType;
    lastGameType = properties.GameType;
    // The enum's value is the index, so gameTypes must be in the enum's order.
    if (hasNewGameType) VorlanManager::PlayAudio(root.gameTypes[size_t(properties.GameType)].Get(), AudioTypes::Voices);
}

}  // namespace vorlan
