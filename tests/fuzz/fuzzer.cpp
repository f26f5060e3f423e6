// What libFuzzer runs; `run` starts it.

#include "tests/fuzz/Formats.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <string_view>

namespace {

const Format* chosenFormat() {
	const char* name = std::getenv("FORMAT");
	// An unset FORMAT becomes an empty name, which matches no format and aborts.
	const auto format = std::ranges::find(formats, std::string_view(name ? name : ""), &Format::name);
	if (format == formats.end())
		std::abort();
	prepareToRead();
	return &*format;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
	// Static, so the choice and the preparation happen once, at the first input.
	static const Format* const format = chosenFormat();
	// Passing the size keeps zero bytes within the input.
	format->read({reinterpret_cast<const char*>(data), size});
	return 0;
}
