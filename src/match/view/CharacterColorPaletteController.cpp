#include "match/view/CharacterColorPaletteController.h"

#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/view/CharacterEventHandler.h"
#include "sim/character/CharacterOperations.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterColorPaletteController, Component, (colorPalettes), ())

Routine CharacterColorPaletteController::CRUpdateColorPalette() {
    const Ref handler(Object().GetComponent<CharacterEventHandler>());
    co_await Until([handler] { return !handler || handler->Character(); });
    const sim::Character* character = handler ? handler->Character() : nullptr;
    if (!character || sim::HasSkin(*character)) co_return;  // skins have colours of their own
    UpdateColorPalette(GameManager::CurrentFrame()->GetPlayerConfig(*character).ColorPaletteIndex);
}

void CharacterColorPaletteController::UpdateColorPalette(int index) {
    if (colorPalettes.empty()) return;
    const Ref<Palette>& palette = colorPalettes[size_t(std::max(index, 0)) % colorPalettes.size()];
    if (!palette) return;
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) renderer->Wear(*palette);
}

void CharacterColorPaletteController::Show(bool isShown) {
    isHidden = !isShown;
    for (auto* renderer : Object().GetComponentsInChildren<ModelRenderer>(true)) renderer->SetEnabled(isShown);
}

}  // namespace vorlan
