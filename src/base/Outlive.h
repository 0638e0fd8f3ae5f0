#pragma once

#include "base/Log.h"

#include <exception>
#include <string>
#include <type_traits>

namespace vorlan {

// Takes a step that a fault of the program may end, and nothing else with it. `what` tells which one it is: a text, or a
// function that is only called when somebody has to read it.
template <class What, class Step>
void Outlive(const What& what, const Step& step) {
    const auto fail = [&](const char* reason) {
        std::string name;
        if constexpr (std::is_invocable_v<What>) name = what();
        else name = what;
        Log(LogLevel::Fault, name + " failed: " + reason, name);
    };
    try {
        step();
    } catch (const std::exception& error) { fail(error.what()); } catch (...) {
        fail("unknown error");
    }
}

}  // namespace vorlan
