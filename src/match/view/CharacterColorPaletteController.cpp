#include "match/view/CharacterColorPaletteController.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "player/inventory/GearController.h"
#include "sim/character/CharacterData.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterColorPaletteController, Component, (colorPalettes), ())

Routine CharacterColorPaletteController::CRUpdateColorPalette() {
    const Ref handler(Object().GetComponent<CharacterEventHandler>());
    co_await Until([handler] { return !handler || handler->Character(); });
    const sim::Character* character = handler ? handler->Character() : nullptr;
    if (!character || sim::HasSkin(*character)) co_return;  // skins have colours of their own
    const auto wear = [=, this] {
        if (handler && handler->Character())
            UpdateColorPalette(sim::ColoursOf(*GameManager::CurrentFrame(), *handler->Character()));
    };
    wear();
    co_await Until([] { return !GameManager::SimRunning() || GameManager::CurrentFrame()->GameStart(); });
    wear();  // somebody before him may have come later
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
