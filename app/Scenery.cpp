#include "app/Scenery.h"

#include "app/GameManager.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace scenery {

void addBackground(Node* screen) {
	if (const Ref<Sprite> background = GameManager::getInstance()->getScaledBackgroundImageForLayer()) {
		background->setPosition(Director::get().visibleRect().centre());
		screen->addChild(background, 0);
	}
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
