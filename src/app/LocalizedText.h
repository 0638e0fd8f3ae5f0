#pragma once

#include "app/DebuggableComponent.h"
#include "base/Listeners.h"
#include "engine/canvas/Label.h"

#include <map>
#include <string>

namespace vorlan {

// Fills the label on its object with the text of a key, and again whenever the language changes.
class LocalizedText : public DebuggableComponent {
public:
    std::string key;
    std::string prefix, suffix;  // around the text
    bool uppercase = false;
    bool lowercase = false;
    std::map<std::string, std::string> platformOverrides;  // other keys on a platform: "Mobile"
    Listeners<Label&> OnTextLocalized;

    const std::string& LocalizedKey() const;
    std::string Text(std::string_view otherwise) const;
    void Fill();
    void SetKey(std::string_view newKey);

private:
    void OnCreate() override;
    void OnStart() override;

    Ref<Label> label;
    std::string authored;  // what stood there before, for keys without a text
    Subscription languageChanged;
};

}  // namespace vorlan
