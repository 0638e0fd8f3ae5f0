#pragma once

namespace vorlan {

// On a screen that isn't as wide as 16:9 a scene shows as much from side to side, and the sky gets taller.
float HowMuchTaller();  // 1 on wide screens
float ForTallScreen(float fieldOfView);

}  // namespace vorlan
