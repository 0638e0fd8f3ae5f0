#pragma once

#include "engine/controls/InputField.h"
#include "engine/objects/Component.h"

#include <string>

namespace vorlan {

// Keeps a moment of a match in a file, so that developers can look into a fault again and again. Only a development build
// shows the field and the buttons for it.
class GameStateFileManager : public Component {
public:
    Ref<InputField> fileName;  // letters, digits, "-" and "_"; "save" when it is empty

    static void SaveGameState(const std::string& name);
    // Goes on from there in a match of the same arena and rules. Friends go with their host; he can't turn back strangers.
    static void LoadGameState(const std::string& name);

    void OnSaveClick() { SaveGameState(fileName->text); }
    void OnLoadClick() { LoadGameState(fileName->text); }

private:
    void OnCreate() override;
};

}  // namespace vorlan
