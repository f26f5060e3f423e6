#include "engine/audio/Audio.h"

#include "engine/audio/SoundLength.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <optional>
#include <unordered_map>
#include <utility>

namespace engine {

namespace {

constexpr int kSampleRate = 44100;
constexpr int kChannels = 32;
constexpr int kBufferSamples = 1024; // 23 ms: a touch is heard when it is felt
constexpr int kNoChannel = -1;
constexpr int kMusicChannel = -2; // of the first sound that loops, which is streamed
constexpr std::size_t kSoundMemory = 24 * 1024 * 1024;

int mixerVolume(float volume) {
	return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

struct ChunkDeleter {
	void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
struct MusicDeleter {
	void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};

/// A sound file that has been looked at. Its samples are decoded once a device is there to play them.
struct Sound {
	float length = 0.0f; // seconds; 0 while there is no such file
	bool isBroken = false;
	bool isReported = false;
	std::unique_ptr<Mix_Chunk, ChunkDeleter> samples;
	long lastUse = 0;
};

struct Playback {
	int id;
	std::string profile;
	std::string fileName;
	float volume;
	float secondsLeft;
	bool looped;
	int channel;
};

} // namespace

struct Audio::Insides {
	std::unordered_map<std::string, Sound> sounds;
	std::vector<Playback> playbacks;                    // in the order of their starts
	std::unordered_map<std::string, double> lastStarts; // game time of each profile's last start
	std::function<void(const Start&)> startObserver;
	std::deque<std::string> due; // files to get ready, one a step
	std::string musicContent;    // streamed while the music plays
	std::unique_ptr<Mix_Music, MusicDeleter> music;
	double time = 0.0; // seconds of game time
	long uses = 0;
	int nextId = 0;
	bool hasDevice = false;
	bool paused = false;

	Sound& sound(const std::string& fileName);
	void decode(const std::string& fileName, Sound& sound);
	void makeRoom();
	void getNextReady();
	bool profileAllows(const PlaybackProfile& profile);
	int startMusic(const std::string& fileName, float volume);
	int startSamples(const std::string& fileName, Sound& sound, float volume, bool looped, bool mayTakeOver);
	int freeChannel(bool mayTakeOver);
	void halt(const Playback& playback);
	Playback* find(int id);
};

Audio& Audio::get() {
	static Audio* audio = new Audio;
	return *audio;
}

Audio::Audio() : insides_(std::make_unique<Insides>()) {}
Audio::~Audio() = default;

bool Audio::openDevice() {
	if (insides_->hasDevice)
		return true;
	if (Mix_OpenAudio(kSampleRate, MIX_DEFAULT_FORMAT, 2, kBufferSamples) != 0) {
		log("There is no sound device; the game plays on in silence (%s)", Mix_GetError());
		return false;
	}
	Mix_AllocateChannels(kChannels);
	insides_->hasDevice = true;
	return true;
}

void Audio::closeDevice() {
	stopAll();
	insides_->sounds.clear();
	insides_->music.reset();
	if (insides_->hasDevice)
		Mix_CloseAudio();
	insides_->hasDevice = false;
}

// Files.

Sound& Audio::Insides::sound(const std::string& fileName) {
	Sound& sound = sounds[fileName];
	sound.lastUse = ++uses;
	if (sound.length > 0.0f)
		return sound;
	// Each time anew: a download can bring the file while the game runs.
	if (const std::optional<std::string> content = Files::get().read(fileName))
		sound.length = soundLength(*content);
	if (sound.length <= 0.0f && !std::exchange(sound.isReported, true))
		log("The sound \"%s\" is missing or damaged", fileName.c_str());
	return sound;
}

void Audio::Insides::decode(const std::string& fileName, Sound& sound) {
	if (sound.samples || sound.length <= 0.0f || sound.isBroken || !hasDevice)
		return;
	const std::string content = Files::get().read(fileName).value_or("");
	SDL_RWops* file = SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
	sound.samples.reset(Mix_LoadWAV_RW(file, 0));
	if (file) // the decoder would leave some open that it can't read
		SDL_RWclose(file);
	if (!sound.samples) {
		sound.isBroken = true;
		log("The sound \"%s\" can't be decoded (%s)", fileName.c_str(), Mix_GetError());
	}
	makeRoom();
}

/// Lets go of the samples that were not used for longest, until the rest fits.
void Audio::Insides::makeRoom() {
	const auto isPlaying = [this](const std::string& fileName) {
		return std::ranges::find(playbacks, fileName, &Playback::fileName) != playbacks.end();
	};
	for (;;) {
		std::size_t memory = 0;
		Sound* oldest = nullptr;
		for (auto& [fileName, sound] : sounds) {
			if (!sound.samples)
				continue;
			memory += sound.samples->alen;
			if (sound.lastUse != uses && !isPlaying(fileName) && (!oldest || sound.lastUse < oldest->lastUse))
				oldest = &sound;
		}
		if (memory <= kSoundMemory || !oldest)
			return;
		oldest->samples.reset();
	}
}

void Audio::preload(const std::string& fileName) {
	insides_->due.push_back(fileName);
}

void Audio::Insides::getNextReady() {
	if (due.empty())
		return;
	const std::string fileName = std::move(due.front());
	due.pop_front();
	decode(fileName, sound(fileName));
}

// Playing.

bool Audio::Insides::profileAllows(const PlaybackProfile& profile) {
	const auto last = lastStarts.find(profile.name);
	if (last != lastStarts.end() && time - last->second < static_cast<double>(profile.minDelay))
		return false;
	return std::ranges::count(playbacks, profile.name, &Playback::profile) < profile.maxInstances;
}

int Audio::Insides::startMusic(const std::string& fileName, float volume) {
	if (!hasDevice)
		return kNoChannel;
	music.reset();
	musicContent = Files::get().read(fileName).value_or("");
	music.reset(
		Mix_LoadMUS_RW(SDL_RWFromConstMem(musicContent.data(), static_cast<int>(musicContent.size())), 1));
	Mix_VolumeMusic(mixerVolume(volume));
	if (!music || Mix_PlayMusic(music.get(), -1) != 0) {
		log("The music \"%s\" can't be played (%s)", fileName.c_str(), Mix_GetError());
		return kNoChannel;
	}
	if (paused)
		Mix_PauseMusic();
	return kMusicChannel;
}

/// A free channel; where there is none, that of the longest-playing sound, if the next may take it over.
int Audio::Insides::freeChannel(bool mayTakeOver) {
	std::vector<bool> isTaken(kChannels, false);
	Playback* oldest = nullptr;
	for (Playback& playback : playbacks) {
		if (playback.channel < 0)
			continue;
		isTaken[static_cast<std::size_t>(playback.channel)] = true;
		if (!oldest && !playback.looped)
			oldest = &playback;
	}
	const auto free = std::ranges::find(isTaken, false);
	if (free != isTaken.end())
		return static_cast<int>(free - isTaken.begin());
	return mayTakeOver && oldest ? std::exchange(oldest->channel, kNoChannel) : kNoChannel;
}

int Audio::Insides::startSamples(const std::string& fileName, Sound& sound, float volume, bool looped,
                                 bool mayTakeOver) {
	decode(fileName, sound);
	if (!sound.samples)
		return kNoChannel;
	const int channel = freeChannel(mayTakeOver);
	if (channel == kNoChannel)
		return kNoChannel;
	Mix_Volume(channel, mixerVolume(volume));
	Mix_PlayChannel(channel, sound.samples.get(), looped ? -1 : 0);
	if (paused)
		Mix_Pause(channel);
	return channel;
}

int Audio::play(const std::string& fileName, bool looped, float volume, const PlaybackProfile* profile) {
	Insides& my = *insides_;
	Sound& sound = my.sound(fileName);
	if (sound.length <= 0.0f || sound.isBroken || (profile && !my.profileAllows(*profile)))
		return kInvalidId;
	if (profile)
		my.lastStarts[profile->name] = my.time;

	const bool isMusicFree =
		std::ranges::find(my.playbacks, kMusicChannel, &Playback::channel) == my.playbacks.end();
	const int channel = looped && isMusicFree
	                        ? my.startMusic(fileName, volume)
	                        : my.startSamples(fileName, sound, volume, looped, profile == nullptr);
	if (sound.isBroken)
		return kInvalidId;
	const int id = my.nextId++;
	my.playbacks.push_back(
		{id, profile ? profile->name : "", fileName, volume, sound.length, looped, channel});
	if (my.startObserver)
		my.startObserver({id, fileName, volume, looped});
	return id;
}

Playback* Audio::Insides::find(int id) {
	const auto found = std::ranges::find(playbacks, id, &Playback::id);
	return found == playbacks.end() ? nullptr : &*found;
}

void Audio::Insides::halt(const Playback& playback) {
	if (playback.channel == kMusicChannel)
		Mix_HaltMusic();
	else if (playback.channel != kNoChannel)
		Mix_HaltChannel(playback.channel);
}

void Audio::setVolume(int id, float volume) {
	Playback* playback = insides_->find(id);
	if (!playback)
		return;
	playback->volume = volume;
	if (playback->channel == kMusicChannel)
		Mix_VolumeMusic(mixerVolume(volume));
	else if (playback->channel != kNoChannel)
		Mix_Volume(playback->channel, mixerVolume(volume));
}

void Audio::stop(int id) {
	if (const Playback* playback = insides_->find(id))
		insides_->halt(*playback);
	std::erase_if(insides_->playbacks, [id](const Playback& playback) { return playback.id == id; });
}

void Audio::stopAll() {
	for (const Playback& playback : insides_->playbacks)
		insides_->halt(playback);
	insides_->playbacks.clear();
}

bool Audio::isPlaying(int id) const {
	return insides_->find(id) != nullptr;
}

float Audio::volume(int id) const {
	const Playback* playback = insides_->find(id);
	return playback ? playback->volume : 0.0f;
}

void Audio::setStartObserver(std::function<void(const Start&)> observer) {
	insides_->startObserver = std::move(observer);
}

// Time.

void Audio::pause() {
	insides_->paused = true;
	if (!insides_->hasDevice)
		return;
	Mix_Pause(-1);
	Mix_PauseMusic();
}

void Audio::resume() {
	insides_->paused = false;
	if (!insides_->hasDevice)
		return;
	Mix_Resume(-1);
	Mix_ResumeMusic();
}

void Audio::step(float seconds) {
	if (insides_->paused)
		return;
	insides_->getNextReady();
	insides_->time += static_cast<double>(seconds);
	for (Playback& playback : insides_->playbacks)
		if (!playback.looped)
			playback.secondsLeft -= seconds;
	std::erase_if(insides_->playbacks,
	              [](const Playback& playback) { return playback.secondsLeft <= 0.0f && !playback.looped; });
}

} // namespace engine
