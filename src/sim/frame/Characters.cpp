#include "sim/frame/Characters.h"

#include <boost/algorithm/string/predicate.hpp>

namespace vorlan::sim {

std::optional<Characters> FindCharacters(std::string_view name) {
    std::optional<Characters> found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<Characters>>([&](auto entry) {
        if (boost::algorithm::iequals(entry.name, name)) found = entry.value;
    });
    return found;
}

}  // namespace vorlan::sim
