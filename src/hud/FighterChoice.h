#pragma once

#include "engine/canvas/Label.h"
#include "engine/objects/Rectangle.h"
#include "sim/frame/Characters.h"

#include <map>
#include <string>

namespace vorlan {

// One of the fighters whom a newcomer chooses from, and how he fights.
class FighterChoice : public Component {
public:
    sim::Characters character = sim::Characters::Spartacus;
    Ref<Label> fighterName, style;
    std::map<std::string, Ref<Rectangle>> strengths;  // bars by group of talents

private:
    void OnEnable() override;
};

}  // namespace vorlan
