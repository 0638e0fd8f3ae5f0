/*
 * Plays sequences of tweens and calls along with the engine's frames. Play() enters a sequence in
 * the engine's list, a handler at FrameStage::Tweens steps each one that is playing, and Step()
 * passes eased progress to the entries whose time has come. Once all entries are done, the
 * sequence ends through Kill(), which tells its handlers. Callbacks may insert, play or kill while
 * these loops run, which is why they go by index or over copies and check isPlaying again.
 */
#include "engine/objects/Tween.h"

#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace vorlan {

class Tweens {
public:
    explicit Tweens(Engine& engine)
        : eachFrame(engine.At(FrameStage::Tweens).Add([this, &engine] {
              for (size_t i = 0; i < playing.size(); ++i) {  // the list may grow meanwhile
                  // This copy of the pointer keeps the sequence alive and reachable even if the
                  // list is reallocated during Step().
                  auto sequence = playing[i];
                  if (sequence->isPlaying)
                      sequence->Step(sequence->ignoresTimeScale ? engine.time.unscaledDelta : engine.time.delta);
              }
              // Kill() only clears the flag; taking ended sequences out waits until here so that
              // no index shifts during the loop.
              std::erase_if(playing, [](const auto& sequence) { return !sequence->isPlaying; });
          })) {}

    std::vector<std::shared_ptr<TweenSequence>> playing;

private:
    // Declared after the list, so it is destroyed before it.
    Subscription eachFrame;
};

float Eased(Ease ease, float x) {
    constexpr float Pi = 3.14159265f, Back = 1.70158f;
    // Makes an in-out curve of an in curve: the first half at half size, the second the same
    // turned around the middle. InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
    auto mirrored = [x](auto in) { return x < 0.5f ? in(2 * x) / 2 : 1 - in(2 - 2 * x) / 2; };
    // Falls below zero first, to about -0.088 at 0.5, so OutBack is at about 1.088 there.
    auto back = [](float t) { return t * t * ((Back + 1) * t - Back); };
    // Four parabolas that meet at 1, with low points of 0.75, 0.9375 and 0.984375 between the
    // hits.
    auto bounce = [](float t) {
        if (t < 1 / 2.75f) return 7.5625f * t * t;
        if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, 7.5625f * t * t + 0.75f;
        if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, 7.5625f * t * t + 0.9375f;
        return t -= 2.625f / 2.75f, 7.5625f * t * t + 0.984375f;
    };
    switch (ease) {
        case Ease::Linear:
            return x;
        case Ease::InSine:
            return 1 - std::cos(x * Pi / 2);
        case Ease::OutSine:
            return std::sin(x * Pi / 2);
        case Ease::InOutSine:
            return (1 - std::cos(x * Pi)) / 2;
        case Ease::InQuad:
            return x * x;
        case Ease::OutQuad:
            return 1 - (1 - x) * (1 - x);
        case Ease::InOutQuad:
            return mirrored([](float t) { return t * t; });
        case Ease::InCubic:
            return x * x * x;
        case Ease::OutCubic:
            return 1 - (1 - x) * (1 - x) * (1 - x);
        case Ease::InOutCubic:
            return mirrored([](float t) { return t * t * t; });
        case Ease::OutQuart:
            return 1 - (1 - x) * (1 - x) * (1 - x) * (1 - x);
        case Ease::InBack:
            return back(x);
        case Ease::OutBack:
            return 1 - back(1 - x);
        case Ease::InOutBack:
            return mirrored(back);
        case Ease::OutElastic:
            // The ends are returned as they are because the formula gives about 1.0005 at 1.
            return x <= 0 || x >= 1 ? x : std::pow(2.0f, -10 * x) * std::sin((x * 10 - 0.75f) * 2 * Pi / 3) + 1;
        case Ease::OutBounce:
            return bounce(x);
    }
    return x;
}

// Remembers the value at its first call and goes from there.
template <class Target, class Value, class Get, class Set>
static Tween From(TweenKind kind, Ref<Target> target, Value to, float seconds, Ease ease, Get get, Set set) {
    // StopTweens compares scene objects, so for a component the object it belongs to is noted.
    SceneObject* object = nullptr;
    if constexpr (std::is_same_v<Target, SceneObject>) object = target.Get();
    else if (target) object = &target->Object();
    return {seconds, ease,
        [=, from = std::optional<Value>()](float part) mutable {
            // Reading the start this late lets a tween go on from where an earlier one in the
            // sequence left its target. At part 1 the goal itself is set, free of rounding.
            if (!from) from = get(*target);
            set(*target, part == 1 ? to : *from + (to - *from) * part);
        },
        kind, object};
}

// Moves x and y only; z is read anew at each call and so keeps changes made meanwhile.
Tween MoveAnchored(Ref<Rectangle> rectangle, glm::vec2 to, float seconds, Ease ease) {
    return From(
        TweenKind::Move, rectangle, to, seconds, ease,
        [](Rectangle& target) { return glm::vec2(target.anchoredPosition); },
        [](Rectangle& target, glm::vec2 place) {
            target.anchoredPosition = glm::vec3(place, target.anchoredPosition.z);
        });
}

