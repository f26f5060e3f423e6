/*
 * Loads images and hands them to OpenGL as late as possible: a texture from a file knows only its
 * size until `glName` is first called, which decodes and uploads it. A counter of graphics
 * contexts tells whether a texture's name still means anything; after a loss, each texture uploads
 * itself again at its next use. `restIfUnseen` frees what can be decoded again. The cache shares
 * textures by their full path and remembers failures as null entries.
 */
#include "engine/render/Texture.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"

#include <GLES2/gl2.h>
#include <png.h>

#include <array>
#include <cstring>
#include <fstream>
#include <utility>

namespace engine {

namespace {

constexpr int kLargestSide = 4096; // pixels of an image file

// Goes up with each lost context; a texture whose own number differs holds a name from an older
// one.
int currentGraphics = 0;

/// Width and height from the head of a PNG file; 0 × 0 when it is none.
std::array<std::uint32_t, 2> sizeFromHead(const std::string& path) {
	// A PNG file begins with 8 bytes of signature, then the length and type of its first chunk, 4
	// bytes each, then width and height at 16 and 20, highest byte first: 0, 0, 2, 0 is 512. A
	// file shorter than 24 bytes counts as none.
	constexpr unsigned char kSignature[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
	unsigned char head[24] = {};
	std::ifstream file(path, std::ios::binary);
	if (!file.read(reinterpret_cast<char*>(head), sizeof head) || std::memcmp(head, kSignature, 8) != 0)
		return {0, 0};
	const auto number = [&head](int at) {
		return std::uint32_t{head[at]} << 24 | std::uint32_t{head[at + 1]} << 16 |
		       std::uint32_t{head[at + 2]} << 8 | head[at + 3];
	};
	return {number(16), number(20)};
}

// Rounds to the nearest: 200 at opacity 128 is (25600 + 127) / 255 = 100.
void multiplyByOpacity(std::vector<std::uint8_t>& pixels) {
	for (std::size_t i = 0; i < pixels.size(); i += 4) {
		const unsigned opacity = pixels[i + 3];
		if (opacity == 255)
			continue;
		for (std::size_t channel = i; channel < i + 3; ++channel)
			pixels[channel] = static_cast<std::uint8_t>((pixels[channel] * opacity + 127) / 255);
	}
}

/// The image at half its width and height, each pixel the mean of four.
std::vector<std::uint8_t> halved(const std::uint8_t* pixels, int width, int height, int channels) {
	// An odd last row or column is dropped, so 5 pixels become 2. A side of 1 stays 1: the offset
	// to its neighbour is 0 then, and the same pixel is read twice instead of one beyond the end.
	const int halfWidth = std::max(width / 2, 1);
	const int halfHeight = std::max(height / 2, 1);
	const int right = width > 1 ? channels : 0;
	const std::size_t row = static_cast<std::size_t>(width) * channels;
	const std::size_t below = height > 1 ? row : 0;
	std::vector<std::uint8_t> half(static_cast<std::size_t>(halfWidth) * halfHeight * channels);
	std::uint8_t* to = half.data();
	for (int y = 0; y < halfHeight; ++y) {
		const std::uint8_t* from = pixels + row * 2 * y;
		for (int x = 0; x < halfWidth; ++x, from += 2 * channels)
			for (int i = 0; i < channels; ++i)
				*to++ = static_cast<std::uint8_t>(
					(from[i] + from[i + right] + from[i + below] + from[i + below + right] + 2) / 4);
	}
	return half;
}

bool isPowerOfTwo(int number) {
	// 64 & 63 is 0, while 96 & 95 leaves 64.
	return (number & (number - 1)) == 0;
}

/// Smaller copies of an image keep it calm when it is shown much smaller than it is.
bool canHaveMipmaps(int width, int height) {
	// Plain OpenGL ES 2 allows smaller copies only where both sides are powers of two; other sizes
	// need the extension.
	if (isPowerOfTwo(width) && isPowerOfTwo(height))
		return true;
	const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
	return extensions && std::strstr(extensions, "GL_OES_texture_npot");
}

/// In pixels. Most graphics take any image of the game; for the rest it is shrunk.
int largestSideOfGraphics() {
	GLint side = kLargestSide;
	glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
	return side;
}

} // namespace

Texture::Texture(int width, int height, Kind kind)
	: width_(width), height_(height), kind_(kind), graphics_(currentGraphics) {}

// Reads only the head. Damage further in shows at the first upload, and the texture then stays
// without a name.
Ref<Texture> Texture::fromFile(const std::string& name, Kind kind) {
	const std::string path = Files::get().fullPath(name);
	if (path.empty()) {
		log("Image \"%s\" is missing: it leaves a gap", name.c_str());
		return nullptr;
	}
	const auto [width, height] = sizeFromHead(path);
	if (width == 0 || height == 0) {
		log("Image \"%s\" is no PNG file: it leaves a gap", name.c_str());
		return nullptr;
	}
	// Checked before anything is decoded, so a false size can't ask for a huge buffer.
	if (width > kLargestSide || height > kLargestSide) {
		log("Image \"%s\" claims %u x %u pixels, more than %d a side: it leaves a gap", name.c_str(), width,
		    height, kLargestSide);
		return nullptr;
	}
	auto texture = Ref<Texture>::adopt(new Texture(static_cast<int>(width), static_cast<int>(height), kind));
	texture->file_ = path;
	return texture;
}

Ref<Texture> Texture::fromPixels(int width, int height, Kind kind, std::vector<std::uint8_t> pixels) {
	auto texture = Ref<Texture>::adopt(new Texture(width, height, kind));
	// Cuts the data or fills it up with zeros, so that the upload never reads past its end.
	pixels.resize(static_cast<std::size_t>(width) * height * (kind == Kind::Mask ? 1 : 4));
	texture->pixels_ = std::move(pixels);
	return texture;
}

// Takes over the name and deletes it in the end. With neither a file nor pixels to go back to,
// such a texture is broken once its context is lost.
Ref<Texture> Texture::fromGraphics(int width, int height, unsigned glName) {
	auto texture = Ref<Texture>::adopt(new Texture(width, height, Kind::Colour));
	texture->glName_ = glName;
	return texture;
}

Texture::~Texture() {
	// In a newer context the same number may belong to another texture, so only names from the
	// current one are deleted.
	if (glName_ != 0 && graphics_ == currentGraphics)
		glDeleteTextures(1, &glName_);
}

Size Texture::size() const {
	return Size(static_cast<float>(width_), static_cast<float>(height_)) /
	       Director::get().contentScaleFactor();
}

// Returns 0 for a broken texture. `broken_` keeps it from being decoded and logged again at every
// use.
unsigned Texture::glName() {
	isSeen_ = true;
	if (graphics_ != currentGraphics) {
		graphics_ = currentGraphics;
		glName_ = 0;
	}
	if (glName_ == 0 && !broken_)
		upload();
	return glName_;
}

void Texture::restIfUnseen() {
	// The exchange stands first so that the flag is cleared on each call. A texture used since the
	// last call thus survives this one and goes at the next, if nothing asks for it in between.
	// Textures without a file stay, as their name may be all there is.
	if (std::exchange(isSeen_, false) || glName_ == 0 || file_.empty())
		return;
	if (graphics_ == currentGraphics)
		glDeleteTextures(1, &glName_);
	glName_ = 0;
}

void Texture::forgetGraphics() {
	// Touches no texture: each one notices the new number in `glName`.
	++currentGraphics;
}

bool Texture::decodeFile(std::vector<std::uint8_t>& pixels) const {
	const std::optional<std::string> file = Files::get().read(file_);
	png_image image = {};
	image.version = PNG_IMAGE_VERSION;
	if (!file || !png_image_begin_read_from_memory(&image, file->data(), file->size())) {
		log("Image \"%s\" can't be read: it leaves a gap", file_.c_str());
		return false;
	}
	image.format = kind_ == Kind::Mask ? PNG_FORMAT_GRAY : PNG_FORMAT_RGBA;
	// The size was taken from the head earlier and is in use by now, so a file that has changed
	// since is refused.
	const bool sameSize =
		static_cast<int>(image.width) == width_ && static_cast<int>(image.height) == height_;
	if (sameSize)
		pixels.resize(PNG_IMAGE_SIZE(image));
	if (!sameSize || !png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr)) {
		log("Image \"%s\" is damaged: it leaves a gap", file_.c_str());
		png_image_free(&image);
		return false;
	}
	// The renderer's corners carry colours multiplied by opacity, and texels have to match them.
	if (kind_ == Kind::Colour)
		multiplyByOpacity(pixels);
	return true;
}

void Texture::upload() {
	std::vector<std::uint8_t> decoded;
	// Decoded pixels of a file live only as long as this call; those given to `fromPixels` are
	// kept for the next context.
	if (pixels_.empty() && (file_.empty() || !decodeFile(decoded))) {
		broken_ = true;
		return;
	}
	const bool mipmaps = hasSmallerCopies_ && canHaveMipmaps(width_, height_);
	glGenTextures(1, &glName_);
	glBindTexture(GL_TEXTURE_2D, glName_);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
	glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
	// Rows are packed without gaps, and a mask's row of 5 bytes would break the default step of 4.
	glPixelStorei(GL_UNPACK_ALIGNMENT, 1);

	// GL_ALPHA reads as (0, 0, 0, opacity), which is what the fragment shader expects of a mask.
	const GLenum format = kind_ == Kind::Mask ? GL_ALPHA : GL_RGBA;
	const std::uint8_t* pixels = pixels_.empty() ? decoded.data() : pixels_.data();
	int width = width_;
	int height = height_;
	const auto halve = [&] {
		// `pixels` may point into `decoded`; that works because `halved` finishes its own buffer
		// before the old one is replaced.
		decoded = halved(pixels, width, height, kind_ == Kind::Mask ? 1 : 4);
		pixels = decoded.data();
		width = std::max(width / 2, 1);
		height = std::max(height / 2, 1);
	};
	const int largestSide = largestSideOfGraphics();
	// An image 4096 wide is halved once where the limit is 2048. `width_` and `height_` keep the
	// full size, so sizes and shares of the texture stay right.
	while (std::max(width, height) > largestSide)
		halve();
	// With smaller copies the chain must go down to 1 x 1, or OpenGL treats the texture as
	// incomplete: 8 x 2, 4 x 1, 2 x 1, 1 x 1.
	for (int level = 0;; ++level) {
		glTexImage2D(GL_TEXTURE_2D, level, static_cast<GLint>(format), width, height, 0, format,
		             GL_UNSIGNED_BYTE, pixels);
		if (!mipmaps || (width == 1 && height == 1))
			return;
		halve();
	}
}

TextureCache& TextureCache::get() {
	static TextureCache cache;
	return cache;
}

Ref<Texture> TextureCache::texture(const std::string& fileName, Texture::Kind kind) {
	// By path, as the same name may mean another file once the search folders have changed.
	const std::string path = Files::get().fullPath(fileName);
	if (path.empty()) {
		if (missing_.insert(fileName).second)
			log("Image \"%s\" is missing: it leaves a gap", fileName.c_str());
		return nullptr;
	}
	// A file that can't be used leaves its null entry here, so it is neither read nor logged
	// again.
	const auto [entry, isFirst] = textures_.try_emplace(path);
	if (isFirst)
		entry->second = Texture::fromFile(fileName, kind);
	return entry->second;
}

void TextureCache::removeUnused() {
	// A count of 1 means that only the cache still holds the texture. Null entries stay.
	std::erase_if(textures_,
	              [](const auto& entry) { return entry.second && entry.second->referenceCount() == 1; });
}

// Drops null entries of such paths as well, so a file that failed gets another try. Sprites keep
// the textures they hold.
void TextureCache::forgetDownloaded() {
	std::erase_if(textures_, [](const auto& entry) { return !Files::get().isFixed(entry.first); });
}

// A texture rests after a whole round between two calls without use, so the time between calls
// sets how long it may go unseen.
void TextureCache::restUnseen() {
	for (const auto& [path, texture] : textures_)
		if (texture)
			texture->restIfUnseen();
}

void TextureCache::clear() {
	textures_.clear();
	missing_.clear();
}

} // namespace engine
