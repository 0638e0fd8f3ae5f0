/*
 * Parses JSON text and gives checked access to its values, with errors that name the line and the
 * path. Boost's values don't know where they stood in the text, so a JsonPlace remembers its
 * parent and its key or index instead. Only when something fails does AppendPath go from the root
 * down to the place, with a Walker finding each step in the text again. Good documents therefore
 * pay nothing for positions.
 */
#include "base/Json.h"

#include <algorithm>

namespace vorlan {
namespace {

// Walks through a text that is known to be good JSON, only to find out in which line something stands.
class Walker {
public:
    // The offset is where the object or list to search begins, or the key in front of it.
    explicit Walker(std::string_view text, size_t offset) : text(text), at(offset) {}

    // Returns where the key's opening quote stands. When the key isn't found, that is the closing
    // brace or the end of the text.
    size_t FindKey(std::string_view key) {
        Enter();
        while (Skip(), at < text.size() && text[at] != '}') {
            size_t start = at;
            bool isSame = SkipText() == key;
            Skip();  // the colon is skipped with the blanks
            if (isSame) return start;
            SkipValue();
        }
        return at;
    }
    // Steps over as many values as the index says: in [7, 8, 9] index 2 passes 7 and 8 and stops
    // at the 9.
    size_t FindElement(size_t index) {
        Enter();
        for (Skip(); index > 0 && at < text.size(); --index, Skip()) SkipValue();
        return at;
    }

private:
    void Enter() {
        // The offset may point at the key of the object or list to enter.
        Skip();
        // Passes the key and its colon, so that the step below lands just behind the opening
        // bracket.
        if (at < text.size() && text[at] == '"') SkipText(), Skip();
        ++at;
    }
    void Skip() {  // blanks, commas, colons and comments
        while (at < text.size()) {
            if (text[at] == '/' && at + 1 < text.size() && text[at + 1] == '/') {
                at = std::min(text.find('\n', at), text.size());
            } else if (text[at] == '/' && at + 1 < text.size() && text[at + 1] == '*') {
                size_t end = text.find("*/", at + 2);
                at = end == std::string_view::npos ? text.size() : end + 2;
            } else if (std::string_view(" \t\r\n,:").find(text[at]) != std::string_view::npos) {
                ++at;
            } else {
                return;
            }
        }
    }
    // Starts at the opening quote, returns what is between the quotes as written and stops behind
    // the closing one. A backslash takes the next character with it, so an escaped quote doesn't
    // end the text.
    std::string_view SkipText() {
        size_t start = ++at;
        while (at < text.size() && text[at] != '"') at += text[at] == '\\' ? 2 : 1;
        return text.substr(start, at++ - start);
    }
    // Counts brackets until they are balanced: for {"a": [1]} the depth goes 1, 2, 1, 0. Keys
    // inside are passed like values, and a plain value at depth 0 ends the loop after one turn.
    void SkipValue() {
        int depth = 0;
        do {
            Skip();
            if (at >= text.size()) return;
            if (text[at] == '"') SkipText();
            else if (text[at] == '{' || text[at] == '[') ++depth, ++at;
            else if (text[at] == '}' || text[at] == ']') --depth, ++at;
            else at = std::min(text.find_first_of(" \t\r\n,:]}/", at + 1), text.size());
        } while (depth > 0);
    }

