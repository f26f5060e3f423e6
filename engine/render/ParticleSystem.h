#pragma once

#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Many small pictures that fly from one source: snow, sparks, stars. Described by a particle file, whose
/// keys `DESIGN.md` lists, or by the built-in snow.
class ParticleSystem : public Node {
public:
	struct Settings;

	ParticleSystem();
	~ParticleSystem() override;
	/// A file that is missing or broken is told in the log and gives a source without particles.
	static Ref<ParticleSystem> withFile(const std::string& fileName);
	/// Snow that falls from above over the whole window's width, and has done so for a while.
	static Ref<ParticleSystem> snow();

	void setStartSize(float units);
	void setEndSize(float units);
	/// Gives no more particles; the living ones end their lives.
	void stop();
	int particleCount() const;

	void update(float seconds) override;

protected:
	void draw(Renderer& renderer, const Transform& toWorld, float opacity) override;

private:
	struct Particle;
	bool isGiving() const;
	void advance(float seconds);
	void moveParticles(float seconds);
	void giveWhatIsDue(float seconds);
	void give(Vec2 home, Vec2 source, const std::array<float, 4>& colour);

	std::unique_ptr<Settings> settings_;
	std::vector<Particle> particles_; // has room for all from the start
	Ref<Texture> texture_;
	float headStart_ = 0.0f; // seconds that have passed already when it is first seen
	float age_ = 0.0f;
	float owed_ = 0.0f; // particles due but not born yet, less than a burst
	bool stopped_ = false;
};

} // namespace engine
