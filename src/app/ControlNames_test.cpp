/*
 * Checks KeyCap with letters passed in by hand, so the result doesn't depend on the keyboard of
 * the machine that runs it. The cases cover changed letters, digits, another alphabet and keys
 * that keep their names.
 */
#include "app/ControlNames.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(ControlNames, CallKeysAsTheirKeyboardDoes) {
    const struct {
        const char* key;  // as on an American one
        SDL_Keycode letter;
        const char* name;
    } cases[] = {{"W", 'z', "Z"}, {"M", ',', ","}, {"[", U'ü', "Ü"}, {"-", U'ß', "ß"},  // French, German
        {"2", U'é', "2"}, {"W", U'ц', "W"},                                             // have both
        {"#100", '<', "<"},                                                             // beside Shift
        {"Space", ' ', "Space"}, {"Delete", SDLK_DELETE, "Delete"}, {"Left", SDLK_LEFT, "Left"}};
    for (const auto& [key, letter, name] : cases) EXPECT_EQ(KeyCap(key, letter), name);
}

}  // namespace
}  // namespace vorlan
