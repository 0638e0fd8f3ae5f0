#pragma once

#include "programs/art/Skeleton.h"

#include <array>
#include <initializer_list>

// Poses are a few angles per bone, in degrees.
namespace vorlan::art {

struct Fighter;

// swing: limbs forward, trunk bows forward, knees bend, cape flies back. spread: away from the body. twist: about the
// bone. Weapons (Prop) aim by themselves, whatever the arm does: swing 0 forward, 90 up, 180 back.
struct Turn {
    float swing = 0, spread = 0, twist = 0;
    float size = 1;  // of the bone and all that hangs on it
};
enum Mimic { Calm, Shout, Pain };
struct Pose {
    vec3 shift{0};  // forward, up
    float lean = 0, yaw = 0;
    float squash = 0;      // above 0 stretches, below flattens
    bool grounded = true;  // the lower foot is put on the floor
    Mimic face = Calm;
    bool rolls = false;  // whatever is lowest lies on the floor
    std::array<Turn, BoneCount> turn{};
    float size = 1;

    Pose With(std::initializer_list<std::pair<int, Turn>> turns) const;
};

namespace poses {
extern const Pose Guard, GuardLow, Stride, Passing, Crouch, Leap, Rise, Fall, Land, WindUp, Strike, BowDraw;
extern const Pose JabBack, Jab, CrossBack, Cross, CutBack, Cut, Kick, Uppercut, UpperBack, Upper, LungeUpBack, LungeUp,
    StompBack, Stomp, SweepBack, Sweep, ThrustBack, Thrust;
extern const Pose Struck, Tumbling, Flinch, Shield, Roll, Hang, HangBack, Reach, Hold, Throw, CheerLow, Cheer;
extern const Pose Dizzy, DizzyBack, DizzyLeft, DizzyRight;
extern const Pose Beaten, Whirl, Charge;
extern const Pose Sulk, SulkLow, SulkLeft, SulkRight;
Pose OtherLeg(const Pose& pose);                     // second half of a run: arms and legs swap sides
Pose WeaponBehind(Pose pose);                        // carried out of the way of the face
Pose Mix(const Pose& a, const Pose& b, float part);  // above 1 it goes on beyond b
// Both soles flat on the floor: the left one that far ahead of the hips, the right one that far behind. All are parts of
// a leg, 1 is its length, and so is how high the hips are.
Pose Standing(Pose pose, float ahead, float behind, float height);
}  // namespace poses

bool IsLike(const Pose& pose, const Pose& other);  // before any changes
bool IsGuard(const Pose& pose);

// What a fighter does between standing ready and standing ready again: gather, strike, hold.
struct Blow {
    Pose gather, strike;
    int turns = 0;  // about himself, while he strikes
};

// What a joint does in a model file: two joints above the hips squash, lift and lean the whole body.
struct JointTurn {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    vec3 scale{1};
};
constexpr int Whole = BoneCount, Trunk = BoneCount + 1, JointCount = BoneCount + 2;
std::array<JointTurn, JointCount> JointsOf(const Fighter& fighter, const Pose& pose);
int ParentOfJoint(int joint);

}  // namespace vorlan::art
