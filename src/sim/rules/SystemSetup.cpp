/*
 * Builds the context in which a match runs, with its settings, the sizes of the bots' blackboards
 * and the list of systems. CreateFrameContext resolves the links of the config, refuses a match in
 * which FindFault sees a problem, and adds the systems last.
 */
#include "sim/rules/SystemSetup.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/character/CustomAnimatorSystem.h"
#include "sim/combat/AttackSystem.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/ItemSystem.h"
#include "sim/frame/AfterSystem.h"
#include "sim/frame/PhysicsSystem.h"
#include "sim/rules/ArenaSystem.h"
#include "sim/rules/CreatureSystem.h"
#include "sim/rules/GameSystem.h"
#include "sim/rules/MatchChecks.h"
#include "sim/rules/SnapshotChecks.h"
#include "sim/rules/SurvivalSystem.h"
#include "sim/rules/TutorialSystem.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim::SystemSetup {

void CreateSystems(SimFrameContext& context) {
    context.AddSystem<PhysicsSystem>();
    context.AddSystem<SimSystemBase>();  // the place of navigation, which no entity needs
    // Its OnInit chooses the game mode that SurvivalSystem::OnInit reads, so it stands before that
    // one.
    context.AddSystem<GameSystem>();
    context.AddSystem<ArenaSystem>();
    context.AddSystem<ItemSystem>();
    context.AddSystem<CharacterSystem>();
    context.AddSystem<AttackSystem>();
    context.AddSystem<TutorialSystem>();
    context.AddSystem<AfterSystem>();
    // Stands before CreatureSystem, whose OnCharacterDeath destroys the creature that this one
    // still has to look up.
    context.AddSystem<SurvivalSystem>();
    context.AddSystem<CreatureSystem>();
    context.AddSystem<CustomAnimatorSystem>();
}

std::shared_ptr<SimFrameContext> CreateFrameContext(RuntimeConfig config, const SimSessionConfig& session) {
    auto context = std::make_shared<SimFrameContext>();
    context->RuntimeConfig = std::move(config);
    context->RuntimeConfig.ResolveLinks();
    std::string fault = FindFault(context->RuntimeConfig, session);
    if (!fault.empty()) throw std::invalid_argument("This match can't be played: " + fault + ".");
    context->SessionConfig = session;
    // Any of the blackboards has to fit, so each size takes its own maximum: sizes of 4 and 64
    // beside 6 and 32 give 6 and 64.
    for (const AIBlackboard* blackboard : SimAssetDB::FindAll<AIBlackboard>()) {
        context->BlackboardDataSize = std::max(context->BlackboardDataSize, blackboard->DataSize);
        context->BlackboardByteSize = std::max(context->BlackboardByteSize, blackboard->ByteSize);
    }
    context->CanContinueFrom = CanContinueFrom;
    CreateSystems(*context);
    return context;
}

}  // namespace vorlan::sim::SystemSetup
