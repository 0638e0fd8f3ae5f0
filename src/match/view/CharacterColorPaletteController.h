#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/Component.h"

#include <vector>

namespace vorlan {

// Dresses a fighter in the colours that his player has chosen.
class CharacterColorPaletteController : public Component {
public:
    std::vector<Ref<Palette>> colorPalettes;  // those he may choose from

    void UpdateColorPalette(int index);  // beyond the last one it begins again
    void DisableMaterial() { Show(false); }
    void EnableMaterial() { Show(true); }
    bool IsHidden() const { return isHidden; }

private:
    void OnStart() override { StartRoutine(CRUpdateColorPalette()); }
    Routine CRUpdateColorPalette();
    void Show(bool isShown);

    bool isHidden = false;
};

}  // namespace vorlan
