#pragma once

#include "programs/art/Shape.h"

namespace vorlan::art {

// The bones that all fighters share.
enum Bone {
    Hips,
    Chest,
    Head,
    ArmL,
    ForearmL,
    HandL,
    ArmR,
    ForearmR,
    HandR,
    ThighL,
    ShinL,
    FootL,
    ThighR,
    ShinR,
    FootR,
    Prop,
    CapeTop,
    CapeEnd,
    WingL,
    WingR,
    Crest,
    EyesOpen,
    EyesShut,
    MouthShut,
    MouthOpen,
    BoneCount
};  // the last four only switch parts of the face on and off
int ParentOf(int bone);
int MirrorOf(int bone);

}  // namespace vorlan::art
