#pragma once

#include "engine/controls/Selectable.h"
#include "programs/game/Fighting.h"
#include "programs/game/Hands.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// Presses whatever there is, on phones with two thumbs at once, and looks whether the game can still be played. The log tells
// what was pressed.
class Straying : public Component {
public:
    std::string fault;  // what the last walk has found, if anything

    Routine CRStray(float seconds);
    Routine CRBrawl(float seconds);  // the same, but out of each match into the next one, and there he also fights
    // Each two controls of this page, or each with the one at that path: in one frame, or the second a little later. The key
    // to go back counts as one. `way` leads to the page from Home, by the paths of what has to be pressed.
    Routine CRPressPairs(std::string path, std::vector<std::string> way);

private:
    struct Place {  // in a list the same path leads to several
        std::string path;
        size_t number;
        bool operator==(const Place&) const = default;
    };
    static std::vector<Place> PlacesInReach();
    static Selectable* ControlAt(const Place& place);
    static bool IsThere(const Place& place);

    void Note(const std::string& what);
    Routine CRPress(Ref<Selectable> control);
    Routine CRPressBoth(std::optional<glm::vec2> one, std::optional<glm::vec2> other, int framesBetween);
    void Turn(int64_t thumb, std::optional<glm::vec2> place, bool isDown);
    Routine CRPressSomething();
    Routine CRGoBack();
    Routine CRStrayOn();
    Routine CRSeekMatch();
    Routine CRFight();
    Routine CRRest();
    Routine CRReturnTo(std::string page, std::vector<std::string> way);
    Routine CRTry(Place one, Place other, int framesBetween);

    Hands hands;
    Fighting fighting{hands};
};

}  // namespace vorlan