    std::string_view text;
    size_t at;
};

}  // namespace

static std::string Position(const JsonDocument& document, size_t offset) {
    // Lines count from 1. The offset must not lie beyond the text, so the callers limit it first.
    auto line = 1 + std::count(document.Text.begin(), document.Text.begin() + ptrdiff_t(offset), '\n');
    return document.Name + ":" + std::to_string(line) + ": ";
}

JsonDocument ParseJson(std::string name, std::string text) {
    // Both arguments are moved from, so from here on the text is read from the document.
    JsonDocument document{std::move(name), std::move(text), {}, false};
    boost::json::parse_options options;
    options.allow_comments = true;
    options.allow_trailing_commas = true;
    boost::json::stream_parser parser({}, options);
    boost::system::error_code error;
    // Tells how far it came, which places the error. It may stop before the end once a value is
    // complete, and the rest is then an error of its own.
    size_t read = parser.write_some(document.Text, error);
    if (!error && read < document.Text.size()) error = boost::json::error::extra_data;
    // Finds a text that ends too early, such as "[1", which is no error until nothing more
    // follows.
    if (!error) parser.finish(error);
    if (error) throw JsonError(Position(document, std::min(read, document.Text.size())) + error.message());
    document.Root = parser.release();
    return document;
}

const boost::json::object& JsonPlace::Object() const {
    if (!value->is_object()) Fail("expected an object");
    return value->get_object();
}

const boost::json::array& JsonPlace::Array() const {
    if (!value->is_array()) Fail("expected a list");
    return value->get_array();
}

const boost::json::string& JsonPlace::Text() const {
    if (!value->is_string()) Fail("expected a text");
    return value->get_string();
}

double JsonPlace::Number() const {
    if (!value->is_number()) Fail("expected a number");
    // Whole numbers are kept as integers by Boost and converted here. Beyond 2 to the power of 53
    // they may lose digits.
    return value->to_number<double>();
}

// False for a value that is no object, where At would throw.
bool JsonPlace::Has(std::string_view name) const { return value->is_object() && value->get_object().contains(name); }

JsonPlace JsonPlace::At(std::string_view name) const {
    auto entry = Object().find(name);
    if (entry == Object().end()) Fail("\"" + std::string(name) + "\" is missing");
    // Takes the key from the document and not from the argument, since the place keeps just a view
    // and the caller's text may be gone sooner.
    return JsonPlace(*this, entry->key(), 0, entry->value());
}

void JsonPlace::RefuseKeysBeside(std::span<const std::string_view> known) const {
    // Goes through At to get a place of its own for the key, so that the error names the key's
    // line.
    for (const auto& entry : Object())
        if (std::ranges::find(known, std::string_view(entry.key())) == known.end()) At(entry.key()).Fail("unknown key");
}

// The index must be within the list; beyond it Boost's own exception is thrown, not a JsonError.
// The empty key marks the place as an element.
JsonPlace JsonPlace::At(size_t place) const { return JsonPlace(*this, {}, place, Array().at(place)); }

void JsonPlace::AppendPath(std::string& path, size_t& offset) const {
    if (!parent) return;
    // The parent goes first, as its offset is where the search for this step begins. In {"a": [5,
    // {"b": 1}]} the offsets for a[1].b are 1, 10 and 11.
    parent->AppendPath(path, offset);
    Walker walker(document.Text, offset);
    if (key.empty()) {
        path += "[" + std::to_string(index) + "]";
        offset = walker.FindElement(index);
    } else {
        path += (path.empty() ? "" : ".") + std::string(key);
        offset = walker.FindKey(key);
    }
}

void JsonPlace::Fail(std::string_view reason) const {
    std::string path;
    size_t offset = 0;
    AppendPath(path, offset);
    if (!path.empty()) path += ": ";
    // The walker can step past the end of the text, hence the limit. An error at the root has no
    // path and shows the line alone.
    throw JsonError(Position(document, std::min(offset, document.Text.size())) + path + std::string(reason));
}

// The result lets ReadJsonRecord count the known keys. A key that holds null counts as present and
// is handed to the reader.
bool ReadJsonField(const JsonPlace& record, std::string_view name, void* field, void (*read)(const JsonPlace&, void*)) {
    if (!record.Has(name)) return false;
    read(record.At(name), field);
    return true;
}

void WriteJsonField(
    boost::json::object& record, std::string_view name, const void* field, boost::json::value (*write)(const void*)) {
    // Adds the key at the end when it is new, which keeps the fields in the order in which they
    // are written.
    record[name] = write(field);
}

}  // namespace vorlan
