#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

// Tells others of its scene when the screen gets another size.
class ScreenResolutionManager : public Component {
public:
    static ScreenResolutionManager* Instance() { return instance.Get(); }  // the latest

    Listeners<int, int> OnScreenSizeChangeEvent;  // width and height, in pixels

protected:
    virtual void OnScreenSizeChange(int width, int height) { OnScreenSizeChangeEvent.Call(width, height); }

private:
    void OnCreate() override;
    void OnFrame() override;

    static inline Ref<ScreenResolutionManager> instance;
    glm::ivec2 lastScreenSize{0};
};

}  // namespace vorlan
