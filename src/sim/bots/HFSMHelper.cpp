/*
 * Turns a character into a bot: marks it, gives it blackboard memory, settles its difficulty and
 * starts its state machine. The blackboard is filled before Init, because entering a state runs
 * its actions at once and those may read or write there.
 */
#include "sim/bots/HFSMHelper.h"

#include "sim/bots/AIBlackboard.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/HFSM.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/GameData.h"

namespace vorlan::sim {

void SetupHFSM(Frame& frame, Character& character, AssetRefBotDifficultyConfiguration difficulty) {
    const GameData& data = *frame.RuntimeConfig().GameData;
    CharacterBotInfo& bot = character.CharacterInfo.CharacterBotInfo;
    bot.IsBot = true;
    frame.BotMemory().CreateBlackboardMemory(character);
    if (const AIBlackboardInitializer* initializer = data.BlackboardInitializer.Instance())
        initializer->Initialise(frame, character);
    SetBotDifficulty(character, difficulty.Asset());
    SetBotDifficulty(character, &GetDifficulty(frame, character));  // one that is none falls back
    if (!character.Fields.CharacterData()->BotData.Instance()) {
        LogWarning("Character {0} has no BotData configured! This will cause the HFSM not be executed",
            character.Fields.CharacterData()->TemplateString());
        // Init still runs below, so the initial state is entered even with this flag off.
        bot.ExecuteHFSM = false;
    }
    HFSMManager::Init(frame, character, data.BotHFSM.Instance());
}

}  // namespace vorlan::sim
