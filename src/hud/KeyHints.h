#pragma once

#include "base/Describe.h"
#include "engine/canvas/Label.h"
#include "input/InputControlManager.h"

#include <string>
#include <vector>

namespace vorlan {

struct KeyHint {
    std::string action;  // or axis, as the input bindings call it
    std::string text;    // the key of what it does
    bool isUpwards = false;
};
VORLAN_DESCRIBE(KeyHint, (), (action, text, isUpwards))

// A key with what it does.
class KeyHintElement : public Component {
public:
    Ref<Label> key, meaning;
    bool isKnown = false;  // since he has pressed it in this fight
};

// Tells a player who has just begun which keys or buttons do what, as they are bound now. While he waits for the fight it shows
// all of them, then for a few seconds those that he hasn't used yet. They never lie over a fighter.
class KeyHints : public Component {
public:
    Ref<KeyHintElement> element;  // copied for every hint
    std::vector<KeyHint> hints;
    float seconds = 7;  // of the fight

private:
    void OnCreate() override;
    void OnEnable() override { shownFor = InputControlManager::KnowsControls() ? seconds : 0; }
    void OnFrame() override;
    void StandBesideSearch();
    void Learn();
    bool Describe(bool areShown);  // whether one is left

    std::vector<Ref<KeyHintElement>> elements;  // one for each hint
    float shownFor = 0;
};

}  // namespace vorlan
