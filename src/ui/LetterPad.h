#pragma once

#include "engine/controls/EventReceivers.h"
#include "engine/controls/InputField.h"
#include "ui/VorlanButton.h"

#include <vector>

namespace vorlan {

// Letters or digits on the screen, for whoever types with nothing but a controller where the system shows none. It opens
// beside the field, and is gone as soon as somebody takes a keyboard, a mouse or a finger.
class LetterPad : public Component {
public:
    Ref<SceneObject> ground;  // over everything else, while it is open
    Ref<Rectangle> panel;
    Ref<SceneObject> row;                 // copied for each row, above the last one
    Ref<VorlanButton> letter, digit;      // copied for each key
    Ref<SceneObject> shift, space, zero;  // digits need the last one alone
    Ref<VorlanButton> erase;
    std::string rows;  // key of a text with all letters, as they stand in this language

    bool IsUpper() const { return isUpper; }

    void Type(std::string typed);
    void Shift();  // for one letter
    void Erase();
    void GoBack();  // erases, and leaves once there is nothing to erase
    void Submit();

private:
    void OnFrame() override;
    void Open(InputField& typed);
    void Close();
    void AddRow(const std::string& keys, const VorlanButton& key);
    void PlaceBeside(const InputField& typed) const;
    void ShowLetters(bool inCapitals);

    struct Key {
        Ref<VorlanButton> button;
        std::string letter;
        Subscription clicked;
    };
    Ref<InputField> field;
    std::vector<Ref<SceneObject>> shownRows;
    std::vector<Key> keys;
    bool isUpper = false;
};

// What lies below it hears the key to go back.
class LetterPadGround : public Component, public CancelReceiver {
public:
    Ref<LetterPad> pad;

    void OnCancel() override { pad->GoBack(); }
    const Selectable* CancelControl() const override { return pad->erase.Get(); }
};

}  // namespace vorlan
