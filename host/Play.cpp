#include "host/Play.h"

#include "app/Application.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "host/Window.h"

namespace host {

using engine::Director;

namespace {

void draw(Window& window, engine::Renderer& renderer) {
	const engine::Rect picture = window.picture();
	Director::get().setPictureSize(picture.size);
	renderer.setFrameCorner(static_cast<int>(picture.minX()), static_cast<int>(picture.minY()));
	Director::get().draw(renderer);
	window.present();
}

} // namespace

/// One step and one picture for each refresh of the display. What has been touched by then shows in that
/// picture.
void play(Application& application, Window& window, engine::Renderer& renderer) {
	window.onBackground = [&application] { application.enterBackground(); };
	window.onForeground = [&application] { application.enterForeground(); };
	Director& director = Director::get();
	Uint64 last = SDL_GetPerformanceCounter();
	while (!window.isClosing() && !director.hasEnded()) {
		window.handleEvents();
		const Uint64 now = SDL_GetPerformanceCounter();
		const auto seconds =
			static_cast<float>(now - last) / static_cast<float>(SDL_GetPerformanceFrequency());
		last = now;
		if (director.isPaused()) {
			window.waitForEvent();
			continue;
		}
		director.step(seconds);
		draw(window, renderer);
	}
}

} // namespace host
