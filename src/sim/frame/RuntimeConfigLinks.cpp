/*
 * Answers what needs the linked assets themselves: whether a tutorial is there, which player
 * attributes apply, and the resolving of the links. An attributes override goes first, and the
 * game data is asked only when the override yields null.
 */
#include "sim/frame/RuntimeConfig.h"

#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSpec.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/combat/PlayerAttributesConfiguration.h"
#include "sim/combat/PlayerModifierConfiguration.h"
#include "sim/frame/GameData.h"
#include "sim/frame/SystemLogger.h"
#include "sim/rules/AbstractGameMode.h"
#include "sim/rules/MapConfig.h"
#include "sim/rules/TutorialStepData.h"

// What a match configuration asks of the assets it names.
namespace vorlan::sim {

bool GameConfig::TutorialEnabled() const { return Tutorial.Instance() != nullptr; }

const PlayerAttributesConfiguration* RuntimeConfig::AttributesConfiguration() const {
    const PlayerAttributesConfiguration* override = GameConfig.AttributesOverrideConfiguration.Instance();
    return override ? override : GameData->AttributesConfiguration.Instance();
}

// The sim:: is needed, since inside the class the member's name hides the free function.
void RuntimeConfig::ResolveLinks() { sim::ResolveLinks(*this); }

}  // namespace vorlan::sim
