#pragma once

#include "engine/canvas/Label.h"

#include <string>

namespace vorlan {

// Dots that come and go behind a text, as long as something is awaited.
class TextLoaderIndicator : public Component {
public:
    std::string appender = ".";
    int amountToAdd = 3;
    float timeBetweenAdds = 1;

private:
    void OnEnable() override { StartRoutine(CRUpdateText()); }
    Routine CRUpdateText();
    void KeepStart(const Label& label, float growth);

    std::string added;  // by this alone
    float moved = 0;    // to the right, for what was added
};

}  // namespace vorlan
