#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// The SHA-256 hash of bytes that arrive piece by piece.
class Sha256 {
public:
	void add(std::string_view bytes);
	/// The hash of everything added, as 64 hexadecimal digits in lower case. The object is done with it.
	std::string finish();

	static std::string of(std::string_view bytes);

private:
	static constexpr std::size_t kBlockSize = 64; // bytes
	void addBlock(const std::uint8_t* block);

	std::array<std::uint32_t, 8> state_{0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
	                                    0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
	std::array<std::uint8_t, kBlockSize> rest_{}; // what doesn't fill a block yet
	std::size_t restSize_ = 0;
	std::uint64_t size_ = 0;
};

} // namespace engine
