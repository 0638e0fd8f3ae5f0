/*
 * Sets up new characters from their configured data and answers what that data allows them: skin,
 * template, weight, air actions and cooldowns. The limits lie in CharacterData, which stays const,
 * while each character's uses are recorded in its CollisionInfo, and the checks compare the two.
 * CharacterController clears the air uses on landing; cooldown records go when they are found to
 * have run out.
 */
#include "sim/character/CharacterData.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterController.h"
#include "sim/character/RespawnHelper.h"
#include "sim/frame/AbstractGameMode.h"
#include "sim/frame/Frame.h"
#include "sim/frame/Teams.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <algorithm>

namespace vorlan::sim {

// An unset index counts as -1. The sign is tested before the cast, as a negative number would
// become a huge size_t. An index beyond the list also gives null, so callers have to expect a
// character without a skin.
const CharacterSkinData* SkinOf(const CharacterData& data, const PlayerConfig& config) {
    int32_t index = config.SkinIndex.HasValue ? config.SkinIndex.Value : -1;
    return index >= 0 && size_t(index) < data.Skins.size() ? data.Skins[size_t(index)].Instance() : nullptr;
}

// Gives a pointer into the list itself, or null; it holds only as long as the list doesn't change.
// Of several entries with one type the first counts.
template <class Executions, class Type>
static auto* FindExecution(const Executions& executions, Type type) {
    auto found = std::ranges::find(executions, type, [](const auto& entry) { return entry.ExecutionType; });
    return found == executions.end() ? nullptr : &*found;
}

const CharacterData* CharacterFields::CharacterData() const { return CharacterData_.Asset(); }

bool HasSkin(const Character& character) { return character.Fields.CharacterSkinData() != nullptr; }

// A template name that matches no character falls back to Random.
Characters CharacterData::TemplateAsCharacters() const {
    return FindCharacters(TemplateString()).value_or(Characters::Random);
}

// Returns null if the frame has no character to give. The order of the steps matters: data comes
// before whatever reads it, and the respawn comes last, when team, body, attributes and place are
// set.
Character* CharacterData::CreateCharacter(Frame& frame, const PlayerConfig& playerConfig, CharacterRole role) const {
    Character* created = frame.CreateCharacter();
    if (!created) return nullptr;
    Character& character = *created;
    CharacterInfo& info = character.CharacterInfo;
    info.GeneralInfo.Debug = playerConfig.Debug;
    info.GeneralInfo.RoomIndex = playerConfig.IndexInRoom;
    character.Fields.CharacterData_.Set(this);
    const CharacterSkinData* skin = SkinOf(*this, playerConfig);
    character.Fields.CharacterSkinData_.Set(skin);
    character.Fields.TeamId = playerConfig.TeamId;
    const bool isBot = role != CharacterRole::Player;
    info.CharacterBotInfo.IsBot = isBot;
    info.CharacterBotInfo.ExecuteHFSM = isBot;
    if (isBot) {
        info.GeneralInfo.TotalDamage = playerConfig.BotConfig.InitialDamage;
        info.CharacterBotInfo.Difficulty_ = GetDifficulty(frame, playerConfig);
    }

    // A summoned character is not added to a team here, though it does carry the TeamId from
    // above.
    if (role != CharacterRole::Summoned) AddToTeam(frame, character, role != CharacterRole::Extra);
    UpdateTeams(frame);

    // Reads the hop height through Fields.CharacterData(), so the data has to be set by now. The
    // controller works these values out again at the start of each tick.
    CharacterController::SetAndCalculateAirValues(frame, character);
    // Only logged; creation goes on.
    if (StateManager.IsNone()) LogError("No CharacterStateManager set for {0}", TemplateString());
    info.SpecialAbilityInfo.Enabled = SpecialAbility.IsEnabledFor(playerConfig);
    InitialiseDynamicBody(character);
    character.Template.Asset.Set(GetTemplate(skin));
    frame.Global().GameState.GameMode()->InitCharacter(frame, character);
    if (const CustomAnimatorGraph* graph = AnimatorGraph.Instance()) graph->Initialise(character.CustomAnimator);
    info.Attributes = playerConfig.Attributes;
    SetEmpowermentAnimatorValues(character, playerConfig);
    SetSpawnPosition(frame, character, info.GeneralInfo.RoomIndex);
    RespawnCharacter(frame, character, playerConfig);
    return created;
}

AssetRefBotDifficultyConfiguration CharacterData::GetDifficulty(
    const Frame& frame, const PlayerConfig& playerConfig) const {
    // A difficulty set for this bot wins over the one for the whole match.
    AssetRefBotDifficultyConfiguration own = playerConfig.BotConfig.Difficulty.Ref();
    return own.IsNone() ? frame.RuntimeConfig().BotDifficulty.Ref() : own;
}

Fixed CharacterData::GetWeight(const Frame& frame, const Character& character) const {
    const PlayerAttributesConfiguration& config = *frame.RuntimeConfig().AttributesConfiguration();
    Fixed points = character.CharacterInfo.Attributes.Defence.Weight;
    return config.Defence.Weight.Calculate(General.Weight, points, config.MaxPoints);
}

const AirStateExecution* CharacterData::GetAirStateExecution(AirStateExecutionType type) const {
    return FindExecution(AirExecutions, type);
}

// An action without an entry in the data has no limit, shown as INT32_MAX. With 2 allowed and 1
// used, 1 is left.
int32_t CharacterData::AmountAirStateExecutionLeft(const Character& character, AirStateExecutionType type) const {
    const AirStateExecution* allowed = GetAirStateExecution(type);
    if (!allowed) return INT32_MAX;
    const AirStateExecution* used = character.CollisionInfo.GetAirStateExecution(type);
    return allowed->TotalTimesExecuted - (used ? used->TotalTimesExecuted : 0);
}

// Without a record the action is free and the limit isn't looked at; from the first use on, at
// least one must be left.
bool CharacterData::CanExecuteStateInAir(const Character& character, AirStateExecutionType type) const {
    return !character.CollisionInfo.GetAirStateExecution(type) || AmountAirStateExecutionLeft(character, type) >= 1;
}

const CooldownExecution* CharacterData::GetCooldownExecution(CooldownExecutionType type) const {
    return FindExecution(CooldownExecutions, type);
}

// Needs both a configured cooldown and a recorded use. For a use on frame 100, 2 seconds and 60
// ticks a second, frame 219 is still cooling and 220 is free. Attribute points change the seconds
// at the time of asking, so a new value counts for running cooldowns too.
bool CharacterData::IsCooling(const Frame& frame, const Character& character, CooldownExecutionType type) const {
    const CooldownExecution* cooldown = GetCooldownExecution(type);
    const CooldownExecution* last = character.CollisionInfo.GetCooldownExecution(type);
    if (!cooldown || !last) return false;
    const PlayerAttributesConfiguration& config = *frame.RuntimeConfig().AttributesConfiguration();
    Fixed points = character.CharacterInfo.Attributes.Attack.CooldownReduction;
    Fixed seconds = config.Attack.CooldownReduction.Calculate(cooldown->CooldownInSeconds, points, config.MaxPoints);
    return Fixed(frame.Number) < Fixed(last->FrameExecuted) + seconds * frame.SimulationRate();
}

// Also drops a record that has run out, which is why it needs a character it can change. Use
// IsCooling to ask without that effect.
bool CharacterData::IsOnCooldown(const Frame& frame, Character& character, CooldownExecutionType type) const {
    if (IsCooling(frame, character, type)) return true;
    if (GetCooldownExecution(type)) character.CollisionInfo.RemoveCooldownExecution(type);
    return false;
}

void CharacterData::RecordCooldown(const Frame& frame, Character& character, CooldownExecutionType type) const {
    if (!GetCooldownExecution(type)) return;
    // Called for its clearing alone, and the answers are ignored. The record of `type` itself may
    // go here, so it must be looked up afterwards and not before.
    for (const CooldownExecution& entry : CooldownExecutions) IsOnCooldown(frame, character, entry.ExecutionType);
    CooldownExecution* known = character.CollisionInfo.GetCooldownExecution(type);
    if (known) known->FrameExecuted = frame.Number;
    else character.CollisionInfo.AddCooldownExecution({type, 0, frame.Number});
}

// A form wins over the skin, and the skin over the plain template, whose name then stands twice in
// the path.
const SimTemplateAsset* PlayerData::GetTemplate(const CharacterSkinData* skin) const {
    std::string_view name = EnumName(Template);
    std::string_view look = !Form.empty() ? std::string_view(Form) : skin ? std::string_view(skin->TemplateSkin) : name;
    return SimAssetDB::Find<SimTemplateAsset>(Format("Characters/{0}/{1}", {name, look}));
}

}  // namespace vorlan::sim
