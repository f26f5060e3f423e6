#pragma once

#include <glib.h>

#include <memory>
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
	struct Free {
		void operator()(GChecksum* checksum) const { g_checksum_free(checksum); }
	};
	std::unique_ptr<GChecksum, Free> checksum_{g_checksum_new(G_CHECKSUM_SHA256)};
};

} // namespace engine
