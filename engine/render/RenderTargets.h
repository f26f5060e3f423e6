#pragma once

#include "engine/render/Texture.h"

#include <vector>

namespace engine {

/// Textures that the graphics draw into. One that nobody holds any more
/// serves again for the next picture of its size.
class RenderTargets {
public:
	RenderTargets() = default;
	~RenderTargets();
	RenderTargets(const RenderTargets&) = delete;
	RenderTargets& operator=(const RenderTargets&) = delete;

	/// From here on, drawing goes into the texture that is returned.
	Ref<Texture> bind(int width, int height);
	/// Called after each frame: gives the memory of those back that it didn't need.
	void dropUnused();

private:
	struct Target {
		Ref<Texture> texture;
		unsigned framebuffer = 0;
		unsigned stencil = 0;
		bool isUsed = false; // in this frame
	};
	Target& freeTarget(int width, int height);
	static Target make(int width, int height);
	static void release(const Target& target);

	std::vector<Target> targets_;
};

} // namespace engine
