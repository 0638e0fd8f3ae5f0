#pragma once

namespace vorlan {

class Engine;
class Window;

// Steps the engine by the real clock and shows every frame, until the player leaves. Keeps to Platform::targetFrameRate.
void RunUntilQuit(Engine& engine, Window& window);

}  // namespace vorlan
