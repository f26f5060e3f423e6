/*
 * Draws a fixed number of equal squares with one indexed draw call, as a yardstick for a real
 * renderer. The constructor scatters the squares and uploads the indices once, as they depend on
 * the count alone. Each draw works out every corner anew on the processor, uploads them all and
 * draws. It binds its own program, texture and buffers every time, so other code may use the same
 * context between two draws.
 */
#pragma once

#include "engine/core/Random.h"
#include "engine/render/Renderer.h"

#include <GLES2/gl2.h>

#include <cstddef>
#include <vector>

/// The least that can be done to draw sprites: the corners of each are worked out and handed over in one
/// vertex buffer. Needs a current OpenGL ES 2 context.
class BareLoop {
public:
	/// So many sprites, anywhere in a window.
	BareLoop(int count, engine::Size window) : corners_(static_cast<std::size_t>(count) * 4) {
		std::vector<std::uint16_t> indices;
		for (int i = 0; i < count; ++i) {
			sprites_.push_back(
				{{engine::randomFloat(0.0f, window.width), engine::randomFloat(0.0f, window.height)}, 10.0f});
			// Corners 1 and 2 are the diagonal that both triangles share. Sprite 3 gets 12, 13, 14
			// and 14, 13, 15. With 16 bits an index, 16,384 sprites are the most that can be told
			// apart.
			for (const int corner : {0, 1, 2, 2, 1, 3})
				indices.push_back(static_cast<std::uint16_t>(i * 4 + corner));
		}
		indexCount_ = static_cast<GLsizei>(indices.size());
		program_ = buildProgram();
		glGenBuffers(1, &buffer_);
		glGenBuffers(1, &indexBuffer_);
		glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
		glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]),
		             indices.data(), GL_STATIC_DRAW);
	}

	/// Into one pixel.
	void draw() {
		engine::Vertex* corner = corners_.data();
		for (const Sprite& sprite : sprites_)
			for (const engine::Vec2 side :
			     {engine::Vec2(0, 0), engine::Vec2(1, 0), engine::Vec2(0, 1), engine::Vec2(1, 1)})
				*corner++ = {sprite.corner + side * sprite.size, side, 255, 255, 255, 255};

		glViewport(0, 0, 1, 1);
		glClear(GL_COLOR_BUFFER_BIT);
		glUseProgram(program_);
		// The shader's `image` is never set: a sampler starts at 0 after linking, which is this
		// unit.
		glActiveTexture(GL_TEXTURE0);
		glBindTexture(GL_TEXTURE_2D, texture_->glName());
		glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
		glBindBuffer(GL_ARRAY_BUFFER, buffer_);
		glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners_.size() * sizeof corners_[0]),
		             corners_.data(), GL_STREAM_DRAW);
		// The program reads attributes 0 to 2; an array that other code left enabled here would
		// still point at that code's data.
		glDisableVertexAttribArray(3);
		setAttribute(0, 2, GL_FLOAT, offsetof(engine::Vertex, position));
		setAttribute(1, 2, GL_FLOAT, offsetof(engine::Vertex, texel));
		setAttribute(2, 4, GL_UNSIGNED_BYTE, offsetof(engine::Vertex, r));
		glDrawElements(GL_TRIANGLES, indexCount_, GL_UNSIGNED_SHORT, nullptr);
	}

private:
	struct Sprite {
		engine::Vec2 corner;
		float size;
	};

	static GLuint buildProgram() {
		const GLuint program = glCreateProgram();
		const auto add = [program](GLenum kind, const char* source) {
			const GLuint shader = glCreateShader(kind);
			glShaderSource(shader, 1, &source, nullptr);
			glCompileShader(shader);
			glAttachShader(program, shader);
		};
		// Maps 0 to 800 and 0 to 450 onto -1 to 1: the place 400, 225 comes out as 0, 0.
		add(GL_VERTEX_SHADER,
		    "attribute vec2 position; attribute vec2 texel; attribute vec4 colour;"
		    "varying vec2 place; varying vec4 paint;"
		    "void main() { gl_Position = vec4(position / vec2(400.0, 225.0) - 1.0, 0.0, 1.0);"
		    "place = texel; paint = colour; }");
		add(GL_FRAGMENT_SHADER, "precision mediump float; varying vec2 place; varying vec4 paint;"
		                        "uniform sampler2D image;"
		                        "void main() { gl_FragColor = texture2D(image, place) * paint; }");
		// Locations count only from the next link, so they are bound before it. `draw` relies on
		// these numbers.
		glBindAttribLocation(program, 0, "position");
		glBindAttribLocation(program, 1, "texel");
		glBindAttribLocation(program, 2, "colour");
		glLinkProgram(program);
		return program;
	}

	// The offset is into the buffer bound to GL_ARRAY_BUFFER at this moment, so that has to be
	// bound first. Bytes are normalised: 255 reaches the shader as 1.0.
	static void setAttribute(GLuint index, int count, GLenum type, std::size_t offset) {
		glEnableVertexAttribArray(index);
		glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(engine::Vertex),
		                      reinterpret_cast<const void*>(offset));
	}

	static engine::Ref<engine::Texture> whiteTexture() {
		return engine::Texture::fromPixels(256, 256, engine::Texture::Kind::Colour,
		                                   std::vector<std::uint8_t>(256 * 256 * 4, 255));
	}

	std::vector<Sprite> sprites_;
	std::vector<engine::Vertex> corners_;
	engine::Ref<engine::Texture> texture_ = whiteTexture();
	GLuint program_ = 0;
	GLuint buffer_ = 0;
	GLuint indexBuffer_ = 0;
	GLsizei indexCount_ = 0;
};
