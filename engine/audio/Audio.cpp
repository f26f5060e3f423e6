#include "engine/audio/Audio.h"

#include "engine/audio/Mixer.h"
#include "engine/audio/SoundDevice.h"
#include "engine/audio/SoundLength.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <deque>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

namespace {

constexpr int kNoChannel = -1;
constexpr std::size_t kSoundMemory = 24 * 1024 * 1024;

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
	SoundDevice device;
	Mixer mixer;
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
	bool paused = false;

	Sound& sound(const std::string& fileName);
	void decode(const std::string& fileName, Sound& sound);
	void makeRoom();
	void getNextReady();
	bool profileAllows(const PlaybackProfile& profile);
	bool start(Playback& playback);
	bool startMusic(const Playback& playback);
	int takeChannel(bool mayTakeOver);
	void followDevice(float seconds);
	void playOn();
	Playback* find(int id);
};

Audio& Audio::get() {
	static Audio* audio = new Audio;
	return *audio;
}

Audio::Audio() : insides_(std::make_unique<Insides>()) {}
Audio::~Audio() = default;

// The device.

bool Audio::openDevice() {
	Insides& my = *insides_;
	if (my.device.isOpen())
		return true;
	if (!my.device.open())
		return false;
	my.playOn();
	return true;
}

bool Audio::closeDevice() {
	Insides& my = *insides_;
	if (my.device.isOpen()) {
		my.mixer.hush();
		my.music.reset();
	}
	my.playbacks.clear();
	if (!my.device.close())
		return false;
	my.sounds.clear();
	return true;
}

void Audio::Insides::followDevice(float seconds) {
	switch (device.step(seconds)) {
	case SoundDevice::News::Opened:
		playOn();
		break;
	case SoundDevice::News::Lost:
		music.reset();
		for (Playback& playback : playbacks)
			playback.channel = kNoChannel;
		break;
	case SoundDevice::News::None:
		break;
	}
}

/// On a device that has just been opened. What plays once has begun without it, and stays silent.
void Audio::Insides::playOn() {
	mixer.attach();
	for (auto playback = playbacks.begin(); playback != playbacks.end();)
		playback = playback->looped && !start(*playback) ? playbacks.erase(playback) : playback + 1;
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
	if (sound.samples || sound.length <= 0.0f || sound.isBroken || !device.isOpen())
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
	std::deque<std::string>& due = insides_->due;
	if (std::ranges::find(due, fileName) == due.end())
		due.push_back(fileName);
}

void Audio::Insides::getNextReady() {
	if (due.empty() || !device.isOpen())
		return;
	const std::string fileName = std::move(due.front());
	due.pop_front();
	decode(fileName, sound(fileName));
}

void Audio::forgetFiles() {
	std::erase_if(insides_->sounds, [this](const auto& sound) {
		return std::ranges::find(insides_->playbacks, sound.first, &Playback::fileName) ==
		       insides_->playbacks.end();
	});
}

// Playing.

bool Audio::Insides::profileAllows(const PlaybackProfile& profile) {
	const auto last = lastStarts.find(profile.name);
	if (last != lastStarts.end() && time - last->second < static_cast<double>(profile.minDelay))
		return false;
	return std::ranges::count(playbacks, profile.name, &Playback::profile) < profile.maxInstances;
}

bool Audio::Insides::startMusic(const Playback& playback) {
	music.reset();
	musicContent = Files::get().read(playback.fileName).value_or("");
	music.reset(
		Mix_LoadMUS_RW(SDL_RWFromConstMem(musicContent.data(), static_cast<int>(musicContent.size())), 1));
	if (music && mixer.playMusic(music.get(), playback.volume))
		return true;
	if (!std::exchange(sounds[playback.fileName].isReported, true))
		log("The music \"%s\" can't be played (%s)", playback.fileName.c_str(), Mix_GetError());
	return false;
}

