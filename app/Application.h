#pragma once

#include <string>

/// The game as its host sees it. The host creates the object, opens a window in the format that the game asks
/// for, then launches the game; later it tells when the game goes to the background and comes back.
class Application {
public:
	/// What the game needs of the picture that it is drawn into, in bits a pixel.
	struct GraphicsFormat {
		int redBits = 8;
		int greenBits = 8;
		int blueBits = 8;
		int alphaBits = 8;
		int depthBits = 24;
		int stencilBits = 8;
		int samples = 0;
	};

	virtual ~Application() = default;

	virtual GraphicsFormat graphicsFormat() const { return {}; }
	/// Sets up the screen, the search folders and the services, and runs the home screen. The director has to
	/// know the frame's size, `Files` its folders.
	virtual bool launch();
	virtual void enterBackground();
	virtual void enterForeground();

	void setupFilesPath();
	void setupRatingAndSharing();
	void initializeSingleton();

	void unzipFileDirectoryToWriteablePath() {}
	/// Copies an archive to the writable folder and reads its first entry.
	void unzipTest(const std::string& destinationName, const std::string& sourceFile,
	               const std::string& password);
};

/// Creates the game's application object, in place of an earlier one. A host that starts from native code,
/// such as a phone's, calls this first.
Application& initApplication();
