/*
 * Holds the postures as tables of bone angles and turns one of them, for a given fighter, into the
 * place, turn and scale of each joint. Many poses are made from an earlier one by With; Mix,
 * OtherLeg, WeaponBehind and Standing compute further ones. JointsOf hands a pose to Stance, which
 * turns the bones from parent to child, measures how low the body reaches and sets the height so
 * that a grounded fighter touches the floor at 0. Points for measuring come from the fighter's
 * mesh, sampled once for each name and then kept.
 */
#include "programs/art/Poses.h"

#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace vorlan::art {

// Works on a copy, so the base pose is left as it is. A listed bone gets a whole new turn, with
// nothing of the old one added; bones not listed, and fields such as lean or squash, stay. If a
// bone is listed twice, the last entry counts.
Pose Pose::With(std::initializer_list<std::pair<int, Turn>> turns) const {
    Pose changed = *this;
    for (auto [bone, turn] : turns) changed.turn[size_t(bone)] = turn;
    return changed;
}

namespace poses {

// One line for the trunk and arms, one for the legs, one for cloth and wings.
// clang-format off
const Pose Guard = Pose{}.With({
    {Hips, {4, 0, 0}}, {Chest, {10, 0, -14}}, {Head, {-8, 0, -12}}, {ArmL, {48, 22, 0}}, {ForearmL, {72, 0, 0}}, {ArmR, {-24, 34, 0}}, {ForearmR, {74, 0, 0}},
    {ThighL, {38, 10, 0}}, {ShinL, {46, 0, 0}}, {FootL, {8, 0, 10}}, {ThighR, {-14, 16, 0}}, {ShinR, {34, 0, 0}}, {FootR, {44, 0, 20}},
    {CapeTop, {10, 0, 0}}, {CapeEnd, {8, 0, 0}}, {WingL, {0, 8, 26}}, {WingR, {0, 8, 26}}, {Prop, {118, 10, 0}}});
// With reaches only the turns, so squash is set in a small lambda first. The poses in this file
// are initialised from top to bottom: one that builds on another has to stand below it.
const Pose GuardLow = [] { Pose p = Guard; p.squash = -.05f; return p; }().With({
    {Chest, {17, 0, -14}}, {ArmL, {42, 26, 0}}, {ArmR, {-28, 40, 0}}, {ThighL, {44, 10, 0}}, {ShinL, {58, 0, 0}}, {FootL, {14, 0, 10}}, {WingL, {0, -8, 34}}, {WingR, {0, -8, 34}}});

// Both feet are off the floor. With grounded false, Stance doesn't measure the feet but uses the
// height of the hips, and the shift of .06 is added to that.
const Pose Stride = Pose{{0, .06f, 0}, 14, 24, .05f, false}.With({
    {Chest, {14, 0, 24}}, {Head, {-20, 0, -34}}, {ArmL, {-62, 14, 0}}, {ForearmL, {88, 0, 0}}, {ArmR, {58, 12, 0}}, {ForearmR, {84, 0, 0}}, {Prop, {140, 0, 0}},
    {ThighL, {84, 0, 0}}, {ShinL, {62, 0, 0}}, {FootL, {14, 0, 0}}, {ThighR, {-50, 0, 0}}, {ShinR, {34, 0, 0}}, {FootR, {-34, 0, 0}},
    {CapeTop, {8, 0, 0}}, {CapeEnd, {16, 0, 0}}, {WingL, {0, 26, 48}}, {WingR, {0, 26, 48}}});
const Pose Passing = Pose{{0, 0, 0}, 12, 24, -.04f}.With({
    {Chest, {14, 0, 0}}, {Head, {-20, 0, -22}}, {ArmL, {-6, 14, 0}}, {ForearmL, {96, 0, 0}}, {ArmR, {4, 14, 0}}, {ForearmR, {92, 0, 0}}, {Prop, {150, 0, 0}},
    {ThighL, {10, 0, 0}}, {ShinL, {22, 0, 0}}, {ThighR, {26, 0, 0}}, {ShinR, {110, 0, 0}}, {FootR, {-20, 0, 0}},
    {CapeTop, {14, 0, 0}}, {CapeEnd, {-2, 0, 0}}, {WingL, {0, -10, 52}}, {WingR, {0, -10, 52}}});

// A squash of -.14 makes him .86 as tall and 1.084 times as wide. The bent legs lower him further,
// because a grounded body is let down until its feet touch the floor.
const Pose Crouch = Pose{{0, 0, 0}, 10, 0, -.14f}.With({
    {Chest, {34, 0, -10}}, {Head, {-30, 0, -14}}, {ArmL, {-50, 24, 0}}, {ForearmL, {40, 0, 0}}, {ArmR, {-56, 24, 0}}, {ForearmR, {40, 0, 0}}, {Prop, {170, 10, 0}},
    {ThighL, {88, 12, 0}}, {ShinL, {112, 0, 0}}, {FootL, {24, 0, 0}}, {ThighR, {62, 14, 0}}, {ShinR, {108, 0, 0}}, {FootR, {46, 0, 0}}, {CapeTop, {20, 0, 0}}, {WingL, {0, 50, 10}}, {WingR, {0, 50, 10}}});
const Pose Leap = Pose{{0, 0, 0}, 4, 6, .12f, false, Shout}.With({
    {Chest, {-8, 0, -16}}, {Head, {-14, 0, -16}}, {ArmL, {120, 52, 0}}, {ForearmL, {28, 0, 0}}, {ArmR, {168, 26, 0}}, {ForearmR, {24, 0, 0}}, {Prop, {72, 0, 0}},
    {ThighL, {98, 6, 0}}, {ShinL, {112, 0, 0}}, {FootL, {-30, 0, 0}}, {ThighR, {-20, 4, 0}}, {ShinR, {24, 0, 0}}, {FootR, {-52, 0, 0}},
    {CapeTop, {14, 0, 0}}, {CapeEnd, {-24, 0, 0}}, {WingL, {0, -34, 6}}, {WingR, {0, -34, 6}}});
const Pose Rise = Pose{{0, 0, 0}, 2, 8, .05f, false}.With({
    {Chest, {4, 0, -14}}, {Head, {-16, 0, -14}}, {ArmL, {70, 44, 0}}, {ForearmL, {46, 0, 0}}, {ArmR, {-40, 40, 0}}, {ForearmR, {56, 0, 0}}, {Prop, {132, 10, 0}},
    {ThighL, {70, 8, 0}}, {ShinL, {84, 0, 0}}, {FootL, {-24, 0, 0}}, {ThighR, {4, 8, 0}}, {ShinR, {48, 0, 0}}, {FootR, {-40, 0, 0}},
    {CapeTop, {-4, 0, 0}}, {CapeEnd, {-20, 0, 0}}, {WingL, {0, -20, 16}}, {WingR, {0, -20, 16}}});
const Pose Fall = Pose{{0, 0, 0}, -4, 4, .03f, false}.With({
    {Chest, {10, 0, -12}}, {Head, {8, 0, -14}}, {ArmL, {96, 70, 0}}, {ForearmL, {34, 0, 0}}, {ArmR, {40, 84, 0}}, {ForearmR, {40, 0, 0}}, {Prop, {104, 20, 0}},
    {ThighL, {52, 12, 0}}, {ShinL, {60, 0, 0}}, {FootL, {-20, 0, 0}}, {ThighR, {20, 16, 0}}, {ShinR, {64, 0, 0}}, {FootR, {-30, 0, 0}},
    {CapeTop, {36, 0, 0}}, {CapeEnd, {30, 0, 0}}, {WingL, {0, 50, 0}}, {WingR, {0, 50, 0}}});
// The legs of Crouch with still more squash; only arms and wings differ, spread for balance.
const Pose Land = [] { Pose p = Crouch; p.squash = -.17f; return p; }().With({{ArmL, {10, 60, 0}}, {ArmR, {-20, 60, 0}}, {WingL, {0, -30, 30}}, {WingR, {0, -30, 30}}});

// Goes before Strike: the body shifts back by .10 and then ahead by .34, while the weapon arm
// comes down from 204 degrees, behind the head, to 104, just above level.
const Pose WindUp = Pose{{-.10f, 0, 0}, -12, -8, -.06f}.With({
    {Hips, {0, 0, -8}}, {Chest, {-12, 0, -26}}, {Head, {4, 0, 20}}, {ArmL, {52, 30, 0}}, {ForearmL, {44, 0, 0}}, {ArmR, {204, 26, 0}}, {ForearmR, {26, 0, 0}}, {Prop, {142, 10, 0}},
    {ThighL, {46, 8, 0}}, {ShinL, {40, 0, 0}}, {FootL, {-6, 0, 0}}, {ThighR, {6, 18, 0}}, {ShinR, {50, 0, 0}}, {FootR, {40, 0, 0}}, {CapeTop, {16, 0, 0}}, {WingL, {0, 40, 20}}, {WingR, {0, 40, 20}}});
// Thrust, Throw and Whirl are built on this pose, so a change to its trunk, legs or cape shows in
// them too, where they don't override it.
const Pose Strike = Pose{{.34f, 0, 0}, 14, 6, .08f, true, Shout}.With({
    {Hips, {0, 0, 4}}, {Chest, {20, 0, 20}}, {Head, {-24, 0, -42}}, {ArmL, {-66, 40, 0}}, {ForearmL, {34, 0, 0}}, {ArmR, {104, -6, 0}}, {ForearmR, {8, 0, 0}}, {Prop, {-4, 10, 0}},
    {ThighL, {78, 4, 0}}, {ShinL, {74, 0, 0}}, {FootL, {-14, 0, 0}}, {ThighR, {-58, 10, 0}}, {ShinR, {10, 0, 0}}, {FootR, {22, 0, 0}},
    {CapeTop, {26, 0, 0}}, {CapeEnd, {34, 0, 0}}, {WingL, {0, 20, 56}}, {WingR, {0, 20, 56}}});
const Pose BowDraw = Pose{{0, 0, 0}, -10, 4, .07f, true, Shout}.With({
    {Hips, {0, 0, -14}}, {Chest, {-6, 0, -26}}, {Head, {4, 0, 26}}, {ArmL, {98, 0, 18}}, {ForearmL, {2, 0, 0}}, {ArmR, {84, 42, 0}}, {ForearmR, {134, 0, 0}}, {Prop, {4, -6, 0}},
    {ThighL, {66, 10, 0}}, {ShinL, {44, 0, 0}}, {FootL, {-12, 0, 0}}, {ThighR, {-40, 18, 0}}, {ShinR, {14, 0, 0}}, {FootR, {50, 0, 0}}, {WingL, {0, 44, 6}}, {WingR, {0, 44, 6}}});

// quick blows: the left fist and the kick leave the weapon arm free for heavy ones
const Pose JabBack = Guard.With({{Chest, {4, 0, 16}}, {ArmL, {-30, 26, 0}}, {ForearmL, {112, 0, 0}}, {Head, {-6, 0, -26}}});
// side on, so that the viewer sees how far he reaches
const Pose Jab = [] { Pose p = Guard; p.shift = {.24f, 0, 0}; p.lean = 12; p.squash = .04f; p.face = Shout; return p; }().With({
    {Hips, {4, 0, -14}}, {Chest, {6, 0, -28}}, {Head, {-14, 0, 34}}, {ArmL, {138, 72, 0}}, {ForearmL, {2, 0, 0}}, {ArmR, {-46, 30, 0}}, {ForearmR, {96, 0, 0}},
    {ThighL, {70, 6, 0}}, {ShinL, {58, 0, 0}}, {FootL, {-8, 0, 0}}, {ThighR, {-48, 12, 0}}, {ShinR, {10, 0, 0}}, {FootR, {34, 0, 0}}, {CapeTop, {22, 0, 0}}});
// the other fist, with the weight of the hip behind it
const Pose CrossBack = Guard.With({{Hips, {4, 0, -10}}, {Chest, {4, 0, -30}}, {Head, {-6, 0, 14}}, {ArmL, {70, 30, 0}}, {ForearmL, {50, 0, 0}}, {ArmR, {-56, 26, 0}}, {ForearmR, {116, 0, 0}}, {Prop, {150, 14, 0}}});
// Takes the legs and cape of Jab and reaches further, .32 rather than .24. The chest twists from
// -30 in CrossBack to 38, and the head twists the other way to keep looking ahead.
const Pose Cross = [] { Pose p = Jab; p.shift.x = .32f; return p; }().With({{Hips, {4, 0, 10}}, {Chest, {12, 0, 38}}, {Head, {-16, 0, -54}}, {ArmL, {-20, 34, 0}}, {ForearmL, {104, 0, 0}}, {ArmR, {112, 10, 0}}, {ForearmR, {2, 0, 0}}, {Prop, {30, 6, 0}}});
const Pose CutBack = JabBack.With({{Chest, {0, 0, -30}}, {ArmR, {150, 50, 0}}, {ForearmR, {70, 0, 0}}, {Prop, {130, 20, 0}}});
// The same step and legs as Cross, but here the weapon leads: its swing goes from 130 in CutBack
// to -10, from above to slightly below level.
const Pose Cut = [] { Pose p = Jab; p.shift.x = .32f; return p; }().With({{Hips, {4, 0, 4}}, {Chest, {20, 0, 36}}, {Head, {-16, 0, -50}}, {ArmL, {-60, 44, 0}}, {ForearmL, {34, 0, 0}}, {ArmR, {114, 4, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {-10, 6, 0}}});
const Pose Kick = Pose{{.34f, 0, 0}, -34, 34, .06f, true, Shout}.With({
    {Chest, {8, 0, 8}}, {Head, {20, 0, -44}}, {ArmL, {-40, 40, 0}}, {ForearmL, {70, 0, 0}}, {ArmR, {-50, 44, 0}}, {ForearmR, {60, 0, 0}}, {Prop, {150, 20, 0}},
    {ThighL, {-26, 10, 0}}, {ShinL, {14, 0, 0}}, {FootL, {10, 0, 0}}, {ThighR, {70, 0, 0}}, {ShinR, {2, 0, 0}}, {FootR, {-10, 0, 0}}, {CapeTop, {20, 0, 0}}, {WingL, {0, 30, 30}}, {WingR, {0, 30, 30}}});
// Not as deep as Crouch, -.10 rather than -.14, with the weapon low behind him, from where Upper
// brings the arm up to 174 degrees.
const Pose UpperBack = [] { Pose p = Crouch; p.squash = -.10f; return p; }().With({{ArmR, {-60, 30, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {196, 10, 0}}, {ArmL, {40, 30, 0}}, {ForearmL, {70, 0, 0}}});
const Pose Upper = Pose{{.08f, 0, 0}, -8, 4, .12f, true, Shout}.With({
    {Chest, {-10, 0, 10}}, {Head, {-4, 0, -30}}, {ArmL, {-40, 46, 0}}, {ForearmL, {40, 0, 0}}, {ArmR, {174, 6, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {78, 0, 0}},
    {ThighL, {30, 8, 0}}, {ShinL, {16, 0, 0}}, {FootL, {0, 0, 0}}, {ThighR, {-24, 10, 0}}, {ShinR, {8, 0, 0}}, {FootR, {30, 0, 0}}, {CapeTop, {4, 0, 0}}, {CapeEnd, {-16, 0, 0}}, {WingL, {0, -30, 10}}, {WingR, {0, -30, 10}}});
// the other fist, from below
const Pose Uppercut = [] { Pose p = Jab; p.shift = {.10f, 0, 0}; p.lean = -6; p.squash = .12f; return p; }().With({
    {Hips, {4, 0, 0}}, {Chest, {-10, 0, -36}}, {Head, {-10, 0, 22}}, {ArmL, {166, 4, 0}}, {ForearmL, {16, 0, 0}}, {ArmR, {-52, 34, 0}}, {ForearmR, {92, 0, 0}}, {Prop, {160, 24, 0}},
    {ThighL, {22, 6, 0}}, {ShinL, {14, 0, 0}}, {FootL, {0, 0, 0}}, {ThighR, {-30, 12, 0}}, {ShinR, {20, 0, 0}}, {FootR, {44, 0, 0}}});
// in the air, all of him behind the weapon over his head
const Pose LungeUpBack = Rise.With({
    {Chest, {30, 0, -16}}, {Head, {-34, 0, -12}}, {ArmL, {60, 40, 0}}, {ForearmL, {60, 0, 0}}, {ArmR, {-58, 26, 0}}, {ForearmR, {50, 0, 0}}, {Prop, {196, 10, 0}},
    {ThighL, {100, 8, 0}}, {ShinL, {118, 0, 0}}, {ThighR, {76, 8, 0}}, {ShinR, {112, 0, 0}}});
const Pose LungeUp = Pose{{.02f, .12f, 0}, -4, 2, .16f, false, Shout}.With({
    {Chest, {-14, 0, 4}}, {Head, {-8, 0, -26}}, {ArmL, {-52, 40, 0}}, {ForearmL, {14, 0, 0}}, {ArmR, {176, 2, 0}}, {ForearmR, {2, 0, 0}}, {Prop, {84, 0, 0}},
    {ThighL, {6, 8, 0}}, {ShinL, {34, 0, 0}}, {FootL, {-50, 0, 0}}, {ThighR, {-34, 8, 0}}, {ShinR, {62, 0, 0}}, {FootR, {-54, 0, 0}}, {CapeTop, {6, 0, 0}}, {CapeEnd, {-18, 0, 0}}, {WingL, {0, -34, 8}}, {WingR, {0, -34, 8}}});
const Pose StompBack = Rise.With({{ArmR, {170, 20, 0}}, {ForearmR, {40, 0, 0}}, {Prop, {110, 0, 0}}, {ThighL, {110, 10, 0}}, {ShinL, {120, 0, 0}}, {ThighR, {96, 10, 0}}, {ShinR, {120, 0, 0}}});
// The weapon swing of -88 points almost straight down. As the pose isn't grounded, Stance leaves
// that angle alone rather than laying the weapon on the floor.
const Pose Stomp = Pose{{0, 0, 0}, 10, 4, .13f, false, Shout}.With({
    {Chest, {24, 0, 4}}, {Head, {16, 0, -10}}, {ArmL, {-30, 80, 0}}, {ForearmL, {20, 0, 0}}, {ArmR, {34, 4, 0}}, {ForearmR, {2, 0, 0}}, {Prop, {-88, 0, 0}},
    {ThighL, {12, 6, 0}}, {ShinL, {4, 0, 0}}, {FootL, {-40, 0, 0}}, {ThighR, {40, 10, 0}}, {ShinR, {96, 0, 0}}, {FootR, {-30, 0, 0}}, {CapeTop, {34, 0, 0}}, {CapeEnd, {34, 0, 0}}, {WingL, {0, 60, 0}}, {WingR, {0, 60, 0}}});
const Pose SweepBack = Crouch.With({{Chest, {26, 0, -40}}, {ArmR, {-70, 50, 0}}, {ForearmR, {30, 0, 0}}, {Prop, {176, 30, 0}}});
// Keeps the squash and the front leg of Crouch, so the blow stays low; only the rear leg is
// stretched.
const Pose Sweep = [] { Pose p = Crouch; p.shift = {.14f, 0, 0}; p.lean = 14; p.face = Shout; return p; }().With({
    {Chest, {36, 0, 34}}, {Head, {-34, 0, -40}}, {ArmL, {-50, 50, 0}}, {ArmR, {62, 10, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {-18, 16, 0}}, {ThighR, {-30, 30, 0}}, {ShinR, {20, 0, 0}}, {FootR, {40, 0, 0}}});
const Pose ThrustBack = WindUp.With({{ArmR, {-56, 20, 0}}, {ForearmR, {96, 0, 0}}, {Prop, {6, 0, 0}}, {Chest, {4, 0, -30}}});
// Forearm and weapon are at 0, so that arm and weapon make one line. More lean and squash than in
// Strike lengthen the reach.
const Pose Thrust = [] { Pose p = Strike; p.lean = 22; p.squash = .12f; return p; }().With({{ArmR, {96, -4, 0}}, {ForearmR, {0, 0, 0}}, {Prop, {0, 0, 0}}, {Chest, {12, 0, 40}}, {Head, {-26, 0, -56}}});

// struck in the belly: the back leads, head and limbs trail behind towards the attacker
const Pose Struck = Pose{{0, 0, 0}, -32, 18, .07f, false, Pain}.With({
    {Hips, {-10, 0, 0}}, {Chest, {38, 0, -20}}, {Head, {-14, 0, -24}}, {ArmL, {108, 20, 0}}, {ForearmL, {8, 0, 0}}, {ArmR, {-88, 44, 0}}, {ForearmR, {14, 0, 0}}, {Prop, {152, 30, 0}},
    {ThighL, {96, 8, 0}}, {ShinL, {6, 0, 0}}, {FootL, {-40, 0, 0}}, {ThighR, {62, 16, 0}}, {ShinR, {52, 0, 0}}, {FootR, {-44, 0, 0}},
    {CapeTop, {-8, 0, 0}}, {CapeEnd, {-24, 0, 0}}, {WingL, {0, 34, -30}}, {WingR, {0, 30, -10}}});
const Pose Tumbling = Struck.With({{ArmL, {120, 40, 0}}, {ThighL, {70, 16, 0}}, {ThighR, {40, 20, 0}}});
const Pose Flinch = Pose{{-.20f, 0, 0}, -20, 10, -.05f, true, Pain}.With({
    {Hips, {-8, 0, 0}}, {Chest, {48, 0, -20}}, {Head, {10, 0, -4}}, {ArmL, {72, 46, 0}}, {ForearmL, {20, 0, 0}}, {ArmR, {-64, 62, 0}}, {ForearmR, {24, 0, 0}}, {Prop, {150, 20, 0}},
    {ThighL, {58, 12, 0}}, {ShinL, {4, 0, 0}}, {FootL, {-24, 0, 0}}, {ThighR, {30, 18, 0}}, {ShinR, {70, 0, 0}}, {FootR, {40, 0, 0}},
    {CapeTop, {-6, 0, 0}}, {CapeEnd, {-20, 0, 0}}, {WingL, {0, 30, -20}}, {WingR, {0, 30, -10}}});

const Pose Shield = GuardLow.With({{Chest, {26, 0, -20}}, {Head, {6, 0, 0}}, {ArmL, {82, 10, 0}}, {ForearmL, {96, 0, -30}}, {ArmR, {74, 20, 0}}, {ForearmR, {104, 0, 30}}, {Prop, {86, 30, 0}}, {ThighL, {56, 12, 0}}, {ShinL, {78, 0, 0}}, {FootL, {22, 0, 0}}, {ThighR, {20, 18, 0}}, {ShinR, {74, 0, 0}}, {FootR, {54, 0, 0}}});
// The last value marks a rolling pose: Stance then measures the whole body and not just the soles,
// since back or head may be lowest.
const Pose Roll = Pose{{0, 0, 0}, 0, 0, -.08f, true, Calm, true}.With({
    {Chest, {52, 0, 0}}, {Head, {40, 0, 0}}, {ArmL, {84, 10, 0}}, {ForearmL, {104, 0, 0}}, {ArmR, {84, 10, 0}}, {ForearmR, {104, 0, 0}}, {Prop, {150, 0, 0}},
    {ThighL, {122, 8, 0}}, {ShinL, {134, 0, 0}}, {ThighR, {116, 8, 0}}, {ShinR, {134, 0, 0}}, {CapeTop, {-8, 0, 0}}, {CapeEnd, {-44, 0, 0}}, {WingL, {0, 70, 60}}, {WingR, {0, 70, 60}}});
const Pose Hang = Pose{{0, 0, 0}, 4, 0, .05f, false}.With({
    {Chest, {-6, 0, 10}}, {Head, {-18, 0, -14}}, {ArmL, {146, 4, 0}}, {ForearmL, {6, 0, 0}}, {ArmR, {-14, 28, 0}}, {ForearmR, {26, 0, 0}}, {Prop, {236, 10, 0}},
    {ThighL, {34, 6, 0}}, {ShinL, {46, 0, 0}}, {FootL, {-34, 0, 0}}, {ThighR, {-4, 8, 0}}, {ShinR, {34, 0, 0}}, {FootR, {-44, 0, 0}}, {CapeTop, {-6, 0, 0}}, {WingL, {0, -40, 30}}, {WingR, {0, -40, 30}}});
const Pose HangBack = [] { Pose p = Hang; p.lean = -4; return p; }().With({{ThighL, {50, 6, 0}}, {ThighR, {10, 8, 0}}, {ArmR, {4, 34, 0}}, {ForearmR, {40, 0, 0}}, {WingL, {0, 10, 20}}, {WingR, {0, 10, 20}}});
const Pose Reach = [] { Pose p = Jab; p.face = Calm; return p; }().With({{ArmL, {148, 62, 0}}, {ForearmL, {6, 0, 0}}, {ArmR, {-54, 36, 0}}, {ForearmR, {50, 0, 0}}, {Prop, {172, 20, 0}}, {Chest, {20, 0, -24}}, {Head, {-22, 0, 30}}});
const Pose Hold = Guard.With({{Chest, {-6, 0, -10}}, {ArmL, {104, 4, 0}}, {ForearmL, {20, 0, 0}}, {ArmR, {-10, 34, 0}}, {ForearmR, {90, 0, 0}}});
const Pose Throw = [] { Pose p = Strike; p.yaw = 20; return p; }().With({{ArmL, {92, -4, 0}}, {ForearmL, {6, 0, 0}}, {ArmR, {80, 14, 0}}, {ForearmR, {14, 0, 0}}, {Prop, {140, 30, 0}}});
// reels in a circle: forward, to one side, back, to the other
const Pose Dizzy = Pose{{.04f, 0, 0}, 8, 4, -.05f, true, Pain}.With({
    {Chest, {14, 0, 0}}, {Head, {-2, 0, -10}}, {ArmL, {30, 20, 0}}, {ForearmL, {24, 0, 0}}, {ArmR, {26, 22, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {-52, 30, 0}},
    {ThighL, {40, 14, 0}}, {ShinL, {46, 0, 0}}, {FootL, {6, 0, 0}}, {ThighR, {-6, 16, 0}}, {ShinR, {30, 0, 0}}, {FootR, {34, 0, 0}}, {WingL, {0, -50, 40}}, {WingR, {0, -50, 40}}});
const Pose DizzyBack = [] { Pose p = Dizzy; p.shift = {-.08f, 0, 0}; p.lean = -14; p.squash = 0; return p; }().With({
    {Chest, {-4, 0, 0}}, {Head, {-12, 0, -10}}, {ArmL, {64, 34, 0}}, {ArmR, {-20, 40, 0}}, {ThighL, {52, 14, 0}}, {ShinL, {34, 0, 0}}});
// This and DizzyRight share the same halfway pose; only the spread and twist of chest and head
// differ, with opposite signs, and lead him round the circle. Both need Dizzy and DizzyBack to be
// ready.
const Pose DizzyLeft = Mix(Dizzy, DizzyBack, .5f).With({{Chest, {4, 12, 10}}, {Head, {-4, 20, -10}}});
const Pose DizzyRight = Mix(Dizzy, DizzyBack, .5f).With({{Chest, {4, -12, -10}}, {Head, {-4, -20, -10}}});

const Pose CheerLow = Pose{{0, 0, 0}, 0, -18, -.08f}.With({
    {Chest, {16, 0, -8}}, {Head, {6, 0, -6}}, {ArmL, {20, 30, 0}}, {ForearmL, {110, 0, 0}}, {ArmR, {30, 24, 0}}, {ForearmR, {110, 0, 0}}, {Prop, {80, 0, 0}},
    {ThighL, {34, 16, 0}}, {ShinL, {56, 0, 0}}, {FootL, {22, 0, 14}}, {ThighR, {24, 18, 0}}, {ShinR, {56, 0, 0}}, {FootR, {32, 0, 14}}, {CapeTop, {8, 0, 0}}, {WingL, {0, -30, 20}}, {WingR, {0, -30, 20}}});
const Pose Cheer = Pose{{0, 0, 0}, 0, -22, .06f, true, Shout}.With({
    {Chest, {-12, 4, -6}}, {Head, {-12, -6, -6}}, {ArmL, {-8, 62, 0}}, {ForearmL, {106, 0, -84}}, {ArmR, {176, 22, 0}}, {ForearmR, {6, 0, 0}}, {Prop, {92, 0, 0}},
    {ThighL, {8, 24, 0}}, {ShinL, {8, 0, 0}}, {FootL, {0, -20, 22}}, {ThighR, {2, 22, 0}}, {ShinR, {10, 0, 0}}, {FootR, {8, -20, 22}},
    {CapeTop, {22, 0, 0}}, {CapeEnd, {14, 0, 0}}, {WingL, {0, 26, 4}}, {WingR, {0, 26, 4}}});
const Pose Beaten = Pose{{0, 0, 0}, 12, -18, -.08f, true, Pain}.With({
    {Chest, {40, 0, 0}}, {Head, {36, 0, 0}}, {ArmL, {34, 8, 0}}, {ForearmL, {10, 0, 0}}, {ArmR, {34, 8, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {-70, 10, 0}},
    {ThighL, {20, 10, 0}}, {ShinL, {40, 0, 0}}, {FootL, {20, 0, 0}}, {ThighR, {16, 12, 0}}, {ShinR, {40, 0, 0}}, {FootR, {24, 0, 0}}, {WingL, {0, -50, 60}}, {WingR, {0, -50, 60}}});
// turned to the viewer, so that his face is seen
const Pose Sulk = Pose{{0, 0, 0}, 4, -22, -.03f, true, Pain}.With({
    {Chest, {22, 0, -4}}, {Head, {-6, 8, -6}}, {ArmL, {22, 8, 0}}, {ForearmL, {12, 0, 0}}, {ArmR, {20, 12, 0}}, {ForearmR, {10, 0, 0}}, {Prop, {-74, 14, 0}},
    {ThighL, {14, 12, 0}}, {ShinL, {20, 0, 0}}, {FootL, {6, -16, 10}}, {ThighR, {6, 14, 0}}, {ShinR, {16, 0, 0}}, {FootR, {10, -16, 12}}, {WingL, {0, -50, 50}}, {WingR, {0, -50, 50}}});
// SulkLeft and SulkRight change only the head of this pose, so the body keeps still while he looks
// about.
const Pose SulkLow = [] { Pose p = Sulk; p.squash = -.07f; return p; }().With({{Chest, {28, 0, -4}}, {Head, {2, 12, -6}}, {ArmL, {28, 6, 0}}, {ArmR, {26, 10, 0}}});
const Pose SulkLeft = SulkLow.With({{Head, {2, 8, 22}}});
const Pose SulkRight = SulkLow.With({{Head, {2, 8, -34}}});
const Pose Whirl = Strike.With({{ArmL, {20, 92, 0}}, {ForearmL, {4, 0, 0}}, {ArmR, {20, 92, 0}}, {ForearmR, {4, 0, 0}}, {Prop, {0, 60, 0}}, {ThighL, {40, 14, 0}}, {ThighR, {10, 20, 0}}, {ShinR, {40, 0, 0}}});
const Pose Charge = Guard.With({{Chest, {-14, 0, 0}}, {Head, {-20, 0, -10}}, {ArmL, {30, 50, 0}}, {ForearmL, {60, 0, 0}}, {ArmR, {160, 30, 0}}, {ForearmR, {20, 0, 0}}, {Prop, {90, 0, 0}}, {CapeTop, {40, 0, 0}}, {CapeEnd, {30, 0, 0}}, {WingL, {0, 40, 0}}, {WingR, {0, 40, 0}}});
// clang-format on

Pose OtherLeg(const Pose& pose) {
    Pose other = pose;
    // Only left bones are listed, as each round fills both sides. It reads from pose and writes to
    // other, so neither leg is lost while they change places.
    for (int bone : {ArmL, ForearmL, ThighL, ShinL, FootL}) {
        other.turn[size_t(bone)] = pose.turn[size_t(MirrorOf(bone))];
        other.turn[size_t(MirrorOf(bone))] = pose.turn[size_t(bone)];
    }
    // The chest must twist against the legs, so its sign turns with them. The head gets a fixed
    // twist, and the weapon keeps its turn.
    other.turn[Chest].twist = -pose.turn[Chest].twist;
    other.turn[Head].twist = 6;
    return other;
}

Pose WeaponBehind(Pose pose) {
    // A quarter of the swing is left, so the arm still moves a little as he runs: Stride's 58
    // becomes 14.5 - 46 = -31.5.
    pose.turn[ArmR] = {pose.turn[ArmR].swing * .25f - 46, 24, 0};
    pose.turn[ForearmR] = {36, 0, 0};
    // 180 would be straight back; 186 lets the tip hang slightly.
    pose.turn[Prop] = {186, 0, 0};
    return pose;
}

Pose Mix(const Pose& a, const Pose& b, float part) {
    auto mix = [part](float from, float to) { return from + (to - from) * part; };
    // What can't be blended, such as the face, grounded and rolls, comes from one of the two: from
    // a up to .3, then from b. So a new expression shows well before the movement is complete. The
    // blended fields are overwritten below.
    Pose result = part < 0.3f ? a : b;
    result.shift = glm::mix(a.shift, b.shift, part);
    result.lean = mix(a.lean, b.lean);
    result.yaw = mix(a.yaw, b.yaw);
    result.squash = mix(a.squash, b.squash);
    result.size = mix(a.size, b.size);
    // Angles are mixed as plain numbers and don't look for the shorter way round: halfway from 204
    // to 104 is 154. Poses that follow each other should therefore count their angles in the same
    // direction. The lower limit keeps a bone's size above 0.
    for (size_t i = 0; i < BoneCount; ++i) {
        const Turn &from = a.turn[i], &to = b.turn[i];
        result.turn[i] = {mix(from.swing, to.swing), mix(from.spread, to.spread), mix(from.twist, to.twist),
            std::max(mix(from.size, to.size), .001f)};
    }
    return result;
}

// Works out both legs from where the feet should be, measured from the hip in leg lengths. For way
// 0 and height .9 the knee bends 51.7 degrees and the thigh swings 24.8 forward, which brings the
// foot right below the hip again.
Pose Standing(Pose pose, float ahead, float behind, float height) {
    constexpr float Thigh = .52f, Shin = .48f;  // of a leg
    // The legs hang on a tilted trunk. This is added to each thigh, so that the feet end up in the
    // same place however far he leans.
    const float tilt = pose.lean + pose.turn[Hips].swing;
    for (auto [thigh, way] : {std::pair{ThighL, ahead}, {ThighR, -behind}}) {
        // Just short of the full length of 1, so acos gets a value it can take and the knee keeps
        // a slight bend. A foot too far away is reached for, but not touched. A reach of 0 would
        // divide by 0 below.
        const float reach = std::min(std::hypot(way, height), .998f);
        // The law of cosines, with 0 for a straight leg.
        const float knee = std::acos((reach * reach - Thigh * Thigh - Shin * Shin) / (2 * Thigh * Shin));
        const float hip = std::atan2(way, height) + std::asin(Shin * std::sin(knee) / reach);
        pose.turn[size_t(thigh)] = {glm::degrees(hip) + tilt, 10, 0};
        // Relies on shin and foot following their thigh in the list of bones.
        pose.turn[size_t(thigh + 1)] = {glm::degrees(knee), 0, 0};
        // Undoes what thigh and shin have turned, so the sole stays level: in the example above,
        // 51.7 - 24.8 = 26.9 degrees.
        pose.turn[size_t(thigh + 2)] = {glm::degrees(knee - hip), 0, 0};
    }
    return pose;
}

}  // namespace poses

// Compares floats exactly, which works for poses that took these values over unchanged. It looks
// only at the weapon arm and the bow of the chest, so poses that differ elsewhere count as alike.
bool IsLike(const Pose& pose, const Pose& other) {
    const Turn &a = pose.turn[ArmR], &b = other.turn[ArmR];
    return a.swing == b.swing && a.spread == b.spread && pose.turn[Chest].swing == other.turn[Chest].swing;
}

bool IsGuard(const Pose& pose) { return IsLike(pose, poses::Guard) || IsLike(pose, poses::GuardLow); }

int ParentOfJoint(int joint) {
    // Whole is the root and carries Trunk; these two aren't bones of a Pose, so they are handled
    // before ParentOf is asked. Prop hangs on Trunk rather than on the hand, which is why TurnBone
    // gives it a place seen from there.
    if (joint == Whole) return -1;
    if (joint == Trunk) return Whole;
    if (joint == Hips || joint == Prop) return Trunk;  // weapons aim by themselves
    return ParentOf(joint);
}

// What hangs on a bone, seen from its joint.
static const std::vector<vec3>& PointsOf(const Fighter& fighter, int bone) {
    // Building a mesh is slow and a pose asks for points again and again, so they are kept for
    // each fighter. The name alone is the key: parts changed later under the same name would still
    // give the old points.
    static std::map<std::string, std::array<std::vector<vec3>, BoneCount>> known;
    auto [found, isNew] = known.try_emplace(fighter.name);
    if (isNew) {
        for (const Vertex& v : BuildMesh(fighter.parts, fighter.joints, MirrorOf, .5f).vertices) {
            // A vertex between two bones counts only for the one with more weight. Its place is
            // then stored relative to that bone's joint, ready to be multiplied by the bone's
            // matrix.
            const int nearest = v.blend < 128 ? v.bone : v.bone2;
            found->second[size_t(nearest)].push_back(v.pos - fighter.joints[size_t(nearest)]);
        }
    }
    return found->second[size_t(bone)];
}

namespace {

constexpr vec3 X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);
quat Turned(float degrees, vec3 axis) { return glm::angleAxis(glm::radians(degrees), axis); }

// Works out where everything is in a pose.
class Stance {
public:
    Stance(const Fighter& fighter, const Pose& pose) : fighter(fighter), pose(pose) {
        // Squash makes up for height with width: at .12 he is 1.12 times as tall and .928 as wide.
        const float thin = 1 - pose.squash * .6f, size = fighter.build.scale * pose.size;
        joints[Whole].scale = vec3(thin, 1 + pose.squash, thin) * size;
        joints[Trunk].rotation = Turned(pose.yaw, Y) * Turned(pose.lean, X);
        // In rising order, because TurnBone needs the finished matrix of the parent. A bone
        // therefore has to come after its parent in the list.
        for (int bone = 0; bone < BoneCount; ++bone) TurnBone(bone);
        // Turned first, then scaled, as the joints Whole and Trunk do it. The position is missing
        // on purpose: heights measured with this matrix are what the position is worked out from.
        whole = glm::scale(mat4(1), joints[Whole].scale) * glm::mat4_cast(joints[Trunk].rotation);
        float height = fighter.joints[Hips].y * size;
        if (pose.grounded || pose.rolls) {
            // If the lowest point is at -.95, he is raised by .95 and it rests at 0. The weapon
            // comes after, as it needs this height and mustn't change it.
            height = -LowestOfBody();
            LayDownWeapon(height);
        }
        // He faces along z, so the first value of shift moves him forward there. Its y is added
        // after the floor has been found and lifts him off it.
        joints[Whole].position = vec3(0, pose.shift.y + height, pose.shift.x);
    }

    std::array<JointTurn, JointCount> joints;

private:
    void TurnBone(int bone) {
        const Turn& turn = pose.turn[size_t(bone)];
        JointTurn& joint = joints[size_t(bone)];
        const int parent = ParentOf(bone);
        // Decides the sign of swing, so that a positive one bends trunk and head forward, folds
        // the shin backward, and lifts an arm or thigh forward. It depends on the order of the
        // bones.
        const bool bowsForward = bone <= Head || bone == ShinL || bone == ShinR || bone >= CapeTop;
        // Middle bones and the first bone of each pair get 1, the second gets -1. So the same
        // spread for both arms moves each away from the body.
        const float side = bone == MirrorOf(bone) || MirrorOf(bone) > bone ? 1.f : -1.f;
        if (parent >= 0) joint.position = fighter.joints[size_t(bone)] - fighter.joints[size_t(parent)];
        joint.rotation = Turned(bowsForward ? turn.swing : -turn.swing, X) * Turned(turn.spread * side, Z) *
                         Turned(turn.twist * side, Y);
        joint.scale = vec3(turn.size);
        if (bone >= EyesOpen) {  // parts of the face not worn now shrink to nothing
            // One entry for each bone from EyesOpen on, in their order. Calm shows the first and
            // third, Shout the first and fourth, Pain the second and fourth.
            const bool isWorn[] = {pose.face != Pain, pose.face == Pain, pose.face == Calm, pose.face != Calm};
            // Very small rather than 0, since a matrix with a scale of 0 can't be inverted.
            if (!isWorn[bone - EyesOpen]) joint.scale = vec3(.001f);
        }
        const mat4 local = PlaceOf(joint.position, joint.rotation, turn.size);
        // Includes the size of the parent, so what hangs on an enlarged bone grows and moves out
        // with it.
        places[size_t(bone)] = parent < 0 ? local : places[size_t(parent)] * local;
        if (bone == Prop) {
            // The arm decides where the weapon is, but not where it points: the place is read from
            // the chain of bones, then the rotation is replaced by the aim. The matrix in places
            // keeps the old rotation, so LayDownWeapon builds its own.
            joint.position = vec3(places[Prop][3]);
            joint.rotation = AimOf(turn.swing) * Turned(turn.twist, Z);
        }
    }

    static mat4 PlaceOf(vec3 position, quat rotation, float size) {
        // Read from the right: a point is scaled, turned about the joint and then moved to it.
        return glm::scale(glm::translate(mat4(1), position) * glm::mat4_cast(rotation), vec3(size));
    }

    // Of the weapon: swing 0 forward, 90 up, 180 back; spread towards the viewer.
    quat AimOf(float swing) const { return Turned(-pose.turn[Prop].spread, Y) * Turned(-swing, X); }

    float LowestOf(int bone, const mat4& place) const {
        // Starts above anything a body reaches downwards, so a bone without points never counts as
        // the lowest.
        float lowest = 9;
        for (vec3 point : PointsOf(fighter, bone)) lowest = std::min(lowest, (whole * place * vec4(point, 1)).y);
        return lowest;
    }

    float LowestOfBody() const {
        float lowest = 9;
        for (int foot : {FootL, FootR})
            for (float z : {-.09f, .20f})
                lowest = std::min(lowest, (whole * places[size_t(foot)] * vec4(0, -.12f, z, 1)).y);
        // The condition on rolls skips the whole loop for other poses. Weapon and end of the cape
        // are left out, or they would hold the body up off the floor.
        for (int bone = Hips; bone < EyesOpen && pose.rolls; ++bone)
            if (bone != Prop && bone != CapeEnd) lowest = std::min(lowest, LowestOf(bone, places[size_t(bone)]));
        return lowest;
    }

    // On the floor rather than into it.
    void LayDownWeapon(float height) {
        const Turn& turn = pose.turn[Prop];
        const auto lowestAt = [&](float swing) {
            return LowestOf(Prop, PlaceOf(joints[Prop].position, AimOf(swing), turn.size));
        };
        float swing = turn.swing;
        // Turns the weapon by 2 degrees at a time, whichever way lifts its lowest point, until
        // that is on the floor. It stops after 45 steps, so the aim moves by 90 degrees at most. A
        // weapon already clear of the floor keeps its swing.
        for (int i = 0; i < 45 && lowestAt(swing) + height < 0; ++i)
            swing += lowestAt(swing + 2) > lowestAt(swing - 2) ? 2.f : -2.f;
        joints[Prop].rotation = AimOf(swing) * Turned(turn.twist, Z);
    }

    const Fighter& fighter;
    // Only references are kept, so fighter and pose have to outlive the Stance. JointsOf uses it
    // within one expression and hands out the joints by value.
    const Pose& pose;
    std::array<mat4, BoneCount> places;  // seen from the trunk
    mat4 whole;
};

}  // namespace

std::array<JointTurn, JointCount> JointsOf(const Fighter& fighter, const Pose& pose) {
    return Stance(fighter, pose).joints;
}

}  // namespace vorlan::art
