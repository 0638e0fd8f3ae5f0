/*
 * Builds a small round owl whose arms serve as wings and whose CapeTop bone carries the tail
 * feathers. MakeOwl starts from the usual joints, sets most of them by hand relative to the hips,
 * and adds parts, pose function and a single move. The parts are written in the coordinates of
 * their bones and never look at the joints, so the two have to be changed together. The pose
 * function replaces the limbs of an incoming pose with a wing beat, and keeps the bird off the
 * ground in all cases.
 */
#include "programs/art/Fighters.h"

#include <cmath>

namespace vorlan::art {

// ---- Owl: Athena's, as round as a ball; its arms are wings ----
static Parts OwlsParts() {
    Parts feathers;
    for (int i = 0; i < 5; ++i) {  // fingers of the wing, from its tip to the body
        const float part = float(i) / 4;
        // The first three feathers follow the forearm and the last two the upper arm, so the fan
        // folds with the wing. From tip to body they tilt from -14 to -60 degrees and shorten from
        // .20 to .16.
        feathers.push_back(Ball(i < 3 ? ForearmL : ArmL, i < 3 ? Hair : Leather,
            i < 3 ? vec3(0, -.24f + .07f * float(i), -.02f - .10f * part) : vec3(0, -.10f + .09f * float(i - 3), -.13f),
            {.026f, .20f - .04f * part, .066f}, {-14 - 46 * part, 0, 0})
                .Segments(7, 5)
                .Mirrored());
    }
    // Three tail feathers: the outer two sit .078 to either side and tilt by about 21 degrees,
    // behind a middle one in another colour.
    for (float roll : {-26.f, 0.f, 26.f})
        feathers.push_back(Ball(
            CapeTop, roll == 0 ? Leather : Hair, {roll * .003f, -.12f, -.03f}, {.062f, .15f, .022f}, {0, 0, roll * .8f})
                .Segments(7, 5));
    for (int toe = -1; toe <= 1; ++toe)
        feathers.push_back(
            Ball(FootL, Accent, {.034f * float(toe), -.03f, .035f}, {.022f, .020f, .058f}, {16, 16 * float(toe), 0})
                .Segments(5, 4)
                .Mirrored());
    // The eyes are stacked by depth, glow at z = .200, ink at .234 and glint at .254, so that none
    // swallows the next. The glints are placed one by one instead of mirrored: both are shifted
    // towards negative x, as if one light fell on both eyes.
    return Join({feathers,
        {
            Ball(Hips, Leather, {0, .13f, 0}, {.235f, .270f, .215f}, {}, .95f).Segments(13, 9),
            Ball(Hips, Pale, {0, .095f, .080f}, {.182f, .215f, .160f}).Segments(12, 8),
            Ball(Head, Leather, {0, .11f, 0}, {.262f, .215f, .225f}, {}, .92f).Segments(14, 9),
            // face: two pale discs, huge eyes, tufts like eyebrows
            Ball(Head, Pale, {.108f, .115f, .145f}, {.138f, .142f, .085f}, {0, 24, 0})
                .Segments(12, 6)
                .Mirrored()
                .Line(.5f),
            Ball(EyesOpen, Glow, {.112f, .118f, .200f}, {.092f, .098f, .046f}, {0, 22, 0})
                .Segments(11, 6)
                .Mirrored()
                .Line(0),
            Ball(EyesOpen, Ink, {.108f, .118f, .234f}, {.054f, .062f, .024f}, {0, 16, 0})
                .Segments(9, 5)
                .Mirrored()
                .Line(0),
            Ball(EyesOpen, White, {.090f, .142f, .254f}, {.017f, .019f, .008f}).Segments(5, 3).Line(0),
            Ball(EyesOpen, White, {-.124f, .142f, .252f}, {.017f, .019f, .008f}).Segments(5, 3).Line(0),
            Tube(EyesShut, Ink, {.112f, .118f, .226f},
                {{{.065f, .045f, -.022f}, .013f, .013f}, {{-.034f, 0, .006f}, .016f, .016f},
                    {{.065f, -.045f, -.022f}, .013f, .013f}})
                .Segments(5, 2)
                .Mirrored()
                .Line(0),
            Loft(Head, Accent, {0, .085f, .225f},
                {{{0, .045f, -.01f}, .016f, .014f}, {{0, .01f, .015f}, .040f, .034f},
                    {{0, -.075f, .040f}, .003f, .003f}})
                .Segments(7, 3)
                .Line(.6f),
            Loft(Head, Hair, {.130f, .245f, .075f},
                {{{-.05f, -.05f, .03f}, .040f, .030f}, {{0, 0, 0}, .058f, .046f}, {{.07f, .085f, -.02f}, .034f, .030f},
                    {{.115f, .185f, -.04f}, .003f, .003f}})
                .Segments(7, 4)
                .Mirrored(),
            Loft(ArmL, Leather, {},
                {{{-.02f, .05f, 0}, .02f, .03f}, {{0, .0f, 0}, .050f, .085f}, {{0, -.16f, -.01f}, .046f, .105f},
                    {{0, -.30f, -.02f}, .038f, .090f}, {{0, -.42f, -.03f}, .008f, .02f}})
                .Bending(ForearmL)
                .Segments(8, 5)
                .Mirrored(),
            Ball(FootL, Accent, {0, .0f, .0f}, {.030f, .050f, .030f}).Segments(6, 4).Mirrored(),
            // her colour round its neck
            Loft(Hips, Cloth2, {0, .325f, .005f},
                {{{0, -.025f, 0}, .15f, .13f}, {{0, -.018f, 0}, .208f, .188f}, {{0, .018f, 0}, .208f, .188f},
                    {{0, .025f, 0}, .15f, .13f}})
                .Segments(12, 3),
            Ball(Hips, Accent, {0, .295f, .200f}, {.040f, .042f, .024f}).Segments(8, 4),
        }});
}

// It never stands: wings up and down by turns, a hand's breadth above the ground. A blow is a peck.
static Pose InTheWayOfOwl(Pose pose) {
    // A reference and not a copy, so everything wanted from the old limbs is read before the first
    // With replaces them.
    const auto& was = pose.turn;
    // A shout counts as a peck only on the ground; in the air the wings go on beating.
    const bool isLow = IsLike(pose, poses::GuardLow), pecks = pose.face == Shout && pose.grounded;
    // A right arm raised past 140 is taken for the start of a blow, and the body leans back for
    // it.
    const bool gathers = pose.turn[ArmR].swing > 140 && !pecks;
    const float stride = std::abs(was[ThighL].swing - was[ThighR].swing);
    // 1 is wings up, 0 wings down. Guard gives 1 and GuardLow 0, so an idle that changes between
    // them flaps; other poses on the ground keep .15 unless the stride is over 100.
    const float beat = isLow ? 0 : stride > 100 || !pose.grounded ? 1 : IsLike(pose, poses::Guard) ? 1 : .15f;
    const bool isHurt = pose.face == Pain;
    // Wings down stand at 42, wings up at 42 + 86 = 128, and most grounded poses near 55.
    const float wing = pecks ? 60 : isHurt ? 110 : 42 + 86 * beat;
    // A roll tucks wings and legs in and leaves early, since the beat worked out above would open
    // them again. The height is set here, not added to.
    if (pose.rolls) {
        pose.grounded = pose.rolls = false;
        pose.shift.y = .3f;
        pose = pose.With({{Chest, {}}, {Head, {20, 0, 0}}, {ArmL, {0, 4, 0}}, {ForearmL, {}}, {ThighL, {60, 0, 0}},
            {ThighR, {60, 0, 0}}});
        return pose;
    }
    // Has to come before the limbs and the head, which both work from the new lean.
    pose.lean = isHurt ? pose.lean : pecks ? 52 : gathers ? -26 : pose.lean * .8f + 4;
    // Adding 3 to a left bone gives the right one, so this depends on how the bones are numbered.
    // Both sides get the same angles.
    for (int side : {0, 3})
        pose = pose.With({{ArmL + side, {pecks ? -40.f : 0, wing, pecks ? 30.f : 74 * beat}},
            {ForearmL + side, {0, beat > .5f ? 14.f : -26.f, 0}},
            {ThighL + side, {pecks ? -30.f : 20 - pose.lean * .5f, 4, 0}}, {ShinL + side, {}}, {FootL + side, {}}});
    // The head takes back nine tenths of the lean to look ahead: a lean of 10 becomes 12, and the
    // head gets -10.8. In a peck it takes back only a fifth of 52, so the beak goes down with the
    // body.
    pose = pose.With({{Hips, {}}, {Chest, {}}, {Head, {isHurt ? 0 : -pose.lean * (pecks ? .2f : .9f), 0, -8}},
        {CapeTop, {40 * beat, 0, 0}}});
    // The body sinks as the wings rise, .12 up with a full beat and .20 with none, which makes it
    // bob.
    pose.shift.y += pecks ? .04f : .20f - .08f * beat;
    pose.grounded = false;
    return pose;
}

Fighter MakeOwl() {
    using namespace poses;
    // Two palettes for the same mesh. Parts name a colour by its slot, so both rows must keep the
    // order given below.
    Fighter f = {"owl", {.5f, .6f, .8f, .8f, .92f}, .40f, {},
        // skin, blush, hair, cloth, cloth2, accent, metal, leather, white, ink, glow, pale
        {{{Rgb(0x9a6a4a), Rgb(0xe88a76), Rgb(0x6e3f30), Rgb(0xfff4e0), Rgb(0x7a46d6), Rgb(0xffb52e, .5f),
              Rgb(0xf0b24a, 1), Rgb(0xa8714a), Rgb(0xffffff), Rgb(0x241a38), Rgb(0xffdf3f, 2), Rgb(0xfff0d8)},
            {Rgb(0xb9c6e4), Rgb(0xff9a7a), Rgb(0x7f8fc0), Rgb(0xffffff), Rgb(0xff7a4a), Rgb(0xffb52e, .5f),
                Rgb(0xa9bcd8, 1), Rgb(0xc3cfee), Rgb(0xffffff), Rgb(0x1c1a30), Rgb(0xffd84a, 2), Rgb(0xffffff)}}},
        {}};
    f.joints = JointsOf(f.build);
    std::vector<vec3>& j = f.joints;
    // The other joints placed here are measured from the hips, directly or through one another, so
    // this height moves the whole bird.
    j[Hips] = {0, .42f, 0};
    j[Chest] = j[Hips] + vec3(0, .10f, 0);
    j[Head] = j[Hips] + vec3(0, .36f, .01f);
    j[ArmL] = j[Hips] + vec3(.215f, .24f, -.01f);
    j[ForearmL] = j[ArmL] + vec3(0, -.20f, 0);
    j[HandL] = j[ForearmL] + vec3(0, -.20f, 0);
    j[ThighL] = j[Hips] + vec3(.085f, -.08f, .02f);
    j[ShinL] = j[ThighL] + vec3(0, -.05f, 0);
    j[FootL] = j[ThighL] + vec3(0, -.11f, .02f);
    // Runs after the left side is finished, because it copies those positions with x turned round.
    for (int bone : {ArmL, ForearmL, HandL, ThighL, ShinL, FootL})
        j[size_t(MirrorOf(bone))] = j[size_t(bone)] * vec3(-1, 1, 1);
    j[CapeTop] = j[Hips] + vec3(0, -.02f, -.17f);
    // The face bones share the head's joint, so eyes and beak pieces use the same coordinates as
    // the head.
    for (int face : {EyesOpen, EyesShut, MouthShut, MouthOpen}) j[size_t(face)] = j[Head];
    f.parts = OwlsParts();
    f.carry = InTheWayOfOwl;
    f.moves = {{"Peck", {UpperBack, Jab}}};
    return f;
}

}  // namespace vorlan::art
