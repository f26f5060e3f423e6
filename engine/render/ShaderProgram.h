#pragma once

#include <GLES2/gl2.h>

namespace engine {

/// The program that the graphics run for each corner and each pixel of what the renderer draws.
struct ShaderProgram {
	enum class Variant {
		Picture,
		Stencil, // leaves out what is no more opaque than the threshold
	};
	/// What it reads of a corner.
	enum Attribute { kPosition, kTexel, kColour, kInk };

	explicit ShaderProgram(Variant variant);
	~ShaderProgram() { glDeleteProgram(name); }
	ShaderProgram(const ShaderProgram&) = delete;
	ShaderProgram& operator=(const ShaderProgram&) = delete;

	GLuint name;
	GLint view;      // scale and offset from world space to the picture
	GLint fade;      // where fading begins and how fast it goes, for the left edge and the right one
	GLint threshold; // of a stencil's opacity
};

} // namespace engine
