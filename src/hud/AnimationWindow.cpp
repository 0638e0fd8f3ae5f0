/*
 * Shows developers the last few animation clips of the local player's fighter. Each time the GUI
 * is drawn, OnGui lets Note compare the current clip with the one noted last, and then joins the
 * kept messages into one label. Clips that pass while the window is hidden aren't noted.
 */
#include "hud/AnimationWindow.h"

#include "app/DebugConfiguration.h"
#include "base/Log.h"
#include "engine/canvas/DeveloperGui.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Platform.h"
#include "match/flow/GameManager.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan {

VORLAN_COMPONENT(AnimationWindow, Component, (debugAnimationWindow), ())

bool AnimationWindow::ShowAnimationWindow() {
    const Platform& platform = Platform::Current();
    return platform.isDevelopmentBuild && !platform.isMobile && DebugConfiguration::AnimationDataWindow.Get();
}

static std::string Describe(const sim::CharacterStateData& state) {
    const sim::AnimatorData& clip = state.AnimationData;
    std::string text = Format("\nCurrent Animation:\t{0}\nDuration:    \t{1}s ({2} frames)",
        {clip.clipName, clip.length.ToFloat(), clip.frameCount});
    const sim::AttackData* attack = state.AttackData.Instance();
    // A state may have no attack, or an attack without boxes; front() needs at least one.
    if (attack && !attack->AttackBox.empty()) {
        text += Format("\nAttackbox active:\t{0} - {1}",
            {int(attack->AttackBox.front().FrameData.StartFrame), attack->GetMaximumDuration()});
    }
    return text;
}

void AnimationWindow::Note(const sim::Character& character) {
    const sim::CharacterStateData* state = character.CharacterState.CurrentState();
    const std::string clip = state ? state->AnimationData.clipName : "None";
    // This runs with each drawing, so without the check one clip would fill the list. Two states
    // in a row with the same clip name count as one, and having no state is noted as "None".
    if (clip == lastStatePrinted) return;
    lastStatePrinted = clip;
    const std::string name = character.Fields.CharacterData()->TemplateString();
    debugMessages.push_front(state ? "Character:   \t" + name + Describe(*state) : "Character:\t" + name);
    constexpr size_t kept = 5;
    // At most one message is added per call, so taking away one, the oldest, is enough.
    if (debugMessages.size() > kept) debugMessages.pop_back();
}

void AnimationWindow::OnGui(DeveloperGui& gui) {
    if (!ShowAnimationWindow()) return;
    gui.Window(debugAnimationWindow, "Animation information");
    const sim::Character* player = GameManager::GetLocalPlayer();
    if (!player) return;
    Note(*player);
    std::string text;
    for (const std::string& message : debugMessages) text += (text.empty() ? "" : "\n-------------\n") + message;
    gui.Label({10, 20, 290, 250}, text);
}

}  // namespace vorlan
