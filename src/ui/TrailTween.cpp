/*
 * Makes copies of a template icon and flies them from one rectangle to another within a single
 * tween sequence. Play schedules for each copy a burst away from the start, the way to the
 * destination and a callback that reports the hit and destroys the icon. These callbacks share the
 * listeners and one hit counter, which is how the first and the last landing are told from the
 * others.
 */
#include "ui/TrailTween.h"

#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

glm::vec2 TrailTween::PlaceInContainer(const Rectangle& rectangle) const {
    const auto corners = rectangle.WorldCorners();
    // The icons are children of the container and move by local positions, so both ends of the
    // flight must be in its space.
    return Container->transform.ToLocal((corners[0] + corners[2]) / 2.0f);
}

static Tween MoveIcon(const Ref<Rectangle>& icon, glm::vec2 to, float seconds, Ease ease) {
    return MoveLocal(icon ? &icon->Object() : nullptr, glm::vec3(to, 0), seconds, ease);
}

std::shared_ptr<TweenSequence> TrailTween::Play(Events listeners) {
    const auto events = std::make_shared<const Events>(std::move(listeners));  // one for all, since they may count
    Amount = std::min(Amount, MaxItems);
    const glm::vec2 start = PlaceInContainer(*Origin), end = PlaceInContainer(*Destination);
    auto hits = std::make_shared<int>(0);
    auto sequence = TweenSequence::New();
    for (int i = 0; i < Amount; ++i) {
        SceneObject& icon = Instantiate(*Template, Container.Get());
        icon.SetActive(true);
        icon.transform.SetLocalPosition(glm::vec3(start, 0));
        if (events->onObjectCreated) events->onObjectCreated(icon);
        const glm::vec2 way = Amount == 1 ? glm::vec2(0, SingleOffsetY) : RandomInCircle() * float(RandomOffsetRadius);
        const float delay = RandomFloat(0, RandomStartDelayMax);

        // Each new one pushes those before it later.
        sequence->PrependInterval(IntervalBetweenElements);
        // Inserted after the push, so the newest isn't delayed by it. With three icons and an
        // interval of 0.02, the first made waits 0.04 beyond its random delay, the last nothing.
        sequence->Insert(delay, MoveIcon(icon.GetRectangle(), start + way, MoveMiddleDuration, FirstEase));
        if (events->middleCallback) events->middleCallback(*sequence, icon, delay);
        const float second = delay + MoveMiddleDuration;
        sequence->Insert(second, MoveIcon(icon.GetRectangle(), end, MoveEndDuration, LastEase));
        sequence->InsertCallback(
            second + MoveEndDuration, [events, hits, amount = Amount, icon = Ref<SceneObject>(icon)] {
                // Counts against the clamped Amount. With no icons nothing lands, so
                // onLastComplete isn't called either.
                ++*hits;
                if (*hits == 1 && events->onFirstHit) events->onFirstHit();
                if (events->onHit) events->onHit();
                if (*hits == amount && events->onLastComplete) events->onLastComplete();
                if (icon) StopTweens(*icon, TweenKind::Turn, false);
                Destroy(icon.Get());
            });
        // Each icon registers its own removal, for a sequence that is killed before it has landed.
        sequence->OnKill([icon = Ref<SceneObject>(icon)] { Destroy(icon.Get()); });
    }
    sequence->Play();
    return sequence;
}

}  // namespace vorlan
