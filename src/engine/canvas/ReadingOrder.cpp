/*
 * Finds with FriBidi whether a paragraph begins from right to left, and cuts a line into runs of
 * one direction, listed from left to right as they are shown. Both decode the UTF-8 text into
 * Characters first. FriBidi counts in characters, while the runs give byte ranges of the line,
 * with `starts` translating between them.
 */
#include "engine/canvas/ReadingOrder.h"

#include "engine/canvas/Utf8.h"

#include <fribidi.h>

#include <algorithm>

namespace vorlan {
namespace {

struct Characters {
    std::vector<FriBidiChar> codes;
    // One entry longer than `codes`, so starts[i + 1] is the end of character i, even for the
    // last.
    std::vector<size_t> starts;  // in bytes, and the end of the text
    std::vector<FriBidiCharType> types;

    explicit Characters(std::string_view text) {
        for (size_t place = 0; place < text.size();) {
            starts.push_back(place);
            codes.push_back(NextCharacter(text, place));
        }
        starts.push_back(text.size());
        types.resize(codes.size());
        fribidi_get_bidi_types(codes.data(), Count(), types.data());
    }
    FriBidiStrIndex Count() const { return FriBidiStrIndex(codes.size()); }
};

}  // namespace

// A text without letters of a clear direction, such as an empty one, gives false.
bool StartsRightToLeft(std::string_view paragraph) {
    const Characters characters(paragraph);
    return fribidi_get_par_direction(characters.types.data(), characters.Count()) == FRIBIDI_PAR_RTL;
}

std::vector<ReadingRun> ReadingRuns(std::string_view line, bool isParagraphRightToLeft) {
    const Characters characters(line);
    const FriBidiStrIndex count = characters.Count();
    std::vector<FriBidiBracketType> brackets(characters.codes.size());
    std::vector<FriBidiLevel> levels(characters.codes.size());
    fribidi_get_bracket_types(characters.codes.data(), count, characters.types.data(), brackets.data());
    FriBidiParType direction = isParagraphRightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    // FriBidi returns the highest level plus one, and 0 on failure, which becomes -1 here.
    const int highest = fribidi_get_par_embedding_levels_ex(
                            characters.types.data(), brackets.data(), count, &direction, levels.data()) -
                        1;
    if (highest < 0) return {{0, line.size(), isParagraphRightToLeft}};  // out of memory

    // Odd levels are read from right to left. Whatever lies deeper turns round as a whole, once for each level.
    std::vector<ReadingRun> runs;
    // Runs parallel to `runs` and has to be reversed with it, or later rounds would compare the
    // wrong levels.
    std::vector<int> runLevels;
    for (size_t i = 0; i < levels.size(); ++i) {
        if (i > 0 && levels[i] == levels[i - 1]) {
            runs.back().end = characters.starts[i + 1];
            continue;
        }
        runs.push_back({characters.starts[i], characters.starts[i + 1], levels[i] % 2 == 1});
        runLevels.push_back(levels[i]);
    }
    // Runs with levels 1, 2, 1 for "ABC", "12", "DEF": level 2 turns the number alone, which
    // changes nothing, then level 1 turns all three into "DEF", "12", "ABC". The bytes inside a
    // run keep their order; its flag tells the direction.
    for (int level = highest; level > 0; --level) {
        for (size_t from = 0; from < runs.size(); ++from) {
            size_t to = from;
            while (to < runs.size() && runLevels[to] >= level) ++to;
            std::reverse(runs.begin() + ptrdiff_t(from), runs.begin() + ptrdiff_t(to));
            std::reverse(runLevels.begin() + ptrdiff_t(from), runLevels.begin() + ptrdiff_t(to));
            from = to;
        }
    }
    return runs;
}

}  // namespace vorlan
