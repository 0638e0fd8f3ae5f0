#pragma once

// Characters that become others in the middle of a match.
namespace vorlan::sim {

class Frame;
struct Character;
struct CharacterStateTransformationInfo;
struct TransformPosition;

// What a state does by itself on a certain frame. Gives the character that goes on in the place of this one, or none.
Character* CheckAndExecuteTransformation(
    Frame& frame, const CharacterStateTransformationInfo& info, Character& character);

// Makes `character` go on where `source` stands: it takes over its place, its state and all that others know of it.
void MigrateFrom(Frame& frame, Character& character, Character& source, const TransformPosition& position);

}  // namespace vorlan::sim
