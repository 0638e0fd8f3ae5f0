#pragma once

#include "sim/records/Input.h"
#include "ui/Deck.h"
#include "ui/ImageAlphaFader.h"

namespace vorlan {

// A button for a thumb, over a match.
class ActionButtonController : public Component {
public:
    Ref<Image> image;  // what it does
    Ref<Sprite> onTouchUpSprite;
    Ref<Sprite> onTouchDownSprite;
    Ref<Deck> deck;           // sinks under the thumb
    Ref<SceneObject> halo;    // seen around the thumb
    bool changeSize = false;  // under the thumb, too
    float touchSize = 52.5f;  // each side of it then
    float transitionSpeed = 5;
    bool enableAction = false;      // shown only while the simulation allows the action
    Ref<SceneObject> actionObject;  // what is shown then; without one the image
    sim::InputActions linkedAction = sim::InputActions::Jump;
    Ref<ImageAlphaFader> imageAlphaFader;
    Ref<CanvasGroup> name;  // in words, for whoever has just begun

    virtual void OnTouch();
    virtual void OffTouch();
    void HighlightForTutorial();
    void StopHighlightForTutorial();
    void TurnPale();  // in lessons, but for while one speaks of it

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void ShowSprite(const Ref<Sprite>& sprite);
    void ShowPressed(bool isPressed);
    void ShowOpacity();

    glm::vec2 defaultSize{0};
    glm::vec2 currentSize{0};
    bool highlightedForTutorial = false;
    bool isPale = false;
};

// One that finds the touches itself, so that a thumb may slide from button to button, and holds down what they stand for.
class JoystickDigitalController : public ActionButtonController {
public:
    void OnTouch() override;
    void OffTouch() override;

private:
    void OnFrame() override;
    void OnDisable() override;

    bool active = false;
};

}  // namespace vorlan
