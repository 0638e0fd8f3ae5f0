/*
 * Finds places in a text where another text is to be put, and applies the function named there to
 * what replaces them. FindTag gives the range to replace along with the function and the key; a
 * caller can search on from a later position and pass the function's name to ApplyTagFunction.
 */
#include "app/TextTags.h"

#include "app/Text.h"
#include "base/Log.h"
#include "base/ToEnum.h"

namespace vorlan {
namespace {

enum class TextFunctions { lower, upper, initcap, initcapfull, titlecase };
VORLAN_DESCRIBE_ENUM(TextFunctions, lower, upper, initcap, initcapfull, titlecase)

}  // namespace

static bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
static bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// The end of "level.12" that begins at `start`, or `start` when no key does.
static size_t EndOfKey(std::string_view text, size_t start) {
    size_t end = start;
    while (end < text.size() && (IsLetter(text[end]) || text[end] == '.')) ++end;
    // Digits alone are no key, so a placeholder such as "{0}" isn't taken for a tag.
    if (end == start) return start;
    while (end < text.size() && IsDigit(text[end])) ++end;
    return end;
}

std::optional<TextTag> FindTag(std::string_view text, size_t from) {
    for (size_t brace = text.find('{', from); brace != text.npos; brace = text.find('{', brace + 1)) {
        const size_t end = EndOfKey(text, brace + 1);
        // A brace without a key, or with anything but a closing brace right after it, is passed
        // over and the search goes on behind it.
        if (end == brace + 1 || end == text.size() || text[end] != '}') continue;
        // Looks backwards for brackets and then for the function's letters, but not before `from`.
        // In "say upper({general.ok})!" the brace is at 10, the bracket at 9 and the word starts
        // at 4, so the tag reaches from 4 to 23.
        size_t bracket = brace;
        while (bracket > from && text[bracket - 1] == '(') --bracket;
        size_t start = bracket;
        while (start > from && IsLetter(text[start - 1])) --start;
        size_t after = end + 1;
        while (after < text.size() && text[after] == ')') ++after;
        // The function and the key are views into the given text and must not outlive it.
        return TextTag{start, after, text.substr(start, bracket - start), text.substr(brace + 1, end - brace - 1)};
    }
    return {};
}

std::string ApplyTagFunction(const std::string& text, std::string_view functionName) {
    if (functionName.empty()) return text;
    const std::optional<TextFunctions> function = ToEnum<TextFunctions>(functionName);
    if (!function) {
        LogWarning("Function {0} is not supported as TextFunction! Using text: {1}", functionName, text);
        return text;
    }
    switch (*function) {
        case TextFunctions::lower:
            return ToLower(text);
        case TextFunctions::upper:
        case TextFunctions::initcapfull:
            return ToUpper(text);
        case TextFunctions::initcap:
            return InitCap(text);
        case TextFunctions::titlecase:
            return ToTitleCase(text);
    }
    return text;
}

}  // namespace vorlan
