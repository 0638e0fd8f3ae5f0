/*
 * Turns the states in a fighter's JSON files into pose clips. MakeClips reads them, KeysOf finds
 * keys by name among the fighter's moves and the shared table or builds them round the ticks that
 * strike, and Clip::Sample eases between neighbouring keys. Times become seconds on reading, at 60
 * ticks to the second, but the shared table holds parts of a length until KeysOf stretches them.
 * Carry goes onto a pose once: in AttackKeys for blows, in KeysOf for the rest.
 */
#include "programs/art/Clips.h"

#include "base/Files.h"
#include "base/Json.h"
#include "programs/art/Fighters.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <stdexcept>

namespace vorlan::art {
namespace {

using namespace poses;

struct State {
    std::string name, clip;
    float length = 1;                    // seconds
    float strikeFrom = 0, strikeTo = 0;  // of the attack
    vec2 reach{1, 0};                    // where it strikes
    bool isAttack = false, isInAir = false;
    bool isHeld = false;   // as long as a button is
    bool gathers = false;  // for a blow that follows
    bool follows = false;  // something that has gathered for it
};

}  // namespace

// The clip takes the state's name unless the file gives another, but KeysOf still chooses by the
// name. 30 ticks make a length of .5.
static State ReadState(const JsonPlace& place) {
    State state;
    state.name = state.clip = place.At("name").Text();
    if (place.Has("clip")) state.clip = place.At("clip").Text();
    state.length = float(place.At("ticks").Number()) / 60;
    state.isInAir = place.Has("on") && std::string(place.At("on").Text()) == "Air";
    // Only the first way in counts: if it has a "from", the state starts from the gathered pose
    // and not from guard.
    state.follows = place.Has("enter") && place.At("enter").At(0).Has("from");
    state.isHeld = place.Has("until");
    state.gathers = !state.isHeld && place.Has("type") && std::string(place.At("type").Text()) == "SpecialAttackCharge";
    if (!place.Has("attack")) return state;
    JsonPlace attack = place.At("attack");
    if (attack.Has("frames")) {
        state.isAttack = true;
        state.strikeFrom = float(attack.At("frames").At(0).Number()) / 60;
        state.strikeTo = float(attack.At("frames").At(1).Number()) / 60;
    }
    // Boxes are read after the plain frames and override them. The span runs from the first box's
    // start to the last one's end, so they must stand in order of time: 6 to 8 and 12 to 15 give
    // .1 to .25.
    if (attack.Has("AttackBox")) {
        JsonPlace boxes = attack.At("AttackBox");
        state.isAttack = true;
        state.strikeFrom = float(boxes.At(0).At("FrameData").At("StartFrame").Number()) / 60;
        state.strikeTo = float(boxes.At(boxes.Array().size() - 1).At("FrameData").At("EndFrame").Number()) / 60;
    }
    if (attack.Has("General") && attack.At("General").Has("CreateOnFrame")) {  // lets go of it, and looks after it
        // This sets the times but not isAttack: without frames or boxes the state still goes to
        // GestureKeys, which ignores them.
        state.strikeFrom = float(attack.At("General").At("CreateOnFrame").Number()) / 60;
        state.strikeTo = state.strikeFrom + .07f;
    }
    if (attack.Has("offset")) ReadJson(attack.At("offset"), *reinterpret_cast<std::array<float, 2>*>(&state.reach));
    return state;
}

// Goes from the particular to the general: the fighter's own move, the table by name, then the
// direction of the reach. An unlisted attack that reaches {.3, -.7} is a sweep on the ground and a
// stomp in the air; {.3, .7} gives the upper blow.
static Blow BlowOf(const Fighter& fighter, const State& state) {
    const std::map<std::string, Blow>& own = fighter.moves;
    static const std::map<std::string, Blow> known = {
        {"Jab1", {JabBack, Jab}},
        {"Jab2", {ThrustBack, Thrust}},
        {"Jab3", {JabBack, Kick}},
        {"Grab", {JabBack, Reach}},
        {"SpecialSide", {Crouch, Thrust}},
        {"AttackUp", {JabBack, Uppercut}},
        {"AirUp", {LungeUpBack, LungeUp}},
        {"SpecialUp", {Crouch, Leap}},
        {"HeavyDown", {SweepBack, Sweep}},
    };
    if (auto found = own.find(state.name); found != own.end()) return found->second;
    if (auto found = known.find(state.name); found != known.end()) return found->second;
    if (state.reach.y <= -.5f) return state.isInAir ? Blow{StompBack, Stomp} : Blow{SweepBack, Sweep};
    if (state.reach.y >= .6f) return {UpperBack, Upper};
    return {WindUp, Strike};
}

static Pose Carry(const Fighter& fighter, const Pose& pose) { return fighter.carry ? fighter.carry(pose) : pose; }

// The weapon speeds up all the way, and is where it strikes on the tick that strikes.
static std::vector<Key> AttackKeys(const Fighter& fighter, const State& state) {
    Blow blow = BlowOf(fighter, state);
    blow.gather.grounded &= !state.isInAir;
    blow.strike.grounded &= !state.isInAir;
    blow.gather = Carry(fighter, blow.gather);
    blow.strike = Carry(fighter, blow.strike);
    const Pose ready = Carry(fighter, state.isInAir ? Fall : Guard);
    // A strike at tick 12 gives hit .2 and swing .067, so he is gathered at .133. One at tick 3
    // gives .05 and .02, so he is gathered at .03, still after the first key.
    const float hit = std::max(state.strikeFrom, .05f), swing = std::min(.067f, hit * .4f);
    // He stays in the blow a little after the last striking tick: .25 becomes .29. The state must
    // last at least .04 beyond the hit, because clamp needs its lower bound not to exceed the
    // upper.
    const float held = std::clamp(state.strikeTo + .04f, hit + .02f, state.length - .02f);
    if (blow.turns > 0) {
        // The whole turns pass at an even speed between hit and held. The key .001 later has the
        // same heading without them, so that he does not unwind them on the way back to ready.
        Pose turned = blow.strike;
        turned.yaw += 360 * float(blow.turns);
        return {{0, ready}, {std::max(hit - swing, .02f), blow.gather, Snap}, {hit, blow.strike, Fling},
            {held, turned, Steady}, {held + .001f, blow.strike}, {state.length, ready}};
    }
    const Pose carried = Mix(blow.gather, blow.strike, 1.08f);  // a little too far, by his weight
    // A follow-up begins in the gathered pose, which is how GestureKeys ends a state that gathers.
    std::vector<Key> keys = {{0, state.follows ? blow.gather : ready}, {std::max(hit - swing, .02f), blow.gather, Snap},
        {hit, blow.strike, Fling}, {held, carried, Snap}};
    if (std::abs(carried.lean) > 90) {  // who is on his head by then turns on over it
        // A lean of 150 becomes -210, which looks the same, so that going on to upright takes him
        // 210 degrees further over instead of 150 back.
        Pose over = carried, landing = Crouch;
        over.lean -= std::copysign(360.0f, over.lean);
        // The landing keeps both flags of the pose before it, so that they do not change in the
        // middle of the turn.
        landing.grounded = over.grounded;
        landing.rolls = over.rolls;
        keys.push_back({held + .001f, over});
        keys.push_back({std::lerp(held, state.length, .6f), Carry(fighter, landing), Steady});
    }
    keys.push_back({state.length, ready});
    return keys;
}

// What strikes nobody: a gesture, or the wait before a blow.
static std::vector<Key> GestureKeys(const Blow& blow, const State& state) {
    // The poses stay without Carry here, because KeysOf adds it to whatever this returns.
    const float length = state.length;
    const Pose ready = state.isInAir ? Fall : Guard;
    if (state.isHeld) return {{0, blow.gather}, {length, blow.strike, Steady}};
    if (state.gathers) return {{0, ready}, {length * .4f, blow.gather, Snap}, {length, blow.gather}};
    return {{0, state.follows ? blow.gather : ready}, {length * .22f, blow.gather, Snap},
        {length * .42f, blow.strike, Snap}, {length * .75f, blow.strike}, {length, ready}};
}

// What everybody does alike, by clip. Times are parts of the state's length.
static std::map<std::string, std::vector<Key>> SharedKeys() {
    auto inAir = [](Pose pose) {
        pose.grounded = pose.rolls = false;
        return pose;
    };
    auto rolled = [](float degrees) {
        Pose pose = Roll;
        pose.lean = degrees;
        pose.turn[Prop].swing = 180 + degrees;  // the weapon trails
        return pose;
    };
    auto tumbled = [](float degrees) {  // head over heels, backwards
        // The comparison gives a weight of 1 or 0: halfway he is wholly Tumbling, and at 360 he is
        // Struck again with a full turn on his lean, so the end of the loop looks like its start.
        Pose pose = Mix(Struck, Tumbling, degrees == 180);
        pose.lean = Struck.lean - degrees;
        if (degrees == 180) pose.shift.y = .35f;
        return pose;
    };
    Pose buried = Crouch;
    buried.size = .02f;
    const Turn lifted[] = {{70, 8, 0}, {92, 0, 0}, {8, 0, 0}}, planted[] = {{-16, 10, 0}, {18, 0, 0}, {-2, 0, 0}};
    const Pose laden = Shield.With({{ThighL, lifted[0]}, {ShinL, lifted[1]}, {FootL, lifted[2]}, {ThighR, planted[0]},
        {ShinR, planted[1]}, {FootR, planted[2]}});
    const Pose ladenToo = Shield.With({{ThighR, lifted[0]}, {ShinR, lifted[1]}, {FootR, lifted[2]},
        {ThighL, planted[0]}, {ShinL, planted[1]}, {FootL, planted[2]}});
    // Each list runs from 0 to 1, so that once stretched its last key lies at the state's length.
    // A roll that reaches 350 degrees goes on from -10 a hundredth later: the heading is the same,
    // but he need not roll back a whole turn to reach guard.
    return {
        {"Idle", {{0, Guard}, {.5f, GuardLow}, {1, Guard}}},
        {"Run", {{0, WeaponBehind(Stride)}, {.25f, WeaponBehind(Passing)}, {.5f, WeaponBehind(OtherLeg(Stride))},
                    {.75f, WeaponBehind(OtherLeg(Passing))}, {1, WeaponBehind(Stride)}}},
        {"Jump", {{0, Crouch}, {.15f, Leap, Snap}, {.55f, Rise}, {1, Fall}}},
        {"AirJump", {{0, rolled(20)}, {.3f, Leap, Snap}, {.65f, Rise}, {1, Fall}}},
        {"Fall", {{0, Fall}, {.5f, Mix(Fall, Rise, .25f)}, {1, Fall}}},
        {"Land", {{0, Land}, {.45f, Crouch}, {1, Guard}}},
        {"Block", {{0, Guard}, {.3f, Shield, Snap}, {1, Shield}}},
        {"DodgeForward",
            {{0, Crouch}, {.12f, rolled(60)}, {.4f, rolled(200)}, {.7f, rolled(350)}, {.71f, rolled(-10)}, {1, Guard}}},
        {"DodgeBackward", {{0, Crouch}, {.12f, rolled(-40)}, {.4f, rolled(-180)}, {.7f, rolled(-330)},
                              {.71f, rolled(30)}, {1, Guard}}},
        {"DodgeAir",
            {{0, Fall}, {.15f, inAir(rolled(30))}, {.6f, inAir(rolled(360))}, {.61f, inAir(rolled(0))}, {1, Fall}}},
        {"Flight", {{0, Rise}, {.10f, Stride}, {.20f, JabBack}, {.23f, Jab, Snap}, {.29f, Jab}, {.38f, Passing},
                       {.50f, UpperBack}, {.53f, Upper, Snap}, {.59f, Upper}, {.68f, OtherLeg(Stride)},
                       {.80f, StompBack}, {.83f, Stomp, Snap}, {.89f, Stomp}, {1, Fall}}},
        {"Hang", {{0, Hang}, {.5f, HangBack}, {1, Hang}}},
        {"Flinch", {{0, Flinch}, {.3f, Flinch}, {1, Guard}}},
        {"KnockbackStart", {{0, Mix(Flinch, Struck, .7f)}, {.4f, Struck, Snap}, {1, Struck}}},
        {"KnockbackLoop", {{0, Struck}, {.5f, tumbled(180), Steady}, {1, tumbled(360), Steady}}},
        {"Grabbed", {{0, inAir(Flinch)}, {.5f, inAir(DizzyBack)}, {1, inAir(Flinch)}}},
        {"Absorbed", {{0, Roll}, {.98f, rolled(360)}, {1, Roll}}},
        {"Dizzy", {{0, Dizzy}, {.125f, DizzyLeft}, {.25f, DizzyBack}, {.375f, DizzyRight}, {.5f, Dizzy},
                      {.625f, DizzyLeft}, {.75f, DizzyBack}, {.875f, DizzyRight}, {1, Dizzy}}},
        {"GrabHold", {{0, Reach}, {.2f, Hold, Snap}, {1, Hold}}},
        {"ThrowForward", {{0, Hold}, {.3f, WindUp, Snap}, {.5f, Throw, Snap}, {.7f, Throw}, {1, Guard}}},
        {"ThrowBackward", {{0, Hold}, {.3f, Throw, Snap}, {.55f, Mix(Throw, WindUp, .8f), Snap}, {1, Guard}}},
        {"ItemPickup", {{0, Guard}, {.4f, SweepBack}, {1, Guard}}},
        {"ItemPlace", {{0, Guard}, {.4f, SweepBack}, {1, Guard}}},
        {"ItemUse", {{0, Guard}, {.25f, Reach, Snap}, {.6f, Reach}, {1, Guard}}},
        {"Resurrect", {{0, Beaten}, {.4f, Charge, Snap}, {.7f, Charge}, {1, Guard}}},
        {"Spawn", {{0, Hang}, {.4f, Land, Snap}, {1, Guard}}},
        {"Victory", {{0, Guard}, {.15f, CheerLow, Snap}, {.35f, Cheer, Snap}, {1, Cheer}}},
        {"Defeat", {{0, Guard}, {.4f, Beaten}, {1, Mix(Beaten, Flinch, .2f)}}},
        // Lets his head hang and sighs, then shakes it: how could that happen?
        {"Sulk", {{0, Sulk}, {.17f, SulkLow}, {.34f, Sulk}, {.5f, SulkLow}, {.57f, SulkLeft}, {.65f, SulkRight},
                     {.73f, SulkLeft}, {.81f, SulkRight}, {.88f, SulkLow}, {1, Sulk}}},
        {"Challenge", {{0, Mix(Guard, Thrust, .6f)}, {.12f, Thrust, Snap}, {1, Mix(Guard, Thrust, 1.06f), Steady}}},
        // Down into the sand, and up again with the staff first
        {"SandStep", {{0, Guard}, {.14f, Crouch, Snap}, {.21f, buried}, {.54f, buried}, {.62f, UpperBack, Snap},
                         {.74f, Upper, Snap}, {1, Guard}}},
        {"SandRise", {{0, buried}, {.15f, UpperBack, Snap}, {.4f, Upper, Snap}, {.6f, Upper}, {1, Guard}}},
        {"SandDive", {{0, Fall}, {.15f, Crouch, Snap}, {.22f, buried}, {.34f, buried}, {.45f, UpperBack, Snap},
                         {.6f, Upper, Snap}, {1, Guard}}},
        // Somebody kicks in his sack, and he trots to keep his feet
        {"Full", {{0, laden}, {.2f, ladenToo}, {.4f, laden}, {.6f, ladenToo}, {.8f, laden}, {1, ladenToo}}},
        {"ShieldWait", {{0, Guard}, {.12f, Shield, Snap}, {.5f, Shield}, {.8f, GuardLow}, {1, Guard}}},
    };
}

static std::vector<Key> KeysOf(const Fighter& fighter, const State& state) {
    static const std::map<std::string, std::vector<Key>> known = SharedKeys();
    const std::map<std::string, Blow>& own = fighter.moves;
    const auto move = own.find(state.name);
    // A move of the fighter's own hides the shared clip of that name. An attack then goes to
    // AttackKeys, where BlowOf finds the same move again, and anything else to GestureKeys.
    const auto shared = move == own.end() ? known.find(state.name) : known.end();
    if (shared == known.end() && state.isAttack) return AttackKeys(fighter, state);
    std::vector<Key> keys = shared != known.end()
                                ? shared->second
                                : GestureKeys(move == own.end() ? Blow{Crouch, Charge} : move->second, state);
    // Only shared keys are parts of the length: Sulk's .17 becomes 1.02 in a state of 6 seconds.
    // These are copies, so the table stays as it was.
    for (Key& key : keys) {
        if (shared != known.end()) key.at *= state.length;
        key.pose = Carry(fighter, key.pose);
    }
    return keys;
}

// Needs keys in order of time, and two of them for a time before the end. From the end on it stays
// in the last pose and does not loop.
Pose Clip::Sample(float seconds) const {
    if (seconds >= Length()) return keys.back().pose;
    size_t next = 1;
    while (next + 1 < keys.size() && keys[next].at < seconds) ++next;
    const Key &a = keys[next - 1], &b = keys[next];
    float part = glm::clamp((seconds - a.at) / std::max(b.at - a.at, 1e-4f), 0.f, 1.f);
    // The key he is going to decides the easing, so the arrival of a clip's first key has no
    // effect.
    if (b.arrival == Snap) {
        // Halfway in time this is already at 1.09; it peaks near 1.10 at .58 and comes back to 1,
        // so Mix has to take weights above 1.
        float left = part - 1;
        part = 1 + 2.7f * left * left * left + 1.7f * left * left;
    } else if (b.arrival == Fling) {
        part = part * part * part;
    } else if (b.arrival == Soft) {
        part = part * part * (3 - 2 * part);
    }
    return poses::Mix(a.pose, b.pose, part);
}

// What they do in menus alone, where their faces count.
static std::vector<State> MenuStates() {
    // KeysOf finds these by name in SharedKeys; a new one without keys there would become a crouch
    // and a charge.
    return {{.name = "Challenge", .clip = "Challenge", .length = 2}, {.name = "Sulk", .clip = "Sulk", .length = 6}};
}

std::vector<Clip> MakeClips(const Fighter& fighter, const std::filesystem::path& content) {
    std::vector<Clip> clips;
    std::set<std::string> taken;
    auto make = [&](const State& state) {
        // The first state to claim a clip makes it and later ones are dropped, so a fighter's own
        // Idle keeps out the common one.
        if (taken.insert(state.clip).second) clips.push_back({state.clip, KeysOf(fighter, state)});
    };
    std::filesystem::path own = content / "fighters" / (fighter.name + ".json");
    // Who has no file among the fighters is looked up among the creatures; if that is missing too,
    // the loop below throws.
    if (!exists(own)) own = content / "creatures" / own.filename();
    for (const auto& file : {own, content / "fighters/common.json"}) {  // his own states come before the shared ones
        auto text = ReadTextFile(file);
        if (!text) throw std::runtime_error("there is no " + file.string());
        JsonDocument document = ParseJson(file.filename().string(), std::move(*text));
        JsonPlace root(document), states = root.At("states");
        for (size_t i = 0; i < states.Array().size(); ++i) {
            if (states.At(i).Has("like")) continue;  // it moves like another
            make(ReadState(states.At(i)));
        }
    }
    for (const State& state : MenuStates()) make(state);
    return clips;
}

}  // namespace vorlan::art
