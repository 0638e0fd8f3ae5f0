/*
 * Instantiates the name lookup in this one source, so callers need only the declaration.
 */
#include "sim/frame/Characters.h"

#include "base/ToEnum.h"

namespace vorlan::sim {

std::optional<Characters> FindCharacters(std::string_view name) { return ToEnum<Characters>(name); }

}  // namespace vorlan::sim
