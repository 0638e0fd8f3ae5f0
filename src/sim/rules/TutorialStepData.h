/*
 * Describes a tutorial as authored data: TutorialData lists the steps in the order of play, and
 * each kind of step derives from TutorialStepData and adds its settings. TutorialSystem calls
 * Start when a step begins, Update on ticks while it isn't done, and asks IsDone to know when to
 * go on. The functions are const, so whatever changes during play belongs in TutorialStepInfo or
 * elsewhere in the frame. A new field goes into the VORLAN_DESCRIBE list below its type as well,
 * as the present ones do.
 */
#pragma once

#include "sim/frame/PlayerConfig.h"
#include "sim/kernel/KernelJson.h"
#include "sim/records/TutorialInfo.h"
#include "sim/tuning/CharacterEffectData.h"

// In authored text: the names of what is allowed.
template <>
struct vorlan::JsonFormat<vorlan::sim::InputInfo> {
    static void Read(const JsonPlace& place, sim::InputInfo& info);
    static boost::json::value Write(const sim::InputInfo& info);
};

namespace vorlan::sim {

// One lesson. What it does to the match lies in the frame, in the record that its functions are given.
struct TutorialStepData : SimAsset {
    int32_t FueTutorialChapter = 0;  // for the analytics
    // Sent with the chapter each time the step starts, also when it starts again for another
    // waypoint.
    int32_t FueTutorialStep = 0;
    // While this is set and jumping isn't allowed, TutorialSystem also keeps the player from
    // walking off the edge.
    bool InputBlocked = false;  // only what is allowed works
    InputInfo AllowedInput{};
    InputInfo NewAllowedInput{};  // what this lesson introduces, for the hints
    // Played at the current waypoint if there is one, else at the origin.
    std::vector<CharacterEffectData> OnStartEffects;
    // Played before the waypoint is destroyed, so at the same place.
    std::vector<CharacterEffectData> OnStopEffects;

    // May run again for the same step, once for each waypoint, so StepIteration can be above zero
    // on entry.
    virtual void Start(Frame& frame, TutorialStepInfo& info) const = 0;
    // Not called on a tick where the step is already done.
    virtual void Update(Frame&, TutorialStepInfo&) const {}
    // A step that keeps this needs MarkStepAsDone set, by itself or by the system, or it goes on
    // for ever.
    virtual bool IsDone(const Frame&, const TutorialStepInfo& info) const { return info.MarkStepAsDone; }
};
VORLAN_DESCRIBE(TutorialStepData, (SimAsset),
    (FueTutorialChapter, FueTutorialStep, InputBlocked, AllowedInput, NewAllowedInput, OnStartEffects, OnStopEffects))

struct TutorialData : SimAsset {
    // CurrentStepId is the index into this list.
    std::vector<TutorialStepDataLink> Steps;
};
VORLAN_DESCRIBE(TutorialData, (SimAsset), (Steps))

// Go from point to point.
struct TutorialStepWaypointData : TutorialStepData {
    std::string WaypointTemplate;
    // One waypoint at a time is made from these. Without points the step counts as done at once.
    PointsDataLink Waypoints;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    bool IsDone(const Frame& frame, const TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepWaypointData, (TutorialStepData), (WaypointTemplate, Waypoints))

struct TutorialStepBotData {
    int32_t Lifes = 1;
    PlayerConfig CharacterInfo;
};
VORLAN_DESCRIBE(TutorialStepBotData, (), (Lifes, CharacterInfo))

struct TutorialStepSpawnBotData : TutorialStepData {
    std::vector<TutorialStepBotData> Characters;  // at most 20

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    void Update(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepSpawnBotData, (TutorialStepData), (Characters))

struct PlayerConfigCustomPositionData {
    FixedVector2 Position{};
    sim::PlayerConfig PlayerConfig;
};
VORLAN_DESCRIBE(PlayerConfigCustomPositionData, (), (Position, PlayerConfig))

struct TutorialStepCameraTimings {
    FixedVector3 Position{};
    // Counted from the start of the step, not from the cue before it.
    Fixed TimeInSeconds = 0;
    Fixed SmoothTime = 0;
};
VORLAN_DESCRIBE(TutorialStepCameraTimings, (), (Position, TimeInSeconds, SmoothTime))

// Shows fighters one after another, until the player has chosen.
struct TutorialStepChooseCharacterData : TutorialStepData {
    Fixed TimeBeforeFirstSpawn = 0;  // seconds
    // Counted from one spawn to the next: with 1 before the first and 0.5 between, fighters come
    // at 1, 1.5 and 2 seconds.
    Fixed TimeBetweenSpawns = 0;
    std::vector<PlayerConfigCustomPositionData> Characters;  // at most 20
    std::vector<TutorialStepCameraTimings> CameraTimings;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    void Update(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepChooseCharacterData, (TutorialStepData),
    (TimeBeforeFirstSpawn, TimeBetweenSpawns, Characters, CameraTimings))

struct TutorialStepReadMessageData : TutorialStepData {
    TutorialReadMessageTypes Type = TutorialReadMessageTypes::None;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepReadMessageData, (TutorialStepData), (Type))

struct TutorialStepExecuteActionData : TutorialStepData {
    TutorialActionTypes Type = TutorialActionTypes::None;
    // Successes needed; zero makes the step done as soon as it starts.
    int32_t TotalExecuteTimes = 1;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    bool IsDone(const Frame& frame, const TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepExecuteActionData, (TutorialStepData), (Type, TotalExecuteTimes))

// A look at the borders of the arena.
struct TutorialStepKnockoutBordersData : TutorialStepData {
    Fixed StepDuration = 0;  // seconds

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    void Update(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepKnockoutBordersData, (TutorialStepData), (StepDuration))

// Steps that may pass for another kind on screen.
struct TutorialStepDisguisedData : TutorialStepData {
    TutorialActionTypes executeActionType = TutorialActionTypes::None;
    // None keeps the step's own type.
    TutorialStepTypes overwriteStepType = TutorialStepTypes::None;

protected:
    // Takes the place of Begin in the derived steps, which pass their own type for the case that
    // nothing overwrites it.
    void StartAs(Frame& frame, TutorialStepInfo& info, TutorialStepTypes own) const;
};
VORLAN_DESCRIBE(TutorialStepDisguisedData, (TutorialStepData), (executeActionType, overwriteStepType))

struct TutorialStepSetBotDamageData : TutorialStepDisguisedData {
    Fixed TotalDamage = 0;  // percent

    void Start(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepSetBotDamageData, (TutorialStepDisguisedData), (TotalDamage))

struct TutorialStepWaitTimeData : TutorialStepDisguisedData {
    Fixed WaitTime = 0;  // seconds

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    void Update(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepWaitTimeData, (TutorialStepDisguisedData), (WaitTime))

struct TutorialStepSetBotDifficultyData : TutorialStepDisguisedData {
    BotDifficultyConfigurationLink BotDifficulty;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepSetBotDifficultyData, (TutorialStepDisguisedData), (BotDifficulty))

struct TutorialStepKnockoutBotData : TutorialStepData {
    // Counts knockouts and not bots, so the same bot may supply more than one.
    int32_t TotalKnockouts = 1;

    void Start(Frame& frame, TutorialStepInfo& info) const override;
    bool IsDone(const Frame& frame, const TutorialStepInfo& info) const override;
};
VORLAN_DESCRIBE(TutorialStepKnockoutBotData, (TutorialStepData), (TotalKnockouts))

}  // namespace vorlan::sim
