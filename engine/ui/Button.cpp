/*
 * Shows a picture with a centred title above it and swaps the picture's file while pressed.
 * Loading the normal picture gives the button its size; onSizeChanged fits the picture to that
 * size and centres both children.
 */
#include "engine/ui/Button.h"

namespace engine {

namespace {

constexpr char kTitleFont[] = "Arial";
constexpr float kTitleFontSize = 14.0f; // units
constexpr int kPictureZ = -1;           // under the title

} // namespace

Button::Button() : image_(Sprite::create()), title_(Label::create({}, kTitleFont, kTitleFontSize)) {
	setTouchEnabled(true);
	title_->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
	title_->setTextColour(kBlack);
	addChild(image_, kPictureZ);
	addChild(title_);
}

Ref<Button> Button::create(const std::string& normalFile, const std::string& pressedFile) {
	auto button = makeRef<Button>();
	button->pressedFile_ = pressedFile;
	button->loadNormalImage(normalFile);
	return button;
}

void Button::loadNormalImage(const std::string& fileName) {
	normalFile_ = fileName;
	image_->setFile(fileName);
	setContentSize(image_->contentSize());
}

void Button::setTitle(const std::string& text) {
	title_->setText(text);
}

void Button::setTitleColour(Colour colour) {
	title_->setTextColour(colour);
}

void Button::setPressed(bool pressed) {
	// Without a pressed file of its own the button keeps its picture.
	if (pressedFile_.empty() || pressedFile_ == normalFile_)
		return;
	image_->setFile(pressed ? pressedFile_ : normalFile_);
	// The new file brings its own size, so the picture is fitted to the button again.
	onSizeChanged();
}

void Button::onSizeChanged() {
	image_->setContentSize(contentSize());
	image_->setPosition(contentSize().centre());
	title_->setPosition(contentSize().centre());
}

Ref<Widget> Button::clone() const {
	auto copy = create(normalFile_, pressedFile_);
	copyTo(*copy);
	// create gives the copy an empty title.
	copy->title_->copyTextFrom(*title_);
	return copy;
}

} // namespace engine
