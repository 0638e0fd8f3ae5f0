#pragma once

#include "base/Describe.h"
#include "engine/objects/Ref.h"

#include <glm/glm.hpp>

#include <functional>
#include <memory>
#include <vector>

namespace vorlan {

class Rectangle;
class SceneObject;

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    OutQuart,
    InBack,
    OutBack,
    InOutBack,
    OutElastic,
    OutBounce
};
VORLAN_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
    InOutCubic, OutQuart, InBack, OutBack, InOutBack, OutElastic, OutBounce)
float Eased(Ease ease, float part);

enum class TweenKind { Other, Move, Turn, Scale, Fade };

// A change from how something is when the tween begins to how it shall be, exactly, at the end.
struct Tween {
    float seconds;
    Ease ease;
    std::function<void(float part)> apply;  // from 0 on; beyond 1 where the ease overshoots
    TweenKind kind = TweenKind::Other;
    Ref<SceneObject> target = {};
};
Tween MoveAnchored(Ref<Rectangle> rectangle, glm::vec2 to, float seconds, Ease ease = Ease::OutQuad);
Tween MoveLocal(Ref<SceneObject> object, glm::vec3 to, float seconds, Ease ease = Ease::OutQuad);
Tween TurnLocal(Ref<SceneObject> object, glm::vec3 toDegrees, float seconds, Ease ease = Ease::OutQuad);
Tween ScaleLocal(Ref<SceneObject> object, glm::vec3 to, float seconds, Ease ease = Ease::OutQuad);

// Ends what moves, turns, scales or fades an object, at its goal or else where it is. The rest of its sequence goes on.
void StopTweens(const SceneObject& target, TweenKind kind, bool completes);

// Tweens and calls along one line of time. It ends by itself when what it moves is destroyed.
class TweenSequence : public std::enable_shared_from_this<TweenSequence> {
public:
    static std::shared_ptr<TweenSequence> New() { return std::make_shared<TweenSequence>(); }

    TweenSequence& Insert(float at, Tween tween);
    TweenSequence& InsertCallback(float at, std::function<void()> callback);
    TweenSequence& PrependInterval(float seconds);          // moves everything inserted so far
    TweenSequence& OnKill(std::function<void()> callback);  // told at the end, however it comes

    void Play();
    void Kill(bool completes = false);  // without completing, everything stays where it is
    bool IsPlaying() const { return isPlaying; }

    bool ignoresTimeScale = false;

private:
    friend class Tweens;
    friend void StopTweens(const SceneObject& target, TweenKind kind, bool completes);
    void Step(float seconds);
    void Stop(const SceneObject& target, TweenKind kind, bool completes);

    struct Entry {
        float at;
        Tween tween;
        bool isDone = false;
    };
    std::vector<Entry> entries;
    std::vector<std::function<void()>> killHandlers;
    float time = 0;
    bool isPlaying = false;
};

}  // namespace vorlan
