#pragma once

#include <GLES2/gl2.h>

namespace engine {

/// The program that the graphics run for each corner and each pixel of what the renderer draws.
struct ShaderProgram {
	enum class Variant {
		SingleTexture, // reads texture unit 0 alone, which is quicker
		ManyTextures,
		Stencil, // leaves out what is no more opaque than the threshold
	};
	/// What it reads of a corner.
	enum Attribute { kPosition, kTexel, kColour, kSource };
	static constexpr int kTextureUnits = 8; // what each OpenGL ES 2 device has at least

	explicit ShaderProgram(Variant variant);
	~ShaderProgram() { glDeleteProgram(name); }
	ShaderProgram(const ShaderProgram&) = delete;
	ShaderProgram& operator=(const ShaderProgram&) = delete;

	GLuint name;
	GLint view;      // scale and offset from world space to the picture
	GLint threshold; // of a stencil's opacity
};

} // namespace engine
