/*
 * Takes a particle system's settings from a property list, or sets them in code for snow, and runs
 * the particles. Each `update` ages and moves the living ones and then adds those that are due;
 * `draw` hands the renderer one textured square for each. A particle picks its random values once,
 * at birth. After that its size, spin and colour change evenly, while gravity, drag and the pulls
 * around its home act on its velocity.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/core/Colour.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"
#include "engine/scene/Director.h"

#include <numbers>
#include <optional>
#include <unordered_map>

namespace engine {

namespace {

constexpr int kMostParticles = 2000; // of one system, whatever its file asks for
constexpr float kRadians = std::numbers::pi_v<float> / 180.0f;

/// A value that differs from particle to particle.
struct Spread {
	float mean = 0.0f;
	float variance = 0.0f;

	// Strays equally to both sides: a mean of 10 with a variance of 2 gives values from 8 to 12.
	float pick() const { return variance == 0.0f ? mean : mean + randomFloat(-variance, variance); }
};

/// Red, green, blue and opacity, 0 to 255.
using Channels = std::array<float, 4>;

Channels channelsOf(Colour colour) {
	return {static_cast<float>(colour.r), static_cast<float>(colour.g), static_cast<float>(colour.b),
	        static_cast<float>(colour.a)};
}

struct ColourSpread {
	std::vector<Colour> means = std::vector<Colour>(1, kWhite);
	Colour variance{0, 0, 0, 0};

	// Chooses one of the means, then lets each channel stray by itself within 0 to 255. `means`
	// mustn't be empty; `understand` sees to that for files.
	Channels pick() const {
		const int last = static_cast<int>(means.size()) - 1;
		Channels channels = channelsOf(last == 0 ? means.front() : means[randomInt(0, last)]);
		const Channels reach = channelsOf(variance);
		for (int i = 0; i < 4; ++i)
			channels[i] = std::clamp(Spread{channels[i], reach[i]}.pick(), 0.0f, 255.0f);
		return channels;
	}
};

/// A soft round dot for particles without an image.
Ref<Texture> softDot() {
	constexpr int kSide = 32;
	std::vector<std::uint8_t> pixels;
	pixels.reserve(kSide * kSide);
	for (int y = 0; y < kSide; ++y)
		for (int x = 0; x < kSide; ++x) {
			// Taken from the middle of the pixel and scaled so that 1 is the edge of the image.
			const float distance = std::hypot(x + 0.5f - kSide / 2, y + 0.5f - kSide / 2) / (kSide / 2);
			// Full up to a distance of 0.375, since 0.625 * 1.6 is 1, and then down to 0 at the
			// edge. The image's corners lie beyond 1 and stay empty.
			const float strength = std::clamp((1.0f - distance) * 1.6f, 0.0f, 1.0f);
			// A smoothstep curve rounds off both ends of the fall: strength 0.5 stays 0.5, but
			// 0.25 drops to about 0.16.
			pixels.push_back(
				static_cast<std::uint8_t>(strength * strength * (3.0f - 2.0f * strength) * 255.0f));
		}
	return Texture::fromPixels(kSide, kSide, Texture::Kind::Mask, std::move(pixels));
}

} // namespace

/// What a particle file says; `DESIGN.md` explains each value.
struct ParticleSystem::Settings {
	int maxParticles = 0;
	// Particles born together, from one source point and with one starting colour.
	int burst = 1;
	// Seconds for which particles are given; below 0 there is no end.
	float duration = -1.0f;
	// Single particles a second, not bursts.
	float emissionRate = 0.0f;
	Spread life{1.0f, 0.0f};
	// The angle is in degrees; 0 points along x and 90 along y.
	Spread angle, speed;
	// Velocity shrinks by the factor exp(-drag * seconds).
	float drag = 0.0f;
	Vec2 gravity;
	// Away from the home point and at right angles to that, whatever the source offset was.
	Spread radialAcceleration, tangentialAcceleration;
	Spread sourceX, sourceY;
	Spread startSize, endSize;
	Spread startSpin, endSpin;
	ColourSpread startColour, endColour;
	bool additive = false;
	bool followsNode = false;
};

/// Values change evenly over a particle's life, so each goes with its change a second.
struct ParticleSystem::Particle {
	Vec2 home;     // where the node stood in the world at the birth
	Vec2 position; // from there, in node space
	Vec2 velocity;
	float radialAcceleration, tangentialAcceleration;
	float life; // seconds left
	float size, sizeChange;
	float spin, spinChange;
	Channels colour, colourChange;
};

ParticleSystem::ParticleSystem() : settings_(std::make_unique<Settings>()) {
	setAnchor(0.5f, 0.5f);
	scheduleUpdate();
}

// Stands here because the `unique_ptr` needs the complete `Settings` to delete it.
ParticleSystem::~ParticleSystem() = default;

namespace {

/// What a particle file says, and the image that it names.
struct ParticleFile {
	ParticleSystem::Settings settings;
	std::string image;
};

ParticleFile understand(const PropertyValue& file) {
	const auto number = [&file](const std::string& key, double fallback = 0.0) {
		return static_cast<float>(file[key].asNumber(fallback));
	};
	const auto spread = [&number](const std::string& key, double fallback = 0.0) {
		// A spread is read from two keys, such as "life" and "lifeVariance". The source's keys are
		// built differently and are read one by one below.
		return Spread{number(key, fallback), number(key + "Variance")};
	};
	const auto colour = [&file](const std::string& key) {
		ColourSpread spread{{}, colourFromText(file[key + "Variance"].asString(), Colour(0, 0, 0, 0))};
		// The key may hold a list of colours to choose from or a single one. Text that is no
		// colour counts as white, so there is at least one mean.
		for (const PropertyValue& choice : file[key].asList())
			spread.means.push_back(colourFromText(choice.asString()));
		if (spread.means.empty())
			spread.means.push_back(colourFromText(file[key].asString()));
		return spread;
	};
	ParticleSystem::Settings settings;
	// A file that asks for 5000 gets 2000.
	settings.maxParticles =
		static_cast<int>(std::clamp(number("maxParticles", 100.0), 0.0f, float{kMostParticles}));
	// At least 1, because `giveWhatIsDue` takes this off in a loop that wouldn't end with 0.
	settings.burst = static_cast<int>(std::clamp(number("burst", 1.0), 1.0f, float{kMostParticles}));
	settings.duration = number("duration", -1.0);
	settings.emissionRate = std::max(number("emissionRate"), 0.0f);
	settings.life = spread("life", 1.0);
	settings.angle = spread("angle");
	settings.speed = spread("speed");
	settings.drag = std::max(number("drag"), 0.0f);
	settings.gravity = Vec2(number("gravityX"), number("gravityY"));
	settings.radialAcceleration = spread("radialAcceleration");
	settings.tangentialAcceleration = spread("tangentialAcceleration");
	settings.sourceX = {number("sourceX"), number("sourceVarianceX")};
	settings.sourceY = {number("sourceY"), number("sourceVarianceY")};
	settings.startSize = spread("startSize");
	settings.endSize = spread("endSize");
	settings.startSpin = spread("startSpin");
	settings.endSpin = spread("endSpin");
	settings.startColour = colour("startColour");
	settings.endColour = colour("endColour");
	settings.additive = file["additive"].asBool();
	settings.followsNode = file["followsNode"].asBool();
	return {settings, file["texture"].asString()};
}

/// Nothing, with a log line, when the file can't be used. The game's own files are read once each.
std::optional<ParticleFile> particleFile(const std::string& name) {
	static std::unordered_map<std::string, ParticleFile> knownFiles; // by path
	const std::string path = Files::get().fullPath(name);
	const auto known = knownFiles.find(path);
	if (known != knownFiles.end())
		return known->second;
	// The reason that is logged if `readPropertyList` doesn't write another.
	std::string why = "it holds no settings";
	const PropertyValue file = readPropertyList(name, &why);
	if (!file.isDictionary()) {
		log("Particle file \"%s\" can't be used, its particles will be missing: %s", name.c_str(),
		    why.c_str());
		return std::nullopt;
	}
	ParticleFile understood = understand(file);
	// Other files are read again at each call, and so are those that failed, which logs the reason
	// each time.
	if (Files::get().isFixed(path))
		knownFiles.emplace(path, understood);
	return understood;
}

} // namespace

Ref<ParticleSystem> ParticleSystem::withFile(const std::string& fileName) {
	auto system = makeRef<ParticleSystem>();
	const std::optional<ParticleFile> file = particleFile(fileName);
	// The system comes back even so. Its emission rate is 0 and it has no texture, so it gives and
	// draws nothing, and callers needn't check for null.
	if (!file)
		return system;
	*system->settings_ = file->settings;
	system->texture_ = file->image.empty() ? softDot() : TextureCache::get().texture(file->image);
	system->particles_.reserve(file->settings.maxParticles);
	return system;
}

Ref<ParticleSystem> ParticleSystem::snow() {
	constexpr float kFallTime = 14.0f; // seconds from the sky to the ground
	const Size window = Director::get().windowSize();
	auto system = makeRef<ParticleSystem>();
	Settings& settings = *system->settings_;
	settings.maxParticles = 200;
	// 12 a second over a life of about 14 seconds makes some 168 flakes at once, which stays under
	// the limit of 200.
	settings.emissionRate = 12.0f;
	settings.life = {kFallTime, 2.0f};
	settings.angle = {-90.0f, 12.0f};
	// Crosses the window's height in the fall time: a height of 700 gives 50 units a second, 15
	// more or less.
	settings.speed = {window.height / kFallTime, window.height / kFallTime * 0.3f};
	settings.tangentialAcceleration = {0.0f, 0.6f};
	// Reaches a little past both sides: in a window 1000 wide, 550 either way from the middle.
	settings.sourceX.variance = window.width * 0.55f;
	settings.startSize = {6.0f, 1.5f};
	settings.endSize = {4.0f, 0.6f};
	settings.startColour.means = {Colour(255, 255, 255, 230)};
	settings.endColour.means = {Colour(255, 255, 255, 0)};
	settings.followsNode = true;
	system->texture_ = softDot();
	system->particles_.reserve(settings.maxParticles);
	system->setPosition(window.width * 0.5f, window.height + settings.startSize.mean);
	// The first `update` makes up for this time, so that the window is already full of snow when
	// it shows.
	system->headStart_ = kFallTime;
	return system;
}

// Sizes are read at birth, so particles already living keep theirs; the same goes for the end
// size.
void ParticleSystem::setStartSize(float units) {
	settings_->startSize.mean = units;
}

void ParticleSystem::setEndSize(float units) {
	settings_->endSize.mean = units;
}

void ParticleSystem::stop() {
	// Only ends the births; living particles go on until their time is up.
	stopped_ = true;
}

int ParticleSystem::particleCount() const {
	return static_cast<int>(particles_.size());
}

bool ParticleSystem::isGiving() const {
	// `age_` grows only while particles are given, so `duration` measures that time.
	return !stopped_ && settings_->emissionRate > 0.0f &&
	       (settings_->duration < 0.0f || age_ < settings_->duration);
}

void ParticleSystem::update(float seconds) {
	constexpr float kStep = 0.25f;
	// The head start is used up once, in quarter seconds: 14 seconds take 56 steps. A single long
	// step would leave its particles all newborn at the source.
	for (; headStart_ > 0.0f; headStart_ -= kStep)
		advance(kStep);
	advance(seconds);
}

void ParticleSystem::advance(float seconds) {
	// Moving comes first, so that a newborn particle is drawn at its source before it takes a
	// step.
	moveParticles(seconds);
	if (isGiving())
		giveWhatIsDue(seconds);
}

void ParticleSystem::moveParticles(float seconds) {
	// The exponential makes drag independent of the frame rate: two steps of 0.1 seconds slow a
	// particle as much as one of 0.2.
	const float pace = std::exp(-settings_->drag * seconds);
	for (std::size_t i = 0; i < particles_.size();) {
		Particle& particle = particles_[i];
		particle.life -= seconds;
		if (particle.life <= 0.0f) {
			// The last particle fills the gap, which is quick but doesn't keep their order. `i`
			// stays where it is, so that the one moved here gets its turn too.
			particle = particles_.back();
			particles_.pop_back();
			continue;
		}
		Vec2 acceleration = settings_->gravity;
		const float distance = particle.position.length();
		// Exactly at the home point no direction leads outwards, and dividing by the distance
		// would fail.
		if (distance > 0.0f) {
			const Vec2 outwards = particle.position / distance;
			acceleration += outwards * particle.radialAcceleration;
			// The outward direction turned by a quarter, from x towards y.
			acceleration += Vec2(-outwards.y, outwards.x) * particle.tangentialAcceleration;
		}
		particle.velocity = particle.velocity * pace + acceleration * seconds;
		particle.position += particle.velocity * seconds;
		particle.size += particle.sizeChange * seconds;
		particle.spin += particle.spinChange * seconds;
		for (int channel = 0; channel < 4; ++channel)
			particle.colour[channel] += particle.colourChange[channel] * seconds;
		++i;
	}
}

void ParticleSystem::giveWhatIsDue(float seconds) {
	age_ += seconds;
	const auto burst = static_cast<float>(settings_->burst);
	const float most = std::max(static_cast<float>(settings_->maxParticles), burst);
	// Fractions are carried over: at 12 a second and 60 frames a second each frame adds 0.2, so
	// about every fifth gives a particle. The cap keeps a long pause from piling up births.
	owed_ = std::min(owed_ + settings_->emissionRate * seconds, most);
	if (owed_ < burst)
		return;
	// Particles that follow the node need no home, as `draw` leaves it out for them.
	const Vec2 home = settings_->followsNode ? Vec2() : toWorldSpace(Vec2());
	for (; owed_ >= burst; owed_ -= burst) {
		const Vec2 source(settings_->sourceX.pick(), settings_->sourceY.pick());
		const Channels colour = settings_->startColour.pick();
		// When the system is full the rest of the burst is dropped, yet still counts as given.
		for (int i = 0; i < settings_->burst && particleCount() < settings_->maxParticles; ++i)
			give(home, source, colour);
	}
}

void ParticleSystem::give(Vec2 home, Vec2 source, const std::array<float, 4>& colour) {
	const Settings& settings = *settings_;
	Particle particle;
	particle.home = home;
	particle.position = source;
	const float angle = settings.angle.pick() * kRadians;
	particle.velocity = Vec2(std::cos(angle), std::sin(angle)) * settings.speed.pick();
	particle.radialAcceleration = settings.radialAcceleration.pick();
	particle.tangentialAcceleration = settings.tangentialAcceleration.pick();

	// The lower limit keeps the divisions by `life` below from blowing up.
	const float life = std::max(settings.life.pick(), 0.01f);
	particle.life = life;
	particle.size = std::max(settings.startSize.pick(), 0.0f);
	// The change a second that leads to the end size just as life runs out: from 6 to 4 in 10
	// seconds is -0.2.
	particle.sizeChange = (std::max(settings.endSize.pick(), 0.0f) - particle.size) / life;
	particle.spin = settings.startSpin.pick();
	particle.spinChange = (settings.endSpin.pick() - particle.spin) / life;
	particle.colour = colour;
	const Channels end = settings.endColour.pick();
	for (int channel = 0; channel < 4; ++channel)
		particle.colourChange[channel] = (end[channel] - particle.colour[channel]) / life;
	particles_.push_back(particle);
}

void ParticleSystem::draw(Renderer& renderer, const Transform& toWorld, float opacity) {
	if (!texture_)
		return;
	const Blend blend = settings_->additive ? Blend::Additive : Blend::Normal;
	const Vec2 now(toWorld.tx, toWorld.ty);
	for (const Particle& particle : particles_) {
		Transform place = toWorld;
		// `toWorld` carries the node's present place, so adding `home - now` puts the place at
		// birth in its stead. Born at x 100 with an offset of 10, a particle stays at 110 when the
		// node has moved to 150: 160 + 100 - 150.
		const Vec2 centre =
			toWorld.apply(particle.position) + (settings_->followsNode ? Vec2() : particle.home - now);
		if (particle.spin != 0.0f) {
			const float cosine = std::cos(particle.spin * kRadians);
			const float sine = std::sin(particle.spin * kRadians);
			place = toWorld * Transform{cosine, -sine, sine, cosine, 0.0f, 0.0f};
		}
		// Replaces whatever shift the transform had, since the square is laid out around its own
		// middle.
		place.tx = centre.x;
		place.ty = centre.y;
		const float size = particle.size;
		const auto channel = [&particle](int i) {
			// Adding up many small steps can carry a channel slightly past its ends.
			return static_cast<int>(std::clamp(particle.colour[i], 0.0f, 255.0f));
		};
		renderer.drawRect(texture_.get(), Rect(-size / 2.0f, -size / 2.0f, size, size),
		                  Rect(0.0f, 0.0f, 1.0f, 1.0f), place,
		                  Colour(channel(0), channel(1), channel(2), channel(3)), opacity, blend);
	}
}

} // namespace engine