/// A free channel; where there is none, that of the longest-playing sound, if the next may take it over.
int Audio::Insides::takeChannel(bool mayTakeOver) {
	int taken = kNoChannel;
	for (int channel = 0; channel < Mixer::kChannels && taken == kNoChannel; ++channel)
		if (mixer.isFree(channel))
			taken = channel;
	const auto oldest = std::ranges::find_if(playbacks, [](const Playback& playback) {
		return !playback.looped && playback.channel != kNoChannel;
	});
	if (taken == kNoChannel && mayTakeOver && oldest != playbacks.end())
		taken = oldest->channel;
	// Also a free one may have an owner: the device can be done with a sound before the game's time is.
	for (Playback& playback : playbacks)
		if (playback.channel == taken)
			playback.channel = kNoChannel;
	return taken;
}

/// Makes it heard, if there is a device and a channel for it. False when its file can't be decoded.
bool Audio::Insides::start(Playback& playback) {
	if (!device.isOpen())
		return true;
	// The first sound that loops is the music. It is long, and so streamed.
	if (playback.looped && mixer.isFree(Mixer::kMusic)) {
		if (!startMusic(playback))
			return false;
		playback.channel = Mixer::kMusic;
	} else {
		Sound& sound = sounds[playback.fileName];
		decode(playback.fileName, sound);
		if (!sound.samples)
			return false;
		playback.channel = takeChannel(playback.profile.empty());
		if (playback.channel != kNoChannel)
			mixer.play(playback.channel, sound.samples.get(), playback.volume, playback.looped);
	}
	if (paused)
		mixer.pause();
	return true;
}

int Audio::play(const std::string& fileName, bool looped, float volume, const PlaybackProfile* profile) {
	Insides& my = *insides_;
	const Sound& sound = my.sound(fileName);
	if (sound.length <= 0.0f || sound.isBroken || (profile && !my.profileAllows(*profile)))
		return kInvalidId;
	if (profile)
		my.lastStarts[profile->name] = my.time;

	Playback playback{my.nextId,    profile ? profile->name : "",
	                  fileName,     std::clamp(volume, 0.0f, 1.0f),
	                  sound.length, looped,
	                  kNoChannel};
	if (!my.start(playback))
		return kInvalidId;
	my.playbacks.push_back(playback);
	if (my.startObserver)
		my.startObserver({playback.id, fileName, volume, looped});
	return my.nextId++;
}

Playback* Audio::Insides::find(int id) {
	const auto found = std::ranges::find(playbacks, id, &Playback::id);
	return found == playbacks.end() ? nullptr : &*found;
}

void Audio::setVolume(int id, float volume) {
	Playback* playback = insides_->find(id);
	volume = std::clamp(volume, 0.0f, 1.0f);
	if (!playback || playback->volume == volume)
		return;
	playback->volume = volume;
	if (playback->channel != kNoChannel)
		insides_->mixer.setVolume(playback->channel, volume);
}

void Audio::stop(int id) {
	const Playback* stopped = insides_->find(id);
	if (stopped && stopped->channel != kNoChannel)
		insides_->mixer.fadeOut(stopped->channel);
	std::erase_if(insides_->playbacks, [id](const Playback& playback) { return playback.id == id; });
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
	if (insides_->device.isOpen())
		insides_->mixer.pause();
}

void Audio::resume() {
	insides_->paused = false;
	if (insides_->device.isOpen())
		insides_->mixer.resume();
}

void Audio::step(float seconds) {
	if (insides_->paused)
		return;
	insides_->followDevice(seconds);
	if (insides_->device.isOpen())
		insides_->mixer.step();
	insides_->getNextReady();
	insides_->time += static_cast<double>(seconds);
	for (Playback& playback : insides_->playbacks)
		if (!playback.looped)
			playback.secondsLeft -= seconds;
	std::erase_if(insides_->playbacks,
	              [](const Playback& playback) { return playback.secondsLeft <= 0.0f && !playback.looped; });
}

} // namespace engine
