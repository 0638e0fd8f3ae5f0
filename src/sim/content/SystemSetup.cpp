/*
 * Builds the context that the frames of a match share. The config's links are resolved first, then
 * the match is checked, and a fault ends it with an exception before anything else is filled in.
 * After that come the room for the bots' blackboards, the callbacks through which frames reach
 * checks and bots, and the systems.
 */
#include "sim/content/SystemSetup.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/HFSM.h"
#include "sim/bots/HFSMHelper.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CustomAnimatorSystem.h"
#include "sim/combat/AttackSystem.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/ItemConfiguration.h"
#include "sim/combat/ItemSystem.h"
#include "sim/content/MatchChecks.h"
#include "sim/content/PeerChecks.h"
#include "sim/frame/AbstractGameMode.h"
#include "sim/frame/AfterSystem.h"
#include "sim/frame/PhysicsSystem.h"
#include "sim/kernel/AssetLinks.h"
#include "sim/rules/ArenaSystem.h"
#include "sim/rules/CreatureSystem.h"
#include "sim/rules/GameSystem.h"
#include "sim/rules/SurvivalSystem.h"
#include "sim/rules/TutorialStepData.h"
#include "sim/rules/TutorialSystem.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/ItemSpec.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/MapConfig.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"
#include "sim/tuning/PlayerModifierConfiguration.h"
#include "sim/tuning/SystemLogger.h"

#include <algorithm>
#include <stdexcept>

namespace vorlan::sim::SystemSetup {

void CreateSystems(SimFrameContext& context) {
    context.AddSystem<PhysicsSystem>();
    context.AddSystem<SimSystemBase>();  // the place of navigation, which no entity needs
    context.AddSystem<GameSystem>();
    context.AddSystem<ArenaSystem>();
    context.AddSystem<ItemSystem>();
    context.AddSystem<CharacterSystem>();
    context.AddSystem<AttackSystem>();
    context.AddSystem<TutorialSystem>();
    // The countdown of the freezes sits here in the order: the systems above still see a freeze as
    // it was in this tick, those below see it counted down.
    context.AddSystem<AfterSystem>();
    context.AddSystem<SurvivalSystem>();
    context.AddSystem<CreatureSystem>();
    context.AddSystem<CustomAnimatorSystem>();
}

std::shared_ptr<SimFrameContext> CreateFrameContext(RuntimeConfig config, const SimSessionConfig& session) {
    auto context = std::make_shared<SimFrameContext>();
    context->RuntimeConfig = std::move(config);
    // Comes before the check, which gets the config with its links resolved.
    VisitLinks(context->RuntimeConfig, [](const auto& link) { link.Resolve(); });
    std::string fault = FindFault(context->RuntimeConfig, session);
    // The fault stands in the middle of a sentence, so its text needs no full stop of its own.
    if (!fault.empty()) throw std::invalid_argument("This match can't be played: " + fault + ".");
    context->SessionConfig = session;
    // Each size is the largest among all loaded blackboards, whether this match uses them or not.
    // The two are taken apart: sizes of 10 and 40 in one asset and 6 and 64 in another give 10 and
    // 64.
    for (const AIBlackboard* blackboard : SimAssetDB::FindAll<AIBlackboard>()) {
        context->BlackboardDataSize = std::max(context->BlackboardDataSize, blackboard->DataSize);
        context->BlackboardByteSize = std::max(context->BlackboardByteSize, blackboard->ByteSize);
    }
    context->AcceptsPlayer = AcceptsPlayer;
    context->CanContinueFrom = CanContinueFrom;
    context->Bots = {.Setup = SetupHFSM, .Update = HFSMManager::Update};
    CreateSystems(*context);
    return context;
}

}  // namespace vorlan::sim::SystemSetup
