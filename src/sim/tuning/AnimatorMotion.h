#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/CustomAnimator.h"

#include <array>
#include <string>
#include <vector>

// What the states of an animator graph play: clips with the way of their root, and trees that blend several of them.
namespace vorlan::sim {

// The root of a clip at one time, relative to its start.
struct AnimatorFrame {
    int32_t id;
    Fixed time;
    FixedVector3 position;
    FixedQuaternion rotation;
    Fixed rotationY;  // radians

    friend AnimatorFrame operator+(const AnimatorFrame& a, const AnimatorFrame& b);
    friend AnimatorFrame operator*(const AnimatorFrame& a, Fixed factor);
    // From a to b.
    static AnimatorFrame Difference(const AnimatorFrame& a, const AnimatorFrame& b);
    static AnimatorFrame Lerp(const AnimatorFrame& a, const AnimatorFrame& b, Fixed t);
};
VORLAN_DESCRIBE(AnimatorFrame, (), (id, time, position, rotation, rotationY))

struct AnimatorData {
    std::string clipName;  // the view plays the clip of this name
    Fixed length = 0;      // seconds
    int32_t index = 0;
    int32_t frameRate = 60;
    int32_t frameCount = 0;
    std::vector<AnimatorFrame> frames;  // in the order of their time
    bool looped = false;
    bool mirror = false;

    bool MovesRoot() const;
    AnimatorFrame GetFrameAtTime(Fixed time) const;
    AnimatorFrame CalculateDelta(Fixed lastTime, Fixed currentTime) const;
};
VORLAN_DESCRIBE(AnimatorData, (), (clipName, length, index, frameRate, frameCount, frames, looped, mirror))

// One clip or tree of a state's motions. They are kept as a list in which the children of a tree follow one another;
// the first is what the state plays.
struct AnimatorMotion {
    static constexpr int32_t MaxChildren = 16;

    bool isAnimation = true;
    std::string name;
    AnimatorData animatorData;

    // Of a tree:
    int32_t blendParameterIndex = 0;  // the animator's variables
    int32_t blendParameterIndexY = 0;
    std::vector<FixedVector2> positions;                       // where the children were placed
    int32_t resolution = 0;                                    // side of the table
    std::vector<std::vector<std::vector<Fixed>>> weightTable;  // [i][j] holds one weight a child
    int32_t childCount = 0;
    int32_t indexOfFirstChild = 0;

    bool isEmpty() const { return isAnimation ? animatorData.frameCount == 0 : childCount == 0; }
    bool looped() const { return !isAnimation || animatorData.looped; }
    bool Is2D() const { return blendParameterIndex != blendParameterIndexY; }
};
VORLAN_DESCRIBE(AnimatorMotion, (),
    (isAnimation, name, animatorData, blendParameterIndex, blendParameterIndexY, positions, resolution, weightTable,
        childCount, indexOfFirstChild))

using BlendWeights = std::array<Fixed, AnimatorMotion::MaxChildren>;

// How much each child of a tree counts for the animator's variables. Those that hardly would, don't.
BlendWeights CalculateWeights(const AnimatorMotion& tree, const CustomAnimator& animator);

// Seconds that the motion at `index` takes.
Fixed CalculateLength(
    const std::vector<AnimatorMotion>& motions, size_t index, const CustomAnimator& animator, Fixed weight);

// What keeps the motions of a state from being played, or nothing.
std::string FindFault(const std::vector<AnimatorMotion>& motions, size_t variableCount);

}  // namespace vorlan::sim
