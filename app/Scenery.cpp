#include "app/Scenery.h"

#include "app/GameManager.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

/// On a frame no wider than the picture, the hut would stand among the buttons, or beyond the edge. In a
/// larger picture it stands below them.
void showUpperRight(Sprite* background, const Rect& visible) {
	constexpr float kZoom = 7.0f / 6.0f;
	background->setAnchor(1.0f, 1.0f);
	background->setPosition(visible.maxX(), visible.maxY());
	background->setScale(kZoom * background->scaleX());
}

} // namespace

namespace scenery {

Ref<Sprite> background() {
	Ref<Sprite> background = GameManager::getInstance()->getScaledBackgroundImageForLayer();
	if (!background)
		return nullptr;
	const Rect visible = Director::get().visibleRect();
	background->setPosition(visible.centre());
	if (background->boundingBox().size.height < visible.size.height + 1.0f)
		showUpperRight(background.get(), visible);
	return background;
}

void addBackground(Node* screen) {
	if (const Ref<Sprite> sky = background())
		screen->addChild(sky, 0);
}

void addParticles(Node* screen, const std::string& file, Vec2 position, int zOrder) {
	const Ref<ParticleSystem> particles = ParticleSystem::withFile(file);
	particles->setPosition(position);
	screen->addChild(particles, zOrder);
}

void addSnow(Node* screen) {
	const Ref<ParticleSystem> snow = ParticleSystem::snow();
	snow->setStartSize(3.0f);
	snow->setEndSize(0.8f);
	screen->addChild(snow, 0);
}

} // namespace scenery
