#pragma once

#include "engine/canvas/Image.h"

#include <string>

namespace vorlan {

// A picture from the web or, by its name, one of the game's own, for an image that is waiting for it. Whoever asks for an address again gets the same picture at
// once.
class SpritePicture {
public:
    std::string URL;
    Ref<Sprite> sprite;  // in place of a download

    // The routine belongs to `source`. Meanwhile the image is invisible and `loadingObject` shows; without a picture it
    // looks as before.
    void GetSprite(Component& source, Image& image, SceneObject* loadingObject = nullptr);

private:
    static Routine CRLoad(std::string address, Ref<Image> image, glm::vec4 colour, Ref<SceneObject> loadingObject);

    RoutineHandle loading;
    glm::vec4 imageColor{1};
};

}  // namespace vorlan
