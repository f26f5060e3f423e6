/*
 * Checks what a desktop does in place of a phone's share sheet and rating prompt: shared text and
 * link land on the clipboard, and what can't be done is logged.
 */
#include "engine/platform/RatingPrompt.h"
#include "engine/platform/ShareSheet.h"
#include "host/DesktopServices.h"
#include "host/Window.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using engine::Platform;
using engine::RatingPrompt;
using engine::ShareSheet;

TEST(DesktopServices, ShareByTheClipboardAndSayWhatTheyCannotDo) {
	Stage stage;
	const auto window = host::Window::open("Test", {320.0f, 180.0f}, host::Window::Place::Nowhere);
	host::installDesktopServices([] { return std::string("com.example.letters"); });

	ShareSheet::get().share(
		{.text = "Look", .title = "", .image = "", .link = "https://example.org/letters"});
	// SDL hands over a copy, which the caller has to free.
	char* clipboard = SDL_GetClipboardText();
	EXPECT_STREQ(clipboard, "Look\nhttps://example.org/letters");
	SDL_free(clipboard);

	// Earlier lines must not satisfy the searches below.
	stage.log.clear();
	ShareSheet::get().share({.text = "Look", .title = "", .image = "", .link = "com.example.letters"});
	EXPECT_TRUE(stage.hasLogged("no store page to share"));
	RatingPrompt::get().show(true);
	EXPECT_TRUE(stage.hasLogged("no store page to rate"));
	// None of these is a web address; openUrl has to refuse them rather than hand a file or an
	// option to the system.
	for (const char* address : {"", "file:///etc/passwd", "--help", "com.example.letters"})
		EXPECT_FALSE(Platform::get().openUrl(address)) << address;
}
