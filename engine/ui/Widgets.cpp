/*
 * Builds widgets out of sprites and labels that they keep as child nodes. When a widget's size
 * changes, onSizeChanged fits these parts to it. Cloning makes a new widget with parts of its own,
 * and copyTo adds the shared look and the child widgets.
 */
#include "engine/ui/Widgets.h"

namespace engine {

namespace {

constexpr char kTitleFont[] = "Arial";
constexpr float kTitleFontSize = 14.0f; // units
constexpr float kPressedTextScale = 1.1f;
constexpr int kBackgroundZ = -1; // under everything else in the widget
constexpr int kPictureZ = -1;

} // namespace

void Layout::setBackgroundImage(const std::string& fileName) {
	backgroundFile_ = fileName;
	if (background_)
		removeChild(background_.get());
	background_ = Sprite::withFile(fileName);
	const Size picture = background_->contentSize();
	// The slice is a third of the picture's shorter side: 90 by 60 gives 20. It has to be measured
	// before onSizeChanged stretches the sprite.
	background_->setNineSlice(std::min(picture.width, picture.height) / 3.0f);
	addChild(background_, kBackgroundZ);
	// The widget's own size is the same as before, so nothing else would fit the new sprite to it.
	onSizeChanged();
}

void Layout::onSizeChanged() {
	if (!background_)
		return;
	background_->setContentSize(contentSize());
	background_->setPosition(contentSize().centre());
}

Ref<Widget> Layout::clone() const {
	auto copy = create();
	copyTo(*copy);
	if (background_)
		copy->setBackgroundImage(backgroundFile_);
	return copy;
}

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

void Button::setTitleFontSize(float fontSize) {
	title_->setFontSize(fontSize);
}

void Button::setPressed(bool pressed) {
	if (pressedFile_.empty() || pressedFile_ == normalFile_)
		return;
	image_->setFile(pressed ? pressedFile_ : normalFile_);
	// The sprite has another file now while the widget keeps its size, so the new picture is
	// stretched to it.
	onSizeChanged();
}

void Button::onSizeChanged() {
	image_->setContentSize(contentSize());
	image_->setPosition(contentSize().centre());
	title_->setPosition(contentSize().centre());
}

Ref<Widget> Button::clone() const {
	// This gives the copy its image's own size; copyTo has to come after it to restore a stretched
	// one.
	auto copy = create(normalFile_, pressedFile_);
	copyTo(*copy);
	copy->title_->copyTextFrom(*title_);
	return copy;
}

Text::Text(const std::string& text, const std::string& font, float fontSize)
    : label_(Label::create(text, font, fontSize)) {
	addChild(label_);
	// label_ must be ready by now, because this can call Text's onSizeChanged at once.
	setContentSize(label_->contentSize());
}

void Text::setText(const std::string& text) {
	label_->setText(text);
	setContentSize(label_->contentSize());
}

void Text::setPressed(bool pressed) {
	// Release puts the scale back to 1, so one set directly on the label doesn't last.
	label_->setScale(pressed && zoomsWhenPressed_ ? kPressedTextScale : 1.0f);
}

void Text::onSizeChanged() {
	label_->setPosition(contentSize().centre());
}

Ref<Widget> Text::clone() const {
	auto copy = create({}, {}, 0.0f);
	copy->label_->copyTextFrom(*label_);
	copy->zoomsWhenPressed_ = zoomsWhenPressed_;
	copyTo(*copy);
	return copy;
}

} // namespace engine
