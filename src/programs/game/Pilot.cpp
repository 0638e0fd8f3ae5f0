/*
 * Works out what a bot would press in place of a player's character. Decide copies the match's
 * frame into a private one, puts back what the bot remembered from the last call, runs its state
 * machine there and returns the input that comes out. MakeRoom has to run first, since it makes
 * the copy and drops the memory when the seed changes.
 */
#include "programs/game/Pilot.h"

#include "match/flow/SimRunner.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/HFSM.h"
#include "sim/bots/HFSMHelper.h"
#include "sim/content/SystemSetup.h"

#include <algorithm>

namespace vorlan {

void Pilot::MakeRoom(const sim::Frame& frame) {
    if (copy && seed == frame.RuntimeConfig().Seed) return;
    const SimStartParameters& match = SimRunner::Default()->Parameters();
    copy = std::make_unique<sim::Frame>(sim::SystemSetup::CreateFrameContext(match.RuntimeConfig, match.SessionConfig));
    seed = frame.RuntimeConfig().Seed;
    memory.reset();
}

sim::Input Pilot::Decide(const sim::Frame& frame, const sim::Character& mine) {
    MakeRoom(frame);
    copy->CopyFrom(frame);
    sim::Character& bot = *copy->GetCharacter(mine.EntityRef());
    if (memory && memory->character == mine.EntityRef()) {
        bot.CharacterInfo.CharacterBotInfo = memory->bot;
        bot.HFSMAgent = memory->agent;
        bot.AIBlackboardComponent = memory->blackboard;
        copy->BotMemory() = memory->values;
    } else {
        sim::SetupHFSM(*copy, bot, nullptr);
    }
    // Where few frames are drawn, the match goes on by many ticks between them.
    constexpr int LongestGap = 60;
    // From tick 100 to 103 the bot updates three times, from 100 to 400 only 60 times. Without
    // memory it updates once.
    const int ticks = memory ? std::clamp(frame.Number - memory->tick, 0, LongestGap) : 1;
    for (int i = 0; i < ticks; ++i) {
        bot.CharacterInfo.CharacterBotInfo.BotInput = {};
        sim::HFSMManager::Update(*copy, bot);
    }
    copy->Reset();
    memory = {mine.EntityRef(), frame.Number, bot.CharacterInfo.CharacterBotInfo, bot.HFSMAgent,
        bot.AIBlackboardComponent, copy->BotMemory()};
    return bot.CharacterInfo.CharacterBotInfo.BotInput;
}

}  // namespace vorlan
