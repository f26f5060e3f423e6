/// Keeps every library loaded until the program ends. The leak checker runs then, and can name the library
/// that a block of memory belongs to only while it is there. Linked in when the sanitizers are on.
extern "C" int dlclose(void* /*library*/) noexcept {
	return 0;
}
