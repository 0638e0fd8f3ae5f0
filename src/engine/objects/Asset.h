#pragma once

#include "engine/objects/Ref.h"

#include <string>

namespace vorlan {

// Something read from a content file and only looked at from then on: a picture, a model, a sound. Held as Ref<T>, which
// reads as absent once the library it came from has let it go.
class Asset : public Referable {
public:
    ~Asset() override = default;
    std::string name;  // its path in the content folder, without extension
};

}  // namespace vorlan
