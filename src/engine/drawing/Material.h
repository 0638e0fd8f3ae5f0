#pragma once

#include "engine/objects/Asset.h"

#include <glm/glm.hpp>

#include <map>
#include <string>
#include <string_view>

namespace vorlan {

// How one part of a model looks, by named parameters. "_Color" is its colour, with gloss in place of opacity (0 matt,
// 0.5 satin, 1 metal, 2 glowing); "_Alpha" lets it fade; "_TintColor" covers it as far as it is opaque; "_Wind"
// moves scenery, in units. Of a figure nothing is seen below the height "_YPosition", if one of its materials has that.
class Material : public Asset {
public:
    std::map<std::string, float, std::less<>> floats{{"_Alpha", 1.0f}};
    std::map<std::string, glm::vec4, std::less<>> colours{{"_Color", glm::vec4(1, 1, 1, 0)}};

    bool HasProperty(std::string_view property) const {
        return floats.contains(property) || colours.contains(property);
    }
    float Float(std::string_view property) const {
        auto found = floats.find(property);
        return found == floats.end() ? 0 : found->second;
    }
    glm::vec4 Colour(std::string_view property) const {
        auto found = colours.find(property);
        return found == colours.end() ? glm::vec4(0) : found->second;
    }
    void SetFloat(std::string_view property, float value) { floats.insert_or_assign(std::string(property), value); }
    void SetColour(std::string_view property, glm::vec4 value) {
        colours.insert_or_assign(std::string(property), value);
    }
};

// Colours for the materials of a model by their names, in the form of "_Color".
class Palette : public Asset {
public:
    std::map<std::string, glm::vec4, std::less<>> colours;
};

}  // namespace vorlan
