/*
 * Counts down the freezes at one per played tick, the global one first.
 */
#include "sim/frame/AfterSystem.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

static void CountDown(FreezeFrameData& freeze) {
    // Noted before the count, so the tick that uses up the last frozen frame still counts as
    // frozen.
    freeze.LastFrameFrozen = freeze.IsFreezing();
    if (freeze.IsFreezing()) --freeze.TotalFrames;
}

void AfterSystem::Update(Frame& frame) {
    if (!frame.Global().GameState.IsPlaying()) return;
    CountDown(frame.Global().FreezeFrameData);
    // The characters' own freezes wait until the global one is over.
    if (frame.Global().FreezeFrameData.LastFrameFrozen) return;
    for (Character& character : frame.GetAllCharacters()) CountDown(character.CharacterInfo.FreezeFrameData);
}

}  // namespace vorlan::sim
