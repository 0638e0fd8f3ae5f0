/*
 * Tints a poster with the deck colours that are filed under the fighter's enum name in lower case.
 */
#include "progression/screens/Poster.h"

#include "app/Text.h"
#include "engine/canvas/Image.h"
#include "engine/objects/SceneObject.h"
#include "ui/Deck.h"

namespace vorlan {

void PaintPoster(SceneObject& poster, sim::Characters fighter) {
    const DeckColours& colours = Deck::ColoursOf(ToLower(EnumName(fighter)));
    Plate& ground = *poster.GetComponent<Plate>();
    ground.colour = colours.bottom;
    // Darkened to 62 %: a channel of 0.5 becomes 0.31.
    ground.bottomColour = glm::vec4(glm::vec3(colours.bottom) * 0.62f, 1);
    poster.Find("Glow")->GetComponent<Image>()->colour = colours.top;
}

}  // namespace vorlan
