/*
 * Turns authored fighters and groups of shared states into linked assets, which refer to one
 * another by guids built from names, such as the fighter's name followed by /States. CompileState
 * is the core: it checks a state, completes it in place and copies the result into an asset.
 * AddFighter compiles the fighter's states first, because the checks, the graph and the bot data
 * read the completed ones. Finished assets, shared groups and the guids of compiled states are
 * kept between calls, so a group has to be added before the fighters that use it.
 */
#include "sim/content/FighterCompiler.h"

#include "sim/character/CharacterStateManager.h"
#include "sim/content/BotDataCompiler.h"
#include "sim/content/ContentChecks.h"
#include "sim/content/FighterChecks.h"
#include "sim/content/FighterGraph.h"
#include "sim/kernel/SimTemplate.h"
#include "sim/tuning/CharacterSkinData.h"

#include <algorithm>
#include <set>

namespace vorlan::sim {

static bool IsHeavy(RequestAnimState request) {
    return request == RequestAnimState::HeavyForward || request == RequestAnimState::HeavyUp ||
           request == RequestAnimState::HeavyDown;
}

// The first match decides: a special attack in the air is Special and not Air. What is left counts
// as Ground unless it belongs to the air alone, so a state for both places is Ground.
static AttackCategories CategoryOf(const AuthoredState& state) {
    if (state.type == CharacterStateType::Grab || state.type == CharacterStateType::Throw)
        return AttackCategories::Throw;
    if (state.IsSpecialAttack()) return AttackCategories::Special;
    if (std::ranges::any_of(state.enter, IsHeavy, &AuthoredEnter::request)) return AttackCategories::Heavy;
    return state.on == StatePlace::Air ? AttackCategories::Air : AttackCategories::Ground;
}

// A press counts when it comes shortly before it can be answered. An earlier one would be played long after the player
// has thought better of it, and keep everything else from being heard. Defence waits for itself, see QueueAirDodge.
static void LockEarlyPresses(AuthoredState& state) {
    constexpr int32_t TicksToAskAhead = 10;
    if (state.until != StateEnd::Clip) return;
    // For 40 ticks with a cancel at 24 this gives 14. Without a cancel the end of the state takes
    // its place and gives 30.
    const int32_t opensEarly = state.cancel.value_or(state.ticks) - TicksToAskAhead;
    const int32_t opens = state.IsLinkOfChain() ? state.ticks - TicksToAskAhead : opensEarly;
    // Short states get no lock here. That also keeps out an EndFrame of 0, which would mean no
    // end: 10 ticks without a cancel give exactly 0.
    if (opens > 1) {
        CharacterInputLockStateInfo& lock = state.InputLock.emplace_back();
        lock.FrameData.EndFrame = opens;
        lock.HeavyAttackInput = lock.SpecialAttackInput = lock.JumpInput = lock.GrabInput = true;
        lock.NormalAttackInput = !state.IsLinkOfChain();
        lock.DefendInput = state.IsDodge();
    }
    // The next blow of a chain wants a press of its own: a button that is still down when the freeze of a hit ends
    // counts anew.
    if (state.IsLinkOfChain()) {
        CharacterInputLockStateInfo& next = state.InputLock.emplace_back();
        // With 30 ticks, a cancel at 16 and a blow from tick 5 on this is max(6, 8), so the next
        // blow is heard from 8 and the buttons locked above from 20. A link of a chain needs an
        // attack, since its frames are read here.
        next.FrameData.EndFrame = std::max(opensEarly, state.attack->frames[0] + 3);
        next.NormalAttackInput = true;
    }
    // These buttons ask again as long as they are down: a press of a few ticks would play the state twice.
    const bool isSpecial = state.type == CharacterStateType::SpecialAttack;
    // 40 ticks give 35. With a cancel at 24 the first lock ends at 14, and this one holds the
    // state's own button from there to 35, while the others are free.
    const int32_t ownOpens = state.ticks - TicksToAskAhead / 2;
    if ((!isSpecial && !state.IsDodge()) || ownOpens <= std::max(opens, 1)) return;
    CharacterInputLockStateInfo& own = state.InputLock.emplace_back();
    // opens can be negative: 8 ticks give -2 here and an end of 3, so the window begins at 0.
    own.FrameData.StartFrame = std::max(opens, 0);
    own.FrameData.EndFrame = ownOpens;
    own.SpecialAttackInput = isSpecial;
    own.DefendInput = state.IsDodge();
}

static bool IsMovedByTheStick(const CharacterStateData& state) {
    return std::ranges::any_of(
        state.Movement, [](const CharacterMovementStateInfo& window) { return window.FreeX || window.InfluenceX; });
}

// Whoever strikes on the ground, waits in a counter or reels stands firm. The first tick may still turn him round, but
// for one who holds somebody: his stick says where to throw him.
static void LockFeet(AuthoredState& state) {
    const bool isBlow = state.attack && state.on != StatePlace::Air;
    const bool holds = state.type == CharacterStateType::GrabHold || state.type == CharacterStateType::Throw;
    const bool reels = state.type == CharacterStateType::Dizzy;
    const bool standsFirm = isBlow || state.IsSpecialAttack() || holds || reels;
    // Movement that follows the stick exempts the state, since a lock would take away the input it
    // works by.
    if (!standsFirm || IsMovedByTheStick(state)) return;
    CharacterInputLockStateInfo& lock = state.InputLock.emplace_back();
    // EndFrame stays 0, so the lock has no end and lasts as long as the state does.
    lock.FrameData.StartFrame = holds || reels ? 0 : 2;
    lock.DirectionalInput = true;
}

// During a match only the first window that holds counts, so they are cut into pieces that don't overlap.
static std::vector<CharacterInputLockStateInfo> AddUp(const std::vector<CharacterInputLockStateInfo>& locks) {
    using Lock = CharacterInputLockStateInfo;
    constexpr Bool32 Lock::* Inputs[] = {&Lock::DirectionalInput, &Lock::NormalAttackInput, &Lock::HeavyAttackInput,
        &Lock::SpecialAttackInput, &Lock::JumpInput, &Lock::DefendInput, &Lock::GrabInput};
    // Locks from 0 to 14 and from 2 without end give the cuts 0, 2 and 14, hence pieces 0 to 2, 2
    // to 14 and 14 without end. The set sorts them and drops duplicates.
    std::set<int32_t> cuts = {0};  // as an end it stands for none
    for (const Lock& lock : locks) cuts.insert({lock.FrameData.StartFrame, lock.FrameData.EndFrame});
    std::vector<Lock> pieces;
    for (auto cut = cuts.begin(); cut != cuts.end();) {
        Lock piece{};
        piece.FrameData.StartFrame = *cut;
        // Asking at the start of the piece is enough, as no lock begins or ends before the next
        // cut.
        for (const Lock& lock : locks)
            for (Bool32 Lock::* input : Inputs)
                if (lock.IsActive(*cut) && lock.*input) piece.*input = true;
        // This also moves the loop on, whose header has no step. The last piece gets 0 and so
        // stays open.
        piece.FrameData.EndFrame = ++cut == cuts.end() ? 0 : *cut;
        if (std::ranges::any_of(Inputs, [&](Bool32 Lock::* input) { return bool(piece.*input); }))
            pieces.push_back(piece);
    }
    return pieces;
}

static AttackData MakeAttack(const AuthoredState& state, const AuthoredAttack& authored) {
    AttackData attack = authored;
    if (attack.General.Category == AuthoredAttack::Unsaid) attack.General.Category = CategoryOf(state);
    attack.Transform.ShapeConfig = SimShapeConfig::Box(authored.size);
    attack.Transform.Position.Offset = authored.offset;
    attack.Force.Value = authored.damage;
    attack.Force.KnockbackScale = authored.power[0];
    attack.Force.KnockbackBase = authored.power[1];
    attack.Force.KnockBackDegree = authored.degree;
    attack.Lag.Land = authored.landLag;
    // Whoever strikes on the ground stands open until his blow is over, or shields would be of no use against him.
    constexpr Fixed ShareUntilDefence = 0.95_fp;
    if (state.on == StatePlace::Ground)
        for (Fixed* share : {&attack.Lag.FastAirDodgeFrameMultiplier, &attack.Lag.SlowAirDodgeFrameMultiplier})
            if (*share == 0) *share = ShareUntilDefence;
    // The next blow is asked for by the request of the first way in, so the order of enter matters
    // in a chain.
    if (authored.chain != 0) {
        attack.Chain.ChainedRequestAnimState = state.enter.empty() ? RequestAnimState::None : state.enter[0].request;
        attack.Chain.ChainedValue = authored.chain;
    }
    if (attack.AttackBox.empty()) {
        AttackBoxData& box = attack.AttackBox.emplace_back();
        box.FrameData.StartFrame = uint16_t(authored.frames[0]);
        box.FrameData.EndFrame = uint16_t(authored.frames[1]);
        box.Velocity = authored.velocity;
    }
    return attack;
}

template <class Enum>
static Enum ReadName(const JsonPlace& places, const std::string& name) {
    Enum value{};
    if (!EnumFromName(name, value)) places.At(name).Fail("unknown name");
    return value;
}

static void FillInLikeness(const JsonPlace& places, std::vector<AuthoredState>& states) {
    for (auto state = states.begin(); state != states.end(); ++state) {
        if (state->like.empty()) continue;
        const JsonPlace place = places.At(size_t(state - states.begin()));
        // Searches among earlier states alone, so likeness can't run in circles, and a state that
        // is like another of its kind copies one that is already filled in.
        const auto other = std::find_if(states.begin(), state, [&](auto& each) { return each.name == state->like; });
        if (other == state) place.At("like").Fail("no state before this one has that name");
        *state = *other;
        // Without this the copy would look for a clip under its own name, see CompileState. In a
        // row A, B like A, C like B the last one inherits A's clip from B.
        if (state->clip.empty()) state->clip = other->name;
        ReadJson(place, *state);
    }
}

// The reference stays good while more assets are added, because the vector moves pointers and not
// the assets themselves. Callers rely on that: AddFighter holds the manager while it compiles
// states.
template <class Asset>
Asset& FighterCompiler::Make(std::string guid) {
    auto asset = std::make_unique<Asset>();
    asset->Guid = std::move(guid);
    Asset& made = *asset;
    assets.push_back(std::move(asset));
    return made;
}

static const char* SwingOf(const AuthoredState& state) {
    constexpr int HeavyDamage = 16;
    const AuthoredAttack& attack = *state.attack;
    if (attack.General.HitType == AttackType::Projectile) return "Throw";
    if (attack.offset.Y >= 0.6_fp) return "SwingUp";
    if (attack.offset.Y <= -0.5_fp) return state.on == StatePlace::Air ? "SwingDown" : "Sweep";
    if (state.IsSpecialAttack() && !state.Movement.empty()) return "Thrust";
    return attack.damage >= HeavyDamage ? "SwingHeavy" : "Swing";
}

// Weapon, arc, sound and hit meet on one tick, unless the author has something better.
static void AddSwing(AuthoredState& state) {
    if (!state.effects.empty()) return;
    CharacterEffectData& swing = state.effects.emplace_back();
    const AuthoredAttack& attack = *state.attack;
    const int32_t opens =
        attack.AttackBox.empty() ? attack.frames[0] : int32_t(attack.AttackBox[0].FrameData.StartFrame);
    // The latest of the three wins, and never before tick 1: frames from 6 and a CreateOnFrame of
    // 9 give 9.
    swing.FrameData.StartFrame = std::max({opens, attack.General.CreateOnFrame, 1});
    swing.EffectConfig = SwingOf(state);
}

// What carries a fighter through the air does so only as often as he may before he lands.
static AirStateExecutionType FindAirExecution(const AuthoredState& state) {
    const bool carries = state.IsSpecialAttack() && !state.Movement.empty() && state.on != StatePlace::Ground;
    for (const AuthoredEnter& enter : state.enter) {
        // This comes before the test of carries, so an upward special is counted even if it has no
        // Movement.
        if (enter.request == RequestAnimState::SpecialAttackUp) return AirStateExecutionType::SpecialAirUp;
        if (!carries || enter.request != RequestAnimState::SpecialAttack) continue;
        if (enter.stick == StickDirection::Side) return AirStateExecutionType::SpecialAirSide;
        if (enter.stick == StickDirection::Down) return AirStateExecutionType::SpecialAirDown;
    }
    return AirStateExecutionType::None;
}

// Completes the state in place, since graphs are built from it as well.
std::string FighterCompiler::CompileState(const JsonPlace& place, const std::string& owner, AuthoredState& state) {
    CheckState(place, state);
    state.StateName = state.name;
    state.StateType = state.type;
    AnimatorData& clip = state.AnimationData;
    clip.clipName = state.clip.empty() ? state.name : state.clip;
    clip.frameRate = TicksPerSecond;
    clip.frameCount = state.ticks;
    clip.length = Fixed(state.ticks) / TicksPerSecond;
    clip.looped = state.looped;
    if (clip.frames.empty()) clip.frames = {{}, {.time = clip.length}};  // the root rests
    for (size_t i = 0; i < clip.frames.size(); ++i) clip.frames[i].id = int32_t(i);
    for (CharacterMovementStateInfo& window : state.Movement) window.Active = true;
    LockEarlyPresses(state);
    LockFeet(state);
    // Has to follow both functions above: their windows may overlap each other and those of the
    // author.
    state.InputLock = AddUp(state.InputLock);
    bool isOneShot = state.until != StateEnd::Released && state.until != StateEnd::Always;
    auto hasRequest = [](const AuthoredEnter& enter) { return enter.request != RequestAnimState::None; };
    // Released and Always are left out: a state that waits for its button to be released must keep
    // its request, as CheckState demands.
    if (isOneShot && std::ranges::any_of(state.enter, hasRequest)) state.General.ResetRequestAnimState = true;
    if (state.General.AirExecutionType == AirStateExecutionType::None)
        state.General.AirExecutionType = FindAirExecution(state);

    std::string guid = owner + "/" + state.name;
    if (state.attack) {
        // Adds to state.effects, and AttackData is set on the state as well, so both must happen
        // before the state is copied into data below.
        AddSwing(state);
        state.AttackData = guid + "/Attack";
        // The assignment replaces the Guid that Make has set, so the attack brings its own. The
        // same goes for data.Guid below.
        Make<AttackData>(state.AttackData.Guid) = [&] {
            AttackData attack = MakeAttack(state, *state.attack);
            if (std::string fault = FindFault(attack); !fault.empty()) place.At("attack").Fail(fault);
            attack.Guid = state.AttackData.Guid;
            return attack;
        }();
    }
    CharacterStateData data = state;
    data.Guid = guid;
    Make<CharacterStateData>(guid) = std::move(data);
    // The key is the address of the state, so the vector that holds it must not grow or move while
    // guids are looked up.
    guids[&state] = guid;
    return guid;
}

void FighterCompiler::AddStateGroup(const JsonPlace& file) {
    JsonPlace name = file.At("group");
    // The group is read straight into the map and not copied in later, because guids and
    // CollectStates keep the addresses of its states.
    auto [entry, isNew] = groups.try_emplace(std::string(std::string_view(name.Text())));
    if (!isNew) name.Fail("there is another group of this name");
    AuthoredStateGroup& group = entry->second;
    ReadJson(file, group);
    std::vector<CharacterStateDataLink> links;
    JsonPlace places = file.At("states");
    for (size_t i = 0; i < group.states.size(); ++i)
        links.emplace_back(CompileState(places.At(i), group.group, group.states[i]));
    Make<CharacterStateGroupData>(group.group).States = std::move(links);
}

// The fighter's own states take the place of shared ones of the same name.
std::vector<const AuthoredState*> FighterCompiler::CollectStates(const AuthoredFighter& fighter) const {
    std::vector<const AuthoredState*> all;
    if (auto group = groups.find(fighter.use); group != groups.end())
        for (const AuthoredState& state : group->second.states) all.push_back(&state);
    for (const AuthoredState& state : fighter.states) {
        // A replaced state keeps its position: shared Idle and Jump with own Jump and Slam give
        // Idle, own Jump, Slam. The pointers lead into groups and fighter, so fighter must outlive
        // the list.
        auto shared = std::ranges::find(all, state.name, [](const AuthoredState* other) { return other->name; });
        if (shared == all.end()) all.push_back(&state);
        else *shared = &state;
    }
    return all;
}

void FighterCompiler::FillCharacter(const JsonPlace& file, const AuthoredFighter& fighter, CharacterData& data) {
    data.Transform = {SimShapeConfig::Box(fighter.body), fighter.hang};
    data.General.Weight = fighter.weight;
    data.Lag.LandBase = fighter.landLag;
    data.Shield = fighter.shield;
    data.Movement = fighter.movement;
    data.Collision = fighter.Collision;
    for (const auto& [name, times] : fighter.air)
        data.AirExecutions.push_back({ReadName<AirStateExecutionType>(file.At("air"), name), times});
    for (const auto& [name, seconds] : fighter.cooldowns)
        data.CooldownExecutions.push_back({ReadName<CooldownExecutionType>(file.At("cooldowns"), name), seconds, 0});
    data.StateManager = fighter.name + "/States";
    data.AnimatorGraph = fighter.AnimatorGraph.IsNone() ? fighter.name + "/Graph" : fighter.AnimatorGraph.Guid;
    if (fighter.bot) data.BotData = fighter.name + "/Bot";
}

void FighterCompiler::AddFighter(const JsonPlace& file) {
    AuthoredFighter fighter;
    ReadJson(file, fighter);
    // The manager is made for each fighter, so its guid tells whether the name is taken. The test
    // has to come before Make adds this one's own.
    if (std::ranges::any_of(assets, [&](const auto& asset) { return asset->Guid == fighter.name + "/States"; }))
        file.At("name").Fail("there is another fighter of this name");
    if (!fighter.use.empty() && !groups.contains(fighter.use)) file.At("use").Fail("there are no such shared states");

    if (!fighter.states.empty()) FillInLikeness(file.At("states"), fighter.states);
    auto& manager = Make<CharacterStateManager>(fighter.name + "/States");
    manager.GeneralStateGroup = fighter.use;
    for (size_t i = 0; i < fighter.states.size(); ++i) {
        JsonPlace places = file.At("states");
        manager.States.emplace_back(CompileState(places.At(i), fighter.name, fighter.states[i]));
    }
    std::vector<const AuthoredState*> states = CollectStates(fighter);
    // Works on compiled states, because the air limits it asks for include types that CompileState
    // has filled in.
    CheckFighter(file, fighter, states);
    if (fighter.AnimatorGraph.IsNone()) {
        auto graph = BuildFighterGraph(states, fighter.movement.GroundSpeed);
        graph->Guid = fighter.name + "/Graph";
        assets.push_back(std::move(graph));
    }
    if (fighter.bot) {
        auto guidOf = [&](const AuthoredState& state) { return guids.at(&state); };
        CompileBotData(file.At("bot"), fighter.name, *fighter.bot, states, guidOf, assets);
    }

    if (fighter.creature) AddCreature(file, fighter);
    else AddPlayer(file, fighter);
}

void FighterCompiler::AddCreature(const JsonPlace& file, const AuthoredFighter& fighter) {
    auto& creature = Make<CreatureData>(fighter.name);
    creature = *fighter.creature;
    // The assignment above overwrote the Guid from Make. FillCharacter follows it, or its values
    // would be lost.
    creature.Guid = fighter.name;
    FillCharacter(file, fighter, creature);
    Make<SimTemplateAsset>(creature.Template);
}

void FighterCompiler::AddPlayer(const JsonPlace& file, const AuthoredFighter& fighter) {
    auto& player = Make<PlayerData>(fighter.name + "Properties");
    player.SpecialAbility = fighter.SpecialAbility;
    player.Effects = fighter.Effects;
    player.Template = fighter.Template;
    // Random stands for a Template left unsaid. Then the fighter's own name must be one of
    // Characters, and EnumFromName writes it into player.Template; a second form keeps the
    // Template it names and adds its name as Form.
    const bool isSecondForm = fighter.Template != Characters::Random;
    if (!isSecondForm && !EnumFromName(fighter.name, player.Template)) file.At("name").Fail("there is no such fighter");
    FillCharacter(file, fighter, player);
    if (isSecondForm) player.Form = fighter.name;
    Make<SimTemplateAsset>("Characters/" + player.TemplateString() + "/" + fighter.name);
    for (const AuthoredSkin& skin : fighter.skins) {
        auto& made = Make<CharacterSkinData>(fighter.name + "/" + skin.look);
        made.TemplateSkin = skin.look;
        made.StateDataOverrides = skin.StateDataOverrides;
        player.Skins.emplace_back(made.Guid);
        Make<SimTemplateAsset>("Characters/" + fighter.name + "/" + skin.look);
    }
}

}  // namespace vorlan::sim
