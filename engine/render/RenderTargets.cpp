/*
 * Keeps a pool of textures to draw into, each with a framebuffer and a stencil buffer of its own.
 * A request takes one of the right size that nobody outside the pool holds, or makes one, and
 * leaves its framebuffer bound. The clean-up after a frame deletes those that were neither asked
 * for since the last clean-up nor are still held.
 */
#include "engine/render/RenderTargets.h"

#include "engine/core/Log.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <cstring>

namespace engine {

RenderTargets::~RenderTargets() {
	for (const Target& target : targets_)
		release(target);
}

// Deletes just the two names that `Target` holds as plain numbers; the texture is left to its
// `Ref`.
void RenderTargets::release(const Target& target) {
	glDeleteFramebuffers(1, &target.framebuffer);
	glDeleteRenderbuffers(1, &target.stencil);
}

Ref<Texture> RenderTargets::bind(int width, int height) {
	Target& target = freeTarget(width, height);
	target.isUsed = true;
	glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
	return target.texture;
}

RenderTargets::Target& RenderTargets::freeTarget(int width, int height) {
	for (Target& target : targets_) {
		const Texture& texture = *target.texture;
		// A count of one is the pool's own reference.
		if (texture.referenceCount() == 1 && texture.pixelWidth() == width && texture.pixelHeight() == height)
			return target;
	}
	targets_.push_back(make(width, height));
	return targets_.back();
}

RenderTargets::Target RenderTargets::make(int width, int height) {
	GLuint name = 0;
	glActiveTexture(GL_TEXTURE0);
	glGenTextures(1, &name);
	glBindTexture(GL_TEXTURE_2D, name);
	// OpenGL ES 2 samples textures whose sides aren't powers of two only with clamped edges and
	// without mipmaps, and a frame can have any size.
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
	// Null reserves the memory but leaves the pixels undefined, so whoever binds the target has to
	// clear it.
	glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);

	Target target;
	target.texture = Texture::fromGraphics(width, height, name);
	glGenFramebuffers(1, &target.framebuffer);
	glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
	glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
	glGenRenderbuffers(1, &target.stencil);
	glBindRenderbuffer(GL_RENDERBUFFER, target.stencil);
	const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
	// With the packed format one buffer serves as depth and stencil; without it there is a stencil
	// alone.
	if (extensions && std::strstr(extensions, "GL_OES_packed_depth_stencil")) {
		glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, width, height);
		glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.stencil);
	} else {
		glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
	}
	glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.stencil);
	if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
		log("The graphics can't draw into a texture of %d x %d pixels: a transition will look wrong", width,
		    height);
	return target;
}

void RenderTargets::dropUnused() {
	std::erase_if(targets_, [](Target& target) {
		// The exchange stands first so that it runs even for a held texture. Behind the `||` it
		// could be skipped, and the mark would outlive its frame.
		const bool isNeeded = std::exchange(target.isUsed, false) || target.texture->referenceCount() > 1;
		if (!isNeeded)
			release(target);
		return !isNeeded;
	});
}

} // namespace engine
