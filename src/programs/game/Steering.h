#pragma once

#include "engine/controls/InputField.h"
#include "engine/objects/Component.h"
#include "programs/game/Fighting.h"
#include "programs/game/Sight.h"
#include "programs/game/Straying.h"

#include <chrono>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

class Renderer;
class Window;

// Lets a program play this client: reads steps from the standard input, one a line, does them with the hands and eyes of
// a player, and answers each with a line, "ok" or "failed: " and why. The game ends with its input. What there is to say
// stands in tools/journey.
class Steering : public Component {
public:
    // The game draws only what somebody wants a picture of; the renderer is made for the first one.
    static void Begin(Engine& engine, Window& window, std::optional<Renderer>& renderer);

private:
    struct Step {
        std::string verb;
        std::string target;   // a text, a path, a name
        bool isText = false;  // it stood in quotes
        float value = 0;      // set "Music" 0.5
        float seconds = 0;    // "for 2"
        float patience = 90;  // "within 30"
    };
    struct Sighting {  // the frames between which a text was visible
        int64_t first, last;
    };

    static Step ReadStep(const std::string& line);
    std::optional<std::string> NextLine();
    void Notice();

    Routine CRFollow();
    Routine CRDo(std::string line);
    Routine CRPress(Step step);
    Routine CRChoose(Step step);
    Routine CRType(Step step);
    Routine CRSpell(Step step);
    Routine CRSet(Step step);
    Routine CRSee(Step step);
    Routine CRGone(Step step);
    Routine CRScreen(Step step);
    Routine CRSelected(Step step);
    Routine CRConnected(Step step);
    Routine CRDisconnected(Step step);
    Routine CRKey(Step step);
    Routine CRTurn(std::string key, float seconds);
    Routine CRWalk(Step step);
    Routine CRFight(Step step);
    Routine CRStray(Step step);
    Routine CRPairs(Step step);
    Routine CRLater(Step step);
    Routine CRPicture(Step step);
    Routine CRFilm(Step step);
    Routine CRFilmOn(std::filesystem::path folder);

    Selectable* FindTarget(const Step& step) const;
    void ScrollTo(const Selectable& control);
    void Fail(const std::string& reason);  // ends the step; the answer tells what there is to see instead

    Window* window = nullptr;
    std::optional<Renderer>* renderer = nullptr;
    Hands hands;
    Ref<InputField> lastField;  // that was pressed
    Fighting fighting{hands};
    Ref<Straying> straying;
    std::vector<std::string> way;  // what was pressed since Home, by their paths
    std::map<std::string, Sighting> seen;
    int64_t since = 0;  // the frame that `see` looks back to
    std::string input;  // not yet a whole line
    bool hasInputEnded = false;
    std::string failure;
    Subscription eachFrame;
    RoutineHandle filming;
};

}  // namespace vorlan
