#include "programs/art/Clips.h"

#include "base/Files.h"
#include "base/Json.h"

#include <algorithm>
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
};

State ReadState(const JsonPlace& place) {
    State state;
    state.name = state.clip = place.At("name").Text();
    if (place.Has("clip")) state.clip = place.At("clip").Text();
    state.length = float(place.At("ticks").Number()) / 60;
    state.isInAir = place.Has("on") && std::string(place.At("on").Text()) == "Air";
    if (!place.Has("attack")) return state;
    JsonPlace attack = place.At("attack");
    if (attack.Has("frames")) {
        state.isAttack = true;
        state.strikeFrom = float(attack.At("frames").At(0).Number()) / 60;
        state.strikeTo = float(attack.At("frames").At(1).Number()) / 60;
    }
    if (attack.Has("AttackBox")) {
        JsonPlace boxes = attack.At("AttackBox");
        state.isAttack = true;
        state.strikeFrom = float(boxes.At(0).At("FrameData").At("StartFrame").Number()) / 60;
        state.strikeTo = float(boxes.At(boxes.Array().size() - 1).At("FrameData").At("EndFrame").Number()) / 60;
    }
    if (attack.Has("General") && attack.At("General").Has("CreateOnFrame")) {  // lets go of it, and looks after it
        state.strikeFrom = float(attack.At("General").At("CreateOnFrame").Number()) / 60;
        state.strikeTo = state.strikeFrom + .07f;
    }
    if (attack.Has("offset")) ReadJson(attack.At("offset"), *reinterpret_cast<std::array<float, 2>*>(&state.reach));
    return state;
}

// What a fighter does between standing ready and standing ready again: gather, strike, hold.
struct Blow {
    Pose gather, strike;
};

Blow BlowOf(int who, const State& state) {
    // What one fighter does in his own way.
    static const std::map<std::pair<int, std::string>, Blow> own = {
        {{Spartacus, "Jab2"}, {CutBack, Cut}},
        {{Spartacus, "SpecialSide"}, {GuardLow, Shield}},
        {{Spartacus, "ShieldStrike"}, {Shield, Thrust}},
        {{Thor, "Jab3"}, {WindUp, Strike}},
        {{Thor, "HeavyDown"}, {Charge, Sweep}},
        {{Thor, "SpecialDown"}, {Charge, Cheer}},
        {{Anubis, "Jab1"}, {ThrustBack, Thrust}},
        {{Anubis, "Jab2"}, {UpperBack, Thrust}},
        {{Anubis, "Jab3"}, {SweepBack, Strike}},
        {{Anubis, "AirForward"}, {ThrustBack, Thrust}},
        {{Anubis, "HeavyForward"}, {ThrustBack, Thrust}},
        {{Anubis, "HeavyUp"}, {Crouch, Charge}},
        {{Anubis, "SpecialSide"}, {SweepBack, Strike}},
        {{Cupid, "Jab2"}, {JabBack, OtherLeg(Jab)}},
        {{Cupid, "AirForward"}, {Roll, Kick}},
        {{Cupid, "HeavyUp"}, {Crouch, Leap}},
        {{Cupid, "SpecialSide"}, {Crouch, Thrust}},
    };
    static const std::map<std::string, Blow> known = {
        {"Jab1", {JabBack, Jab}},
        {"Jab2", {ThrustBack, Thrust}},
        {"Jab3", {JabBack, Kick}},
        {"Grab", {JabBack, Reach}},
        {"SpecialSide", {Crouch, Thrust}},
        {"SpecialUp", {Crouch, Leap}},
        {"HeavyDown", {SweepBack, Sweep}},
    };
    if (auto found = own.find({who, state.name}); found != own.end()) return found->second;
    if (auto found = known.find(state.name); found != known.end()) return found->second;
    if (state.reach.y <= -.5f) return state.isInAir ? Blow{StompBack, Stomp} : Blow{SweepBack, Sweep};
    if (state.reach.y >= .6f) return {UpperBack, Upper};
    return {WindUp, Strike};
}

