/*
 * Carries out the lessons of the tutorial, each of which writes its progress into a
 * TutorialStepInfo and keeps nothing in itself. Start sets the phase and step type through Begin
 * and, where needed, lays down a count or a deadline in frames. Update compares that deadline with
 * the current frame, and IsDone reads the record. TutorialSystem raises StepIteration as the
 * player gets on and hands over a cleared record for each new lesson. The names of allowed inputs
 * are read and written here as JSON too.
 */
#include "sim/rules/TutorialStepData.h"

#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/PointsData.h"

// Starts from nothing allowed and visits the fields of InputInfo for each name, so a name given
// twice does no harm and an unknown one fails at its own place in the text.
void vorlan::JsonFormat<vorlan::sim::InputInfo>::Read(const JsonPlace& place, sim::InputInfo& info) {
    info = {};
    for (size_t i = 0; i < place.Array().size(); ++i) {
        JsonPlace name = place.At(i);
        bool isKnown = false;
        ForEachField(info, [&](std::string_view field, sim::Bool32& isAllowed) {
            if (field != std::string_view(name.Text())) return;
            isAllowed = isKnown = true;
        });
        if (!isKnown) name.Fail("there is no such input");
    }
}

// Leaves out what is forbidden, so a record that allows nothing gives an empty array, which Read
// turns back into the same record.
boost::json::value vorlan::JsonFormat<vorlan::sim::InputInfo>::Write(const sim::InputInfo& info) {
    boost::json::array names;
    ForEachField(info, [&](std::string_view field, sim::Bool32 isAllowed) {
        if (isAllowed) names.emplace_back(field);
    });
    return names;
}

namespace vorlan::sim {

// Rounds down to whole frames: 0.75 seconds at a rate of 60 gives the frame 45 ahead.
static int32_t After(const Frame& frame, Fixed seconds) {
    return frame.Number + FixedMath::FloorToInt(seconds * frame.SimulationRate());
}

// The default phase matters, as it brings the match back to gameplay after a lesson that set
// another one.
static void Begin(Frame& frame, TutorialStepInfo& info, TutorialStepTypes type, GamePhase phase = GamePhase::Gameplay) {
    frame.Global().GameState.Phase = phase;
    info.StepType = type;
}

static void EndWhenTimeIsUp(const Frame& frame, TutorialStepInfo& info) {
    if (frame.Number >= info.NextIterationFrame) info.MarkStepAsDone = true;
}

// Gives null when the config leads to no character data or the character can't be made, so callers
// must check.
static Character* CreateBot(Frame& frame, const PlayerConfig& config, int32_t lifes) {
    const PlayerData* data = config.CharacterData.Instance();
    Character* bot = data ? data->CreateCharacter(frame, config, CharacterRole::Extra) : nullptr;
    if (!bot) return nullptr;
    bot->Fields.PlayerConfigId = frame.AddPlayerConfigData(config);
    bot->CharacterInfo.GeneralInfo.Lifes = lifes;
    return bot;
}

// Places in Bots for which the frame has no character are passed over.
template <class Change>
static void ForEachBot(Frame& frame, Change change) {
    for (EntityRefCharacter ref : frame.Global().TutorialInfo.Bots)
        if (Character* bot = frame.GetCharacter(ref)) change(*bot);
}

// Runs once for each point: StepIteration is the index, so it is read here and not reset. Past the
// last point no waypoint is made.
void TutorialStepWaypointData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::Waypoints);
    const PointsData* points = Waypoints.Instance();
    if (!points || size_t(info.StepIteration) >= points->Points.size()) return;
    TutorialWaypoint* waypoint = frame.CreateTutorialWaypoint();
    if (!waypoint) return;
    waypoint->Template.Asset.Set(SimAssetDB::Find<SimTemplateAsset>(WaypointTemplate));
    waypoint->Transform2D.Position = points->Points[size_t(info.StepIteration)].Position;
    waypoint->DynamicBody.Initialise(SimShapeConfig::Box({1, 1}), 1);
    info.CurrentWaypoint = waypoint->EntityRef();
}

// True as soon as the last point is the current one, not when it is reached: of three points,
// iterations 0 and 1 give false and 2 gives true.
bool TutorialStepWaypointData::IsDone(const Frame&, const TutorialStepInfo& info) const {
    const PointsData* points = Waypoints.Instance();
    return !points || size_t(info.StepIteration) + 1 >= points->Points.size();
}

void TutorialStepSpawnBotData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::SpawnBots);
    info.NextIterationFrame = After(frame, 0.75_fp);
    frame.Events.CharacterUpdateHUD();
    auto& bots = frame.Global().TutorialInfo.Bots;
    // Characters beyond the places in Bots are dropped, and a bot that can't be made leaves its
    // place as it was.
    for (size_t i = 0; i < Characters.size() && i < bots.size(); ++i)
        if (const Character* bot = CreateBot(frame, Characters[i].CharacterInfo, Characters[i].Lifes))
            bots[i] = bot->EntityRef();
}

