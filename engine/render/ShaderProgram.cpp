#include "engine/render/ShaderProgram.h"

#include "engine/core/Log.h"

#include <string>

namespace engine {

namespace {

const char* const kVertexShader = R"(
attribute vec2 position;
attribute vec2 texel;
attribute vec4 colour;
attribute vec2 source;
uniform vec4 view;
varying vec2 place;
varying vec4 paint;
varying vec2 origin;
void main() {
	gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
	place = texel;
	paint = colour;
	origin = source;
})";

// A mask's texture reads as (0, 0, 0, opacity).
const char* const kFragmentShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 place;
varying vec4 paint;
varying vec2 origin;
uniform sampler2D textures[8];
#ifdef STENCIL
uniform float threshold;
#endif
// Shrunk pictures are read from a copy a little larger than fits: they
// stay crisp, and their neighbours out of them.
#define TEXEL(unit) texture2D(textures[unit], place, -0.7)
vec4 ink() {
#ifndef SINGLE
	if (origin.x > 3.5) {
		if (origin.x > 5.5)
			return origin.x > 6.5 ? TEXEL(7) : TEXEL(6);
		return origin.x > 4.5 ? TEXEL(5) : TEXEL(4);
	}
	if (origin.x > 1.5)
		return origin.x > 2.5 ? TEXEL(3) : TEXEL(2);
	if (origin.x > 0.5)
		return TEXEL(1);
#endif
	return TEXEL(0);
}
void main() {
	vec4 colour = ink();
	if (origin.y > 1.5)
		colour = vec4(1.0);
	else
		colour.rgb += colour.a * origin.y;
	gl_FragColor = colour * paint;
#ifdef STENCIL
	if (gl_FragColor.a <= threshold)
		discard;
#endif
})";

GLuint compile(GLenum kind, const std::string& source) {
	const GLuint shader = glCreateShader(kind);
	const char* text = source.c_str();
	glShaderSource(shader, 1, &text, nullptr);
	glCompileShader(shader);
	GLint compiled = GL_FALSE;
	glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
	if (!compiled) {
		char why[512] = "";
		glGetShaderInfoLog(shader, sizeof why, nullptr, why);
		log("The graphics refuse a shader, so pictures will be missing: %s", why);
	}
	return shader;
}

const char* definitionOf(ShaderProgram::Variant variant) {
	switch (variant) {
	case ShaderProgram::Variant::SingleTexture:
		return "#define SINGLE\n";
	case ShaderProgram::Variant::Stencil:
		return "#define STENCIL\n";
	default:
		return "";
	}
}

} // namespace

ShaderProgram::ShaderProgram(Variant variant) : name(glCreateProgram()) {
	const GLuint vertexShader = compile(GL_VERTEX_SHADER, kVertexShader);
	const GLuint fragmentShader =
		compile(GL_FRAGMENT_SHADER, definitionOf(variant) + std::string(kFragmentShader));
	glAttachShader(name, vertexShader);
	glAttachShader(name, fragmentShader);
	glBindAttribLocation(name, kPosition, "position");
	glBindAttribLocation(name, kTexel, "texel");
	glBindAttribLocation(name, kColour, "colour");
	glBindAttribLocation(name, kSource, "source");
	glLinkProgram(name);
	glDeleteShader(vertexShader);
	glDeleteShader(fragmentShader);

	view = glGetUniformLocation(name, "view");
	threshold = glGetUniformLocation(name, "threshold");
	glUseProgram(name);
	const GLint units[kTextureUnits] = {0, 1, 2, 3, 4, 5, 6, 7};
	glUniform1iv(glGetUniformLocation(name, "textures"), kTextureUnits, units);
}

} // namespace engine
