#include "app/Numbers.h"

namespace vorlan {

std::string InThousands(int64_t number) {
    std::string text = std::to_string(number);
    const ptrdiff_t first = number < 0 ? 1 : 0;
    for (ptrdiff_t place = ptrdiff_t(text.size()) - 3; place > first; place -= 3) text.insert(size_t(place), 1, ' ');
    return text;
}

}  // namespace vorlan
