/*
 * Hands arbitrary bytes to the game's own readers, one function per kind of file, and aborts when
 * something the game guarantees afterwards doesn't hold. The bytes go into a file where the game
 * expects them, or straight to the parser; the function then makes the calls that the game would
 * make and checks what comes back. Settings, Audio, SpriteFrameCache and the other singletons
 * outlive a call, so several functions reload, clear or remove things to keep one input from
 * affecting the next. prepareToRead has to run before the functions in the table, since it creates
 * the temporary folder and points Files at it.
 */
#include "tests/fuzz/Formats.h"

#include "app/Edition.h"
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/PropertyList.h"
#include "engine/files/Settings.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrame.h"
#include "engine/text/Label.h"
#include "engine/updater/AssetManifest.h"
#include "engine/updater/AssetStorage.h"
#include "engine/updater/Sha256.h"

#include <png.h>
#include <zlib.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

constexpr std::uint64_t kStorageBytes = 1 << 20;

// Aborts instead of throwing, so that no handler in the game can swallow the failure and libFuzzer
// reports the input as a crash. Unlike assert it also works with NDEBUG.
void require(bool isTrue, const char* promise) {
	if (isTrue)
		return;
	std::fprintf(stderr, "The game breaks a promise: %s\n", promise);
	std::abort();
}

/// Puts a file in the writable folder, where the game looks first.
std::string put(const std::string& name, const std::string& content) {
	const std::string path = Files::get().writableFolder() + name;
	// The unnamed stream is closed at the end of this statement, so the content is flushed before
	// the game opens the file.
	std::ofstream(path, std::ios::binary) << content;
	return path;
}

// Refuses NaN and infinity, which a damaged number can lead to; zero and negative sizes pass.
bool isSane(Size size) {
	return std::isfinite(size.width) && std::isfinite(size.height);
}

// Settings.

void readSettings(const std::string& content) {
	put("settings.json", content);
	Settings& settings = Settings::get();
	// The singleton still holds the values of the previous input until it reloads.
	settings.reload();
	settings.getBool("ControlSound");
	const std::string before = settings.getString("AppLaunchStatus");
	// Flipping the lowest bit gives a different value for any number (4 becomes 5, 5 becomes 4)
	// and can't overflow as adding 1 could.
	settings.setInt("gameCurrentLevel", settings.getInt("gameCurrentLevel") ^ 1);
	const int level = settings.getInt("gameCurrentLevel");
	require(settings.flush(), "settings can be stored");
	// Drops what is in memory, so the two checks below see what flush has stored.
	settings.reload();
	require(settings.getInt("gameCurrentLevel") == level, "what is set is there the next time");
	require(settings.getString("AppLaunchStatus") == before, "what isn't set stays as it was");
}

// Languages.

LocalizationManager* languages() {
	return LocalizationManager::getInstance();
}

void readCatalogue(const std::string& content) {
	put("available_languages.json", content);
	languages()->loadAllAvailableLangauge();
	// A damaged catalogue may leave no language selected; that is a valid outcome.
	if (const LanguageModal* language = languages()->getCurrentSelectedLangaugeValueModal())
		Label::create(language->nativeName, "Arial", 20.0f)->contentSize();
}

/// Opens all categories and measures their letters as the letter grid does.
void readLanguagePack(const std::string& content) {
	put(std::string(editionLanguageCode) + ".json", content);
	languages()->loadCurrentLocalizedLanguage();
	// One allowance for all categories together, which keeps a huge pack quick: 20 letters are
	// measured, and the 21st finds 0 and ends the function.
	std::size_t labels = 20;
	for (const auto& category : languages()->getAllCategoriesForCurrentLangauge()) {
		// The selection comes first because the calls below work on the selected category.
		languages()->setCurrentLanguageSelectedCategory(category->key);
		languages()->getSelectedCategoriesValueForCurrentSelectedCategory();
		languages()->loadLettersModalForCurrentlySelectedCategory();
		for (const auto& letter : languages()->getLettersModalForCurrentlySelectedCategory()) {
			if (labels-- == 0)
				return;
			require(isSane(Label::create(letter->letter, "Arial", 20.0f)->contentSize()),
			        "a letter has a size");
			// Sound and sprite names come from the input; the answers don't matter, only that odd
			// names do no harm.
			Files::get().exists(letter->sound);
			SpriteFrameCache::get().frame(letter->sprite);
		}
	}
}

