#pragma once

#include "app/ArenaConfig.h"
#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "ui/VorlanToggle.h"

#include <string>
#include <vector>

namespace vorlan {

// Offers the arenas. A press takes one and closes the screen; the choice stays on the device.
class ArenaSelectManager : public DebuggableComponent {
public:
    static constexpr const char* PLAYER_PREFS_ARENA = "ARENA";

    Ref<SceneObject> wrapper;      // the tiles are put below it
    Ref<SceneObject> arenaButton;  // what they are copied from: a toggle with "Frame/Picture" and "Text"

    static std::string PlayersPrefsArena();
    std::string LookedAt() const;  // under the pointer or the keys, else the one that is taken
    // Told with the arena that somebody has taken. In a room that is where it will be played.
    static Listeners<const ArenaConfig&>& ArenaSelected();

private:
    void OnEnable() override;
    void CreateArenaButton(const ArenaConfig& arena);
    void Mark(const std::string& arena);
    void OnArenaSelected(const ArenaConfig& arena);

    std::vector<Ref<VorlanToggle>> createdArenas;
    std::vector<Subscription> choices;
};

}  // namespace vorlan
