#pragma once

#include "engine/objects/Asset.h"

#include <string>

namespace vorlan {

// A file "NAME.json" that isn't one of the engine's own kinds, as it stands.
class TextAsset : public Asset {
public:
    std::string text;
};

}  // namespace vorlan
