#pragma once

class Application;

namespace engine {
class Renderer;
}

namespace host {

class Window;

/// Plays the launched game in its window until either is closed. While the window can't be seen, the game
/// rests.
void play(Application& application, Window& window, engine::Renderer& renderer);

} // namespace host
