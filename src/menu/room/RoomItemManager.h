#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "player/rooms/RoomProperties.h"
#include "services/accounts/TitleData.h"
#include "sim/frame/RuntimeConfig.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"
#include "ui/VorlanDropdown.h"
#include "ui/VorlanToggle.h"

#include <map>

namespace vorlan {

// How a kind of item looks in lists.
struct RoomItemLook {
    Ref<Sprite> preview;
    accounts::CatalogItemLevel itemLevel = accounts::CatalogItemLevel::Common;
};
VORLAN_DESCRIBE(RoomItemLook, (), (preview, itemLevel))

// A kind of item that a host can leave out.
class RoomItemPreview : public Component {
public:
    Ref<Label> itemName;
    Ref<Image> itemPreview;
    Ref<Deck> backgroundImage;  // in the colour of its rarity
    Ref<VorlanButton> itemPreviewButton;
    Ref<SceneObject> borderActive;  // shown while it falls in matches
    std::string guid;
    bool itemEnabled = true;
};

// The popup in which a host chooses which items fall in matches, and how often. Others look at it.
class RoomItemManager : public Component {
public:
    bool itemsEnabled = true;  // off for a game without items
    Ref<SceneObject> itemsWrapper;
    Ref<RoomItemPreview> itemPreview;           // copied for each kind
    std::map<std::string, RoomItemLook> looks;  // by their ids
    Ref<VorlanToggle> itemsEnabledToggle;
    Ref<VorlanDropdown> spawnFrequency;
    Ref<VorlanButton> applyButton;

    // As the room has them.
    RoomItemSettings Settings() const;
    void ShowRoom(bool mayChange);  // who may not sees what the host chooses
    void ConfigureItemConfig(sim::GameConfig& config) const;

    void OnEnabledChanged() { ShowPreviews(); }
    void OnApply();

private:
    void OnEnable() override;
    void CreateParts();
    void CreatePreview(const sim::ItemSpecLink& item);
    void OnPreviewClicked(RoomItemPreview& preview);
    void ShowPreviews();

    std::vector<Ref<RoomItemPreview>> items;
    std::vector<Subscription> clicks;
    bool mayChange = false;
};

}  // namespace vorlan
