#include "match/view/CharacterColorPaletteController.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "player/inventory/GearController.h"
#include "sim/character/CharacterData.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(CharacterColorPaletteController, Component, (colorPalettes), ())

// Whoever comes before him wears his own colours. On a slow line that may be once the bots have been there for a while.
Routine CharacterColorPaletteController::CRUpdateColorPalette() {
    const Ref handler(Object().GetComponent<CharacterEventHandler>());
    int32_t known = 0;
    for (bool isComplete = false; handler && !isComplete; co_await NextFrame()) {
        const sim::Character* character = handler->Character();
        if (!character) continue;
        if (sim::HasSkin(*character)) co_return;  // skins have colours of their own
        const sim::Frame& frame = *GameManager::CurrentFrame();
        isComplete = frame.GameStart() && frame.Global().GameState.Phase != sim::GamePhase::Countdown;
        if (std::exchange(known, frame.CharacterCount()) != frame.CharacterCount())
            UpdateColorPalette(sim::ColoursOf(frame, *character));
    }
}

void CharacterColorPaletteController::UpdateColorPalette(int index) {
    if (colorPalettes.empty()) return;
    const Ref<Palette>& palette = colorPalettes[size_t(std::max(index, 0)) % colorPalettes.size()];
    if (palette) WearColours(Object(), *palette);
}

void CharacterColorPaletteController::Show(bool isShown) {
    isHidden = !isShown;
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) renderer->SetEnabled(isShown);
}

}  // namespace vorlan
