#pragma once

#include <algorithm>
#include <charconv>
#include <functional>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace vorlan {

// What a program is started with. Name its options and the fields that they fill, then read. --help prints the help and
// ends the program; whatever is wrong is thrown as std::invalid_argument with a line for the user.
class CommandLine {
public:
    explicit CommandLine(const char* help) : help(help) {}

    void Flag(std::string_view option, bool& target) {
        options.push_back({option, false, [&target](std::string_view) { target = true; }});
    }
    void Value(std::string_view option, std::function<void(std::string_view)> read) {
        options.push_back({option, true, std::move(read)});
    }
    template <class T>  // a string or a path
    void Text(std::string_view option, T& target) {
        Value(option, [&target](std::string_view text) { target = text; });
    }
    template <class T>
    void Number(std::string_view option, T& target, std::type_identity_t<T> least = 0,
        std::type_identity_t<T> most = std::numeric_limits<T>::max()) {
        Value(option, [=, &target](std::string_view text) { target = ReadNumber(option, text, least, most); });
    }

    // Returns the words that belong to no option: so many at least and at most.
    std::vector<std::string> Read(std::span<char* const> arguments, size_t least = 0, size_t most = 0) const;
    std::vector<std::string> Read(int count, char** arguments, size_t least = 0, size_t most = 0) const {
        return Read(std::span(arguments, size_t(count)).subspan(1), least, most);
    }

    // For numbers within other values.
    template <class T>
    static T ReadNumber(std::string_view option, std::string_view text, T least, T most) {
        T number{};
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        const bool isNumber = error == std::errc() && end == text.data() + text.size();
        if (!isNumber || !(number >= least && number <= most)) Refuse(option, text, double(least), double(most));
        return number;
    }

private:
    struct Option {
        std::string_view Name;
        bool HasValue;
        std::function<void(std::string_view)> Read;
    };

    [[noreturn]] static void Refuse(std::string_view option, std::string_view text, double least, double most);

    const char* help;
    std::vector<Option> options;
};

}  // namespace vorlan
