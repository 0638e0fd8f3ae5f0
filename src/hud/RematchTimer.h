#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/objects/SceneEvent.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// The button for another match, and how long there is time to press it.
class RematchTimer : public Component {
public:
    Ref<VorlanButton> rematchButton;
    Ref<Deck> deck;
    std::vector<Ref<SceneObject>> invitation;  // what the button says until it is pressed
    Ref<Label> awaited;                        // and then in its place
    Ref<Label> rematchTimer;                   // the seconds that are left
    Ref<SceneObject> overlay;                  // while the next match begins
    Ref<Label> closed;                         // says why there will be none
    SceneEvent<> timerEnded;

    void StartTimer(float totalTime);         // where others wait, else it stays open
    void WaitFor(const std::string& player);  // who hasn't answered yet; the button is taken meanwhile
    void Hide();
    void Close(const std::string& reason);

private:
    void ShowTime(bool isShown) const;
    Routine CRStartTimer(float totalTime);
};

// Who fought, and whether he wants another match.
class RematchTextElement : public Component {
public:
    Ref<Image> portrait;
    Ref<Graphic> ground;  // in his team's colour
    Ref<SceneObject> wantsToRematch, hasGoneOn;
    glm::vec4 leftColor{0.4f, 0.4f, 0.45f, 1};

    void InitialiseUsingCharacter(const sim::Character& character);  // bots always want one
    void PlayerLeft();
};

}  // namespace vorlan