Tween MoveLocal(Ref<SceneObject> object, glm::vec3 to, float seconds, Ease ease) {
    return From(
        TweenKind::Move, object, to, seconds, ease,
        [](SceneObject& target) { return target.transform.LocalPosition(); },
        [](SceneObject& target, glm::vec3 place) { target.transform.SetLocalPosition(place); });
}

// Goes through the angles as plain numbers, and LocalEuler() gives y and z as 0..360. From 350 a
// goal of 10 turns back through 180, while 370 goes the short way over 0.
Tween TurnLocal(Ref<SceneObject> object, glm::vec3 to, float seconds, Ease ease) {
    return From(
        TweenKind::Turn, object, to, seconds, ease, [](SceneObject& target) { return target.transform.LocalEuler(); },
        [](SceneObject& target, glm::vec3 degrees) { target.transform.SetLocalEuler(degrees); });
}

Tween ScaleLocal(Ref<SceneObject> object, glm::vec3 to, float seconds, Ease ease) {
    return From(
        TweenKind::Scale, object, to, seconds, ease, [](SceneObject& target) { return target.transform.LocalScale(); },
        [](SceneObject& target, glm::vec3 scale) { target.transform.SetLocalScale(scale); });
}

void StopTweens(const SceneObject& target, TweenKind kind, bool completes) {
    // Works on a copy, since setting a goal runs code that might change the list.
    for (const auto& sequence : std::vector(Engine::Current().Part<Tweens>().playing))
        if (sequence->isPlaying) sequence->Stop(target, kind, completes);
}

void TweenSequence::Stop(const SceneObject& target, TweenKind kind, bool completes) {
    for (size_t i = 0; i < entries.size(); ++i) {
        if (entries[i].isDone || entries[i].tween.kind != kind || entries[i].tween.target != &target) continue;
        // Marked before the goal is applied, so that a nested stop doesn't apply it again. Tweens
        // that haven't begun are stopped as well.
        entries[i].isDone = true;
        if (completes) entries[i].tween.apply(1);
    }
}

TweenSequence& TweenSequence::Insert(float at, Tween tween) {
    entries.push_back({at, std::move(tween)});
    return *this;
}

// With a length of 0 it is done as soon as its time comes, so Step() calls it once.
TweenSequence& TweenSequence::InsertCallback(float at, std::function<void()> callback) {
    return Insert(at, {0, Ease::Linear, [callback = std::move(callback)](float) { callback(); }});
}

TweenSequence& TweenSequence::PrependInterval(float seconds) {
    for (Entry& entry : entries) entry.at += seconds;
    return *this;
}

TweenSequence& TweenSequence::OnKill(std::function<void()> callback) {
    killHandlers.push_back(std::move(callback));
    return *this;
}

void TweenSequence::Play() {
    if (std::exchange(isPlaying, true)) return;
    auto& playing = Engine::Current().Part<Tweens>().playing;
    // A sequence killed and played again within a frame may still be listed; a second entry would
    // step it twice per frame. The sequence must be owned by a shared_ptr, as those from New()
    // are.
    if (std::find(playing.begin(), playing.end(), shared_from_this()) == playing.end())
        playing.push_back(shared_from_this());
}

void TweenSequence::Kill(bool completes) {
    // A step this long carries the remaining entries to their ends in the order they were
    // inserted, calls included, and then comes back here through Kill().
    if (completes && isPlaying) return Step(1e9f);
    if (!std::exchange(isPlaying, false)) return;
    // The flag is cleared and the handlers are taken out before they run, so each is told once
    // even if one of them calls Kill() again.
    for (const auto& handler : std::exchange(killHandlers, {})) handler();
}

void TweenSequence::Step(float seconds) {
    time += seconds;
    bool isOver = true;
    for (size_t i = 0; i < entries.size() && isPlaying; ++i) {
        if (entries[i].isDone) continue;
        const float passed = time - entries[i].at, length = entries[i].tween.seconds;
        // An entry still to come has a negative time passed, which also keeps the sequence going.
        isOver &= passed >= length;
        if (passed < 0) continue;
        entries[i].isDone = passed >= length;
        // A last call runs from a local copy, because an insertion during it may reallocate the
        // entries and destroy the function being run. The other branch divides only when 0 <=
        // passed < length, so never by zero.
        auto apply = entries[i].isDone ? std::move(entries[i].tween.apply) : std::function<void(float)>();
        try {
            if (apply) apply(1);  // may insert further ones
            else entries[i].tween.apply(Eased(entries[i].tween.ease, passed / length));
        } catch (const AbsentReference&) { return Kill(); } catch (const std::exception& error) {
            LogFault("A tween failed: {0}", error.what());
            return Kill();
        }
    }
    if (isOver) Kill();
}

}  // namespace vorlan
