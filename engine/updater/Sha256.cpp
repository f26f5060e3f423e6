/*
 * Feeds bytes to a GLib checksum and reads its digest, which closes that checksum to further
 * bytes.
 */
#include "engine/updater/Sha256.h"

namespace engine {

void Sha256::add(std::string_view bytes) {
	g_checksum_update(checksum_.get(), reinterpret_cast<const guchar*>(bytes.data()),
	                  static_cast<gssize>(bytes.size()));
}

std::string Sha256::finish() {
	// GLib owns this text; the returned string is a copy that outlives the checksum.
	return g_checksum_get_string(checksum_.get());
}

std::string Sha256::of(std::string_view bytes) {
	Sha256 hash;
	hash.add(bytes);
	return hash.finish();
}

} // namespace engine
