#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/Selectable.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// What somebody who looks at the screen sees, and what he would press to get somewhere.
namespace vorlan::Sight {

struct VisibleText {
    Ref<Label> label;
    std::string text;  // without markup, in one line
};
std::vector<VisibleText> VisibleTexts();

// Whether whole words of the text say so; case doesn't count.
bool Says(std::string_view text, std::string_view words);

// The control that shows these words, or else the only one in the nearest object above them that has one.
Selectable* FindControl(std::string_view words);
// The same for what a list hides for now, so that it has to be scrolled to.
Selectable* FindControlInList(std::string_view words);

// Where a player would press it: in its middle, unless that is covered. None when he can't.
std::optional<glm::vec2> PlaceToPress(const Selectable* control);
// Right after another press the game doesn't hear one in the same place.
bool IsHeard(const std::optional<glm::vec2>& place);

// All that keys lead to from there, each with the one to press first: "UIVertical-".
std::map<const Selectable*, std::string> KeyWays(const Selectable& start);

// Each button of a controller with all that it does now, wherever the selection is.
std::map<std::string, std::set<std::string>> ShortcutsInReach();

// A path names an object of the screen; names before and in between may be left out.
SceneObject* FindObject(std::string_view path);
// The control on or below the first such object that has one.
Selectable* FindControlAt(std::string_view path);

}  // namespace vorlan::Sight