void TutorialStepSpawnBotData::Update(Frame& frame, TutorialStepInfo& info) const { EndWhenTimeIsUp(frame, info); }

void TutorialStepChooseCharacterData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::ChooseCharacter, GamePhase::ChooseCharacter);
    info.StartFrame = frame.Number;
    info.NextIterationFrame = After(frame, TimeBeforeFirstSpawn);
}

// Cues and spawns compare frames for equality, so each happens on a single tick: at a rate of 60,
// a cue at 1.5 seconds fires 90 frames after StartFrame.
void TutorialStepChooseCharacterData::Update(Frame& frame, TutorialStepInfo& info) const {
    for (const TutorialStepCameraTimings& timing : CameraTimings)
        if (Fixed(info.StartFrame) + timing.TimeInSeconds * frame.SimulationRate() == Fixed(frame.Number))
            frame.Events.CameraChange(timing.Position, timing.SmoothTime);

    auto next = size_t(info.StepIteration);
    if (next >= Characters.size() || next >= info.ChooseCharacters.size() || info.NextIterationFrame != frame.Number)
        return;
    if (Character* shown = CreateBot(frame, Characters[next].PlayerConfig, 1)) {
        shown->CharacterInfo.CharacterBotInfo.ExecuteHFSM = false;  // it only stands there
        shown->Transform2D.Position = Characters[next].Position;
        info.ChooseCharacters[next] = shown->EntityRef();
    }
    // Moves on even if the fighter couldn't be made, so one failure leaves a gap and doesn't hold
    // up the rest.
    ++info.StepIteration;
    info.NextIterationFrame = After(frame, TimeBetweenSpawns);
}

void TutorialStepReadMessageData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::ReadMessage);
    info.ReadMessageType = Type;
}

// The target is copied to the record, and the signals of TutorialSystem raise StepIteration
// towards it.
void TutorialStepExecuteActionData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::ExecuteAction);
    info.StepIteration = 0;
    info.ExecuteActionType = Type;
    info.TotalIterations = TotalExecuteTimes;
}

bool TutorialStepExecuteActionData::IsDone(const Frame&, const TutorialStepInfo& info) const {
    return info.StepIteration >= info.TotalIterations;
}

void TutorialStepKnockoutBordersData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::KnockoutBorders, GamePhase::KnockoutBorders);
    info.NextIterationFrame = After(frame, StepDuration);
}

void TutorialStepKnockoutBordersData::Update(Frame& frame, TutorialStepInfo& info) const {
    EndWhenTimeIsUp(frame, info);
}

// TutorialSystem goes by the same StepType, so a wait that passes for ReadMessage also ends when
// the player sends the continue command.
void TutorialStepDisguisedData::StartAs(Frame& frame, TutorialStepInfo& info, TutorialStepTypes own) const {
    Begin(frame, info, overwriteStepType == TutorialStepTypes::None ? own : overwriteStepType);
    info.ExecuteActionType = executeActionType;
}

void TutorialStepSetBotDamageData::Start(Frame& frame, TutorialStepInfo& info) const {
    StartAs(frame, info, TutorialStepTypes::SetBotDamage);
    ForEachBot(frame, [&](Character& bot) {
        bot.CharacterInfo.GeneralInfo.TotalDamage = TotalDamage;
        frame.Events.CharacterPercentageChange(bot.EntityRef(), 0, {0, 0}, 0, false, false);
    });
    // There is nothing to wait for, so the step is done by the time Start returns.
    info.MarkStepAsDone = true;
}

void TutorialStepWaitTimeData::Start(Frame& frame, TutorialStepInfo& info) const {
    StartAs(frame, info, TutorialStepTypes::WaitTime);
    info.NextIterationFrame = After(frame, WaitTime);
}

void TutorialStepWaitTimeData::Update(Frame& frame, TutorialStepInfo& info) const { EndWhenTimeIsUp(frame, info); }

void TutorialStepSetBotDifficultyData::Start(Frame& frame, TutorialStepInfo& info) const {
    StartAs(frame, info, TutorialStepTypes::SetBotDifficulty);
    ForEachBot(frame, [&](Character& bot) { frame.Context().Bots.Setup(frame, bot, BotDifficulty.Ref()); });
    info.MarkStepAsDone = true;
}

void TutorialStepKnockoutBotData::Start(Frame& frame, TutorialStepInfo& info) const {
    Begin(frame, info, TutorialStepTypes::KnockoutBot);
    info.StepIteration = 0;
    info.TotalIterations = TotalKnockouts;
}

bool TutorialStepKnockoutBotData::IsDone(const Frame&, const TutorialStepInfo& info) const {
    return info.StepIteration >= info.TotalIterations;
}

}  // namespace vorlan::sim
