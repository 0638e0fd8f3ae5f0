#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

// Hebrew and Arabic are read from right to left, numbers and Latin names within them from left to right.
namespace vorlan {

struct ReadingRun {  // of characters that follow each other in one direction, in bytes
    size_t start, end;
    bool isRightToLeft;
};

bool StartsRightToLeft(std::string_view paragraph);  // as its first letter does

// The runs of one line as they stand next to each other, from left to right.
std::vector<ReadingRun> ReadingRuns(std::string_view line, bool isParagraphRightToLeft);

}  // namespace vorlan