// Pictures.

void readSpriteSheet(const std::string& content) {
	put("sheet.plist", content);
	SpriteFrameCache& cache = SpriteFrameCache::get();
	// The picture is the 64 by 64 one from prepareToRead, whatever size the list claims.
	cache.addSheet("sheet.plist", "sheet.png");
	// Read a second time to learn the names, since the cache is asked by name; entries that it
	// didn't take are skipped.
	const PropertyValue list = readPropertyList("sheet.plist");
	for (const auto& [name, entry] : list["frames"].asDictionary())
		if (cache.has(name)) {
			const Ref<Sprite> sprite = Sprite::withFrame(name);
			require(isSane(sprite->contentSize()), "a picture has a size");
			sprite->setNineSlice(10.0f);
		}
	// Otherwise the next input would find the frames of this sheet.
	cache.clear();
}

void readParticles(const std::string& content) {
	put("particles.plist", content);
	const Ref<ParticleSystem> particles = ParticleSystem::withFile("particles.plist");
	// No time at all, a frame at about 60 per second, then long steps: 1.032 seconds in total.
	for (const float seconds : {0.0f, 0.016f, 0.25f, 0.25f, 0.25f, 0.25f, 0.016f})
		particles->update(seconds);
	require(particles->particleCount() <= 2000, "particles are limited");
}

/// Gives a PNG file's parts the checksums that fit them, so that the reader looks beyond those.
std::string withRightChecksums(std::string content) {
	// Reads four bytes, highest first: 0, 0, 1, 2 give 258. Without the cast a signed char of 0xFF
	// would set all the higher bits.
	const auto number = [&content](std::size_t at) {
		std::uint32_t value = 0;
		for (std::size_t i = at; i < at + 4; ++i)
			value = value << 8 | static_cast<std::uint8_t>(content[i]);
		return value;
	};
	constexpr std::size_t kSignature = 8;
	constexpr std::size_t kAroundData = 12; // length, name and checksum
	for (std::size_t part = kSignature; part + kAroundData <= content.size();) {
		const std::size_t length = number(part);
		// The length is input too, so it is compared with what is left instead of being added up.
		// The loop condition keeps the subtraction from going below zero. In a file of 33 bytes
		// the part at 8 may have 33 - 8 - 12 = 13 bytes of data.
		if (length > content.size() - part - kAroundData)
			break;
		// The checksum covers the name and the data but not the length, hence 4 bytes further on
		// and 4 bytes more.
		const auto* checked = reinterpret_cast<const Bytef*>(content.data() + part + 4);
		const uLong sum = crc32(0, checked, static_cast<uInt>(length + 4));
		for (std::size_t i = 0; i < 4; ++i)
			content[part + 8 + length + i] = static_cast<char>(sum >> (24 - 8 * i));
		part += kAroundData + length;
	}
	return content;
}

/// Without graphics the picture is decoded all the same, and then goes nowhere.
void readImage(const std::string& content) {
	// The content as it is tests how wrong checksums are met; the corrected copy gets past them to
	// the decoder.
	for (const std::string& image : {content, withRightChecksums(content)}) {
		put("image.png", image);
		for (const Texture::Kind kind : {Texture::Kind::Colour, Texture::Kind::Mask})
			if (const Ref<Texture> texture = Texture::fromFile("image.png", kind))
				texture->glName();
	}
}

// Sounds.

/// The sounds have names of their own, since one that was read is kept; from time to time all are let go.
void readSound(const std::string& content) {
	static int count = 0;
	Audio& audio = Audio::get();
	// Tested before the increment, so the first call closes the device too, then the 1001st; the
	// file names start at sound1.mp3.
	if (count++ % 1000 == 0)
		audio.closeDevice();
	audio.openDevice();

	const std::string name = "sound" + std::to_string(count) + ".mp3";
	const std::string path = put(name, content);
	// Braces evaluate from left to right, so the second call meets what the first one left and has
	// to agree with it.
	const int ids[] = {audio.play(name), audio.play(name), audio.play(name, true)};
	require((ids[0] == Audio::kInvalidId) == (ids[1] == Audio::kInvalidId),
	        "a sound can be played or it can't");
	audio.step(0.1f);
	// Sounds that couldn't be played are stopped as well, so stop has to bear kInvalidId.
	for (const int id : ids)
		audio.stop(id);
	Files::get().remove(path);
}

