/*
 * Runs a routine on the given component that calls back whenever slideShowTimeInSeconds have gone
 * by since lastSlideShowTime.
 */
#include "ui/SlideShowController.h"

#include "engine/objects/Engine.h"

namespace vorlan {

void SlideShowController::Start(Component& source, std::function<void()> toInvokeForNextItem) {
    if (!slideShowEnabled || slideShowTimeInSeconds <= 0) return;
    source.StartRoutine([this, next = std::move(toInvokeForNextItem)]() -> Routine {
        const FrameTime& time = Engine::Current().time;
        lastSlideShowTime = time.elapsed;
        while (slideShowEnabled) {
            // With 5 seconds set and a change by hand at second 3, the wait ends at 5, finds 2
            // gone and waits 3 more.
            co_await Seconds(slideShowTimeInSeconds - float(time.elapsed - lastSlideShowTime));
            if (time.elapsed - lastSlideShowTime < slideShowTimeInSeconds) continue;
            next();
            lastSlideShowTime = time.elapsed;
        }
    });
}

}  // namespace vorlan
