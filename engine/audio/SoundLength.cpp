#include "engine/audio/SoundLength.h"

#include <cstddef>
#include <cstdint>

namespace engine {

namespace {

std::uint32_t littleEndian(const std::string& data, std::size_t at) {
	std::uint32_t value = 0;
	for (std::size_t i = 0; i < 4; ++i)
		value |= std::uint32_t{static_cast<std::uint8_t>(data[at + i])} << (8 * i);
	return value;
}

/// Looks through a RIFF file's chunks: "fmt " tells the bytes a second, "data" how many there are. A file
/// that claims more than it holds, or a rate that no recording has, counts as damaged: whoever decodes it
/// would run out of memory.
float wavLength(const std::string& data) {
	constexpr std::uint32_t kLowestRate = 4000; // samples a second
	constexpr std::uint32_t kHighestRate = 192000;
	std::uint32_t bytesPerSecond = 0;
	for (std::uint64_t at = 12; at + 8 <= data.size();) {
		const std::uint32_t size = littleEndian(data, at + 4);
		if (size > data.size() - at - 8)
			return 0.0f;
		if (data.compare(at, 4, "fmt ") == 0 && size >= 16) {
			const std::uint32_t rate = littleEndian(data, at + 12);
			if (rate < kLowestRate || rate > kHighestRate)
				return 0.0f;
			bytesPerSecond = littleEndian(data, at + 16);
		}
		if (data.compare(at, 4, "data") == 0 && bytesPerSecond > 0)
			return static_cast<float>(size) / static_cast<float>(bytesPerSecond);
		at += 8 + std::uint64_t{size} + size % 2;
	}
	return 0.0f;
}

struct Mp3Frame {
	std::size_t bytes = 0;
	float seconds = 0.0f;
};

/// The layer 3 frame that begins here; one of 0 bytes when there is none.
Mp3Frame mp3FrameAt(const std::string& data, std::size_t at) {
	static constexpr int kBitRates[2][16] = {
		{0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0}, // MPEG 1
		{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0}};    // MPEG 2 and 2.5
	static constexpr int kSampleRates[4] = {44100, 48000, 32000, 0};

	const auto byte = [&](std::size_t i) { return static_cast<std::uint8_t>(data[at + i]); };
	const bool isFrame = byte(0) == 0xFF && (byte(1) & 0xE0) == 0xE0 && (byte(1) & 0x06) == 0x02;
	const int version = (byte(1) >> 3) & 3; // 3: MPEG 1, 2: MPEG 2, 0: MPEG 2.5
	if (!isFrame || version == 1)
		return {};
	const int halvings = version == 3 ? 0 : version == 2 ? 1 : 2;
	const int bitRate = kBitRates[version == 3 ? 0 : 1][byte(2) >> 4] * 1000;
	const int sampleRate = kSampleRates[(byte(2) >> 2) & 3] >> halvings;
	if (bitRate == 0 || sampleRate == 0)
		return {};
	const int samples = version == 3 ? 1152 : 576;
	const int padding = (byte(2) >> 1) & 1;
	return {static_cast<std::size_t>(samples / 8 * bitRate / sampleRate + padding),
	        static_cast<float>(samples) / static_cast<float>(sampleRate)};
}

/// A file begins with a frame or with a tag. Anything else that has a frame somewhere is another format.
float mp3Length(const std::string& data) {
	if (data.size() < 4 || (!data.starts_with("ID3") && mp3FrameAt(data, 0).bytes == 0))
		return 0.0f;
	double seconds = 0.0;
	for (std::size_t at = 0; at + 4 <= data.size();) {
		const Mp3Frame frame = mp3FrameAt(data, at);
		seconds += frame.seconds;
		at += frame.bytes > 0 ? frame.bytes : 1;
	}
	return static_cast<float>(seconds);
}

} // namespace

float soundLength(const std::string& content) {
	if (content.size() >= 12 && content.compare(0, 4, "RIFF") == 0 && content.compare(8, 4, "WAVE") == 0)
		return wavLength(content);
	return mp3Length(content);
}

} // namespace engine
