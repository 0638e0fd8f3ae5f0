/*
 * Goes through the arguments once from left to right, hands each option to the reader registered
 * for it and gathers the other words. The first thing wrong ends the reading by a throw, and
 * fields filled before it keep their new values.
 */
#include "base/CommandLine.h"

#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace vorlan {

static constexpr const char* Hint = "; --help tells the options";

std::vector<std::string> CommandLine::Read(std::span<char* const> arguments, size_t least, size_t most) const {
    // Looked for before anything is read, so it works beside wrong options too, and even where it
    // stands as another option's value.
    if (std::ranges::count(arguments, std::string_view("--help")) > 0) {
        std::fputs(help, stdout);
        std::exit(0);
    }
    std::vector<std::string> words;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const auto option = std::ranges::find(options, argument, &Option::Name);
        if (option != options.end()) {
            // Moves on to the value, which is then taken as it is, even when it looks like an
            // option. A flag stays at its own name and ignores that text.
            if (option->HasValue && ++i == arguments.size())
                throw std::invalid_argument(std::string(argument) + " needs a value" + Hint);
            option->Read(arguments[i]);
        } else if (argument.starts_with("--") || words.size() == most) {
            // A word beyond the allowed number ends up here as well.
            throw std::invalid_argument("there is no option " + std::string(argument) + Hint);
        } else {
            words.emplace_back(argument);
        }
    }
    if (words.size() < least) throw std::invalid_argument(std::string("something is missing") + Hint);
    return words;
}

void CommandLine::Refuse(std::string_view option, std::string_view text, double least, double most) {
    char limits[64];
    std::snprintf(limits, sizeof(limits), " takes a number from %.0f to %.0f, not ", least, most);
    throw std::invalid_argument(std::string(option) + limits + "\"" + std::string(text) + "\"");
}

}  // namespace vorlan
