#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace vorlan::sim {

// The fighters that can be played.
enum class Characters : int32_t {
    Random = -1,
    Spartacus,
    Thor,
    WukongJunior,
    Cupid,
    Djinn,
    Amaterasu,
    Fenrir,
    Imoogi,
    Tonatiuh,
    Athena,
    Anubis,
    Raijin,
    Fujin,
};
VORLAN_DESCRIBE_ENUM(Characters, Random, Spartacus, Thor, WukongJunior, Cupid, Djinn, Amaterasu, Fenrir, Imoogi,
    Tonatiuh, Athena, Anubis, Raijin, Fujin)

// The one of that name, in capitals or not.
std::optional<Characters> FindCharacters(std::string_view name);

}  // namespace vorlan::sim
