#pragma once

#include <functional>
#include <string>

namespace host {

/// Gives the game what a desktop has in place of a phone's services: the browser for web
/// addresses and for rating, the clipboard for sharing. What can't be done is said in
/// the log. `storePage` tells where the game can be rated.
void installDesktopServices(std::function<std::string()> storePage);

/// Keeps Linux's sound library from writing a page to the terminal where there is no
/// sound device: the game's own log says so in a line.
void silenceAlsa();

} // namespace host
