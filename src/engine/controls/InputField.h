#pragma once

#include "engine/canvas/Label.h"
#include "engine/controls/EventReceivers.h"
#include "engine/controls/Selectable.h"
#include "engine/devices/Devices.h"
#include "engine/objects/SceneEvent.h"

#include <string>

namespace vorlan {

// A line that players type into. While they do, their keys do nothing else.
class InputField : public Selectable, public DragReceiver {
public:
    std::string text;  // SetText changes it
    int characterLimit = 64;
    bool isPassword = false;         // shows dots
    bool isNumber = false;           // whoever has no keyboard is offered digits alone
    bool beginsWithCapital = false;  // and is offered a capital first: for names and sentences
    Ref<Label> label;                // inside a mask; moves with the caret where the text is longer than the field
    Ref<SceneObject> placeholder;    // shown while the field is empty
    Ref<SceneObject> focus;          // shown while somebody types
    Ref<Rectangle> caret;            // a child of the label, as is the next
    Ref<Rectangle> selection;
    Ref<Rectangle> toRead;       // what the player answers here: letters on the screen leave it free
    Ref<Selectable> formButton;  // sends what is typed here, and is a step of its own for whoever picks his letters
    SceneEvent<std::string> onValueChanged;
    SceneEvent<std::string> onEndEdit;  // however it ends
    SceneEvent<std::string> onSubmit;   // by Return, or "done" on a phone

    void SetText(std::string newText, bool notifies = true);
    void Activate();  // begins to type, with all of the text selected: an offer, until somebody presses or types there
    void Deactivate();
    bool IsTyping() const { return isTyping; }
    std::string WholeText() const;  // with what an input method is still putting together

    void Insert(std::string_view typed);  // in place of what is selected
    void Erase();                         // that, or the letter before the caret
    void Submit();
    void GiveUp();             // the text is again what it was
    Ref<SceneObject> letters;  // to type with, on the screen: the selection may go there meanwhile

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnPress(glm::vec2 place) override;
    void OnClick() override;
    void OnDeselect() override;
    bool OnGoBack() override;
    void OnDrag(const Drag& drag) override;

private:
    void Type();
    void FinishText();
    void Do(const KeyStroke& stroke);
    void DoCommand(SDL_Scancode key);  // with the control key held: cut, copy and the like
    void GoOn(int way);
    void Leave();
    void SelectAll();
    void MoveTo(size_t place, bool selects);
    size_t Step(size_t from, int way) const;  // to the next place where a caret may stand
    size_t PlaceAt(glm::vec2 screenPlace) const;
    std::string SelectedText() const;
    void Show();
    void ShowCaret();

    bool isTyping = false;
    bool isWanted = false;  // by the player, who has pressed or typed here
    size_t start = 0;       // of the selection, in bytes
    size_t end = 0;         // where the caret is
    std::string textBefore;
    std::string unfinished;  // what an input method is still putting together, as it is shown
    float blinking = 0;
};

}  // namespace vorlan