// Downloads.

void readManifest(const std::string& content) {
	const std::optional<AssetManifest> manifest = AssetManifest::parse(content);
	if (!manifest)
		return;
	for (const Asset& asset : manifest->assets) {
		require(isSafeAssetPath(asset.path), "an asset stays in its folder");
		// Compares addresses, so two assets with the same path would fail here: a parsed manifest
		// must not hold duplicates.
		require(manifest->assetAt(asset.path) == &asset, "an asset is found by its path");
	}
}

/// Installs the archive as an update would.
void readArchive(const std::string& content) {
	const std::string folder = Files::get().writableFolder() + "storage/";
	AssetStorage storage(folder, "letters.manifest", {kStorageBytes, 0, 1});
	// Hash and size are taken from the content itself, so the bytes pass as a complete download
	// and reach the archive reader.
	const Asset asset{"Language/letters.zip", Sha256::of(content), content.size(), true};
	std::ofstream(storage.incomingFile(asset), std::ios::binary) << content;

	const PreparedAsset prepared = storage.prepare(asset, false);
	require(prepared.state != PreparedAsset::State::Damaged, "an asset with the right hash is whole");
	// Paths matter only in the Ready state, as nothing else is installed below.
	for (const AssetRecord::Move& file : prepared.files)
		require(prepared.state != PreparedAsset::State::Ready || isSafeAssetPath(file.to),
		        "a file stays in its folder");
	if (prepared.state == PreparedAsset::State::Ready) {
		AssetManifest manifest;
		manifest.assets = {asset};
		storage.install(manifest, "", {{asset.path, prepared}});
	}
	Files::get().remove(folder);
}

/// The list of the assets that are in place.
void readStorageRecord(const std::string& content) {
	// Lies just outside the storage folder, to show whether a path in the record can lead to a
	// removal there.
	const std::string neighbour = put("neighbour", "");
	const std::string folder = Files::get().writableFolder() + "storage/";
	// Needed before put, because a file stream doesn't create folders.
	Files::get().makeFolders(folder);
	put("storage/.assets", content);
	AssetRecord::finishMoves(folder);
	AssetStorage storage(folder, "letters.manifest", {kStorageBytes, 0, 1});
	storage.hashInPlace("Language/letters.zip");
	// An empty manifest wants no assets, so whatever the record lists has lost its reason to stay.
	storage.install({}, "", {});
	require(Files::get().exists(neighbour), "an update removes nothing outside of its folder");
	Files::get().remove(folder);
}

} // namespace

const std::vector<Format> formats = {
	{"settings", readSettings},     {"catalogue", readCatalogue},
	{"language", readLanguagePack}, {"sprite_sheet", readSpriteSheet},
	{"particles", readParticles},   {"image", readImage},
	{"sound", readSound},           {"manifest", readManifest},
	{"archive", readArchive},       {"storage_record", readStorageRecord},
};

void prepareToRead() {
	// Static, because the exit handler uses it without a capture. It is constructed before the
	// handler is registered, so it is destroyed after the handler has run. mkdtemp replaces the
	// six X in place.
	static std::string folder =
		(std::filesystem::temp_directory_path() / "letter-tracing-fuzz-XXXXXX").string();
	if (!mkdtemp(folder.data()))
		std::abort();
	std::atexit([] { std::filesystem::remove_all(folder); });
	// Has to be set before the first openDevice; SDL's dummy driver needs no sound card.
	setenv("SDL_AUDIODRIVER", "dummy", 1);
	setLogToStandardError(false);
	Files::get().setResourceFolder(folder + "/resources");
	Files::get().setWritableFolder(folder);
	Files::get().setSearchFolders({folder});

	// Gray takes one byte per pixel, so 4096 in all; the row stride of 0 below lets libpng derive
	// it from the width.
	const std::vector<std::uint8_t> pixels(64 * 64, 200);
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	image.width = image.height = 64;
	image.format = PNG_FORMAT_GRAY;
	png_image_write_to_file(&image, (folder + "/sheet.png").c_str(), 0, pixels.data(), 0, nullptr);
}
