#pragma once

#include "app/LocalizedText.h"
#include "engine/objects/SceneObject.h"

#include <concepts>
#include <string>

namespace vorlan {

// For parts of a screen that its content may leave out.
inline void SetShown(const Ref<SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}
template <std::derived_from<Component> Part>
void SetShown(const Ref<Part>& part, bool isShown) {
    if (part) part->Object().SetActive(isShown);
}
inline void SetText(const Ref<Label>& label, std::string text) {
    if (label) label->text = std::move(text);
}
inline void SetKey(const Ref<LocalizedText>& text, std::string_view key) {
    if (text) text->SetKey(key);
}

}  // namespace vorlan
