#pragma once

/// The home screen's buttons, by their tags.
enum HomeMenuTag {
	kButtonSound = 1,
	kButtonMusic = 2,
	kButtonShare = 5,
	kButtonPlay = 7,
	kButtonRate = 13,
	kButtonStore = 15,
	kButtonExit = 17,
};
