#pragma once

#include "engine/objects/Rectangle.h"
#include "engine/objects/Tween.h"

#include <functional>
#include <memory>

namespace vorlan {

// How the parts of a trail fly: out of their place first, then to where they belong.
struct TrailMotion {
    float SingleOffsetY = 125;  // how high a single one rises first
    float MoveMiddleDuration = 0.75f;
    float MoveEndDuration = 0.4f;
    float RandomStartDelayMax = 0.25f;
    float IntervalBetweenElements = 0;
    int RandomOffsetRadius = 0;
    Ease FirstEase = Ease::OutQuad;
    Ease LastEase = Ease::OutQuad;
};

// Little things that burst out of one place and fly into another, one after the other.
struct TrailTween : TrailMotion {
    int Amount = 0;
    Ref<SceneObject> Container;  // they are made in it
    Ref<SceneObject> Template;
    Ref<Rectangle> Origin;
    Ref<Rectangle> Destination;
    int MaxItems = 1;

    struct Events {  // each may be absent
        std::function<void()> onFirstHit;
        std::function<void()> onHit;
        std::function<void()> onLastComplete;
        std::function<void(SceneObject& icon)> onObjectCreated;
        std::function<void(TweenSequence& sequence, SceneObject& icon, float startDelay)> middleCallback;
    };
    std::shared_ptr<TweenSequence> Play(Events events);

private:
    glm::vec2 PlaceInContainer(const Rectangle& rectangle) const;
};

}  // namespace vorlan
