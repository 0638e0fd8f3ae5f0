/*
 * Changes, cleans and compares UTF-8 texts with ICU: Read turns them into UTF-16, the work is done
 * there, and Write turns them back. Plain changes of case use the root locale, so the device's
 * language has no influence, such as the Turkish rules for "i".
 */
#include "app/Text.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <memory>

namespace vorlan {
namespace {

using icu::UnicodeString;

}  // namespace

static UnicodeString Read(std::string_view text) {
    return UnicodeString::fromUTF8(icu::StringPiece(text.data(), int32_t(text.size())));
}

static std::string Write(const UnicodeString& text) {
    std::string written;
    text.toUTF8String(written);
    return written;
}

// Folding goes further than lower case and makes "STRASSE" equal to "straße", which ToLower would
// keep apart.
static UnicodeString Folded(std::string_view text) { return Read(text).foldCase(); }

std::string ToLower(std::string_view text) { return Write(Read(text).toLower(icu::Locale::getRoot())); }
std::string ToUpper(std::string_view text) { return Write(Read(text).toUpper(icu::Locale::getRoot())); }

std::string CapitalOf(const std::string& letter) {
    const std::string capital = ToUpper(letter);
    // A capital is taken only if it leads back to the same letter. "ä" becomes "Ä", but "ß"
    // becomes "SS" and then "ss", so "ß" is returned as it came.
    return ToLower(capital) == letter ? capital : letter;
}

std::string InitCap(std::string_view text) {
    const UnicodeString all = Read(text);
    // Moves by a whole code point, so that a letter of two UTF-16 units isn't cut in half. In an
    // empty text it stays 0.
    const int32_t first = all.moveIndex32(0, 1);
    return Write(all.tempSubString(0, first).toUpper(icu::Locale::getRoot()) + all.tempSubString(first));
}

std::string ToTitleCase(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> words(
        icu::BreakIterator::createWordInstance(icu::Locale::getUS(), error));
    if (U_FAILURE(error)) return std::string(text);
    const UnicodeString all = Read(text);
    words->setText(all);
    UnicodeString title;
    // The pieces between two breaks include blanks and punctuation, which are added as well, so
    // nothing of the text gets lost.
    for (int32_t start = words->first(), end = words->next(); end != icu::BreakIterator::DONE;
        start = end, end = words->next()) {
        const UnicodeString word = all.tempSubStringBetween(start, end);
        // Upper and title case change a string in place, so they work on copies. Words in capitals
        // such as "KO" are kept, or they would become "Ko".
        const bool isInCapitals = word == UnicodeString(word).toUpper(icu::Locale::getUS());
        title += isInCapitals ? word : UnicodeString(word).toTitle(nullptr, icu::Locale::getUS());
    }
    return Write(title);
}

// Some letters are there only to fill a place, or to choose between two looks of the one before.
static bool IsSeen(UChar32 letter) {
    return u_isgraph(letter) && !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

std::string OneLine(std::string_view text, int mostLetters) {
    const UnicodeString all = Read(text);
    UnicodeString line;
    // Counts code points, not bytes. Blanks at the start use up the limit too, since they are
    // trimmed only at the end.
    for (int32_t i = 0; i < all.length() && line.countChar32() < mostLetters; i = all.moveIndex32(i, 1)) {
        const UChar32 letter = all.char32At(i);
        // Has to come before IsSeen, which would drop tabs and line breaks and so join the words
        // around them.
        if (u_isUWhiteSpace(letter)) line += ' ';
        else if (IsSeen(letter)) line += letter;
    }
    return Write(line.trim());
}

std::string WithoutBlanks(std::string_view text) {
    const UnicodeString all = Read(text);
    UnicodeString letters;
    for (int32_t i = 0; i < all.length(); i = all.moveIndex32(i, 1))
        if (const UChar32 letter = all.char32At(i); IsSeen(letter)) letters += letter;
    return Write(letters);
}

bool EqualsIgnoreCase(std::string_view text, std::string_view other) { return Folded(text) == Folded(other); }

bool ContainsIgnoreCase(std::string_view text, std::string_view part) {
    // ICU's indexOf finds nothing when it looks for an empty string, so the empty part needs its
    // own case.
    return part.empty() || Folded(text).indexOf(Folded(part)) >= 0;
}

}  // namespace vorlan
