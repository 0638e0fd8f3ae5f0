#pragma once

#include "engine/canvas/Image.h"

#include <string>

namespace vorlan {

// Beside an image: gives it pictures from the web or, by their names, the game's own. Whoever asks for an address again
// gets the same picture at once. Without a picture the image is invisible.
class SpritePicture : public Component {
public:
    // What was asked for before and hasn't come yet is forgotten. `loadingObject` shows as long as the picture is on its way.
    static void Show(Image& image, const std::string& address, SceneObject* loadingObject = nullptr);

private:
    void OnEnable() override;
    void Load();
    Routine CRLoad();
    void SetPicture(Sprite* sprite);

    std::string awaited;  // its address, until it has come
    Ref<SceneObject> loadingObject;
    RoutineHandle loading;
};

}  // namespace vorlan
