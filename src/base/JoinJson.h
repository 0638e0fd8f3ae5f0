#pragma once

#include <boost/json.hpp>

namespace vorlan {

// Puts the fields of one object into another, object by object. What both have is taken from the first.
inline void JoinJson(const boost::json::object& from, boost::json::object& into) {
    for (const auto& [key, value] : from) {
        boost::json::value* held = into.if_contains(key);
        if (held && held->is_object() && value.is_object()) JoinJson(value.get_object(), held->get_object());
        else into[key] = value;
    }
}

}  // namespace vorlan
