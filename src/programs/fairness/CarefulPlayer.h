#pragma once

#include "Duels.h"

// Somebody who has fought for some evenings: smashes upwards and throws in turn, and shields himself when he sees a blow
// coming. The levels of bots are measured by him, so he has to stay as he is.
vorlan::sim::Input PlayCarefully(const View& view);
