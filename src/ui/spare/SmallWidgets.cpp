/*
 * Evens out element sizes, copies label text, switches objects off by platform, and hides a canvas
 * or quits the program. The components don't call each other. SetActiveCanvas records its object
 * in VorlanManager::activeCanvas, while the rest work on their own object, on listed ones or on
 * the engine.
 */
#include "ui/spare/SmallWidgets.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/platform/Platform.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ElementSizeSyncer, Component, (syncWidth, syncHeight, staticHeight, elements), ())
VORLAN_COMPONENT(TextHelper, Component, (elementsToSyncText), ())
VORLAN_COMPONENT(PlatformDependent, Component, (platforms), ())
VORLAN_COMPONENT(SetActiveCanvas, Component, (), (HideActiveCanvas))
VORLAN_COMPONENT(QuitOnEscapeOrBack, Component, (), ())
VORLAN_COMPONENT(DeleteOnStart, Component, (), ())
VORLAN_COMPONENT(quitButton, Component, (), (quit))

// What is larger than the largest so far counts by its own scale.
void ElementSizeSyncer::OnFrame() {
    glm::vec2 largest(0);
    for (const Ref<LayoutElement>& element : elements) {
        const Rectangle* rectangle = element ? element->Object().GetRectangle() : nullptr;
        if (!rectangle) continue;
        const glm::vec3 scale = element->Object().transform.LocalScale();
        // The plain size is compared, but the size divided by scale is kept, so the order of
        // elements matters: 80 at scale 1, then 100 at scale 2 gives 50, and the other way round
        // gives 80. A scale of 0 is passed over, as it can't divide.
        for (int axis : {0, 1})
            if (rectangle->sizeDelta[axis] > largest[axis] && scale[axis] != 0)
                largest[axis] = rectangle->sizeDelta[axis] / scale[axis];
    }
    for (const Ref<LayoutElement>& element : elements) {
        if (element && syncWidth) element->minWidth = largest.x;
        if (element && syncHeight) element->minHeight = staticHeight > 0 ? staticHeight : largest.y;
    }
}

void TextHelper::OnEnable() {
    // Changes of other labels arrive here too and are dropped by their object. The callback holds
    // this, so OnDisable has to cancel it.
    changed = Label::TextChanged().Add([this](Label& label) {
        if (&label.Object() != &Object()) return;
        for (const Ref<Label>& other : elementsToSyncText)
            if (other) other->text = label.text;
    });
}

void PlatformDependent::OnEnable() {
    // An empty list means every platform; otherwise a name must match exactly.
    const bool isMeant = platforms.empty() || std::ranges::count(platforms, Platform::Current().name) > 0;
    if (!isMeant) Object().SetActive(false);
}

void SetActiveCanvas::HideActiveCanvas() { VorlanManager::HideActiveCanvas(); }

Routine SetActiveCanvas::CRUpdateActiveCanvas() {
    // Until the next frame, activeCanvas keeps its former value.
    co_await NextFrame();
    VorlanManager::activeCanvas = &Object();
}

void QuitOnEscapeOrBack::OnFrame() {
    const Devices& devices = Devices::Current();
    // AC_BACK is the back button on Android.
    if (devices.Key(SDL_SCANCODE_ESCAPE).wentDown || devices.Key(SDL_SCANCODE_AC_BACK).wentDown)
        Engine::Current().Quit();
}

void quitButton::quit() { Engine::Current().Quit(); }

}  // namespace vorlan