// The weapon speeds up all the way, and is where it strikes on the tick that strikes.
std::vector<Key> AttackKeys(int who, const State& state) {
    Blow blow = BlowOf(who, state);
    Pose ready = state.isInAir ? Fall : Guard;
    blow.gather.grounded &= !state.isInAir;
    blow.strike.grounded &= !state.isInAir;
    const float hit = std::max(state.strikeFrom, .05f), swing = std::min(.067f, hit * .4f);
    const float held = std::clamp(state.strikeTo + .04f, hit + .02f, state.length - .02f);
    return {{0, ready}, {std::max(hit - swing, .02f), blow.gather, Snap}, {hit, blow.strike, Fling},
        {held, blow.strike}, {state.length, ready}};
}

std::vector<Key> KeysOf(int who, const State& state) {
    const float length = state.length;
    auto inAir = [](Pose pose) {
        pose.grounded = pose.rolls = false;
        return pose;
    };
    auto rolled = [](float degrees) {
        Pose pose = Roll;
        pose.lean = degrees;
        return pose;
    };
    auto tumbled = [](float degrees) {  // head over heels, backwards
        Pose pose = Mix(Struck, Tumbling, degrees == 180);
        pose.lean = Struck.lean - degrees;
        if (degrees == 180) pose.shift.y = .35f;
        return pose;
    };
    // Parts of the state's length.
    const std::map<std::string, std::vector<Key>> known = {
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
        {"Hang", {{0, Hang}, {.5f, HangBack}, {1, Hang}}},
        {"Flinch", {{0, Flinch}, {.3f, Flinch}, {1, Guard}}},
        {"KnockbackStart", {{0, Flinch}, {.4f, Struck, Snap}, {1, Struck}}},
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
        // Down into the sand, and up again with the staff first
        {"SandStep",
            {{0, Guard}, {.15f, Crouch, Snap}, {.36f, Land}, {.45f, UpperBack}, {.6f, Upper, Snap}, {1, Guard}}},
        {"ShieldWait", {{0, Guard}, {.15f, Shield, Snap}, {1, Shield}}},
    };
    if (auto found = known.find(state.name); found != known.end()) {
        std::vector<Key> keys = found->second;
        for (Key& key : keys) key.at *= length;
        return keys;
    }
    if (state.isAttack) return AttackKeys(who, state);
    return {{0, state.isInAir ? Fall : Guard}, {length * .3f, Charge, Snap}, {length * .75f, Charge},
        {length, state.isInAir ? Fall : Guard}};
}

}  // namespace

Pose Clip::Sample(float seconds) const {
    if (seconds >= Length()) return keys.back().pose;
    size_t next = 1;
    while (next + 1 < keys.size() && keys[next].at < seconds) ++next;
    const Key &a = keys[next - 1], &b = keys[next];
    float part = glm::clamp((seconds - a.at) / std::max(b.at - a.at, 1e-4f), 0.f, 1.f);
    if (b.arrival == Snap) {
        float left = part - 1;
        part = 1 + 2.7f * left * left * left + 1.7f * left * left;
    } else if (b.arrival == Fling) {
        part = part * part * part;
    } else if (b.arrival == Soft) {
        part = part * part * (3 - 2 * part);
    }
    return poses::Mix(a.pose, b.pose, part);
}

std::vector<Clip> MakeClips(int who, const std::filesystem::path& own, const std::filesystem::path& common) {
    std::vector<Clip> clips;
    std::set<std::string> taken;
    for (const std::filesystem::path& file : {own, common}) {  // a fighter's own states come before the shared ones
        auto text = ReadTextFile(file);
        if (!text) throw std::runtime_error("there is no " + file.string());
        JsonDocument document = ParseJson(file.filename().string(), std::move(*text));
        JsonPlace states = JsonPlace(document).At("states");
        for (size_t i = 0; i < states.Array().size(); ++i) {
            if (states.At(i).Has("like")) continue;  // it moves like another
            State state = ReadState(states.At(i));
            if (!taken.insert(state.clip).second) continue;
            clips.push_back({state.clip, KeysOf(who, state)});
            for (Key& key : clips.back().keys) key.pose = InTheWayOf(who, key.pose);
        }
    }
    return clips;
}

}  // namespace vorlan::art
