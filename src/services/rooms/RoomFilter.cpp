/*
 * Reads a filter text by recursive descent and works out its answer in the same pass, without
 * building a tree. PassesFilter makes one Reader for each call; ReadOr calls ReadAnd, that calls
 * ReadCondition, and a bracket leads back to ReadOr. All of them take letters off the front of the
 * shared `rest`, so the order of calls is the grammar. A filter that can't be read throws
 * Unreadable from wherever it is noticed, and PassesFilter turns that into false.
 */
#include "services/rooms/RoomFilter.h"

#include <charconv>
#include <cstring>
#include <stdexcept>

namespace vorlan {
namespace {

struct Unreadable : std::exception {};

constexpr int MaxDepth = 32, MaxComparisons = 32;  // a game needs ten
constexpr size_t MaxTextBytes = 1024;              // no filter can name a longer one

// Reads and answers at once: or, and, bracket or comparison. Both sides of AND and OR are always read.
class Reader {
public:
    Reader(const PropertyTable& itsTable, std::string_view filter) : table(itsTable), rest(filter) {}

    bool ReadAll() {
        const bool passes = ReadOr();
        if (!AtEnd()) throw Unreadable();
        return passes;
    }

private:
    bool ReadOr() {
        // The outermost call counts as well, so 31 brackets may lie within each other, and the
        // 32nd throws before the recursion grows further.
        if (++depth > MaxDepth) throw Unreadable();
        // In the loop ReadAnd stands before `||`: the other way round, a true left side would skip
        // the reading and leave its text in `rest`.
        bool passes = ReadAnd();
        while (TakeWord("OR")) passes = ReadAnd() || passes;
        --depth;
        return passes;
    }

    bool ReadAnd() {
        bool passes = ReadCondition();
        while (TakeWord("AND")) passes = ReadCondition() && passes;
        return passes;
    }

    bool ReadCondition() {
        if (Take("(")) {
            const bool passes = ReadOr();
            if (!Take(")")) throw Unreadable();
            return passes;
        }
        if (++comparisons > MaxComparisons) throw Unreadable();
        const PropertyValue left = ReadValue();
        // The longer signs come first. Were "<" tried before "<=", "C3 <= 250" would leave "=
        // 250", where no value begins.
        for (std::string_view sign : {"==", "!=", "<=", ">=", "=", "<", ">"})
            if (Take(sign)) return Compare(left, sign, ReadValue());
        throw Unreadable();
    }

    static bool Compare(const PropertyValue& left, std::string_view sign, const PropertyValue& right) {
        // A right side that is none has another index than a left one that isn't, so it ends here
        // too.
        if (left.IsNone() || left.index() != right.index()) return false;
        if (sign == "==" || sign == "=") return left == right;
        if (sign == "!=") return left != right;
        if (sign == "<=") return left <= right;
        if (sign == ">=") return left >= right;
        return sign == "<" ? left < right : left > right;
    }

    PropertyValue ReadValue() {
        if (AtEnd()) throw Unreadable();
        if (Take("'")) {
            const size_t end = rest.find('\'');
            if (end == rest.npos) throw Unreadable();
            std::string text(TakeLetters(end));
            rest.remove_prefix(1);
            return text;
        }
        if (std::isdigit(uint8_t(rest.front())) || rest.front() == '-') return ReadNumber();
        const size_t length = NameLength();
        if (length == 0) throw Unreadable();
        auto found = table.find(TakeLetters(length));
        return found == table.end() ? PropertyValue() : AsComparable(found->second);
    }

    // Switches and both kinds of integers compare with integers.
    static PropertyValue AsComparable(const PropertyValue& value) {
        if (auto number = std::get_if<int32_t>(&value)) return int64_t(*number);
        if (auto isOn = std::get_if<bool>(&value)) return int64_t(*isOn);
        // Such a text counts as absent, so even `!=` with it is false.
        if (auto text = std::get_if<std::string>(&value); text && text->size() > MaxTextBytes) return {};
        return value;
    }

    PropertyValue ReadNumber() {
        int64_t number = 0;
        auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        // A number that int64_t can't hold ends here, as does a lone minus.
        if (error != std::errc()) throw Unreadable();
        rest.remove_prefix(size_t(end - rest.data()));
        return number;
    }

    size_t NameLength() const {
        size_t length = 0;
        while (length < rest.size() && (std::isalnum(uint8_t(rest[length])) || rest[length] == '_')) ++length;
        return length;
    }

    std::string_view TakeLetters(size_t count) {
        std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }

    bool AtEnd() {
        while (!rest.empty() && std::isspace(uint8_t(rest.front()))) rest.remove_prefix(1);
        return rest.empty();
    }

    bool Take(std::string_view sign) {
        if (AtEnd() || !rest.starts_with(sign)) return false;
        rest.remove_prefix(sign.size());
        return true;
    }

    bool TakeWord(std::string_view word) {
        // The length is compared first, so that "ORDER" isn't taken for OR and strncasecmp never
        // reads past the end of `rest`.
        if (AtEnd() || NameLength() != word.size() || strncasecmp(rest.data(), word.data(), word.size()) != 0)
            return false;
        rest.remove_prefix(word.size());
        return true;
    }

    const PropertyTable& table;
    std::string_view rest;
    int depth = 0, comparisons = 0;
};

}  // namespace

bool PassesFilter(const PropertyTable& table, std::string_view filter) try {
    if (filter.find_first_not_of(" \t\n") == filter.npos) return true;
    return Reader(table, filter).ReadAll();
} catch (const Unreadable&) { return false; }

}  // namespace vorlan
