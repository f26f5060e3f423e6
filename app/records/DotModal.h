#pragma once

#include "engine/core/Pool.h"
#include "engine/render/Sprite.h"

/// One dot of a stroke. Its sprite belongs to the letter that it lies on.
class DotModal : public engine::RefCounted {
public:
	/// In the letter's space.
	engine::Vec2 point;
	engine::Sprite* dotSprite = nullptr;
	/// Its place among the stroke's dots.
	int index = 0;

	// A letter has dots by the thousand.
	static void* operator new(std::size_t size) { return engine::takeFromPool(size); }
	static void operator delete(void* memory, std::size_t size) { engine::returnToPool(memory, size); }
};
