/*
 * Builds the OpenGL ES 2 program that places each corner, multiplies the texture's colour by the
 * corner's, and fades the result towards two vertical edges. The constructor compiles both
 * shaders, fixes the attribute slots, links, and only then looks up the uniforms. The `ink` of a
 * corner picks the source: 0 takes the texel as it is, 1 adds its opacity to red, green and blue
 * so that a mask turns white, and 2 ignores the texture.
 */
#include "engine/render/ShaderProgram.h"

#include "engine/core/Log.h"

#include <string>

namespace engine {

namespace {

// `strength` stays unclamped here, as clamping at the corners would bend the fade across a wide
// triangle. With `fade.x` 100 and `fade.y` 0.1 it is 1 at x = 100 and 0 at x = 90.
const char* const kVertexShader = R"(
attribute vec2 position;
attribute vec2 texel;
attribute vec4 colour;
attribute float ink;
uniform vec4 view;
uniform vec4 fade;
varying vec2 place;
varying vec4 paint;
varying float kind;
varying vec2 strength;
void main() {
	gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
	strength = vec2(position.x - fade.x, fade.z - position.x) * fade.yw + 1.0;
	place = texel;
	paint = colour;
	kind = ink;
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
varying float kind;
varying vec2 strength; // at the left edge and the right one, beyond 0 to 1 further in and out
uniform sampler2D picture;
#ifdef STENCIL
uniform float threshold;
#endif
// Shrunk pictures are read from a copy a little larger than fits: they
// stay crisp, and their neighbours out of them.
void main() {
	vec4 colour = texture2D(picture, place, -0.7);
	if (kind > 1.5)
		colour = vec4(1.0);
	else
		colour.rgb += colour.a * kind;
	vec2 shown = clamp(strength, 0.0, 1.0);
	gl_FragColor = colour * paint * shown.x * shown.y;
#ifdef STENCIL
	if (gl_FragColor.a <= threshold)
		discard;
#endif
})";

// Returns the shader even when it fails to compile; the failure is only logged.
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

} // namespace

ShaderProgram::ShaderProgram(Variant variant) : name(glCreateProgram()) {
	const GLuint vertexShader = compile(GL_VERTEX_SHADER, kVertexShader);
	const GLuint fragmentShader =
		compile(GL_FRAGMENT_SHADER,
	            std::string(variant == Variant::Stencil ? "#define STENCIL\n" : "") + kFragmentShader);
	glAttachShader(name, vertexShader);
	glAttachShader(name, fragmentShader);
	// Slots must be bound before linking, which is when they take effect.
	glBindAttribLocation(name, kPosition, "position");
	glBindAttribLocation(name, kTexel, "texel");
	glBindAttribLocation(name, kColour, "colour");
	glBindAttribLocation(name, kInk, "ink");
	glLinkProgram(name);
	// Attached shaders are only marked here and go away with the program.
	glDeleteShader(vertexShader);
	glDeleteShader(fragmentShader);

	view = glGetUniformLocation(name, "view");
	fade = glGetUniformLocation(name, "fade");
	// -1 in the Picture variant, which has no such uniform.
	threshold = glGetUniformLocation(name, "threshold");
}

} // namespace engine
