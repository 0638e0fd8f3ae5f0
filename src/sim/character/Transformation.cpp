/*
 * Swaps a character for another in the middle of a state. CheckAndExecuteTransformation creates
 * the successor, has MigrateFrom copy place and values and redirect the references of others, and
 * only then sets what belongs to the successor alone, as the copy would overwrite it. The old
 * character leaves his team but stays in the frame until DestroyOnFrame, which also marks him as
 * already replaced.
 */
#include "sim/character/Transformation.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/frame/Teams.h"
#include "sim/tuning/CharacterStateData.h"

#include <algorithm>

namespace vorlan::sim {

// An empty reference stays empty, even when `from` is empty too.
static void Replace(EntityRefCharacter& reference, EntityRefCharacter from, EntityRefCharacter to) {
    if (!reference.IsNone() && reference == from) reference = to;
}

static void Replace(HittedEntities& hitted, EntityRefCharacter from, EntityRefCharacter to) {
    for (EntityRefCharacter& character : hitted.HittedCharacters.HittedCharacters) Replace(character, from, to);
}

// Whoever names `source` names `character` from now on.
static void MigrateReferences(Frame& frame, const Character& character, const Character& source) {
    EntityRefCharacter from = source.EntityRef(), to = character.EntityRef();
    for (Character& other : frame.GetAllCharacters()) {
        // What the source itself refers to stays; MigrateFrom clears the links that must go once
        // they are copied.
        if (&other == &source) continue;
        Replace(other.Fields.HitByLastCharacter, from, to);
        Replace(other.Fields.GrabbedByCharacter, from, to);
        Replace(other.Fields.GrabbingCharacter, from, to);
        Replace(other.Fields.AbsorbedByCharacter, from, to);
        Replace(other.Fields.AbsorbingCharacter, from, to);
        Replace(other.CharacterInfo.CharacterBotInfo.Targets.Opponent, from, to);
        Replace(other.CreatureInfo.Owner, from, to);
        Replace(other.CharacterState.HittedEntities, from, to);
    }
    for (Item& item : frame.GetAllItems()) Replace(item.Fields.LinkedCharacter, from, to);
    for (Attack& attack : frame.GetAllAttacks()) {
        const bool isBlow = source.CharacterState.LinkedAttack == attack.EntityRef();  // and ends with his old body
        if (!isBlow) Replace(attack.Fields.Source, from, to);
        Replace(attack.Fields.HittedEntities, from, to);
    }
    // Looked up through the copied fields, so these must be in place before this runs.
    if (EdgeGrab* edgeGrab = frame.GetEdgeGrab(character.Fields.LinkedEdgeGrab))
        Replace(edgeGrab->Fields.HangingCharacter, from, to);
}

void MigrateFrom(Frame& frame, Character& character, Character& source, const TransformPosition& position) {
    // The data and the skin make the successor what he is, so they are put back after the whole
    // set is copied.
    CharacterFields own = character.Fields;
    character.Fields = source.Fields;
    character.Fields.CharacterData_ = own.CharacterData_;
    character.Fields.CharacterSkinData_ = own.CharacterSkinData_;
    character.Transform2D = source.Transform2D;
    ApplyOffset(character, source.CollisionInfo.faceDir, position.Offset);
    MakeRoom(frame, character);
    character.CharacterInfo = source.CharacterInfo;
    character.CharacterItemInfo = source.CharacterItemInfo;
    // Comes after MakeRoom, so the contacts that count are the source's.
    character.CollisionInfo = source.CollisionInfo;
    MigrateReferences(frame, character, source);

    // What went along is no longer the source's, which soon goes and would take it with it.
    source.CharacterInfo.RequestAnimState = RequestAnimState::None;
    source.CharacterItemInfo = {};
    source.Fields.LinkedEdgeGrab = {};
    source.Fields.GrabbedByCharacter = {};
    source.Fields.GrabbingCharacter = {};
    source.Fields.AbsorbedByCharacter = {};
    source.Fields.AbsorbingCharacter = {};
}

Character* CheckAndExecuteTransformation(
    Frame& frame, const CharacterStateTransformationInfo& info, Character& character) {
    const CharacterData* data = info.Character.Instance();
    int32_t framesAlive = character.CharacterState.FramesAlive;
    // DestroyOnFrame is above 0 once a successor exists, so the remaining frames of the window
    // create no second one.
    bool isReplaced = character.CharacterInfo.DestroyOnFrame > 0;
    if (!data || isReplaced || !info.FrameData.Execute(framesAlive)) return nullptr;

    const PlayerConfig& config = frame.GetPlayerConfig(character);
    Character* successor = data->CreateCharacter(frame, config, CharacterRole::Player);
    if (!successor) return nullptr;
    MigrateFrom(frame, *successor, character, info.Position);
    SetEmpowermentAnimatorValues(*successor, config);
    successor->CharacterModifierInfo.TransformedLastFrame = true;
    if (successor->CharacterInfo.CharacterBotInfo.IsBot)
        frame.Context().Bots.Setup(frame, *successor, character.CharacterInfo.CharacterBotInfo.Difficulty_);
    // Set after MigrateFrom, which would replace it with the source's request.
    successor->CharacterInfo.RequestAnimState = info.OnTransformRequestAnimState;
    TellAnimator(*successor, info.OnTransformRequestAnimState);

    // On frame 1000 with an EndFrame of 30 and 20 frames alive the window ends on 1010. At 30
    // frames alive it would be 1000 itself, so the next frame, 1001, is the earliest.
    int32_t windowEnd = frame.Number + info.FrameData.EndFrame - framesAlive;
    character.CharacterInfo.DestroyOnFrame = std::max(windowEnd, frame.Number + 1);
    character.DynamicBody.Enabled = false;  // or he could be lost twice
    RemoveFromTeam(frame, character);
    return successor;
}

}  // namespace vorlan::sim
