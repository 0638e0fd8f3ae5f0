/*
 * Works out how clips and blend trees move a character: where a clip's root is at a given time,
 * what share each child of a tree has for the animator's present variables, and how long the blend
 * lasts. The motions lie in one flat list, in which a tree gives the index of its first child and
 * their number. Blending uses tables and indices without checking them, so it relies on a list in
 * which FindFault finds nothing. FindFault also demands that children come after their tree, which
 * lets the recursion of CalculateLength end.
 */
#include "sim/tuning/AnimatorMotion.h"

#include "base/Log.h"

#include <algorithm>

namespace vorlan::sim {
namespace {

// A cell of the weight table and the way through it.
struct Cell {
    size_t index;
    Fixed fraction;
};

}  // namespace

// Maps -1 to 1 onto 0 to resolution - 2, so that index + 1 is still in the table. With a
// resolution of 5, parameter 0 gives 1.5, which is cell 1 and half way through; parameter 1 gives
// cell 3 and fraction 0.
static Cell FindCell(Fixed parameter, int32_t resolution) {
    Fixed place = (FixedMath::Clamp(parameter, -1, 1) / 2 + 0.5_fp) * (resolution - 2);
    int32_t index = FixedMath::FloorToInt(place);
    return {size_t(index), place - Fixed(index)};
}

AnimatorFrame operator+(const AnimatorFrame& a, const AnimatorFrame& b) {
    return {a.id + b.id, a.time + b.time, a.position + b.position, a.rotation + b.rotation, a.rotationY + b.rotationY};
}

AnimatorFrame operator*(const AnimatorFrame& a, Fixed factor) {
    // Multiplies the raw bits and shifts, which rounds down: an id of 5 by a half becomes 2.
    auto id = int32_t((a.id * factor.raw) >> Fixed::FractionBits);
    return {id, a.time * factor, a.position * factor, a.rotation * factor, a.rotationY * factor};
}

AnimatorFrame AnimatorFrame::Difference(const AnimatorFrame& a, const AnimatorFrame& b) {
    return {b.id - a.id, b.time - a.time, b.position - a.position, b.rotation - a.rotation, b.rotationY - a.rotationY};
}

AnimatorFrame AnimatorFrame::Lerp(const AnimatorFrame& a, const AnimatorFrame& b, Fixed t) {
    AnimatorFrame frame{};
    frame.time = FixedMath::Lerp(a.time, b.time, t);
    frame.position = FixedVector3::Lerp(a.position, b.position, t);
    frame.rotation = FixedQuaternion::Slerp(a.rotation, b.rotation, t);
    frame.rotationY = FixedMath::Lerp(a.rotationY, b.rotationY, t);
    return frame;
}

bool AnimatorData::MovesRoot() const {
    return std::ranges::any_of(
        frames, [](const AnimatorFrame& frame) { return frame.position != FixedVector3{} || frame.rotationY != 0; });
}

AnimatorFrame AnimatorData::GetFrameAtTime(Fixed time) const {
    if (frames.empty()) return {};
    // With a length of zero the loop below couldn't end.
    if (length <= 0 || frames.size() == 1) return frames[0];
    AnimatorFrame frame{};
    while (time > length) {  // each whole loop carries the root all the way
        time -= length;
        frame = frame + frames.back();
    }
    // If no frame lies later than time, as at the very end of the clip, the last pair is used.
    size_t next = frames.size() - 1;
    for (size_t i = 1; i < frames.size(); ++i)
        if (time < frames[i].time) {
            next = i;
            break;
        }
    const AnimatorFrame &a = frames[next - 1], &b = frames[next];
    Fixed step = b.time - a.time;
    // Two frames at the same time would otherwise divide by zero.
    return frame + AnimatorFrame::Lerp(a, b, step == 0 ? Fixed(0) : (time - a.time) / step);
}

// Takes running times, not wrapped ones: in a clip of length 2, going from 1.9 to 2.1 adds a whole
// loop to the second frame, so the root moves on and doesn't jump back.
AnimatorFrame AnimatorData::CalculateDelta(Fixed lastTime, Fixed currentTime) const {
    return AnimatorFrame::Difference(GetFrameAtTime(lastTime), GetFrameAtTime(currentTime));
}

static BlendWeights InterpolateWeights(const AnimatorMotion& tree, const CustomAnimator& animator) {
    BlendWeights weights{};
    if (tree.childCount == 0) LogWarning("No motions to blend");
    if (tree.childCount <= 1) {
        // The count is itself the weight: 0 for an empty tree, 1 for a lone child.
        weights[0] = tree.childCount;
        return weights;
    }
    Cell x = FindCell(animator.AnimatorVariables[size_t(tree.blendParameterIndex)].FP, tree.resolution);
    const auto& table = tree.weightTable;
    if (!tree.Is2D()) {
        for (size_t k = 0; k < size_t(tree.childCount); ++k)
            weights[k] = FixedMath::Lerp(table[x.index][0][k], table[x.index + 1][0][k], x.fraction);
        return weights;
    }
    Cell y = FindCell(animator.AnimatorVariables[size_t(tree.blendParameterIndexY)].FP, tree.resolution);
    for (size_t k = 0; k < size_t(tree.childCount); ++k) {
        Fixed c00 = table[x.index][y.index][k], c10 = table[x.index + 1][y.index][k];
        Fixed c01 = table[x.index][y.index + 1][k], c11 = table[x.index + 1][y.index + 1][k];
        // The mean of the cell's four edges.
        Fixed sum = FixedMath::Lerp(c00, c10, x.fraction) + FixedMath::Lerp(c00, c01, y.fraction) +
                    FixedMath::Lerp(c10, c11, y.fraction) + FixedMath::Lerp(c01, c11, x.fraction);
        // With both fractions 0, c00 counts for a half and c10 and c01 for a quarter each; in the
        // middle of the cell all four count for a quarter.
        weights[k] = sum / 4;
    }
    return weights;
}

BlendWeights CalculateWeights(const AnimatorMotion& tree, const CustomAnimator& animator) {
    constexpr Fixed leastWeight = 0.05_fp;
    BlendWeights weights = InterpolateWeights(tree, animator);
    // The rest isn't scaled up again: 0.96 and 0.04 become 0.96 and 0.
    for (Fixed& weight : weights)
        if (weight <= leastWeight) weight = 0;
    return weights;
}

// A tree whose clips have lengths 2 and 4 and weights 0.25 and 0.75 gets 0.5 + 3 = 3.5.
Fixed CalculateLength(
    const std::vector<AnimatorMotion>& motions, size_t index, const CustomAnimator& animator, Fixed weight) {
    const AnimatorMotion& motion = motions[index];
    if (motion.isAnimation) return motion.animatorData.length * weight;
    BlendWeights weights = CalculateWeights(motion, animator);
    Fixed length = 0;
    for (size_t k = 0; k < size_t(motion.childCount); ++k)
        if (weights[k] > 0)
            length += CalculateLength(motions, size_t(motion.indexOfFirstChild) + k, animator, weights[k]);
    return length;
}

std::string FindFault(const std::vector<AnimatorMotion>& motions, size_t variableCount) {
    for (size_t index = 0; index < motions.size(); ++index) {
        const AnimatorMotion& motion = motions[index];
        if (motion.isAnimation) {
            const AnimatorData& clip = motion.animatorData;
            if (clip.frameCount == 0) continue;  // stands for no motion
            if (clip.length <= 0 || clip.frameCount < 2) return "clip " + clip.clipName + " has no length";
            for (size_t i = 1; i < clip.frames.size(); ++i)
                if (clip.frames[i].time < clip.frames[i - 1].time) return "clip " + clip.clipName + " runs backwards";
            continue;
        }
        auto first = size_t(motion.indexOfFirstChild), count = size_t(motion.childCount);
        if (motion.childCount < 0 || count > AnimatorMotion::MaxChildren) return "tree with too many motions";
        // The first test rules out cycles. A negative index becomes huge by the cast and fails the
        // second, and the subtraction can't wrap, as first is by then known to be no more than the
        // size.
        if (first <= index || first > motions.size() || count > motions.size() - first)
            return "tree without its motions";
        // InterpolateWeights settles one child or none without table or variable.
        if (count < 2) continue;
        if (motion.resolution < 3 || motion.weightTable.size() < size_t(motion.resolution))
            return "tree without weights";
        for (const auto& row : motion.weightTable) {
            if (row.size() < (motion.Is2D() ? size_t(motion.resolution) : 1)) return "tree with a ragged weight table";
            for (const auto& cell : row)
                if (cell.size() < count) return "tree with a ragged weight table";
        }
        for (int32_t variable : {motion.blendParameterIndex, motion.blendParameterIndexY})
            if (variable < 0 || size_t(variable) >= variableCount) return "tree without its variable";
    }
    return {};
}

}  // namespace vorlan::sim
